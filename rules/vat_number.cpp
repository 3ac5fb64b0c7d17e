/*
 * Checks the form of Italian VAT numbers and takes a country prefix off. Length and digits are
 * tested before the sum, which subtracts '0' from each character and means nothing for other
 * characters.
 */
#include "rules/vat_number.h"

#include "kt4/base/text.h"

#include <algorithm>

namespace rules {

// Every second digit counts twice, less 9 when that passes 9; the sum of a good number ends in 0.
static int weighted_sum(std::string_view digits)
{
    int sum = 0;
    for (std::size_t i = 0; i < digits.size(); ++i) {
        const int digit = digits[i] - '0';
        // With i from 0, a 7 in second place gives 14 - 9 = 5 and a 4 gives 8.
        const int twice = 2 * digit > 9 ? 2 * digit - 9 : 2 * digit;
        sum += i % 2 ? twice : digit;
    }
    return sum;
}

VatNumber check_vat_number(std::string_view text)
{
    const std::string_view number = trim(text);
    if (number.size() != 11)
        return VatNumber::wrong_length;
    if (!std::ranges::all_of(number, is_digit))
        return VatNumber::not_digits;
    return weighted_sum(number) % 10 == 0 ? VatNumber::good : VatNumber::wrong_check;
}

std::string_view without_country(std::string_view text)
{
    const std::string_view number = trim(text);
    if (strnicmp(number, "IT", 2) != 0)
        return text;
    const std::string_view digits = trim(number.substr(2));
    // The prefix goes only when 11 digits follow it; the check digit isn't tested here.
    return digits.size() == 11 && std::ranges::all_of(digits, is_digit) ? digits : text;
}

}
