/*
 * Turns article codes into EAN-13 and recognises them, with ean13cksm as the one place that works
 * out the check digit. A code in its field ends at the first blank or zero byte.
 */
#include "rules/article_code.h"

#include "kt4/base/text.h"

#include <algorithm>
#include <string>

static constexpr std::size_t counted_digits = 12;

static std::string_view up_to_blank(std::string_view code)
{
    return code.substr(0, code.find_first_of(std::string_view(" \0", 2)));
}

char ean13cksm(std::string_view digits)
{
    int sum = 0;
    for (std::size_t i = 0; i < std::min(digits.size(), counted_digits); ++i)
        sum += (i % 2 ? 3 : 1) * (digits[i] - '0');
    // For 978880100001 the sum is 74, so 10 - 4 gives 6. The outer remainder turns a 10 into 0.
    return static_cast<char>('0' + (10 - sum % 10) % 10);
}

bool is_ean13(std::string_view code)
{
    return code.size() == counted_digits + 1 && std::ranges::all_of(code, is_digit)
        && code.back() == ean13cksm(code);
}

std::string ean13_in(std::string_view text)
{
    std::string digits(text);
    std::erase_if(digits, [](char sign) { return sign == '-' || kt2isspace(sign) != 0; });
    return is_ean13(digits) ? digits : "";
}

int normalcode(std::span<char, 16> code)
{
    // A 13th digit is dropped here and made anew below. The code 123 becomes 0000000001236.
    std::string digits(up_to_blank({code.data(), code.size()}).substr(0, counted_digits));
    if (digits.empty())
        return -1;
    digits = with_zeros(digits, counted_digits);
    digits += ean13cksm(digits);
    CToString(code.data(), digits, static_cast<std::int32_t>(code.size()));
    return 0;
}

int velto_isnumber(std::string_view text)
{
    const std::string_view digits = up_to_blank(text);
    return std::ranges::all_of(digits, is_digit) && trim(text.substr(digits.size())).empty();
}

int normalcode_if_is_number(std::span<char, 16> code)
{
    // A blank code passes as a number, but normalcode then answers -1 for it.
    return velto_isnumber({code.data(), code.size()}) ? normalcode(code) : -1;
}
