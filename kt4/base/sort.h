// Sorting and searching records of a fixed size that lie one after the other, and checksums.
//
// For C++ containers the standard's algorithms serve. These take any comparison, also one that contradicts
// itself: the order is then wrong, but nothing else.
#pragma once

#include "kt4/base/memory.h"

#include <cstddef>
#include <cstdint>
#include <functional>
#include <span>

// Negative, 0 or positive, as the first record comes before, with or after the second.
using RecordCompare = std::function<int(const std::byte* first, const std::byte* second)>;
RecordCompare compare_bytes(std::size_t offset, std::size_t length);
RecordCompare compare_texts(std::size_t offset);  // each ends with a zero
template <std::integral Value> int compare_values(const std::byte* first, const std::byte* second)
{
    const auto a = load_little<Value>(first);
    const auto b = load_little<Value>(second);
    return a < b ? -1 : a > b;
}

// Ascending; equal records keep no particular order. bad_argument when the array isn't made of whole records.
Result Kt2Sort(std::span<std::byte> records, std::size_t size, const RecordCompare& compare);

inline Result Kt2Sort2(std::span<std::int16_t> values)
{
    return Kt2Sort(std::as_writable_bytes(values), sizeof(std::int16_t), compare_values<std::int16_t>);
}
inline Result Kt2Sort4(std::span<std::int32_t> values)
{
    return Kt2Sort(std::as_writable_bytes(values), sizeof(std::int32_t), compare_values<std::int32_t>);
}
// By a key in each record: a text when its length is 0.
inline Result Kt2SortByString(
    std::span<std::byte> records, std::size_t size, std::size_t offset, std::size_t length)
{
    return Kt2Sort(records, size, length ? compare_bytes(offset, length) : compare_texts(offset));
}

enum class Equal { any, first, last };

struct Found {
    std::int32_t place = 0;  // from 1. None: 0, or with Equal::first the next greater, with last the next
                             // smaller one's
    std::int32_t insert_index = 0;  // from 0, where the key would go
};

// In ascending records; the comparison gets a record and the key.
Found Kt2BinarySearch(std::span<const std::byte> records, std::size_t size, const std::byte* key, Equal which,
    const RecordCompare& compare);

inline std::int32_t Kt2BinarySearch2(std::span<const std::int16_t> values, std::int16_t key, Equal which)
{
    return Kt2BinarySearch(std::as_bytes(values), sizeof key, reinterpret_cast<const std::byte*>(&key), which,
        compare_values<std::int16_t>)
        .place;
}
inline std::int32_t Kt2BinarySearch4(std::span<const std::int32_t> values, std::int32_t key, Equal which)
{
    return Kt2BinarySearch(std::as_bytes(values), sizeof key, reinterpret_cast<const std::byte*>(&key), which,
        compare_values<std::int32_t>)
        .place;
}

// In records of any order: the place of the first equal one, from 1, or with Equal::last of the last one in
// the run that begins there. 0 = none is.
std::int32_t Kt2LinearSearch(std::span<const std::byte> records, std::size_t size, const std::byte* key,
    Equal which, const RecordCompare& compare);

// The usual CRC-32; `previous` continues an earlier one.
std::uint32_t Kt2CRC32(std::uint32_t previous, std::span<const std::byte> data);
// The simplest check: all bytes, one over the other.
std::uint8_t Simple8BitHash(std::span<const std::byte> data);
