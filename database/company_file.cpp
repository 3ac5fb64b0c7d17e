#include "database/company_file.h"

#include "database/client.h"
#include "database/password_check.h"
#include "database/program.h"
#include "database/record_sum.h"
#include "kt4/base/memory.h"

#include <sqlite3.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cstdio>
#include <filesystem>
#include <utility>

namespace database {

static constexpr std::int64_t application = 0x4E4F5256;
static constexpr std::int64_t schema_version = 5;

static constexpr const char* first_schema = R"(
    PRAGMA page_size = 8192;
    PRAGMA journal_mode = WAL;
    BEGIN;
    CREATE TABLE record (place INTEGER PRIMARY KEY, data BLOB NOT NULL);
    CREATE TABLE entry (part INTEGER, key BLOB, id INTEGER, PRIMARY KEY (part, key, id)) WITHOUT ROWID;
    CREATE TABLE tally (part INTEGER PRIMARY KEY, count INTEGER NOT NULL, last INTEGER NOT NULL);
    CREATE TABLE password (user INTEGER PRIMARY KEY, hash TEXT NOT NULL);
    CREATE TABLE setting (name TEXT PRIMARY KEY, value INTEGER NOT NULL) WITHOUT ROWID;
    CREATE TABLE layout (archive INTEGER PRIMARY KEY, mark INTEGER NOT NULL);
    PRAGMA application_id = 0x4E4F5256;
    PRAGMA user_version = 1;
    COMMIT;
)";

// A part of a record that lies apart from it, as its owner has it: the company, times 65536, and the
// warehouse. Since then a tally whose count is below 0 has to be counted.
static constexpr const char* second_schema = R"(
    CREATE TABLE area (place INTEGER, owner INTEGER, begin INTEGER, data BLOB NOT NULL,
        PRIMARY KEY (place, owner, begin)) WITHOUT ROWID;
    PRAGMA user_version = 2;
)";

// Its data lies beside the key since then: within it, each search read that of a dozen neighbours.
static constexpr const char* third_schema = R"(
    ALTER TABLE area RENAME TO area_by_key;
    CREATE TABLE area (place INTEGER, owner INTEGER, begin INTEGER, data BLOB NOT NULL, UNIQUE (place, owner, begin));
    INSERT INTO area SELECT place, owner, begin, data FROM area_by_key;
    DROP TABLE area_by_key;
    PRAGMA user_version = 3;
)";

// Since then each record has a sum of its bytes. Those that were written before have none, until they change.
static constexpr const char* fourth_schema = R"(
    ALTER TABLE record ADD COLUMN sum INTEGER;
    ALTER TABLE area ADD COLUMN sum INTEGER;
    PRAGMA user_version = 4;
)";

// Since then cards wait in the file until they leave for another installation, and those that have come from
// one are known by their marks.
static constexpr const char* fifth_schema = R"(
    CREATE TABLE IF NOT EXISTS leaving (place INTEGER PRIMARY KEY, part INTEGER NOT NULL, card INTEGER NOT NULL,
        text BLOB NOT NULL);
    CREATE TABLE IF NOT EXISTS arrived (part INTEGER, card INTEGER, mark TEXT NOT NULL, PRIMARY KEY (part, card))
        WITHOUT ROWID;
    CREATE INDEX IF NOT EXISTS arrived_by_mark ON arrived (part, mark);
    PRAGMA user_version = 5;
)";

