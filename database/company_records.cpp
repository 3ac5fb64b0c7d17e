// The records of a company file by their ids: read, counted and written.
#include "database/company_statements.h"

#include "kt4/base/memory.h"

#include <algorithm>
#include <utility>

namespace database {

// ---- Parts of a master that lie apart

// Who has that part; 0 = it lies in the record itself. The first company's do, so that who has only one pays
// nothing.
static std::int64_t owner_of(const OwnedArchive& owned, const Area& area)
{
    // The company lies above the low 16 bits and the warehouse in them: company 3 with warehouse 5
    // gives 196613, without a warehouse 196608. The statement copy_areas takes the number apart
    // again the same way.
    const std::int64_t company = std::int64_t {owned.company} << 16;
    if (area.of_warehouse)
        return owned.warehouse != 0 ? company | (owned.warehouse & 0xFFFF) : 0;
    // A company with records of its own (home not 0) shares them with nobody, so this kind of part
    // stays in the record. A warehouse's part lies apart even then.
    return owned.home == 0 && owned.company > 1 ? company : 0;
}

// The record as its reader sees it, until the next one is read. All else relies on its being as long as the
// archive says.
ConstBytes CompanyFile::image(const OwnedArchive& owned, std::int64_t place, ConstBytes stored)
{
    if (stored.size() != owned.archive->length)
        Kt2ExcLeave(code::archive_damaged, 0);
    for (const Area& area : owned.archive->areas) {
        const std::int64_t owner = owner_of(owned, area);
        if (owner == 0)
            continue;
        // The copy is made for the first part that lies apart; for later ones stored already
        // points into composed. With no such part the bytes go back as they came, uncopied.
        if (stored.data() != composed.data()) {
            composed.assign(stored.begin(), stored.end());
            stored = composed;
        }
        const auto part = std::span(composed).subspan(area.begin, area.length);
        std::ranges::fill(part, std::byte {});  // until its owner writes it
        Run run = sql->read_area.run(place, owner, std::int64_t {area.begin});
        if (!run.next())
            continue;
        const ConstBytes apart = summed_bytes(run, 0);
        // A part that was stored shorter than the area leaves zeros behind it, a longer one is
        // cut.
        std::ranges::copy(apart.first(std::min(apart.size(), part.size())), part.begin());
    }
    return stored;
}

// What lies apart goes to its owners. The rest, with the others' parts as they were, is mostly as it was.
void CompanyFile::store_parts(const OwnedArchive& owned, std::int64_t place, ConstBytes record)
{
    // Read before anything is written, since the record has to keep what others have in these
    // parts.
    std::vector<std::byte> stored;
    if (Run run = sql->read.run(place); run.next()) {
        const ConstBytes whole = summed_bytes(run, 0);
        stored.assign(whole.begin(), whole.end());
    }
    std::vector<std::byte> rest(record.begin(), record.end());
    for (const Area& area : owned.archive->areas) {
        const std::int64_t owner = owner_of(owned, area);
        if (owner == 0)
            continue;
        const ConstBytes apart = record.subspan(area.begin, area.length);
        sql->store_area(place, owner, std::int64_t {area.begin}, apart, sum_of(apart));
        const auto part = std::span(rest).subspan(area.begin, area.length);
        // Without an old record of the same length there is nothing of the others' to keep. The
        // part is zeroed then, so that this owner's values don't show up for those whose part is
        // in the record itself.
        if (stored.size() == rest.size())
            std::ranges::copy(std::span(stored).subspan(area.begin, area.length), part.begin());
        else
            std::ranges::fill(part, std::byte {});
    }
    // If company 2 has changed nothing but its own part, rest equals stored and the record isn't
    // written again. A new record differs from the empty stored and is written.
    if (rest != stored)
        sql->store(place, ConstBytes(rest), sum_of(rest));
}

// ---- Reading

bool CompanyFile::read(const OwnedArchive& owned, std::int32_t id, std::vector<std::byte>& out)
{
    Run run = sql->read.run(place_of(owned, id));
    if (!run.next())
        return false;
    const auto data = image(owned, place_of(owned, id), summed_bytes(run, 0));
    // Appended, so what out already holds stays. It must be a copy, because the next image may
    // overwrite composed.
    out.insert(out.end(), data.begin(), data.end());
    return true;
}

bool CompanyFile::exists(const OwnedArchive& owned, std::int32_t id)
{
    return sql->read.run(place_of(owned, id)).next();
}

bool CompanyFile::any_record(const OwnedArchive& owned, const std::function<bool(ConstBytes)>& fits)
{
    // The statement takes places above its first bound, so id 0 is not among them. The bytes
    // handed to fits last for that call alone.
    Run run = sql->read_ids_after.run(place_of(owned, 0), place_of(owned, INT32_MAX), INT32_MAX);
    while (run.next())
        if (fits(image(owned, run.number(0), summed_bytes(run, 1))))
            return true;
    return false;
}

static void note_codes(const Archive& archive, ConstBytes record, auto& codes)
{
    for (const Reference& reference : archive.references) {
        const Segment& code = code_of(*find_archive(reference.archive));
        const std::string_view text = text_at(record, reference.offset, code.length);
        if (!codes.contains(text))
            codes.emplace(text);
    }
}

// True means perhaps, as removing a record leaves its codes in the set. The set is made by one
// pass through the records at the first question, and store adds to it from then on. It is kept by
// company too, because image may show each company other bytes.
bool CompanyFile::may_name(const OwnedArchive& owned, std::string_view code)
{
    const std::pair place(part_of(owned), owned.company);
    if (!named.contains(place)) {
        if (is_being_changed(*owned.archive))
            return true;  // what that write has removed may come back
        decltype(named)::mapped_type codes;
        // The visitor reports no fit, so any_record goes on to the last record.
        any_record(
            owned, [&](ConstBytes record) { return note_codes(*owned.archive, record, codes), false; });
        named.emplace(place, std::move(codes));
    }
    return named[place].contains(code);
}

std::optional<std::vector<std::byte>> CompanyFile::record(const OwnedArchive& owned, std::int32_t id)
{
    std::vector<std::byte> data;
    if (!read(owned, id, data))
        return std::nullopt;
    return data;
}

// For ids that came from a key or a list. If the record is missing there, keys and records
// contradict each other, which is damage and not an ordinary miss as in record.
std::vector<std::byte> CompanyFile::listed_record(const OwnedArchive& owned, std::int32_t id)
{
    std::vector<std::byte> data;
    if (!read(owned, id, data))
        Kt2ExcLeave(code::archive_damaged, 0);
    return data;
}

// ---- How many records there are, and the last number given. Every write changes them, but the file learns
// them only when it closes. Until then it says how many there were up to that number (-2 for none, -3 for
// one …), so that a program that was cut off counts the new ones alone; or, once records went, -1: all have
// to be counted, which is done when somebody asks.

static constexpr std::int32_t none_before = -2;

CompanyFile::Tally& CompanyFile::tally(const OwnedArchive& owned)
{
    const std::int64_t part = part_of(owned);
    const auto known = tallies.find(part);
    return known != tallies.end() ? known->second : tallies.emplace(part, read_tally(owned)).first->second;
}

// A part without a row gets a fresh Tally, and a count of 0 or more is taken as it is. Otherwise
// the count is worked out from the records, or left at -1 for count to settle.
CompanyFile::Tally CompanyFile::read_tally(const OwnedArchive& owned)
{
    Tally tally;
    Run stored = sql->read_tally.run(part_of(owned));
    if (!stored.next())
        return tally;
    tally.count = static_cast<std::int32_t>(stored.number(0));
    tally.last_id = static_cast<std::int32_t>(stored.number(1));
    if (tally.count >= 0)
        return tally;
    tally.in_file = Tally::InFile::useless;
    if (tally.count <= none_before) {
        tally.in_file = Tally::InFile::lacks_new;
        // Stored -7 with last number 40 means 5 records up to 40. With two more above 40 the count
        // is -2 + 7 + 2 = 7.
        Run added = sql->count_ids.run(place_of(owned, tally.last_id), place_of(owned, INT32_MAX));
        tally.count
            = none_before - tally.count + (added.next() ? static_cast<std::int32_t>(added.number(0)) : 0);
    }
    // The mask takes the id out of the place. The stored number still wins when it is higher,
    // since the record that had it may be gone.
    Run highest = sql->highest_id.run(place_of(owned, 0), place_of(owned, INT32_MAX));
    if (highest.next())
        tally.last_id = std::max(tally.last_id, static_cast<std::int32_t>(highest.number(0) & INT32_MAX));
    return tally;
}

// To be called before count or last_id change: the row gets the old values, from which read_tally
// can find the new ones after a break. The row is written when its state gets worse, so a long
// series of additions writes it once.
CompanyFile::Tally& CompanyFile::tally_to_change(const OwnedArchive& owned, Tally::InFile after)
{
    Tally& now = tally(owned);
    // The first copy in a write stays, so forget returns to the state before that write. in_file
    // goes back with it and matches the row that the rollback restores.
    if (!writes.empty())
        writes.back().tallies_before.try_emplace(part_of(owned), now);
    // An unknown count can't be expressed as so many up to a number.
    if (now.count < 0)
        after = Tally::InFile::useless;
    // Relies on the order of the states: right, then lacks_new, then useless. With 5 records,
    // lacks_new stores -2 - 5 = -7.
    if (now.in_file < after) {
        now.in_file = after;
        sql->store_tally(part_of(owned),
            after == Tally::InFile::lacks_new ? none_before - now.count : to_be_counted, now.last_id);
    }
    return now;
}

// A count that nobody has asked for is still -1 and goes into the file like that. in_file isn't
// set back to right, so no record should be added or removed afterwards.
void CompanyFile::store_tallies()
{
    begin();
    for (const auto& [part, tally] : tallies)
        if (tally.in_file != Tally::InFile::right)
            sql->store_tally(part, tally.count, tally.last_id);
    commit();
}

std::int32_t CompanyFile::count(const OwnedArchive& owned)
{
    Tally& now = tally(owned);
    if (now.count < 0) {
        // With keys, the entries of the first key stand for the records, which holds as long as a
        // record has exactly one entry there. The result stays in the tally for the next question.
        Run count = owned.archive->keys.empty()
            ? sql->count_ids.run(place_of(owned, 0), place_of(owned, INT32_MAX))
            : sql->count_entries.run(part_of(owned, 1));
        now.count = count.next() ? static_cast<std::int32_t>(count.number(0)) : 0;
    }
    return now.count;
}

std::int32_t CompanyFile::last_id(const OwnedArchive& owned)
{
    return tally(owned).last_id;
}

std::int32_t CompanyFile::next_id(const OwnedArchive& owned)
{
    const std::int32_t last = last_id(owned);
    // The highest number has no successor: adding 1 to it would overflow.
    if (last < 0 || last == INT32_MAX)
        Kt2ExcLeave(code::archive_damaged, 0);
    return last + 1;
}

std::int32_t CompanyFile::changes(const OwnedArchive& owned)
{
    return change_counts[part_of(owned)];
}

std::int64_t CompanyFile::all_changes() const
{
    std::int64_t all = 0;
    for (const auto& [part, changes] : change_counts)
        all += changes;
    return all;
}

// ---- Writing

std::int32_t CompanyFile::add(const OwnedArchive& owned, std::int32_t id, std::vector<std::byte> record)
{
    if (id == 0)
        id = next_id(owned);
    // image refuses a record that is not exactly this long. A shorter one is filled up with zeros,
    // a longer one cut.
    record.resize(owned.archive->length);
    if (has_card_header(*owned.archive))
        store_little<std::int32_t>(record.data(), id);
    // Checked before the first write, so a refusal leaves tally, keys and records as they were.
    if (!keys_are_free(owned, id, record))
        Kt2ExcLeave(key_refusal(*owned.archive), 0);
    // read_tally counts afresh just the ids above the stored number. After 40, adding 41 fits
    // that; adding 12 would be missed, so the stored count becomes useless.
    const bool is_last = id > last_id(owned);
    Tally& now = tally_to_change(owned, is_last ? Tally::InFile::lacks_new : Tally::InFile::useless);
    // Adds 1 if the count is known; an unknown one stays -1.
    now.count += now.count >= 0;
    now.last_id = std::max(now.last_id, id);
    add_entries(owned, id, record);
    store(owned, id, record);
    return id;
}

// Touches neither keys nor tally; add and rewrite see to those.
void CompanyFile::store(const OwnedArchive& owned, std::int32_t id, ConstBytes record)
{
    const std::int64_t place = place_of(owned, id);
    if (owned.archive->areas.empty())
        sql->store(place, record, sum_of(record));
    else
        store_parts(owned, place, record);
    for (auto& [of, codes] : named)
        if (of.first == part_of(owned))
            note_codes(*owned.archive, record, codes);
    note_change(part_of(owned));
}

// The old record must be the one its entries were made from, or they won't be found for removal.
// Every changed key is checked before the first entry is touched.
void CompanyFile::rewrite(const OwnedArchive& owned, std::int32_t id, ConstBytes old, ConstBytes record)
{
    struct Move {
        int key;
        Entry from;
        Entry to;
    };
    std::vector<Move> moves;
    each_entry(*owned.archive, [&](int number, const Key& key, int side) {
        const std::string from = native_key(key, old, side);
        const std::string to = native_key(key, record, side);
        if (from == to)
            return;
        moves.push_back({number, {encode_whole(key, from), id}, {encode_whole(key, to), id}});
        if (!key.repeats && is_taken(owned, number, moves.back().to))
            Kt2ExcLeave(key_refusal(*owned.archive), 0);
    });
    for (const Move& move : moves) {
        remove_entry(owned, move.key, move.from);
        add_entry(owned, move.key, move.to);
    }
    store(owned, id, record);
}

void CompanyFile::remove(const OwnedArchive& owned, std::span<const std::int32_t> ids,
    const std::function<void(std::int32_t, ConstBytes)>& gone)
{
    // Collected from the records while these still exist. gone is also called in this first pass,
    // when nothing has been deleted yet.
    std::vector<std::pair<int, Entry>> entries;  // by key
    for (const std::int32_t id : ids) {
        const auto old = record(owned, id);
        if (!old)
            Kt2ExcLeave(code::write_refused, 0);
        each_entry(*owned.archive, [&](int number, const Key& key, int side) {
            entries.emplace_back(number, Entry {encode_whole(key, native_key(key, *old, side)), id});
        });
        if (gone)
            gone(id, *old);
    }
    // In order of key and entry, so that the deletions run along each index instead of jumping
    // about.
    std::ranges::sort(entries);
    for (const auto& [number, entry] : entries)
        remove_entry(owned, number, entry);
    for (const std::int32_t id : ids) {
        sql->remove(place_of(owned, id));
        // Deletes the parts of all owners at this place, not just this company's.
        if (!owned.archive->areas.empty())
            sql->remove_areas(place_of(owned, id));
        Tally& now = tally_to_change(owned, Tally::InFile::useless);
        now.count -= now.count >= 0;
        // If the row was useless already, tally_to_change didn't write it, and it may hold an
        // older number. Without this, read_tally could later come up with a lower last number.
        if (id == now.last_id)
            keep_last_id(owned, id);
        note_change(part_of(owned));
    }
}

// A number is never given again, though no record that is left has it.
void CompanyFile::keep_last_id(const OwnedArchive& owned, std::int32_t id)
{
    tally_to_change(owned, Tally::InFile::useless).last_id = id;
    sql->store_tally(part_of(owned), to_be_counted, id);
}

// Gives the company its own copy of a shared archive, under the same ids. False if it has one,
// which shows in a last number other than 0.
bool CompanyFile::separate(const Archive& archive, std::int32_t company)
{
    const OwnedArchive shared {&archive, 0, company};
    const OwnedArchive own {&archive, company, company};
    if (last_id(own) != 0)
        return false;
    // Fetches one entry at a time and goes on after it, so no list is being read while add writes.
    for (Entry last = before({});;) {
        const auto next = entries_after(shared, by_id, last, 1);
        if (next.empty())
            break;
        last = next[0];
        // Read as this company sees it, so its parts that lay apart end up inside its own record,
        // where owner_of expects them from now on.
        add(own, last.id, listed_record(shared, last.id));
    }
    // The highest shared number may belong to a removed record; the copy must not give it out
    // either.
    keep_last_id(own, last_id(shared));
    // Warehouse parts stay apart and are copied as rows. Adding company << 32 to a shared place,
    // whose home is 0, gives the place of the same id in the copy.
    sql->copy_areas(std::int64_t {company} << 32, place_of(shared, 0), place_of(shared, INT32_MAX),
        std::int64_t {company});
    return true;
}

void CompanyFile::drop_copy(const Archive& archive, std::int32_t company)
{
    const OwnedArchive own {&archive, company, company};
    std::vector<std::int32_t> ids;
    // The ids are gathered first, because remove changes the very entries they come from.
    for (const Entry& entry : entries_after(own, by_id, before({}), count(own)))
        ids.push_back(entry.id);
    remove(own, ids);
    // With the last number back at 0, separate will make a copy again.
    keep_last_id(own, 0);
}

}
