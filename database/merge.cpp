#include "database/merge.h"

#include <algorithm>

namespace database {

void merge_changes(
    std::span<std::byte> current, std::span<const std::byte> seen, std::span<const std::byte> written)
{
    const std::size_t length = std::min({current.size(), seen.size(), written.size()});
    std::size_t begin = 0;
    while (begin < length) {
        std::size_t end = begin;
        bool mine = false;
        for (; end < length && (written[end] != seen[end] || current[end] != seen[end]); ++end)
            mine = mine || written[end] != seen[end];
        if (mine)
            std::copy(written.begin() + begin, written.begin() + end, current.begin() + begin);
        begin = end + 1;
    }
}

std::int32_t merged_counter(std::int32_t seen, std::int32_t written, std::int32_t current)
{
    if (written == seen)
        return current;
    return written > seen ? std::max(written, current) : written;
}

}