struct CompanyFile::Statements {
    sqlite3* connection;
    Statement read {connection, "SELECT data, sum FROM record WHERE place = ?"};
    Statement store {connection, "REPLACE INTO record (place, data, sum) VALUES (?, ?, ?)"};
    Statement remove {connection, "DELETE FROM record WHERE place = ?"};
    Statement ids_after {connection,
        "SELECT place FROM record WHERE place > ? AND place <= ? ORDER BY place LIMIT ? OFFSET ?"};
    Statement count_ids {connection, "SELECT count(*) FROM record WHERE place > ? AND place <= ?"};
    Statement add_entry {connection, "INSERT INTO entry (part, key, id) VALUES (?, ?, ?)"};
    Statement remove_entry {connection, "DELETE FROM entry WHERE part = ? AND key = ? AND id = ?"};
    Statement entries_after {connection,
        "SELECT key, id FROM entry WHERE part = ? AND (key, id) > (?, ?) ORDER BY key, id LIMIT ? OFFSET ?"};
    Statement entries_before {connection,
        "SELECT key, id FROM entry WHERE part = ? AND (key, id) < (?, ?) ORDER BY key DESC, id DESC LIMIT ?"};
    Statement read_after {connection,
        "SELECT entry.id, entry.key, record.data, record.sum FROM entry LEFT JOIN record ON record.place = "
        "?1 | entry.id "
        "WHERE part = ?2 AND (key, id) > (?3, ?4) ORDER BY key, id LIMIT ?5"};
    Statement read_between {connection,
        "SELECT entry.id, entry.key, record.data, record.sum FROM entry LEFT JOIN record ON record.place = "
        "?1 | entry.id "
        "WHERE part = ?2 AND key >= ?3 AND key < ?4 ORDER BY key, id"};
    Statement read_ids_after {connection,
        "SELECT place, data, sum FROM record WHERE place > ? AND place <= ? ORDER BY place LIMIT ?"};
    Statement count_between {connection,
        "SELECT count(*) FROM entry WHERE part = ? AND (key, id) >= (?, ?) AND (key, id) <= (?, ?)"};
    Statement whole_key {connection, "SELECT key, id FROM entry WHERE part = ? ORDER BY key, id"};
    Statement count_entries {connection, "SELECT count(*) FROM entry WHERE part = ?"};
    Statement highest_id {
        connection, "SELECT place FROM record WHERE place > ? AND place <= ? ORDER BY place DESC LIMIT 1"};
    Statement read_area {
        connection, "SELECT data, sum FROM area WHERE place = ? AND owner = ? AND begin = ?"};
    Statement store_area {connection,
        "INSERT INTO area (place, owner, begin, data, sum) VALUES (?, ?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET data = excluded.data, sum = excluded.sum"};
    Statement copy_areas {connection,
        "INSERT INTO area (place, owner, begin, data, sum) SELECT place + ?, owner, begin, data, sum FROM "
        "area "
        "WHERE place > ? AND place <= ? AND owner >> 16 = ? AND owner & 65535 != 0"};
    Statement remove_areas {connection, "DELETE FROM area WHERE place = ?"};
    Statement read_tally {connection, "SELECT count, last FROM tally WHERE part = ?"};
    Statement store_tally {connection, "REPLACE INTO tally (part, count, last) VALUES (?, ?, ?)"};
    Statement setting {connection, "SELECT value FROM setting WHERE name = ?"};
    Statement store_setting {connection, "REPLACE INTO setting (name, value) VALUES (?, ?)"};
    Statement password {connection, "SELECT hash FROM password WHERE user = ?"};
    Statement store_password {connection, "REPLACE INTO password (user, hash) VALUES (?, ?)"};
    Statement let_leave {connection, "INSERT INTO leaving (part, card, text) VALUES (?, ?, ?)"};
    Statement next_leaving {connection,
        "SELECT place, card, text FROM leaving WHERE part = ? AND place > ? ORDER BY place LIMIT 1"};
    Statement forget_leaving {connection, "DELETE FROM leaving WHERE part = ? AND place = ?"};
    Statement sheet_before {connection,
        "SELECT place, card, text FROM leaving WHERE part = ? AND place < ? ORDER BY place DESC LIMIT 1"};
    Statement forget_old_sheets {connection,
        "DELETE FROM leaving WHERE part = ?1 AND place < (SELECT place FROM leaving WHERE part = ?1 AND card "
        "= 0 "
        "ORDER BY place DESC LIMIT 1 OFFSET ?2)"};
    Statement note_arrived {connection, "REPLACE INTO arrived (part, card, mark) VALUES (?, ?, ?)"};
    Statement arrived_card {connection, "SELECT mark FROM arrived WHERE part = ? AND card = ?"};
    Statement arrived_mark {connection, "SELECT card FROM arrived WHERE part = ? AND mark = ?"};
};

void CompanyFile::DisposeStatements::operator()(Statements* statements) const
{
    delete statements;
}

static std::int64_t part_of(const OwnedArchive& owned, int key = by_id)
{
    return std::int64_t {owned.archive->number} << archive_shift | std::int64_t {owned.home} << 8 | key;
}

// Before all records of an archive.
static std::int64_t first_place(std::int64_t archive_number)
{
    return archive_number << 48;
}

static std::int64_t place_of(const OwnedArchive& owned, std::int64_t id)
{
    return first_place(owned.archive->number) | std::int64_t {owned.home} << 32 | id;
}

// ---- The sum of a record: SQLite would give back whatever has taken its bytes' place

