/*
 * Serves scan requests from walks kept in this process and reads their records from the server a
 * block at a time. handle takes a request apart; open stores a range under a new number, by which
 * later requests name the walk. give_next hands out one record after another and has fetch fill
 * the block when it is used up or out of date. The range moves along with the records given, so a
 * fresh block goes on behind the last one.
 */
#include "database/network/walks.h"

#include "database/keys.h"

#include <algorithm>

namespace database {

static constexpr std::int32_t largest_block = 4096;

// So many records that a whole table comes at once.
static std::int32_t smallest_block(const Archive& archive)
{
    // Records of 100 bytes come 163 at a time (16384 / 100); of 2000 bytes only 8 would fit, so 16
    // are asked for.
    constexpr std::size_t bytes = 16 << 10, fewest_records = 16;
    return static_cast<std::int32_t>(std::max(bytes / archive.length, fewest_records));
}

Frame first_block(Code archive, int key, ConstBytes value)
{
    Range range {.archive = archive, .key = key, .most = smallest_block(*find_archive(archive))};
    range.first = range.last = text_at(value, 0, value.size());
    return request_for(range);
}

Walks::Walks(ServerConnection& connection, Copies& copies)
    : connection(connection)
    , copies(copies)
{
}

bool Walks::answer_to(const Header& ask)
{
    return is(ask, Ask::open_scan) || is(ask, Ask::scan_next) || is(ask, Ask::scan_locate)
        || is(ask, Ask::close_scan);
}

Result Walks::open(const Header& ask, std::string_view limits)
{
    const Archive* archive = find_archive(ask.archive);
    const auto first_length = static_cast<std::size_t>(ask.value);
    // A negative length becomes a huge one by the cast and is refused here as well.
    if (!archive || first_length > limits.size())
        return bad_argument;
    const int key = archive->keys.empty() ? 0 : ask.key;
    if (key != 0 && !has_key(*archive, key))
        return bad_argument;
    // Numbers stay above 0, so that as a result they can't be taken for a failure.
    last_walk = last_walk == INT32_MAX ? 1 : last_walk + 1;
    walks[last_walk] = {{ask.archive, ask.other, key, std::string(limits.substr(0, first_length)),
        std::string(limits.substr(first_length))}};
    return last_walk;
}

// Blocks grow while the archive stays as it is; a change makes the rest of one worthless.
Result Walks::fetch(OpenWalk& walk, bool with_entries)
{
    const Archive& archive = *find_archive(walk.range.archive);
    connection.catch_up();
    const bool is_valid = !walk.block.empty() && walk.version == connection.version_of(archive)
        && walk.range.with_entries == with_entries;
    if (is_valid && (walk.used < walk.block.size() || walk.is_complete))
        return 0;
    // 163 records grow to 652, 2608 and then 4096. When the old block can't be used, the size
    // starts small again.
    walk.range.most = is_valid ? std::min(4 * walk.range.most, largest_block) : smallest_block(archive);
    walk.range.with_entries = with_entries;
    const Frame request = request_for(walk.range);
    const Result read = is_valid ? connection.ask(request, walk.block) : copies.read(request, walk.block);
    // An empty block counts as invalid, so the next call asks again from the same place.
    if (!read.ok())
        walk.block.clear();
    walk.used = request::header_length;
    walk.version = connection.version_of(archive);
    walk.is_complete = read == range_is_complete;
    return read;
}

Result Walks::give_next(OpenWalk& walk, bool with_entry, Frame& reply)
{
    if (const Result fetched = fetch(walk, with_entry); !fetched.ok())
        return plain_reply(fetched, reply);
    ConstBytes rest = ConstBytes(walk.block).subspan(walk.used);
    const std::size_t length = find_archive(walk.range.archive)->length + (with_entry ? sizeof(KeyEntry) : 0);
    if (!take_place(rest, walk.range) || rest.size() < length)
        return plain_reply(code::end_of_walk, reply);
    // In a block of 1000 bytes with 900 left after the place, a record of 200 ends at 300.
    walk.used = walk.block.size() - rest.size() + length;
    Header answer;
    answer.record = walk.range.after_id;
    reply = request_of(answer, rest.first(length));
    return 0;
}

Result Walks::handle(ConstBytes request, Frame& reply)
{
    const Header ask = read_header(request);
    const std::string_view data = text_at(request, 0, request.size()).substr(request::header_length);
    if (is(ask, Ask::open_scan))
        return plain_reply(open(ask, data), reply);
    if (is(ask, Ask::close_scan))
        return plain_reply(walks.erase(ask.value) ? 0 : bad_argument, reply);
    const auto found = walks.find(ask.value);
    if (found == walks.end() || (is(ask, Ask::scan_locate) && found->second.range.key == 0))
        return plain_reply(bad_argument, reply);
    OpenWalk& walk = found->second;
    if (is(ask, Ask::scan_locate)) {
        if (!encode(key_of(*find_archive(walk.range.archive), walk.range.key), data))
            return plain_reply(code::end_of_walk, reply);
        // Only the start of the range changes; the upper limit stays. The new walk has an empty
        // block, so give_next has to fetch.
        walk = {
            {walk.range.archive, walk.range.warehouse, walk.range.key, std::string(data), walk.range.last}};
    }
    return give_next(walk, ask.key != 0, reply);
}

}
