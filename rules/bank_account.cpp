#include "rules/bank_account.h"

#include "kt4/base/text.h"
#include "rules/check_letter.h"

namespace rules {

std::string full_account(std::string_view account)
{
    constexpr std::size_t account_length = 12;
    const std::string_view digits = trim(account).substr(0, account_length);
    return std::string(account_length - digits.size(), '0') + std::string(digits);
}

char calc_cin(std::string_view coordinates)
{
    if (coordinates.size() < 22)
        return ' ';
    const char cin = check_letter(coordinates.substr(0, 22));
    return cin ? cin : ' ';
}

int check_bban(std::string_view bban)
{
    if (bban.size() != 23 || bban[0] < 'A' || bban[0] > 'Z')
        return -1;
    return bban[0] == calc_cin(bban.substr(1)) ? 0 : -1;
}

int check_iban(std::string_view iban)
{
    return iban.size() == 27 ? check_bban(iban.substr(4)) : -1;
}

}