// Four words at a time: a read takes hardly longer for it. Whichever word changes, its lane does.
static std::int32_t sum_of(ConstBytes record)
{
    constexpr std::size_t words = 4;
    constexpr std::size_t step = words * sizeof(std::uint64_t);
    const auto mixed = [](std::uint64_t sum, std::uint64_t word) {
        return std::rotl((sum ^ word) * 0x9E3779B97F4A7C15u, 29);
    };
    std::array<std::uint64_t, words> lanes {1, 2, 3, 4};
    const auto add = [&](const std::byte* at) {
        for (std::size_t i = 0; i < words; ++i)
            lanes[i] = mixed(lanes[i], load_little<std::uint64_t>(at + i * sizeof(std::uint64_t)));
    };
    std::size_t at = 0;
    for (; at + step <= record.size(); at += step)
        add(&record[at]);
    std::array<std::byte, step> rest {};
    std::ranges::copy(record.subspan(at), rest.begin());
    add(rest.data());
    std::uint64_t sum = record.size();
    for (const std::uint64_t lane : lanes)
        sum = mixed(sum, lane);
    const auto kept = static_cast<std::int32_t>(sum >> 32);
    return kept != 0 ? kept : 1;
}

bool is_whole(ConstBytes record, std::int64_t sum)
{
    return sum == 0 || sum == sum_of(record);
}

// The bytes of a column, whose sum is in the next one.
static ConstBytes summed_bytes(const Run& run, int column)
{
    const ConstBytes bytes = run.bytes(column);
    if (!is_whole(bytes, run.number(column + 1)))
        Kt2ExcLeave(code::archive_damaged, 0);
    return bytes;
}

void CompanyFile::create(const std::string& path)
{
    if (std::filesystem::exists(path))
        Kt2ExcLeave(file_error::exists, 0);
    const Connection connection = connect(path, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
    execute(connection.get(), "PRAGMA synchronous = FULL");
    execute(connection.get(), first_schema);
}

CompanyFile::CompanyFile(const std::string& path)
    : connection(connect(path, SQLITE_OPEN_READWRITE))
{
    sqlite3* const file = connection.get();
    if (sqlite3_db_readonly(file, "main") == 1)
        Kt2ExcLeave(file_error::write_protected, 0);
    // Of a firm with 100,000 invoices, 8 MB hold the pages that every save meets on its way down the keys. In
    // SQLite's own 2 MB they give way to those that one save alone needs. What savepoints remember goes to
    // passing files, which lie in memory.
    execute(file,
        "PRAGMA locking_mode = EXCLUSIVE; PRAGMA synchronous = FULL; PRAGMA cache_size = -8000; "
        "PRAGMA temp_store = FILE; PRAGMA journal_size_limit = 67108864");
    watch_log();
    if (ask_number(file, "PRAGMA application_id") != application)
        Kt2ExcLeave(code::not_an_archive, 0);
    const std::int64_t version = ask_number(file, "PRAGMA user_version");
    if (version > schema_version)
        Kt2ExcLeave(code::archive_too_new, 0);
    // The first write takes the file for this program, until it closes.
    execute(file, "BEGIN IMMEDIATE");
    if (version < 2)
        execute(file, second_schema);
    if (version < 3)
        execute(file, third_schema);
    if (version < 4)
        execute(file, fourth_schema);
    if (version < schema_version)
        execute(file, fifth_schema);
    execute(file, "COMMIT");
    sql.reset(new Statements {file});
    follow_layouts();
}

// Changes when an archive's records or keys are laid out anew.
static std::int64_t layout_mark(const Archive& archive)
{
    std::uint64_t mark = 14695981039346656037u;
    const auto mix = [&](std::uint64_t value) { mark = (mark ^ value) * 1099511628211u; };
    mix(archive.length);
    for (const Key& key : archive.keys) {
        mix(key.segments.size());
        for (const Segment& segment : key.segments) {
            mix(static_cast<std::uint64_t>(segment.kind));
            mix(segment.offset);
            mix(segment.length);
            if (segment.second_offset != 0)
                mix(segment.second_offset);
        }
    }
    return static_cast<std::int64_t>(mark);
}

// A program with new archives, longer records or other keys brings the file up to date when it opens it.
void CompanyFile::follow_layouts()
{
    std::map<std::int64_t, std::int64_t> marks;
    {
        Statement read(connection.get(), "SELECT archive, mark FROM layout");
        Run run = read.run();
        while (run.next())
            marks.emplace(run.number(0), run.number(1));
    }
    std::vector<const Archive*> outdated;
    int records = 0;
    for (const Archive& archive : archives()) {
        const auto known = marks.find(archive.number);
        if (known != marks.end() && known->second == layout_mark(archive))
            continue;
        outdated.push_back(&archive);
        Run count = sql->count_ids.run(first_place(archive.number), first_place(archive.number + 1) - 1);
        records += count.next() ? static_cast<int>(count.number(0)) : 0;
    }
    if (outdated.empty())
        return;
    Statement store(connection.get(), "REPLACE INTO layout (archive, mark) VALUES (?, ?)");
    Progress progress(Work::updating_files, records);
    int done = 0;
    begin();
    try {
        for (const Archive* archive : outdated) {
            lay_out(*archive, [&] { progress.go_on(++done); });
            store(std::int64_t {archive->number}, layout_mark(*archive));
        }
        commit();
    } catch (const LeaveException&) {
        roll_back_to(0);
        throw;
    }
}

void CompanyFile::lay_out(const Archive& archive, const std::function<void()>& one_done)
{
    const std::int64_t number = archive.number;
    Statement drop(connection.get(), "DELETE FROM entry WHERE part >= ? AND part < ?");
    drop(number << 24, (number + 1) << 24);
    std::int64_t last = first_place(number);
    for (;;) {
        std::vector<std::byte> record;
        {
            Run run = sql->read_ids_after.run(last, first_place(number + 1) - 1, 1);
            if (!run.next())
                return;
            last = run.number(0);
            const ConstBytes stored = summed_bytes(run, 1);
            record.assign(stored.begin(), stored.end());
        }
        if (record.size() > archive.length)
            Kt2ExcLeave(code::archive_too_new, 0);
        record.resize(archive.length);
        sql->store(last, ConstBytes(record), sum_of(record));
        const OwnedArchive owned {&archive, static_cast<std::int32_t>(last >> 32 & 0xFFFF)};
        add_entries(owned, static_cast<std::int32_t>(last & INT32_MAX), record);
        one_done();
    }
}

// ---- Parts of a master that lie apart

// Who has that part; 0 = it lies in the record itself. The first company's do, so that who has only one pays
// nothing.
static std::int64_t owner_of(const OwnedArchive& owned, const Area& area)
{
    const std::int64_t company = std::int64_t {owned.company} << 16;
    if (area.of_warehouse)
        return owned.warehouse != 0 ? company | (owned.warehouse & 0xFFFF) : 0;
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
        std::ranges::copy(apart.first(std::min(apart.size(), part.size())), part.begin());
    }
    return stored;
}

