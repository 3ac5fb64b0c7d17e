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

static Decimals decimals_of(std::uint16_t type, Kt2DisplayItem shown, std::size_t length)
{
    return keeps("0,001", type, shown, length) ? Decimals::more : Decimals::at_most_two;
}

std::string typed_amount(std::string_view typed, std::uint16_t type, Kt2DisplayItem shown, std::size_t length)
{
    return without_points(typed, decimals_of(type, shown, length));
}

static std::size_t decimals_in(std::string_view figure)
{
    const std::size_t comma = figure.find(decimal_separator());
    return comma == figure.npos ? 0 : figure.find_last_not_of('0') - comma;
}

std::string rounded_amount(
    std::string_view typed, std::uint16_t type, Kt2DisplayItem shown, std::size_t length)
{
    const std::string figure = plain_amount(typed_amount(typed, type, shown, length));
    const bool is_plain = std::ranges::count(figure, decimal_separator()) == 1
        && std::ranges::all_of(figure.substr(figure.starts_with('-')),
            [](char c) { return is_digit(c) || c == decimal_separator(); });
    std::vector<std::byte> value(length);
    if (!is_plain || !from_edit(figure, type, shown, value).ok())
        return {};
    const std::string kept(trim(to_edit(value, type, shown)));
    return decimals_in(kept) >= decimals_in(figure) ? "" : kept.empty() ? "0" : kept;
}

bool has_chosen_decimals(std::uint16_t type, Kt2DisplayItem shown)
{
    constexpr Kt2DisplayItem classes = 0x3Fu << 23;
    return type != item_type::fixed || shown & classes;
}
