// Italian VAT numbers: 11 digits, the last one a check digit.
#pragma once

#include <string_view>

namespace rules {

enum class VatNumber { good, wrong_length, not_digits, wrong_check };

// Says what is wrong, so that the field can tell it in words. Blanks around the number don't count.
VatNumber check_vat_number(std::string_view text);

// Other programs write "IT" before it: this is the number alone. Any other text stays as it is.
std::string_view without_country(std::string_view text);

}