// What lies apart goes to its owners. The rest, with the others' parts as they were, is mostly as it was.
void CompanyFile::store_parts(const OwnedArchive& owned, std::int64_t place, ConstBytes record)
{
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
        if (stored.size() == rest.size())
            std::ranges::copy(std::span(stored).subspan(area.begin, area.length), part.begin());
        else
            std::ranges::fill(part, std::byte {});
    }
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
    out.insert(out.end(), data.begin(), data.end());
    return true;
}

bool CompanyFile::exists(const OwnedArchive& owned, std::int32_t id)
{
    return sql->read.run(place_of(owned, id)).next();
}

bool CompanyFile::any_record(const OwnedArchive& owned, const std::function<bool(ConstBytes)>& fits)
{
    Run run = sql->read_ids_after.run(place_of(owned, 0), place_of(owned, INT32_MAX), INT32_MAX);
    while (run.next())
        if (fits(image(owned, run.number(0), summed_bytes(run, 1))))
            return true;
    return false;
}

std::optional<std::vector<std::byte>> CompanyFile::record(const OwnedArchive& owned, std::int32_t id)
{
    std::vector<std::byte> data;
    if (!read(owned, id, data))
        return std::nullopt;
    return data;
}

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

static constexpr std::int32_t to_be_counted = -1;
static constexpr std::int32_t none_before = -2;

CompanyFile::Tally& CompanyFile::tally(const OwnedArchive& owned)
{
    const std::int64_t part = part_of(owned);
    const auto known = tallies.find(part);
    return known != tallies.end() ? known->second : tallies.emplace(part, read_tally(owned)).first->second;
}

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
        Run added = sql->count_ids.run(place_of(owned, tally.last_id), place_of(owned, INT32_MAX));
        tally.count
            = none_before - tally.count + (added.next() ? static_cast<std::int32_t>(added.number(0)) : 0);
    }
    Run highest = sql->highest_id.run(place_of(owned, 0), place_of(owned, INT32_MAX));
    if (highest.next())
        tally.last_id = std::max(tally.last_id, static_cast<std::int32_t>(highest.number(0) & INT32_MAX));
    return tally;
}

CompanyFile::Tally& CompanyFile::tally_to_change(const OwnedArchive& owned, Tally::InFile after)
{
    Tally& now = tally(owned);
    if (!writes.empty())
        writes.back().tallies_before.try_emplace(part_of(owned), now);
    if (now.count < 0)
        after = Tally::InFile::useless;
    if (now.in_file < after) {
        now.in_file = after;
        sql->store_tally(part_of(owned),
            after == Tally::InFile::lacks_new ? none_before - now.count : to_be_counted, now.last_id);
    }
    return now;
}

