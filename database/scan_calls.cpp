// Walks through an archive in the order of a key. A walk remembers only the last entry it gave: it goes on
// whatever happens to that record.
#include "database/calls.h"

#include <algorithm>

namespace database {

static Scan* find_scan(Call& call)
{
    const auto found = call.session.scans.find(call.ask.value);
    return found == call.session.scans.end() ? nullptr : &found->second;
}

std::int32_t open_scan(Call& call)
{
    const Archive& archive = *call.owned.archive;
    const bool unordered = archive.keys.empty() || call.ask.key == by_id;
    if (!unordered && !has_key(archive, call.ask.key))
        return bad_argument;
    const std::int32_t id = ++call.session.last_scan;
    Scan& scan = call.session.scans[id];
    scan.owned = call.owned;
    scan.key = unordered ? by_id : call.ask.key;
    scan.last = before({});
    return id;
}

// Records are read ahead more and more, until the archive changes: then what was read is worthless.
static void read_ahead(CompanyFile& file, Scan& scan)
{
    constexpr int bytes_ahead = 256 * 1024;
    const std::int32_t changes = file.changes(scan.owned);
    if (changes == scan.changes && scan.used < scan.ahead.size())
        return;
    if (scan.used > 0)
        scan.last = scan.ahead.entry(scan.used - 1);
    const int most = bytes_ahead / scan.owned.archive->length + 1;
    scan.next_page = changes == scan.changes ? std::min(scan.next_page * 4, most) : 1;
    scan.changes = changes;
    scan.used = 0;
    file.read_after(scan.owned, scan.key, scan.last, scan.next_page, scan.ahead);
}

static std::int32_t give_next(Call& call, Scan& scan)
{
    read_ahead(call.file, scan);
    if (scan.used == scan.ahead.size())
        return code::end_of_walk;
    const std::size_t next = scan.used++;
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
    Scan* scan = find_scan(call);
    return scan ? give_next(call, *scan) : bad_argument;
}

std::int32_t scan_locate(Call& call)
{
    Scan* scan = find_scan(call);
    if (!scan || scan->key == by_id)
        return bad_argument;
    const auto search = encode(key_of(*scan->owned.archive, scan->key), call.text());
    if (!search)
        return code::end_of_walk;
    scan->last = before(search->from);
    scan->ahead.clear();
    scan->used = 0;
    return give_next(call, *scan);
}

std::int32_t close_scan(Call& call)
{
    return call.session.scans.erase(call.ask.value) ? 0 : bad_argument;
}

}
