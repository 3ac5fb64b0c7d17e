/*
 * Sorts account codes into customers, suppliers, levels of the chart and special codes, by their
 * first sign and their separators. account_kind decides the kind, and GetPACode builds on it to
 * find the partner's side of a journal row. findpoint and countpoint look at separators alone and
 * don't ask whether the code is valid.
 */
#include "rules/account_code.h"

#include "kt4/base/text.h"

#include <algorithm>

namespace rules {

static constexpr std::string_view separators = ".:";

// Digits with a separator between each two levels: 01, 01.100, 01.100.00025.
static AccountKind chart_level(std::string_view code)
{
    static constexpr AccountKind levels[]
        = {AccountKind::master, AccountKind::account, AccountKind::sub_account};
    std::size_t level = 0;
    for (std::size_t i = 0; i < code.size(); ++i) {
        if (separators.find(code[i]) == separators.npos)
            continue;
        const bool is_last = i + 1 == code.size();
        // The level goes up only for a separator with something behind it, so 01.100 ends at level
        // 1, an account. A third separator would run past `levels`.
        if (is_last || separators.find(code[i + 1]) != separators.npos || ++level > 2)
            return AccountKind::none;
    }
    return level > 0 && code.size() <= 2 ? AccountKind::none : levels[level];
}

// Stricter than account_kind, which takes C or F with one to five signs of any sort behind it: C12
// is a customer there, but no numbered party here.
bool is_numbered_party(std::string_view padded)
{
    constexpr std::size_t length = 6;
    const std::string_view code = trim_end(padded);
    return code.size() == length && (code[0] == 'C' || code[0] == 'F')
        && std::ranges::all_of(code.substr(1), is_digit);
}

AccountKind account_kind(std::string_view padded)
{
    const std::string_view code = trim_end(padded);
    if (code.empty())
        return AccountKind::none;
    if (code[0] == '#')
        return AccountKind::special;
    if (code[0] == 'C' || code[0] == 'F') {
        const bool fits = code.size() >= 2 && code.size() <= 6;
        return !fits ? AccountKind::none : code[0] == 'C' ? AccountKind::customer : AccountKind::supplier;
    }
    return is_digit(code[0]) ? chart_level(code) : AccountKind::none;
}

}

int findpoint(std::string_view code, int* second)
{
    const std::size_t first = code.find_first_of(rules::separators);
    const std::size_t next = first == code.npos ? first : code.find_first_of(rules::separators, first + 1);
    // Written before the returns below, so it is filled even when the answer is -1. For
    // 01.100.00025 it gets 7, and the answer is 3.
    if (second)
        *second = next == code.npos ? 0 : static_cast<int>(next) + 1;
    if (first == code.npos)
        return 0;
    const bool more = next != code.npos && code.find_first_of(rules::separators, next + 1) != code.npos;
    return more ? -1 : static_cast<int>(first) + 1;
}

int countpoint(
    std::string_view padded, std::string& master, std::string& account, std::string& sub, bool enabled)
{
    if (!enabled)
        return 0;
    const std::string_view code = trim_end(padded);
    if (code.ends_with('.'))
        return -1;
    std::string* const levels[] = {&master, &account, &sub};
    int level = 0;
    // Each level takes the code from its start: 01, 01.100, 01.100.00025, with the answer 2.
    // Levels that the code hasn't got keep what the caller had in them.
    for (std::size_t dot = code.find('.'); dot != code.npos; dot = code.find('.', dot + 1), ++level)
        if (level < 3)
            *levels[level] = code.substr(0, dot);
    if (level < 3)
        *levels[level] = code;
    return level;
}

int GetPACode(std::string_view code1, std::string_view code2, const rules::Dec& amount1,
    const rules::Dec& amount2, std::string* partner, rules::Dec* amount)
{
    using enum rules::AccountKind;
    const rules::AccountKind kind1 = rules::account_kind(code1);
    const rules::AccountKind kind2 = rules::account_kind(code2);
    const auto is_partner = [](rules::AccountKind kind) { return kind == customer || kind == supplier; };
    // Has to come before the test of the first code alone, which would answer -4 for two blank
    // ones.
    if (kind1 == none && kind2 == none)
        return -3;
    if (is_partner(kind1) && is_partner(kind2))
        return -2;
    if (!is_partner(kind1)) {
        if (kind1 != sub_account && kind1 != special)
            return -4;
        if (!is_partner(kind2)) {
            if (kind2 != sub_account && kind2 != special)
                return -4;
            return kind1 != kind2 ? 0 : kind1 == sub_account ? -1 : -3;
        }
    }
    const int side = is_partner(kind1) ? 1 : 2;
    if (partner)
        *partner = (side == 1 ? code1 : code2).substr(0, 6);
    if (amount)
        *amount = side == 1 ? amount1 : amount2;
    return side;
}

std::string FillPAKey(std::string_view partner, int number, std::string_view code)
{
    std::string key(partner);
    key.resize(6, ' ');
    key += LongToAscii(number, 10, 2);
    key += code;
    // Six places for the partner, two for the number and ten for the document, which is padded or
    // cut to fit.
    key.resize(18, ' ');
    return key;
}
