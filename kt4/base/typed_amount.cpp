#include "kt4/base/typed_amount.h"

#include "kt4/base/check.h"

#include <vector>

static Decimals decimals_of(std::uint16_t type, Kt2DisplayItem shown, std::size_t length)
{
    std::vector<std::byte> value(length);
    const bool is_read = from_edit("0,001", type, shown, value).ok();
    return is_read && to_edit(value, type, shown).find('1') != std::string::npos ? Decimals::more
                                                                                 : Decimals::at_most_two;
}

std::string typed_amount(std::string_view typed, std::uint16_t type, Kt2DisplayItem shown, std::size_t length)
{
    return without_points(typed, decimals_of(type, shown, length));
}
