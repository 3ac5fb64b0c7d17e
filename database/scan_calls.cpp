// Walks through an archive in the order of a key. A walk remembers only the last entry it gave: it goes on
// whatever happens to that record.
#include "database/calls.h"
#include "database/range.h"

#include <algorithm>

namespace database {

// Null stands for a number that this session never gave or has closed. The pointer leads into the
// session's map and holds until that scan is erased, whatever other scans are added.
static OpenScan* find_scan(Call& call)
{
    const auto found = call.session.scans.find(call.ask.value);
    return found == call.session.scans.end() ? nullptr : &found->second;
}

// An empty last value leaves the scan without limit, so it runs to the end of the key. Walks by id
// ignore both values.
OpenScan scan_of(const OwnedArchive& owned, int key, std::string_view first, std::string_view last)
{
    OpenScan scan {owned, key, before({})};
    if (key == by_id)
        return scan;
    const Key& order = key_of(*owned.archive, key);
    const auto from = encode(order, first);
    if (!last.empty())
        scan.limit = encode(order, last);
    // A value that can't be encoded for this key ends the request here, before any scan is stored
    // in the session.
    if (!from || (!last.empty() && !scan.limit))
        Kt2ExcLeave(bad_argument, 0);
    // The start is kept as if it were the last entry given, so read_ahead needs no special case
    // for the first page.
    scan.last = before(from->from);
    return scan;
}

// The data are the first value of the key, as long as the request says, and the last.
std::int32_t open_scan(Call& call)
{
    constexpr std::size_t most_scans = 200;
    const Archive& archive = *call.owned.archive;
    const bool unordered = archive.keys.empty() || call.ask.key == by_id;
    const auto first_length = static_cast<std::size_t>(call.ask.value);
    // A negative length becomes a huge unsigned number and fails this comparison too, so the
    // substr calls below stay within the text.
    if ((!unordered && !has_key(archive, call.ask.key)) || first_length > call.data.size())
        return bad_argument;
    if (call.session.scans.size() >= most_scans || call.session.last_scan == INT32_MAX)
        return table_full;
    // The counter moves on only after the scan is stored: when scan_of leaves, no number is used
    // up.
    call.session.scans.emplace(call.session.last_scan + 1,
        scan_of(call.owned, unordered ? by_id : call.ask.key, call.text().substr(0, first_length),
            call.text().substr(first_length)));
    return ++call.session.last_scan;
}

// Records are read ahead more and more, until the archive changes: then what was read is worthless.
static void read_ahead(CompanyFile& file, OpenScan& scan)
{
    constexpr int bytes_ahead = 256 * 1024;
    const std::int32_t changes = file.changes(scan.owned);
    if (changes == scan.changes && scan.used < scan.ahead.size())
        return;
    // The place must be saved before the page is overwritten. With nothing used yet, last already
    // holds it.
    if (scan.used > 0)
        scan.last = scan.ahead.entry(scan.used - 1);
    // For records of 1000 bytes most is 262144 / 1000 + 1 = 263, so pages grow 1, 4, 16, 64, 256,
    // 263. The 1 added keeps it above zero for very long records.
    const int most = bytes_ahead / scan.owned.archive->length + 1;
    scan.next_page = changes == scan.changes ? std::min(scan.next_page * 4, most) : 1;
    scan.changes = changes;
    scan.used = 0;
    file.read_after(scan.owned, scan.key, scan.last, scan.next_page, scan.ahead);
}

// Answers a place in scan.ahead, good only until the next step, which may refill the page.
std::optional<std::size_t> step(CompanyFile& file, OpenScan& scan)
{
    for (;;) {
        read_ahead(file, scan);
        if (scan.used == scan.ahead.size())
            return {};
        const std::size_t next = scan.used;
        // Only as many characters as the limit has are compared, so a longer key that begins with
        // it counts as equal and still belongs to the walk.
        const int beyond
            = scan.limit ? scan.ahead.key(next).compare(0, scan.limit->from.size(), scan.limit->from) : -1;
        // The entry isn't marked as used, so asking again ends here again.
        if (beyond > 0)
            return {};
        ++scan.used;
        // At the limit the native value must begin alike as well. An entry that fails is skipped
        // and doesn't end the walk, since a later one may still fit.
        if (beyond < 0 || scan.limit->native.empty()
            || begins_with(native_key(key_of(*scan.owned.archive, scan.key), scan.ahead.record(next)),
                scan.limit->native))
            return next;
    }
}

static std::int32_t give_next(Call& call, OpenScan& scan)
{
    const auto place = step(call.file, scan);
    if (!place)
        return code::end_of_walk;
    const std::size_t next = *place;
    call.answer.record = scan.ahead.id(next);
    if (call.ask.key != 0) {
        const Entry entry = scan.ahead.entry(next);
        append_entry(call, scan.owned, scan.key, entry, call.file.row_of(scan.owned, scan.key, entry));
    }
    call.append(scan.ahead.record(next));
    return 0;
}

std::int32_t scan_next(Call& call)
{
    OpenScan* scan = find_scan(call);
    return scan ? give_next(call, *scan) : bad_argument;
}

std::int32_t scan_locate(Call& call)
{
    OpenScan* scan = find_scan(call);
    if (!scan || scan->key == by_id)
        return bad_argument;
    // When the text can't be encoded, the walk keeps its old place.
    const auto search = encode(key_of(*scan->owned.archive, scan->key), call.text());
    if (!search)
        return code::end_of_walk;
    // All three belong together: an old count of used entries would make read_ahead put the old
    // place back into last, and a page left full would be given out as it is.
    scan->last = before(search->from);
    scan->ahead.clear();
    scan->used = 0;
    return give_next(call, *scan);
}

// A piece of a walk whose place the client keeps: see Range.
std::int32_t read_range(Call& call)
{
    constexpr std::size_t longest_reply = 256 * 1024;
    const auto range = range_in(call.ask, call.text());
    if (!range || (range->key != by_id && !has_key(*call.owned.archive, range->key)))
        return bad_argument;
    OpenScan scan = scan_of(call.owned, range->key, range->first, range->last);
    if (range->after_id != 0)
        scan.last = {range->after_key, range->after_id};
    // The size is tested before each record, so the last one may exceed it. Answering 0 means that
    // more may follow: a range that ends exactly at the count is reported complete by the next
    // request.
    for (std::int32_t count = 0; count < range->most && call.reply.size() < longest_reply; ++count) {
        const auto place = step(call.file, scan);
        if (!place)
            return range_is_complete;
        const Entry entry = scan.ahead.entry(*place);
        append_place(call.reply, entry.id, entry.key);
        if (range->with_entries)
            append_entry(call, scan.owned, scan.key, entry, call.file.row_of(scan.owned, scan.key, entry));
        call.append(scan.ahead.record(*place));
    }
    return 0;
}

std::int32_t close_scan(Call& call)
{
    return call.session.scans.erase(call.ask.value) ? 0 : bad_argument;
}

}
