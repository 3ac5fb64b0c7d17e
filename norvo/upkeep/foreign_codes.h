// Codes of our tables as spreadsheets and other programs write them.
#pragma once

#include <string>
#include <string_view>

namespace norvo {

// Spreadsheets show the code 22 as "22%", "22,00%" or "22.0".
std::string_view vat_code_in(std::string_view text);
// Other programs write the discount itself, as 3 or 10+5%.
std::string discount_code_in(std::string_view text);
// Other programs write its sign, as USD or $, or its name.
std::string currency_in(std::string_view text);

}