void CompanyFile::store_tallies()
{
    begin();
    for (const auto& [part, tally] : tallies)
        if (tally.in_file != Tally::InFile::right)
            sql->store_tally(part, tally.count, tally.last_id);
    commit();
}

CompanyFile::~CompanyFile()
{
    try {
        roll_back_to(0);
        store_tallies();
    } catch (const LeaveException&) {
        roll_back_to(0);  // the next one to open the file counts
    }
}

// ---- Writing

bool CompanyFile::is_taken(const OwnedArchive& owned, int key, const Entry& entry)
{
    return std::ranges::any_of(entries_after(owned, key, before(entry.key), 2),
        [&](const Entry& other) { return other.key == entry.key && other.id != entry.id; });
}

static bool is_number_key(const Key& key)
{
    return key.segments.size() == 1 && key.segments[0].kind == SegmentKind::number
        && key.segments[0].offset == 0;
}

bool CompanyFile::keys_are_free(const OwnedArchive& owned, std::int32_t id, ConstBytes record)
{
    const bool has_new_number
        = has_card_header(*owned.archive) && (id == 0 || id > last_id(owned));  // nobody else's
    int number = 0;
    return std::ranges::all_of(owned.archive->keys, [&](const Key& key) {
        ++number;
        return key.repeats || key.segments.empty() || (has_new_number && is_number_key(key))
            || !is_taken(owned, number, {encode_whole(key, native_key(key, record)), id});
    });
}

std::int32_t key_refusal(const Archive& archive)
{
    return code_text(archive.code).starts_with("TB") ? code::table_key_present : code::key_present;
}

void CompanyFile::add_entry(const OwnedArchive& owned, int key, const Entry& entry)
{
    const std::int64_t part = part_of(owned, key);
    sql->add_entry(part, entry.key, entry.id);
    const auto known = orders.find(part);
    if (known == orders.end())
        return;
    note_change({OrderChange::Kind::added, part, entry});
    if (!known->second.added(entry))
        return;
    const Entry mark = known->second.of(entry).mark;
    if (const auto middle = entry_at(part, mark, Order::spacing))
        known->second.split(entry, *middle, Order::spacing);
}

