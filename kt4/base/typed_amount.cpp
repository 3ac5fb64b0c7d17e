#include "kt4/base/typed_amount.h"

#include "kt4/base/check.h"
#include "kt4/base/locale.h"
#include "kt4/base/text.h"

#include <algorithm>
#include <vector>

static bool keeps(std::string_view figure, std::uint16_t type, Kt2DisplayItem shown, std::size_t length)
{
    std::vector<std::byte> value(length);
    return from_edit(figure, type, shown, value).ok()
        && to_edit(value, type, shown).find('1') != std::string::npos;
}

int kept_decimals(std::uint16_t type, Kt2DisplayItem shown, std::size_t length)
{
    constexpr int most = 6;
    int kept = 0;
    for (std::string figure = "0,1"; kept < most && keeps(figure, type, shown, length); ++kept)
        figure.insert(2, 1, '0');
    return kept;
}

bool has_chosen_decimals(std::uint16_t type, Kt2DisplayItem shown)
{
    constexpr Kt2DisplayItem classes = 0x3Fu << 23;
    return type != item_type::fixed || shown & classes;
}

// Nothing else has more than two decimals of its own and shows them all.
bool is_exchange_rate(std::uint16_t type, Kt2DisplayItem shown)
{
    constexpr Kt2DisplayItem decimals = 15;
    return !has_chosen_decimals(type, shown) && !(shown & display::no_last_zeros)
        && (shown >> display::decimals_shift & decimals) > 2;
}

std::string typed_amount(std::string_view typed, std::uint16_t type, Kt2DisplayItem shown)
{
    std::string figure(typed);
    if (is_exchange_rate(type, shown) && std::ranges::count(typed, '.') == 1 && typed.find(',') == typed.npos)
        std::ranges::replace(figure, '.', decimal_separator());
    return without_points(figure);
}

std::string with_comma_instead(
    std::string_view typed, std::uint16_t type, Kt2DisplayItem shown, std::size_t length)
{
    std::string other(typed);
    std::ranges::replace(other, '.', decimal_separator());
    const bool parts_thousands = std::ranges::count(typed, '.') == 1
        && typed_amount(typed, type, shown).find(decimal_separator()) == std::string::npos;
    return parts_thousands && kept_decimals(type, shown, length) > 2 ? other : "";
}

static std::size_t decimals_in(std::string_view figure)
{
    const std::size_t comma = figure.find(decimal_separator());
    return comma == figure.npos ? 0 : figure.find_last_not_of('0') - comma;
}

std::string rounded_amount(
    std::string_view typed, std::uint16_t type, Kt2DisplayItem shown, std::size_t length)
{
    const std::string figure = plain_amount(typed_amount(typed, type, shown));
    const bool is_plain = std::ranges::count(figure, decimal_separator()) == 1
        && std::ranges::all_of(figure.substr(figure.starts_with('-')),
            [](char c) { return is_digit(c) || c == decimal_separator(); });
    std::vector<std::byte> value(length);
    if (!is_plain || !from_edit(figure, type, shown, value).ok())
        return {};
    const std::string kept(trim(to_edit(value, type, shown)));
    return decimals_in(kept) >= decimals_in(figure) ? "" : kept.empty() ? "0" : kept;
}
