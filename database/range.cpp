/*
 * Packs a piece of a walk into a request and unpacks it on the other side, and does the same for
 * the place that stands before each record of the reply. The client puts the last place it took
 * into its next Range, which is how a walk goes on from one request to the next.
 */
#include "database/range.h"

#include "database/keys.h"
#include "kt4/base/memory.h"

namespace database {

std::vector<std::byte> request_for(const Range& range)
{
    Header ask;
    ask.operation = static_cast<std::int32_t>(Ask::read_range);
    ask.archive = range.archive;
    ask.other = range.warehouse;
    ask.key = range.key;
    // The three texts travel as one, and two lengths tell them apart. With first "AB", last "ABC"
    // and after_key "ABBA" the data is "ABABCABBA", `value` is 2 and `option` 3; the rest is
    // after_key.
    ask.value = static_cast<std::int32_t>(range.first.size());
    ask.option = static_cast<std::int32_t>(range.last.size());
    ask.record = range.after_id;
    ask.entries = range.most;
    ask.masters = range.with_entries;
    return request_of(ask, key_bytes(range.first + range.last + range.after_key));
}

std::optional<Range> range_in(const Header& ask, std::string_view data)
{
    // Added in 64 bits, since two large lengths would overflow 32. Lengths that are negative or go
    // beyond the data give no range.
    if (ask.value < 0 || ask.option < 0 || std::int64_t {ask.value} + ask.option > std::ssize(data))
        return {};
    const auto first = static_cast<std::size_t>(ask.value);
    const auto last = static_cast<std::size_t>(ask.option);
    return Range {ask.archive, ask.other, ask.key, std::string(data.substr(0, first)),
        std::string(data.substr(first, last)), ask.record, std::string(data.substr(first + last)),
        ask.entries, ask.masters != 0};
}

// The record's id, the length of its key, the key.
static constexpr std::size_t place_length = 6;

void append_place(std::vector<std::byte>& reply, std::int32_t id, std::string_view key)
{
    std::byte place[place_length];
    store_little<std::int32_t>(place, id);
    // The length has 16 bits, so a key may have at most 65535 bytes.
    store_little<std::uint16_t>(place + 4, static_cast<std::uint16_t>(key.size()));
    reply.insert(reply.end(), std::begin(place), std::end(place));
    reply.insert(reply.end(), key_bytes(key).begin(), key_bytes(key).end());
}

bool take_place(ConstBytes& rest, Range& reached)
{
    if (rest.size() < place_length)
        return false;
    const std::size_t key_length = load_little<std::uint16_t>(rest.data() + 4);
    // Nothing is changed until the whole place is known to be there: after false, `rest` and
    // `reached` are as they were.
    if (rest.size() < place_length + key_length)
        return false;
    reached.after_id = load_little<std::int32_t>(rest.data());
    reached.after_key = text_at(rest, place_length, key_length);
    rest = rest.subspan(place_length + key_length);
    return true;
}

}