// Calls for each entry that a record has in the keys: with the key's number, the key and the side.
template <class Visit> static void each_entry(const Archive& archive, const Visit& visit)
{
    int number = 0;
    for (const Key& key : archive.keys) {
        ++number;
        for (int side = 0; side < entries_of(key); ++side)
            visit(number, key, side);
    }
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

std::vector<KeyFault> CompanyFile::remake_keys(
    const OwnedArchive& owned, const std::function<void()>& one_done)
{
    const Archive& archive = *owned.archive;
    std::vector<KeyFault> faults;
    std::vector<std::vector<Entry>> remade(archive.keys.size() + 1);
    Statement records(connection.get(),
        "SELECT place, data, sum FROM record WHERE place > ? AND place <= ? ORDER BY place");
    for (Run run = records.run(place_of(owned, 0), place_of(owned, INT32_MAX)); run.next(); one_done()) {
        const auto id = static_cast<std::int32_t>(run.number(0) & INT32_MAX);
        const ConstBytes record = run.bytes(1);
        if (record.size() != archive.length || !is_whole(record, run.number(2))) {
            faults.push_back({id, code::archive_damaged});
            continue;
        }
        each_entry(archive, [&](int number, const Key& key, int side) {
            remade[static_cast<std::size_t>(number)].push_back(
                {encode_whole(key, native_key(key, record, side)), id});
        });
    }
    const std::size_t damaged = faults.size();
    for (std::size_t number = 1; number < remade.size(); ++number) {
        const std::int64_t part = part_of(owned, static_cast<int>(number));
        std::vector<Entry>& entries = remade[number];
        for (Run run = sql->whole_key.run(part); damaged != 0 && run.next();)
            if (std::ranges::binary_search(std::span(faults).first(damaged),
                    static_cast<std::int32_t>(run.number(1)), {}, &KeyFault::record))
                entries.push_back({run.text(0), static_cast<std::int32_t>(run.number(1))});
        std::ranges::sort(entries);
        Statement(connection.get(), "DELETE FROM entry WHERE part = ?")(part);
        for (std::size_t i = 0; i < entries.size(); ++i) {
            sql->add_entry(part, entries[i].key, entries[i].id);
            if (!archive.keys[number - 1].repeats && i > 0 && entries[i].key == entries[i - 1].key)
                faults.push_back({entries[i].id, key_refusal(archive)});
        }
        orders.erase(part);
    }
    tally_to_change(owned, Tally::InFile::useless).count = to_be_counted;
    note_change(part_of(owned));
    return faults;
}

Order& CompanyFile::order(const OwnedArchive& owned, int key)
{
    const std::int64_t part = part_of(owned, key);
    if (const auto known = orders.find(part); known != orders.end())
        return known->second;
    Order marks;
    Run run = sql->whole_key.run(part);
    while (run.next())
        marks.append({run.text(0), static_cast<std::int32_t>(run.number(1))});
    note_change({OrderChange::Kind::counted, part, {}});
    return orders.emplace(part, std::move(marks)).first->second;
}

// The entry that follows a mark by so many steps; 0 is the first at or after it.
std::optional<Entry> CompanyFile::entry_at(std::int64_t part, const Entry& mark, std::int32_t further)
{
    Run run = sql->entries_after.run(part, mark.key, mark.id - 1, 1, further);
    if (!run.next())
        return std::nullopt;
    return Entry {run.text(0), static_cast<std::int32_t>(run.number(1))};
}

std::int32_t CompanyFile::add(const OwnedArchive& owned, std::int32_t id, std::vector<std::byte> record)
{
    if (id == 0)
        id = next_id(owned);
    record.resize(owned.archive->length);
    if (has_card_header(*owned.archive))
        store_little<std::int32_t>(record.data(), id);
    if (!keys_are_free(owned, id, record))
        Kt2ExcLeave(key_refusal(*owned.archive), 0);
    const bool is_last = id > last_id(owned);
    Tally& now = tally_to_change(owned, is_last ? Tally::InFile::lacks_new : Tally::InFile::useless);
    now.count += now.count >= 0;
    now.last_id = std::max(now.last_id, id);
    add_entries(owned, id, record);
    store(owned, id, record);
    return id;
}

void CompanyFile::store(const OwnedArchive& owned, std::int32_t id, ConstBytes record)
{
    const std::int64_t place = place_of(owned, id);
    if (owned.archive->areas.empty())
        sql->store(place, record, sum_of(record));
    else
        store_parts(owned, place, record);
    note_change(part_of(owned));
}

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
    std::ranges::sort(entries);
    for (const auto& [number, entry] : entries)
        remove_entry(owned, number, entry);
    for (const std::int32_t id : ids) {
        sql->remove(place_of(owned, id));
        if (!owned.archive->areas.empty())
            sql->remove_areas(place_of(owned, id));
        Tally& now = tally_to_change(owned, Tally::InFile::useless);
        now.count -= now.count >= 0;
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

bool CompanyFile::separate(const Archive& archive, std::int32_t company)
{
    const OwnedArchive shared {&archive, 0, company};
    const OwnedArchive own {&archive, company, company};
    if (last_id(own) != 0)
        return false;
    for (Entry last = before({});;) {
        const auto next = entries_after(shared, by_id, last, 1);
        if (next.empty())
            break;
        last = next[0];
        add(own, last.id, listed_record(shared, last.id));
    }
    keep_last_id(own, last_id(shared));
    sql->copy_areas(std::int64_t {company} << 32, place_of(shared, 0), place_of(shared, INT32_MAX),
        std::int64_t {company});
    return true;
}

std::vector<Entry> CompanyFile::entries_after(
    const OwnedArchive& owned, int key, const Entry& last, int count)
{
    std::vector<Entry> entries;
    entries.reserve(static_cast<std::size_t>(count));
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
        while (run.next())
            page.append(static_cast<std::int32_t>(run.number(0)), {},
                image(owned, run.number(0), summed_bytes(run, 1)));
        return;
    }
    fill(page, owned, sql->read_after.run(place_of(owned, 0), part_of(owned, key), last.key, last.id, count));
}

void CompanyFile::read_between(
    const OwnedArchive& owned, int key, std::string_view from, std::string_view end, Page& page)
{
    page.clear();
    fill(page, owned, sql->read_between.run(place_of(owned, 0), part_of(owned, key), from, end));
}

void CompanyFile::fill(Page& page, const OwnedArchive& owned, Run run)
{
    while (run.next())
        page.append(static_cast<std::int32_t>(run.number(0)), run.bytes(1),
            image(owned, place_of(owned, run.number(0)), summed_bytes(run, 2)));
}

const Page* CompanyFile::find(
    const OwnedArchive& owned, int key, std::string_view native, const std::function<bool(ConstBytes)>& fits)
{
    const Key& order = key_of(*owned.archive, key);
    const auto search = encode(order, native);
    if (!search)
        return nullptr;
    Entry last = before(search->from);
    for (;;) {
        read_after(owned, key, last, 1, found);
        if (found.size() == 0 || !found.key(0).starts_with(search->from))
            return nullptr;
        const bool has_value
            = search->native.empty() || begins_with(native_key(order, found.record(0)), search->native);
        if (has_value && (!fits || fits(found.record(0))))
            return &found;
        last = found.entry(0);
    }
}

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
    const Order::Place place = marks.of_row(row);
    return entry_at(part_of(owned, key), place.mark, row - 1 - place.before);
}

