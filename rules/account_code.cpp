#include "rules/account_code.h"

#include "kt4/base/text.h"

namespace rules {

// Digits with a separator between each two levels: 01, 01.100, 01.100.00025.
static AccountKind chart_level(std::string_view code)
{
    static constexpr std::string_view separators = ".:";
    static constexpr AccountKind levels[]
        = {AccountKind::master, AccountKind::account, AccountKind::sub_account};
    std::size_t level = 0;
    for (std::size_t i = 0; i < code.size(); ++i) {
        if (separators.find(code[i]) == separators.npos)
            continue;
        const bool is_last = i + 1 == code.size();
        if (is_last || separators.find(code[i + 1]) != separators.npos || ++level > 2)
            return AccountKind::none;
    }
    return level > 0 && code.size() <= 2 ? AccountKind::none : levels[level];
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
