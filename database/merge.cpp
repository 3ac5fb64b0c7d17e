/*
 * Lays a writer's changes over the current record by walking the archive's fields in order: named
 * fields go one by one, and the bytes between and behind them in runs.
 */
#include "database/merge.h"

#include <algorithm>

namespace database {

static void merge_unnamed(std::span<std::byte> current, ConstBytes seen, ConstBytes written)
{
    std::size_t begin = 0;
    while (begin < current.size()) {
        std::size_t end = begin;
        bool mine = false;
        // A run lasts while either side changed the byte. Seen 1 2 3 4, written 1 9 3 4 and
        // current 1 2 8 4 make one run of two bytes, and the result is 1 9 3 4.
        for (; end < current.size() && (written[end] != seen[end] || current[end] != seen[end]); ++end)
            mine = mine || written[end] != seen[end];
        if (mine)
            std::copy(written.begin() + begin, written.begin() + end, current.begin() + begin);
        begin = end + 1;
    }
}

static void merge_bits(std::span<std::byte> current, ConstBytes seen, ConstBytes written)
{
    for (std::size_t i = 0; i < current.size(); ++i) {
        // Seen 0001, written 0011 and current 0101 make mine 0010 and the result 0111.
        const std::byte mine = seen[i] ^ written[i];
        current[i] = (current[i] & ~mine) | (written[i] & mine);
    }
}

std::vector<std::byte> merge_changes(
    const Archive& archive, ConstBytes current, ConstBytes seen, ConstBytes written)
{
    std::vector<std::byte> merged(current.begin(), current.end());
    std::size_t at = 0;
    const auto merge_up_to = [&](std::size_t end) {
        merge_unnamed(std::span(merged).subspan(at, end - at), seen.subspan(at, end - at),
            written.subspan(at, end - at));
    };
    // Fields must come by rising offset without overlapping, and archive.marks must be sorted for
    // the binary search.
    for (const Field& field : archive.fields) {
        merge_up_to(field.offset);
        if (std::ranges::binary_search(archive.marks, field.offset))
            merge_bits(field.in(std::span(merged)), field.in(seen), field.in(written));
        else if (!field.is_same(seen, written))
            field.copy(written, merged);
        at = field.offset + field.length;
    }
    merge_up_to(merged.size());
    return merged;
}

std::int32_t merged_counter(std::int32_t seen, std::int32_t written, std::int32_t current)
{
    // From 10, raised to 11 by the writer and to 14 by others, 14 stays; lowered to 8 by the
    // writer, it becomes 8.
    if (written == seen)
        return current;
    return written > seen ? std::max(written, current) : written;
}

}
