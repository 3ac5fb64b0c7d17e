// A field of a stored record under its name. The generated headers records/XXXX.h are made of these.
#pragma once

#include "kt4/base/code.h"

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <span>

struct Field {
    Code id = 0;
    std::uint16_t offset = 0;  // in the record
    std::uint16_t length = 0;
    std::uint16_t type = 0;  // item_type

    std::span<std::byte> in(std::span<std::byte> record) const { return record.subspan(offset, length); }
    std::span<const std::byte> in(std::span<const std::byte> record) const
    {
        return record.subspan(offset, length);
    }

    // The same field of two records.
    void copy(std::span<const std::byte> from, std::span<std::byte> to) const
    {
        std::ranges::copy(in(from), in(to).begin());
    }
    bool is_same(std::span<const std::byte> one, std::span<const std::byte> other) const
    {
        return std::ranges::equal(in(one), in(other));
    }
};
