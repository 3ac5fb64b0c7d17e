/*
 * Sorts and searches arrays of raw bytes, in which a record is known only by its size and by the
 * comparison that comes with the call. The searches take a size of 0 for an empty array, while the
 * sort refuses it. Nothing is kept between calls, and only the sort changes the records. Two
 * checksums over plain bytes stand beside them.
 */
#include "kt4/base/sort.h"

#include <algorithm>
#include <cstring>
#include <numeric>
#include <vector>
#include <zlib.h>

RecordCompare compare_bytes(std::size_t offset, std::size_t length)
{
    return [=](const std::byte* first, const std::byte* second) {
        return std::memcmp(first + offset, second + offset, length);
    };
}

RecordCompare compare_texts(std::size_t offset)
{
    return [=](const std::byte* first, const std::byte* second) {
        return std::strcmp(
            reinterpret_cast<const char*>(first + offset), reinterpret_cast<const char*>(second + offset));
    };
}

Result Kt2Sort(std::span<std::byte> records, std::size_t size, const RecordCompare& compare)
{
    if (size == 0 || records.size() % size != 0)
        return bad_argument;
    const std::size_t count = records.size() / size;
    const auto record = [&](std::size_t i) { return records.data() + i * size; };
    std::vector<std::byte> saved(size);
    // The gaps halve down to 1, for 5 records 2 and 1, so the last round is a plain insertion sort
    // of records that are nearly in order.
    for (std::size_t gap = count / 2; gap > 0; gap /= 2) {
        for (std::size_t i = gap; i < count; ++i) {
            std::copy_n(record(i), size, saved.data());
            std::size_t hole = i;
            // The hole is tested before the comparison, so even a contradictory one can't lead in
            // front of the first record.
            for (; hole >= gap && compare(record(hole - gap), saved.data()) > 0; hole -= gap)
                std::copy_n(record(hole - gap), size, record(hole));
            std::copy_n(saved.data(), size, record(hole));
        }
    }
    return 0;
}

Found Kt2BinarySearch(std::span<const std::byte> records, std::size_t size, const std::byte* key, Equal which,
    const RecordCompare& compare)
{
    // The first record that isn't smaller, or the first that is greater.
    const auto boundary = [&](int not_below) {
        std::size_t low = 0;
        std::size_t high = size ? records.size() / size : 0;
        while (low < high) {
            const std::size_t middle = (low + high) / 2;
            // With 0 this passes the smaller records, with 1 the equal ones too: in 2, 4, 4, 7 the
            // key 4 gives 1 and 3, the key 5 twice 3.
            if (compare(records.data() + middle * size, key) < not_below)
                low = middle + 1;
            else
                high = middle;
        }
        return static_cast<std::int32_t>(low);
    };
    const std::int32_t first = boundary(0);
    const std::int32_t last = boundary(1);
    if (which == Equal::last)
        return {last, first};
    // With Equal::first and a key above all records the place is one behind the last.
    return {which == Equal::first || first < last ? first + 1 : 0, first};
}

std::int32_t Kt2LinearSearch(std::span<const std::byte> records, std::size_t size, const std::byte* key,
    Equal which, const RecordCompare& compare)
{
    const std::size_t count = size ? records.size() / size : 0;
    const auto equal
        = [&](std::size_t i) { return i < count && compare(records.data() + i * size, key) == 0; };
    std::size_t found = 0;
    while (found < count && !equal(found))
        ++found;
    if (found == count)
        return 0;
    while (which == Equal::last && equal(found + 1))
        ++found;
    return static_cast<std::int32_t>(found + 1);
}

std::uint32_t Kt2CRC32(std::uint32_t previous, std::span<const std::byte> data)
{
    return static_cast<std::uint32_t>(
        ::crc32_z(previous, reinterpret_cast<const Bytef*>(data.data()), data.size()));
}

std::uint8_t Simple8BitHash(std::span<const std::byte> data)
{
    return std::to_integer<std::uint8_t>(
        std::accumulate(data.begin(), data.end(), std::byte {}, std::bit_xor<>()));
}
