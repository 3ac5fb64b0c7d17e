/*
 * Sums a record's bytes into 32 bits and checks a record against the sum kept for it.
 */
#include "database/record_sum.h"

#include "kt4/base/memory.h"

#include <algorithm>
#include <array>
#include <bit>

namespace database {

// Four words at a time: a read takes hardly longer for it. Whichever word changes, its lane does.
std::int32_t sum_of(ConstBytes record)
{
    constexpr std::size_t words = 4;
    constexpr std::size_t step = words * sizeof(std::uint64_t);
    // Each step can be undone, the multiplier being odd, so two different words never give the
    // same lane.
    const auto mixed = [](std::uint64_t sum, std::uint64_t word) {
        return std::rotl((sum ^ word) * 0x9E3779B97F4A7C15u, 29);
    };
    std::array<std::uint64_t, words> lanes {1, 2, 3, 4};
    const auto add = [&](const std::byte* at) {
        for (std::size_t i = 0; i < words; ++i)
            lanes[i] = mixed(lanes[i], load_little<std::uint64_t>(at + i * sizeof(std::uint64_t)));
    };
    std::size_t at = 0;
    for (; at + step <= record.size(); at += step)
        add(&record[at]);
    // Runs even when nothing is left over. Of 40 bytes, 32 go above and 8 come here, with 24 zeros
    // behind them.
    std::array<std::byte, step> rest {};
    std::ranges::copy(record.subspan(at), rest.begin());
    add(rest.data());
    std::uint64_t sum = record.size();
    for (const std::uint64_t lane : lanes)
        sum = mixed(sum, lane);
    const auto kept = static_cast<std::int32_t>(sum >> 32);
    // 0 is taken: is_whole lets any record pass with it.
    return kept != 0 ? kept : 1;
}

bool is_whole(ConstBytes record, std::int64_t sum)
{
    return sum == 0 || sum == sum_of(record);
}

}
