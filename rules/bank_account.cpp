/*
 * Builds, splits and checks Italian bank coordinates as texts of fixed width. The CIN covers ABI,
 * CAB and account, and the check digits cover all the rest, CIN included, so when an account is
 * put together the CIN must be worked out first.
 */
#include "rules/bank_account.h"

#include "kt4/base/text.h"
#include "rules/check_letter.h"

namespace rules {

static std::string in_full(std::string_view number, std::size_t length)
{
    const std::string_view digits = trim(number).substr(0, length);
    return digits.empty() ? "" : with_zeros(digits, length);
}

std::string full_account(std::string_view account)
{
    return in_full(account, 12);
}

std::string full_branch_number(std::string_view number)
{
    return in_full(number, 5);
}

Iban split_iban(std::string_view iban)
{
    std::string whole(iban.substr(0, iban_length));
    // Filled up to full length, so that a short text gives blank parts instead of an exception
    // from substr.
    whole.resize(iban_length, ' ');
    return {whole.substr(0, 2), whole.substr(2, 2), whole.substr(4, 1), whole.substr(5, 5),
        whole.substr(10, 5), whole.substr(15, 12)};
}

std::string joined(const Iban& parts)
{
    std::string whole;
    const auto add = [&whole](std::string part, std::size_t length) {
        part.resize(length, ' ');
        whole += part;
    };
    add(parts.country, 2);
    add(parts.check_digits, 2);
    add(parts.cin, 1);
    add(parts.abi, 5);
    add(parts.cab, 5);
    add(parts.account, 12);
    return whole;
}

// With the first four characters at its end and 10 to 35 for letters, an IBAN is a number that leaves 1 when
// divided by 97. -1: it is none.
static int rest_of(std::string_view iban)
{
    // This settles the length and the CIN; the check digits are left to the caller.
    if (check_iban(iban) < 0)
        return -1;
    int rest = 0;
    for (const char c : std::string(iban.substr(4)) + std::string(iban.substr(0, 4))) {
        // The number is too long for an integer, so the rest is carried along. A letter adds two
        // digits: a rest of 5 followed by A gives 510, which leaves 25.
        if (is_digit(c))
            rest = (10 * rest + c - '0') % 97;
        else if (c >= 'A' && c <= 'Z')
            rest = (100 * rest + c - 'A' + 10) % 97;
        else
            return -1;
    }
    return rest;
}

bool is_good_iban(std::string_view iban)
{
    return rest_of(iban) == 1;
}

std::string check_digits_of(Iban parts)
{
    parts.check_digits = "00";
    const int rest = rest_of(joined(parts));
    // With 00 in their place, adding 98 - rest brings the whole to 98, which leaves 1. A rest of
    // 89 gives 9, written "09".
    return rest < 0 ? "" : (rest > 88 ? "0" : "") + std::to_string(98 - rest);
}

Iban account_at(RecordView<DBBA::Stored> bank, const std::string& number, const std::string& digits)
{
    Iban account {bank[DBBA::BAPI], digits, "", bank[DBBA::BAAB], bank[DBBA::BACA], full_account(number)};
    account.cin = std::string(1, calc_cin(account.abi + account.cab + account.account));
    const std::string agreeing = check_digits_of(account);
    // Without digits given, none are made up; where none can be worked out, those given stay.
    if (!digits.empty() && !agreeing.empty())
        account.check_digits = agreeing;
    return account;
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
    // The capital is asked for first, since calc_cin answers a blank for bad characters and a
    // blank CIN would then agree with it.
    if (bban.size() != 23 || bban[0] < 'A' || bban[0] > 'Z')
        return -1;
    return bban[0] == calc_cin(bban.substr(1)) ? 0 : -1;
}

int check_iban(std::string_view iban)
{
    return iban.size() == 27 ? check_bban(iban.substr(4)) : -1;
}

}
