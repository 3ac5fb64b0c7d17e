// Exact decimal values to calculate with, and the places in records that hold them.
//
// A Dec is a value: `net.times(rate, 2)`. StdVal, StdQta, StdPrc and the lire-and-euro pairs are places: they
// read as a Dec and keep what is assigned to them. A value that a place can't hold is held at the largest one
// that it can.
#pragma once

#include "kt4/base/fixed.h"

#include <algorithm>
#include <array>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace rules {

template <class T>
concept RecordBytes = std::convertible_to<T, std::span<const std::byte>>;

class Dec {
public:
    Dec() = default;
    // Dec(1234, 2) is 12,34.
    Dec(std::int64_t units, int decimals = 0);
    Dec(std::floating_point auto, int = 0) = delete;
    // A fixed decimal as records store it, of 2 to 8 bytes.
    Dec(std::span<const std::byte> stored);
    Dec(const RecordBytes auto& stored)
        : Dec(std::span<const std::byte>(stored))
    {
    }
    // What a person typed, with all its decimals.
    static Dec typed(std::string_view text);

    int decimals() const { return GetFixedDecimals(m_fixed.data()); }
    int sign() const { return TstFixed(size, m_fixed.data()); }
    Dec absolute() const { return sign() < 0 ? -*this : *this; }
    Dec operator-() const;

    Dec at(int decimals, Rounding rounding = Rounding::half_up) const;
    // At least so many decimals; never drops any.
    Dec widened(int decimals) const { return decimals > this->decimals() ? at(decimals) : *this; }
    // To a multiple of the step; a step of 0 changes nothing.
    Dec to_step(const Dec& step, Rounding rounding) const;

    // Exact, with the decimals of the operand that has more.
    Dec operator+(const Dec& other) const;
    Dec operator-(const Dec& other) const;
    Dec times(const Dec& factor, int decimals, Rounding rounding = Rounding::half_up) const;
    // The quotient is cut at the most decimals that an operand or the result has: widen the divisor to round
    // by more. Dividing by 0 gives 0.
    Dec over(const Dec& divisor, int decimals, Rounding rounding = Rounding::half_up) const;

    // 1,5 equals 1,50.
    bool operator==(const Dec& other) const { return compare(other) == 0; }
    int compare(const Dec& other) const { return CmpFixed(size, m_fixed.data(), other.m_fixed.data()); }

    std::string text() const { return fixed_text(size, m_fixed.data()); }
    void store(std::span<std::byte> place) const;

private:
    static constexpr int size = 8;
    std::array<std::byte, size> m_fixed {};
};

struct LireEuro {
    LireEuro() = default;
    LireEuro(const Dec& lire, const Dec& euro)
        : lire(lire)
        , euro(euro)
    {
    }
    // As records store it: two fixed decimals of equal length.
    LireEuro(std::span<const std::byte> stored)
        : lire(stored.first(stored.size() / 2))
        , euro(stored.subspan(stored.size() / 2))
    {
    }
    LireEuro(const RecordBytes auto& stored)
        : LireEuro(std::span<const std::byte>(stored))
    {
    }
    bool operator==(const LireEuro&) const = default;
    LireEuro operator-() const { return {-lire, -euro}; }

    Dec lire;
    Dec euro;
};

// A place of that many bytes in a record, or a Dec that lends its own.
template <std::size_t size> class StoredDec {
public:
    StoredDec(std::span<std::byte> place)
        : m_place(place.first(std::min(size, place.size())))
    {
    }
    StoredDec(Dec& value)
        : m_value(&value)
    {
    }
    StoredDec(const StoredDec&) = default;
    operator Dec() const { return m_value ? *m_value : Dec(m_place); }
    void operator=(const Dec& value) const
    {
        if (m_value)
            *m_value = value;
        else
            value.store(m_place);
    }
    // The value goes to this place; the place stays where it is.
    void operator=(const StoredDec& other) const { *this = Dec(other); }

private:
    std::span<std::byte> m_place;
    Dec* m_value = nullptr;
};

// The same for a pair: the lire, then the euro, in `size` bytes together.
template <std::size_t size> class StoredPair {
public:
    StoredPair(std::span<std::byte> place)
        : lire(place.first(size / 2))
        , euro(place.subspan(size / 2, size / 2))
    {
    }
    StoredPair(LireEuro& value)
        : lire(value.lire)
        , euro(value.euro)
    {
    }
    StoredPair(const StoredPair&) = default;
    operator LireEuro() const { return {lire, euro}; }
    void operator=(const LireEuro& value) const
    {
        lire = value.lire;
        euro = value.euro;
    }
    void operator=(const StoredPair& other) const { *this = LireEuro(other); }

    StoredDec<size / 2> lire;
    StoredDec<size / 2> euro;
};

}

using StdVal = rules::StoredDec<8>;     // an amount
using StdQta = rules::StoredDec<6>;     // a quantity
using StdPrc = rules::StoredDec<4>;     // a percentage
using LIEUVal = rules::StoredPair<16>;  // an amount or unit price in lire and in euro
using LIEUPrc = rules::StoredPair<8>;
