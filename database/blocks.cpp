/*
 * Walks a whole archive by asking the engine for one range after another and handing each reply's
 * records to `visit`, until the range is complete or a result fails.
 */
#include "database/blocks.h"

#include "database/engine_call.h"
#include "database/keys.h"
#include "database/range.h"

namespace database {

Result read_in_blocks(Code archive, const std::function<Result(std::span<const ConstBytes>)>& visit)
{
    const std::size_t length = find_archive(archive)->length;
    Range range {.archive = archive, .most = INT16_MAX};
    std::vector<std::byte> reply;
    std::vector<ConstBytes> records;
    for (;;) {
        const Result read = deliver(request_for(range), reply);
        if (!read.ok())
            return read;
        records.clear();
        ConstBytes rest = ConstBytes(reply).subspan(request::header_length);
        while (take_place(rest, range) && rest.size() >= length) {
            // Only a view into `reply`, which the next round fills anew: `visit` must copy what it
            // wants to keep.
            records.push_back(rest.first(length));
            rest = rest.subspan(length);
        }
        if (const Result visited = visit(records); !visited.ok() || read == range_is_complete)
            return visited;
    }
}

}
