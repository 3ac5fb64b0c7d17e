/*
 * Wraps routines for fixed decimals that work in place: each operation changes a copy and leaves
 * its operands alone. Values have 8 bytes here, so shorter stored ones are widened when read and
 * narrowed again by store(). The first byte holds sign and decimals, the others the digits, lowest
 * first.
 */
#include "rules/decimal.h"

#include "kt4/base/integer.h"

#include <algorithm>

namespace rules {

Dec::Dec(std::int64_t units, int decimals)
{
    BinToFixed(0, &units, sizeof units, m_fixed.data(), size);
    SetFixedDecimals(m_fixed.data(), decimals);
}

Dec::Dec(std::span<const std::byte> stored)
{
    // m_fixed starts as zeros, so a field of 4 bytes leaves the upper digits 0.
    std::ranges::copy(stored.first(std::min(stored.size(), m_fixed.size())), m_fixed.begin());
    // A typed -0 is stored with its sign; here zero is zero.
    constexpr std::byte only_decimals {15};
    if (m_fixed[0] > only_decimals && is_zero(std::span(m_fixed).subspan(1)))
        m_fixed[0] &= only_decimals;
}

Dec Dec::typed(std::string_view text)
{
    std::array<std::byte, size> value;
    BufToFixed(size, -1, Rounding::cut, text, value.data());
    // By way of the stored bytes, so that a typed -0 loses its sign here too.
    return Dec(std::span<const std::byte>(value));
}

Dec Dec::operator-() const
{
    Dec result = *this;
    NegFixed(size, result.m_fixed.data());
    return result;
}

Dec Dec::at(int decimals, Rounding rounding) const
{
    Dec result = *this;
    ChangeFixedDecimals(size, decimals, rounding, result.m_fixed.data());
    return result;
}

Dec Dec::to_step(const Dec& step, Rounding rounding) const
{
    Dec result = *this;
    RoundFixed(size, rounding, result.m_fixed.data(), step.m_fixed.data());
    return result;
}

Dec Dec::operator+(const Dec& other) const
{
    Dec result = *this;
    ignore(AddFixed(size, larger_decimals, Rounding::cut, other.m_fixed.data(), result.m_fixed.data()),
        "sums don't fail");
    return result;
}

Dec Dec::operator-(const Dec& other) const
{
    return *this + -other;
}

Dec Dec::times(const Dec& factor, int decimals, Rounding rounding) const
{
    Dec result = *this;
    ignore(MulFixed(size, decimals, rounding, factor.m_fixed.data(), result.m_fixed.data()),
        "products don't fail");
    return result;
}

Dec Dec::over(const Dec& divisor, int decimals, Rounding rounding) const
{
    Dec result = *this;
    ignore(DivFixed(size, decimals, rounding, divisor.m_fixed.data(), result.m_fixed.data()),
        "0 is what callers expect of a division by 0");
    return result;
}

void Dec::store(std::span<std::byte> place) const
{
    const auto kept = std::min(place.size(), m_fixed.size());
    // Digits beyond the place must be 0, or cutting them would leave a different number. If they
    // aren't, the place is filled with 0xFF, and the first byte, put back last, keeps sign and
    // decimals.
    if (is_zero(std::span(m_fixed).subspan(kept)))
        std::ranges::fill(std::copy_n(m_fixed.begin(), kept, place.begin()), place.end(), std::byte {});
    else
        std::ranges::fill(place, std::byte {0xFF});
    place[0] = m_fixed[0];
}

}
