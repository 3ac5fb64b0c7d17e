// Sorting and searching records of a fixed size that lie one after the other, and checksums.
//
// For C++ containers the standard's algorithms serve. These take any comparison, also one that contradicts
// itself: the order is then wrong, but nothing else.
#pragma once

#include "kt4/base/error.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <span>

// Negative, 0 or positive, as the first record comes before, with or after the second.
using RecordCompare = std::function<int(const std::byte* first, const std::byte* second)>;
RecordCompare compare_bytes(std::size_t offset, std::size_t length);

// Ascending; equal records keep no particular order. bad_argument when the array isn't made of whole records.
Result Kt2Sort(std::span<std::byte> records, std::size_t size, const RecordCompare& compare);

enum class Equal { any, first, last };

struct Found {
    std::int32_t place = 0;  // from 1. None: 0, or with Equal::first the next greater, with last the next
                             // smaller one's
    std::int32_t insert_index = 0;  // from 0, where the key would go
};

// In ascending records; the comparison gets a record and the key.
Found Kt2BinarySearch(std::span<const std::byte> records, std::size_t size, const std::byte* key, Equal which,
    const RecordCompare& compare);

// The usual CRC-32; `previous` continues an earlier one.
std::uint32_t Kt2CRC32(std::uint32_t previous, std::span<const std::byte> data);
