// Italian tax codes: 16 capitals and digits for a person, a VAT number for a firm.
#pragma once

#include <string_view>

namespace rules {

enum class TaxCode { good, wrong_length, wrong_characters, wrong_check };

// Blanks around the code don't count. Letters may stand in places of digits: codes that would otherwise be
// equal differ by them.
TaxCode check_tax_code(std::string_view text);

}
