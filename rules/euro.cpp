#include "rules/euro.h"

#include "kt4/base/fixed.h"

#include <algorithm>
#include <array>

namespace rules {

using Amount = std::array<std::byte, amount_length>;

static Amount lire_for_one_euro()
{
    Amount rate;
    BufToFixed(amount_length, 2, Rounding::cut, "1936,27", rate.data());
    return rate;
}

void euro_to_lire(std::span<const std::byte> euro, std::span<std::byte> lire, int decimals)
{
    const Amount rate = lire_for_one_euro();
    std::ranges::copy(euro, lire.begin());
    ignore(MulFixed(amount_length, decimals, Rounding::half_up, rate.data(), lire.data()),
        "amounts of one size");
}

void lire_to_euro(std::span<const std::byte> lire, std::span<std::byte> euro, int decimals)
{
    Amount rate = lire_for_one_euro();
    // The quotient has the decimals of the longer operand: two more than asked for, to round by.
    ChangeFixedDecimals(amount_length, decimals + 2, Rounding::cut, rate.data());
    std::ranges::copy(lire, euro.begin());
    ignore(DivFixed(amount_length, decimals + 2, Rounding::half_up, rate.data(), euro.data()),
        "the rate isn't 0");
    ChangeFixedDecimals(amount_length, decimals, Rounding::half_up, euro.data());
}

}
