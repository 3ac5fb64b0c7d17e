/*
 * Tells the two forms of a code apart by their length alone, once blanks are trimmed, and leaves
 * the check itself to the VAT number or the check letter.
 */
#include "rules/tax_code.h"

#include "kt4/base/text.h"
#include "rules/check_letter.h"
#include "rules/vat_number.h"

namespace rules {

TaxCode check_tax_code(std::string_view text)
{
    const std::string_view code = trim(text);
    // Whatever is wrong with a VAT number of 11 characters, the answer is wrong_check.
    if (code.size() == 11)
        return check_vat_number(code) == VatNumber::good ? TaxCode::good : TaxCode::wrong_check;
    if (code.size() != 16)
        return TaxCode::wrong_length;
    const char expected = check_letter(code.substr(0, 15));
    if (!expected)
        return TaxCode::wrong_characters;
    return code.back() == expected ? TaxCode::good : TaxCode::wrong_check;
}

}
