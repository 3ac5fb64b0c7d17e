/*
 * Turns the codes of warehouses and deposits into numbers and back. A warehouse is its two
 * characters packed into 16 bits; a deposit is an index from 0 to 39, where the codes of others
 * follow the own ones without a gap.
 */
#include "rules/deposits.h"

#include "kt4/base/text.h"

#include <algorithm>

using namespace rules;

static constexpr int first_code_of_others = 50;

Warehouse get_magaref_from_code(std::string_view typed)
{
    const std::string code = from_utf8(typed);
    if (trim(code).empty())
        return 0;
    const auto letter
        = [&code](std::size_t i) { return static_cast<unsigned char>(i < code.size() ? code[i] : ' '); };
    // "A1" is 0x4131, and "A" counts as "A ", 0x4120. A first character from 0x80 up makes the
    // number negative, but warehouse_code() still gets both bytes back.
    return static_cast<std::int16_t>(letter(0) << 8 | letter(1));
}

std::string warehouse_code(Warehouse warehouse)
{
    const char letters[] = {static_cast<char>(warehouse >> 8), static_cast<char>(warehouse)};
    return warehouse == 0 ? "" : to_utf8(trim_end({letters, 2}));
}

int get_offset_from_code_deposito(std::string_view code)
{
    if (code.size() != 2 || !is_digit(code[0]) || !is_digit(code[1]))
        return no_deposit;
    const int number = 10 * (code[0] - '0') + code[1] - '0';
    // "07" is 6, "35" is 29 like "30", and "00" comes out as -1, which is no_deposit.
    if (number < first_code_of_others)
        return std::min(number, own_deposits.end) - 1;
    const int index = deposits_of_others.first + number - first_code_of_others;
    return index < deposits_of_others.end ? index : no_deposit;
}

std::string depocode_from_index(int index)
{
    const int number
        = index < own_deposits.end ? index + 1 : index - deposits_of_others.first + first_code_of_others;
    return {static_cast<char>('0' + number / 10), static_cast<char>('0' + number % 10)};
}
