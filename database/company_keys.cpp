// The keys of a company file: its records in every order, and the searches in them.
#include "database/company_statements.h"

#include <sqlite3.h>

#include <algorithm>
#include <utility>

namespace database {

// Looks at two entries because the first may belong to the record itself. As they start from id
// -1, they are the first two with this key, so if ids 7 and 9 share it, a check for 7 still meets
// 9.
bool CompanyFile::is_taken(const OwnedArchive& owned, int key, const Entry& entry)
{
    return std::ranges::any_of(entries_after(owned, key, before(entry.key), 2),
        [&](const Entry& other) { return other.key == entry.key && other.id != entry.id; });
}

// A key made of the number at the very start of the record and nothing else. A number that nobody
// else has settles such a key without a look into the table.
static bool is_number_key(const Key& key)
{
    return key.segments.size() == 1 && key.segments[0].kind == SegmentKind::number
        && key.segments[0].offset == 0;
}

bool CompanyFile::keys_are_free(const OwnedArchive& owned, std::int32_t id, ConstBytes record)
{
    // An id above the last one, or the 0 of a record still to be numbered, can't collide in the
    // key of numbers, so that look-up is saved. In archives without a card header the key is
    // looked up like the others.
    const bool has_new_number
        = has_card_header(*owned.archive) && (id == 0 || id > last_id(owned));  // nobody else's
    int number = 0;
    // The counter goes up before the exceptions are tested, as keys that are skipped have a number
    // too; key numbers start at 1. The first taken key ends the walk.
    return std::ranges::all_of(owned.archive->keys, [&](const Key& key) {
        ++number;
        return key.repeats || key.segments.empty() || (has_new_number && is_number_key(key))
            || !is_taken(owned, number, {encode_whole(key, native_key(key, record)), id});
    });
}

// remake_keys() also lists this code for a record whose key repeats the one before it.
std::int32_t key_refusal(const Archive& archive)
{
    return code_text(archive.code).starts_with("TB") ? code::table_key_present : code::key_present;
}

// The table comes first, then the marks, if the rows of this key were ever asked for. Without
// marks there is nothing to keep up: order() counts the table as it is then.
void CompanyFile::add_entry(const OwnedArchive& owned, int key, const Entry& entry)
{
    const std::int64_t part = part_of(owned, key);
    sql->add_entry(part, entry.key, entry.id);
    const auto known = orders.find(part);
    if (known == orders.end())
        return;
    note_change({OrderChange::Kind::added, part, entry});
    // A true answer means that the stretch behind one mark has grown long enough to be divided.
    if (!known->second.added(entry))
        return;
    // The entry that becomes the new mark is looked up in the table, which already holds the added
    // one, so the steps from the old mark include it. If there are too few entries, the stretch
    // stays whole.
    const Entry mark = known->second.of(entry).mark;
    if (const auto middle = entry_at(part, mark, Order::spacing))
        known->second.split(entry, *middle, Order::spacing);
}

void CompanyFile::add_entries(const OwnedArchive& owned, std::int32_t id, ConstBytes record)
{
    each_entry(*owned.archive, [&](int number, const Key& key, int side) {
        add_entry(owned, number, {encode_whole(key, native_key(key, record, side)), id});
    });
}

void CompanyFile::remove_entry(const OwnedArchive& owned, int key, const Entry& entry)
{
    const std::int64_t part = part_of(owned, key);
    sql->remove_entry(part, entry.key, entry.id);
    if (const auto known = orders.find(part); known != orders.end()) {
        note_change({OrderChange::Kind::removed, part, entry});
        known->second.removed(entry);
    }
}

// Reads the records once in the order of ids and gathers the entries of all keys in memory, then
// replaces the keys one after another. The faults list damaged records first, then repeated keys;
// those entries are stored nevertheless.
std::vector<KeyFault> CompanyFile::remake_keys(
    const OwnedArchive& owned, const std::function<void()>& one_done)
{
    const Archive& archive = *owned.archive;
    std::vector<KeyFault> faults;
    // Slot 0 stays empty, so that a key's number is its index.
    std::vector<std::vector<Entry>> remade(archive.keys.size() + 1);
    Statement records(connection.get(),
        "SELECT place, data, sum FROM record WHERE place > ? AND place <= ? ORDER BY place");
    for (Run run = records.run(place_of(owned, 0), place_of(owned, INT32_MAX)); run.next(); one_done()) {
        const auto id = static_cast<std::int32_t>(run.number(0) & INT32_MAX);
        const ConstBytes record = run.bytes(1);
        // The keys of a damaged record can't be trusted to be made from its bytes, so it adds no
        // entries here; its old ones are fetched below. one_done() is still called for it.
        if (record.size() != archive.length || !is_whole(record, run.number(2))) {
            faults.push_back({id, code::archive_damaged});
            continue;
        }
        each_entry(archive, [&](int number, const Key& key, int side) {
            remade[static_cast<std::size_t>(number)].push_back(
                {encode_whole(key, native_key(key, record, side)), id});
        });
    }
    // Taken before repeated keys join the list: just this first part is sorted by id, as the
    // binary search needs.
    const std::size_t damaged = faults.size();
    for (std::size_t number = 1; number < remade.size(); ++number) {
        const std::int64_t part = part_of(owned, static_cast<int>(number));
        std::vector<Entry>& entries = remade[number];
        // Must run before the deletion below, since the old entries of damaged records exist
        // nowhere else. With no damage, the old key isn't read at all.
        for (Run run = sql->whole_key.run(part); damaged != 0 && run.next();)
            if (std::ranges::binary_search(std::span(faults).first(damaged),
                    static_cast<std::int32_t>(run.number(1)), {}, &KeyFault::record))
                entries.push_back({run.text(0), static_cast<std::int32_t>(run.number(1))});
        // Sorting puts equal keys side by side, so comparing with the neighbour before is enough
        // to find repeats. Of three equal ones, the second and third are reported.
        std::ranges::sort(entries);
        Statement(connection.get(), "DELETE FROM entry WHERE part = ?")(part);
        for (std::size_t i = 0; i < entries.size(); ++i) {
            sql->add_entry(part, entries[i].key, entries[i].id);
            if (!archive.keys[number - 1].repeats && i > 0 && entries[i].key == entries[i - 1].key)
                faults.push_back({entries[i].id, key_refusal(archive)});
        }
        // The marks were counted from the old entries; order() makes new ones when a row is next
        // asked for.
        orders.erase(part);
    }
    // The number of records is left to be counted again, while the last id in the tally stays as
    // it was.
    tally_to_change(owned, Tally::InFile::useless).count = to_be_counted;
    note_change(part_of(owned));
    return faults;
}

// ---- Searches

Order& CompanyFile::order(const OwnedArchive& owned, int key)
{
    const std::int64_t part = part_of(owned, key);
    if (const auto known = orders.find(part); known != orders.end())
        return known->second;
    Order marks;
    Run run = sql->whole_key.run(part);
    while (run.next())
        marks.append({run.text(0), static_cast<std::int32_t>(run.number(1))});
    // Noted like an added entry, since marks counted inside an open write include what that write
    // has put in the table.
    note_change({OrderChange::Kind::counted, part, {}});
    return orders.emplace(part, std::move(marks)).first->second;
}

// The entry that follows a mark by so many steps; 0 is the first at or after it.
std::optional<Entry> CompanyFile::entry_at(std::int64_t part, const Entry& mark, std::int32_t further)
{
    // The statement starts after the given entry, so one is taken from the id to let the mark
    // itself count as step 0. A mark whose entry was removed still serves as a starting point.
    Run run = sql->entries_after.run(part, mark.key, mark.id - 1, 1, further);
    if (!run.next())
        return std::nullopt;
    return Entry {run.text(0), static_cast<std::int32_t>(run.number(1))};
}

std::vector<Entry> CompanyFile::entries_after(
    const OwnedArchive& owned, int key, const Entry& last, int count)
{
    std::vector<Entry> entries;
    entries.reserve(static_cast<std::size_t>(count));
    // In the order of ids the entries have empty keys, and the key of `last` is ignored. The id -1
    // from before() is raised to 0, so that the walk begins at the archive's first place.
    if (key == by_id) {
        Run run
            = sql->ids_after.run(place_of(owned, std::max(last.id, 0)), place_of(owned, INT32_MAX), count, 0);
        while (run.next())
            entries.push_back({{}, static_cast<std::int32_t>(run.number(0))});
        return entries;
    }
    Run run = sql->entries_after.run(part_of(owned, key), last.key, last.id, count, 0);
    while (run.next())
        entries.push_back({run.text(0), static_cast<std::int32_t>(run.number(1))});
    return entries;
}

std::vector<Entry> CompanyFile::entries_before(
    const OwnedArchive& owned, int key, const Entry& next, int count)
{
    std::vector<Entry> entries;
    Run run = sql->entries_before.run(part_of(owned, key), next.key, next.id, count);
    while (run.next())
        entries.push_back({run.text(0), static_cast<std::int32_t>(run.number(1))});
    return entries;
}

// When the search carries a native value, the encoded beginning isn't enough to decide, and the
// record is read to compare its own bytes. An entry without a record doesn't match.
bool CompanyFile::matches(const OwnedArchive& owned, const Key& key, const Entry& entry, const Search& search)
{
    if (search.native.empty())
        return true;
    const auto data = record(owned, entry.id);
    return data && begins_with(native_key(key, *data), search.native);
}

void CompanyFile::read_after(const OwnedArchive& owned, int key, const Entry& last, int count, Page& page)
{
    page.clear();
    if (key == by_id) {
        Run run = sql->read_ids_after.run(
            place_of(owned, std::max(last.id, 0)), place_of(owned, INT32_MAX), count);
        while (run.next()) {
            const std::int64_t place = run.number(0);
            page.append(static_cast<std::int32_t>(place), {}, image(owned, place, summed_bytes(run, 1)));
        }
        return;
    }
    fill(page, owned, sql->read_after.run(place_of(owned, 0), part_of(owned, key), last.key, last.id, count));
}

// Both bounds are compared as stored, so callers pass encoded keys, not native values. No count
// limits the page.
void CompanyFile::read_between(
    const OwnedArchive& owned, int key, std::string_view from, std::string_view end, Page& page)
{
    page.clear();
    fill(page, owned, sql->read_between.run(place_of(owned, 0), part_of(owned, key), from, end));
}

// Expects the id, the key and then the record with its sum as columns. It appends, so callers
// clear the page first.
void CompanyFile::fill(Page& page, const OwnedArchive& owned, Run run)
{
    while (run.next())
        page.append(static_cast<std::int32_t>(run.number(0)), run.bytes(1),
            image(owned, place_of(owned, run.number(0)), summed_bytes(run, 2)));
}

const Page* CompanyFile::find(
    const OwnedArchive& owned, int key, std::string_view native, const std::function<bool(ConstBytes)>& fits)
{
    // A condition can't be compared with an earlier one, so these searches aren't remembered. They
    // share `found` with locate(), and the next such call overwrites the page.
    if (fits)
        return search_for(owned, key, native, fits, found) ? &found : nullptr;
    const std::int64_t changes = sqlite3_total_changes64(connection.get());
    // SQLite counts the rows that this connection has changed. A single changed row, in whatever
    // archive, discards all remembered answers.
    if (std::exchange(answered_after, changes) != changes)
        for (Answer& answer : answers)
            answer.key = no_key;
    auto answer = std::ranges::find_if(answers, [&](const Answer& known) {
        return known.key == key && known.native == native && known.owned == owned;
    });
    if (answer == answers.end()) {
        // Slots are reused in turn: with 16 of them, the seventeenth new search takes the first
        // again. That nothing was found is remembered as well.
        answer = answers.begin() + oldest_answer++ % answers.size();
        answer->key = no_key;  // should the search leave
        answer->is_there = search_for(owned, key, native, {}, answer->page);
        answer->owned = owned;
        answer->native = native;
        answer->key = key;
    }
    return answer->is_there ? &answer->page : nullptr;
}

// Walks the entries one record at a time from the first possible key, and stops once a key no
// longer begins with the encoded value. A value that can't be encoded finds nothing.
bool CompanyFile::search_for(const OwnedArchive& owned, int key, std::string_view native,
    const std::function<bool(ConstBytes)>& fits, Page& page)
{
    const Key& order = key_of(*owned.archive, key);
    const auto search = encode(order, native);
    if (!search)
        return false;
    Entry last = before(search->from);
    for (;;) {
        read_after(owned, key, last, 1, page);
        if (page.size() == 0 || !page.key(0).starts_with(search->from))
            return false;
        const bool has_value
            = search->native.empty() || begins_with(native_key(order, page.record(0)), search->native);
        if (has_value && (!fits || fits(page.record(0))))
            return true;
        last = page.entry(0);
    }
}

// Unlike find(), it doesn't ask whether the key begins with the value, so the record may lie
// beyond it.
const Page* CompanyFile::locate(const OwnedArchive& owned, int key, std::string_view native)
{
    const auto search = encode(key_of(*owned.archive, key), native);
    if (!search)
        return nullptr;
    read_after(owned, key, before(search->from), 1, found);
    return found.size() > 0 ? &found : nullptr;
}

std::optional<Entry> CompanyFile::nth(const OwnedArchive& owned, int key, std::int32_t row)
{
    // Row 0 would otherwise ask for a step of -1.
    if (row < 1)
        return std::nullopt;
    if (key == by_id) {
        Run run = sql->ids_after.run(place_of(owned, 0), place_of(owned, INT32_MAX), 1, row - 1);
        return run.next() ? std::optional(Entry {{}, static_cast<std::int32_t>(run.number(0))})
                          : std::nullopt;
    }
    const Order& marks = order(owned, key);
    if (row > marks.total())
        return std::nullopt;
    // If row 300 falls behind a mark with 256 entries before it, 300 - 1 - 256 = 43 steps lead
    // from the mark to the entry, instead of 299 from the start.
    const Order::Place place = marks.of_row(row);
    return entry_at(part_of(owned, key), place.mark, row - 1 - place.before);
}

// The reverse of nth(): the entries before the nearest mark are known, and just those from the
// mark to the entry are counted in the table. With 256 before the mark and 44 counted, the row is
// 300.
std::int32_t CompanyFile::row_of(const OwnedArchive& owned, int key, const Entry& entry)
{
    if (key == by_id) {
        Run run = sql->count_ids.run(place_of(owned, 0), place_of(owned, entry.id));
        return run.next() ? static_cast<std::int32_t>(run.number(0)) : 0;
    }
    const Order& marks = order(owned, key);
    // Without entries there is no mark to count from.
    if (marks.total() == 0)
        return 0;
    const Order::Place place = marks.of(entry);
    Run run = sql->count_between.run(part_of(owned, key), place.mark.key, place.mark.id, entry.key, entry.id);
    return run.next() ? place.before + static_cast<std::int32_t>(run.number(0)) : 0;
}

}