std::int32_t CompanyFile::row_of(const OwnedArchive& owned, int key, const Entry& entry)
{
    if (key == by_id) {
        Run run = sql->count_ids.run(place_of(owned, 0), place_of(owned, entry.id));
        return run.next() ? static_cast<std::int32_t>(run.number(0)) : 0;
    }
    const Order& marks = order(owned, key);
    if (marks.total() == 0)
        return 0;
    const Order::Place place = marks.of(entry);
    Run run = sql->count_between.run(part_of(owned, key), place.mark.key, place.mark.id, entry.key, entry.id);
    return run.next() ? place.before + static_cast<std::int32_t>(run.number(0)) : 0;
}

std::int32_t CompanyFile::count(const OwnedArchive& owned)
{
    Tally& now = tally(owned);
    if (now.count < 0) {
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
    if (last < 0 || last == INT32_MAX)
        Kt2ExcLeave(code::archive_damaged, 0);
    return last + 1;
}

std::int32_t CompanyFile::changes(const OwnedArchive& owned)
{
    return change_counts[part_of(owned)];
}

// The marks of all entries add up to the same number, in whatever order they come.
static std::uint64_t mark_of(std::int64_t part, std::string_view key, std::int64_t id)
{
    const std::uint64_t place = static_cast<std::uint64_t>(part) << 32 ^ static_cast<std::uint64_t>(id);
    std::uint64_t mark = (std::hash<std::string_view>()(key) ^ place) * 0x9E3779B97F4A7C15u;
    mark ^= mark >> 32;
    return mark * 0xD6E8FEB86659FD93u;
}

// Records and keys both lie in the order of the archives: one walk over each, whatever the file's size.
bool CompanyFile::is_sound(const std::string& path)
{
    const Connection connection = connect(path, SQLITE_OPEN_READWRITE);
    sqlite3* const file = connection.get();
    Statement pages {file, "PRAGMA integrity_check(1)"};
    if (Run run = pages.run(); !run.next() || run.text(0) != "ok")
        return false;
    const bool has_sums = ask_number(file, "PRAGMA user_version") >= 4;
    Statement areas {file, has_sums ? "SELECT data, sum FROM area" : "SELECT data, 0 FROM area"};
    for (Run area = areas.run(); area.next();)
        if (!is_whole(area.bytes(0), area.number(1)))
            return false;
    Statement records {file,
        has_sums ? "SELECT place, data, sum FROM record WHERE place > ? AND place < ?"
                 : "SELECT place, data, 0 FROM record WHERE place > ? AND place < ?"};
    Statement keys {file, "SELECT part, key, id FROM entry WHERE part >= ? AND part < ?"};
    for (const Archive& archive : archives()) {
        const std::int64_t number = archive.number;
        std::uint64_t wanted = 0;
        Run record = records.run(first_place(number), first_place(number + 1));
        while (record.next()) {
            const ConstBytes data = record.bytes(1);
            if (data.size() != archive.length || !is_whole(data, record.number(2)))
                return false;
            const OwnedArchive owned {&archive, static_cast<std::int32_t>(record.number(0) >> 32 & 0xFFFF)};
            each_entry(archive, [&](int place, const Key& key, int side) {
                wanted += mark_of(part_of(owned, place), encode_whole(key, native_key(key, data, side)),
                    record.number(0) & INT32_MAX);
            });
        }
        std::uint64_t found = 0;
        Run key = keys.run(number << archive_shift, (number + 1) << archive_shift);
        while (key.next())
            found += mark_of(key.number(0), key.text(1), key.number(2));
        if (found != wanted)
            return false;
    }
    return true;
}

Result CompanyFile::copy_to(const std::string& path, const std::function<bool(int, int)>& progress)
{
    constexpr int pages_a_step = 512;
    const Connection copy = connect(path, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
    execute(copy.get(), "PRAGMA synchronous = FULL");
    sqlite3_backup* const backup = sqlite3_backup_init(copy.get(), "main", connection.get(), "main");
    if (!backup)
        leave(copy.get());
    int result = SQLITE_OK;
    bool wanted = true;
    // Busy is who writes between two steps.
    while ((result == SQLITE_OK || result == SQLITE_BUSY || result == SQLITE_LOCKED) && wanted) {
        result = sqlite3_backup_step(backup, pages_a_step);
        const int total = sqlite3_backup_pagecount(backup);
        wanted = !progress || progress(total - sqlite3_backup_remaining(backup), total);
    }
    sqlite3_backup_finish(backup);
    if (!wanted)
        return code::cancelled;
    return result == SQLITE_DONE ? 0 : code_from_sqlite(result);
}

std::int64_t CompanyFile::setting(std::string_view name)
{
    Run run = sql->setting.run(name);
    return run.next() ? run.number(0) : 0;
}

void CompanyFile::store_setting(std::string_view name, std::int64_t value)
{
    sql->store_setting(name, value);
    note_change(part_of(shared_by_all(id("TBPU"))));  // they are all about the users
}

static constexpr std::string_view identity_name = "identity";

std::int64_t CompanyFile::identity()
{
    return setting(identity_name);
}

// It goes to the file itself at once, where others look for it.
void CompanyFile::give_identity()
{
    if (identity() != 0)
        return;
    std::array<std::byte, sizeof(std::int64_t)> random;
    fill_at_random(random);
    sql->store_setting(identity_name, load_little<std::int64_t>(random.data()) | 1);
    fold();
}

void CompanyFile::forget_identity()
{
    sql->store_setting(identity_name, 0);
}

static std::string file_address(const std::string& path)
{
    std::string address = "file:";
    for (const char letter : path) {
        char code[4];
        std::snprintf(code, sizeof code, "%%%02X", static_cast<unsigned char>(letter));
        address += letter == '/' ? "/" : code;
    }
    return address + "?immutable=1";  // no lock is taken, and none of others is looked at
}

std::int64_t CompanyFile::identity_of(const std::string& path)
{
    try {
        const Connection file = connect(file_address(path), SQLITE_OPEN_READONLY | SQLITE_OPEN_URI);
        Statement setting(file.get(), "SELECT value FROM setting WHERE name = ?");
        Run run = setting.run(identity_name);
        return run.next() ? run.number(0) : 0;
    } catch (const LeaveException&) {
        return 0;  // its holder was just writing there
    }
}

std::string CompanyFile::password(std::int32_t user)
{
    Run run = sql->password.run(user);
    return run.next() ? run.text(0) : std::string();
}

void CompanyFile::store_password(std::int32_t user, const std::string& hash)
{
    sql->store_password(user, hash);
}

// ---- Cards that leave, and those that have come

void CompanyFile::let_leave(const OwnedArchive& owned, std::int32_t card, ConstBytes text)
{
    sql->let_leave(part_of(owned), card, text);
}

std::optional<LeavingCard> CompanyFile::next_leaving(const OwnedArchive& owned, std::int32_t after)
{
    Run run = sql->next_leaving.run(part_of(owned), after);
    if (!run.next())
        return {};
    const ConstBytes text = run.bytes(2);
    return LeavingCard {static_cast<std::int32_t>(run.number(0)), static_cast<std::int32_t>(run.number(1)),
        {text.begin(), text.end()}};
}

void CompanyFile::forget_leaving(const OwnedArchive& owned, std::int32_t place)
{
    sql->forget_leaving(part_of(owned), place);
}

// They lie beside the cards that wait to leave, as if for another key of the archive.
static constexpr int in_sheets = 255;

void CompanyFile::keep_sheet(const OwnedArchive& owned, std::int32_t card, ConstBytes text)
{
    constexpr int exports_kept = 20;
    sql->let_leave(part_of(owned, in_sheets), card, text);
    if (card == 0)
        sql->forget_old_sheets(part_of(owned, in_sheets), exports_kept - 1);
}

std::optional<LeavingCard> CompanyFile::sheet_before(const OwnedArchive& owned, std::int32_t place)
{
    Run run = sql->sheet_before.run(part_of(owned, in_sheets), place);
    if (!run.next())
        return {};
    const ConstBytes text = run.bytes(2);
    return LeavingCard {static_cast<std::int32_t>(run.number(0)), static_cast<std::int32_t>(run.number(1)),
        {text.begin(), text.end()}};
}

void CompanyFile::note_arrived(const OwnedArchive& owned, std::int32_t card, std::string_view mark)
{
    sql->note_arrived(part_of(owned), card, mark);
}

std::string CompanyFile::mark_of_arrived(const OwnedArchive& owned, std::int32_t card)
{
    Run run = sql->arrived_card.run(part_of(owned), card);
    return run.next() ? run.text(0) : std::string();
}

std::int32_t CompanyFile::arrived_card(const OwnedArchive& owned, std::string_view mark)
{
    Run run = sql->arrived_mark.run(part_of(owned), mark);
    return run.next() ? static_cast<std::int32_t>(run.number(0)) : 0;
}

}
