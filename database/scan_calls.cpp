// Walks through an archive in the order of a key. A walk remembers only the last entry it gave: it goes on
// whatever happens to that record.
#include "database/calls.h"

namespace database {

static constexpr int largest_block = 256;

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

static void read_ahead(CompanyFile& file, Scan& scan)
{
    const std::int32_t changes = file.changes(scan.owned);
    if (changes == scan.changes && scan.used < scan.ahead.size())
        return;
    scan.next_block = changes == scan.changes ? std::min(scan.next_block * 2, largest_block) : 8;
    scan.changes = changes;
    scan.ahead = file.entries_after(scan.owned, scan.key, scan.last, scan.next_block);
    scan.used = 0;
}

std::int32_t scan_next(Call& call)
{
    Scan* scan = find_scan(call);
    if (!scan)
        return bad_argument;
    read_ahead(call.file, *scan);
    if (scan->used == scan->ahead.size())
        return code::end_of_walk;
    scan->last = std::move(scan->ahead[scan->used++]);
    call.answer.record = scan->last.id;
    if (call.ask.key != 0)
        append_entry(
            call, scan->owned, scan->key, scan->last, call.file.row_of(scan->owned, scan->key, scan->last));
    return call.file.read(scan->owned, scan->last.id, call.reply) ? 0 : code::archive_damaged;
}

std::int32_t scan_locate(Call& call)
{
    Scan* scan = find_scan(call);
    if (!scan)
        return bad_argument;
    scan->ahead.clear();
    scan->used = 0;
    const auto entry = call.file.first_from(scan->owned, scan->key, call.text());
    if (!entry)
        return code::end_of_walk;
    scan->last = *entry;
    call.answer.record = entry->id;
    return call.file.read(scan->owned, entry->id, call.reply) ? 0 : code::archive_damaged;
}

std::int32_t close_scan(Call& call)
{
    return call.session.scans.erase(call.ask.value) ? 0 : bad_argument;
}

}
