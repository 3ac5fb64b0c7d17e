#include "kt4/base/typed_amount.h"

#include "kt4/base/check.h"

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
