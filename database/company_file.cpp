#include "database/company_file.h"

#include "database/client.h"
#include "kt4/base/memory.h"

#include <sqlite3.h>

#include <filesystem>
#include <utility>

namespace database {

static constexpr std::int64_t application = 0x4E4F5256;
static constexpr std::int64_t schema_version = 1;

static constexpr const char* schema = R"(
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

struct CompanyFile::Statements {
    sqlite3* connection;
    Statement read {connection, "SELECT data FROM record WHERE place = ?"};
    Statement store {connection, "REPLACE INTO record (place, data) VALUES (?, ?)"};
    Statement remove {connection, "DELETE FROM record WHERE place = ?"};
    Statement ids_after {connection,
        "SELECT place FROM record WHERE place > ? AND place <= ? ORDER BY place LIMIT ? OFFSET ?"};
    Statement count_ids {connection, "SELECT count(*) FROM record WHERE place > ? AND place <= ?"};
    Statement add_entry {connection, "INSERT INTO entry (part, key, id) VALUES (?, ?, ?)"};
    Statement remove_entry {connection, "DELETE FROM entry WHERE part = ? AND key = ? AND id = ?"};
    Statement entries_after {connection,
        "SELECT key, id FROM entry WHERE part = ? AND (key, id) > (?, ?) ORDER BY key, id LIMIT ? OFFSET ?"};
    Statement read_after {connection,
        "SELECT entry.id, entry.key, record.data FROM entry LEFT JOIN record ON record.place = ?1 | entry.id "
        "WHERE part = ?2 AND (key, id) > (?3, ?4) ORDER BY key, id LIMIT ?5"};
    Statement read_ids_after {
        connection, "SELECT place, data FROM record WHERE place > ? AND place <= ? ORDER BY place LIMIT ?"};
    Statement count_between {connection,
        "SELECT count(*) FROM entry WHERE part = ? AND (key, id) >= (?, ?) AND (key, id) <= (?, ?)"};
    Statement whole_key {connection, "SELECT key, id FROM entry WHERE part = ? ORDER BY key, id"};
    Statement read_tally {connection, "SELECT count, last FROM tally WHERE part = ?"};
    Statement store_tally {connection, "REPLACE INTO tally (part, count, last) VALUES (?, ?, ?)"};
    Statement setting {connection, "SELECT value FROM setting WHERE name = ?"};
    Statement store_setting {connection, "REPLACE INTO setting (name, value) VALUES (?, ?)"};
    Statement password {connection, "SELECT hash FROM password WHERE user = ?"};
    Statement store_password {connection, "REPLACE INTO password (user, hash) VALUES (?, ?)"};
    Statement begin {connection, "BEGIN IMMEDIATE"};
    Statement commit {connection, "COMMIT"};
};

void CompanyFile::DisposeStatements::operator()(Statements* statements) const
{
    delete statements;
}

static std::int64_t part_of(const OwnedArchive& owned, int key = by_id)
{
    return std::int64_t {owned.archive->number} << 24 | std::int64_t {owned.home} << 8 | key;
}

static std::int64_t place_of(const OwnedArchive& owned, std::int64_t id)
{
    return std::int64_t {owned.archive->number} << 48 | std::int64_t {owned.home} << 32 | id;
}

void CompanyFile::create(const std::string& path)
{
    if (std::filesystem::exists(path))
        Kt2ExcLeave(file_error::exists, 0);
    const Connection connection = connect(path, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
    execute(connection.get(), "PRAGMA synchronous = FULL");
    execute(connection.get(), schema);
}

CompanyFile::CompanyFile(const std::string& path)
    : connection(connect(path, SQLITE_OPEN_READWRITE))
{
    sqlite3* const file = connection.get();
    if (sqlite3_db_readonly(file, "main") == 1)
        Kt2ExcLeave(file_error::write_protected, 0);
    execute(file,
        "PRAGMA locking_mode = EXCLUSIVE; PRAGMA synchronous = FULL; PRAGMA cache_size = -65536;"
        "PRAGMA cell_size_check = ON; PRAGMA temp_store = MEMORY; PRAGMA journal_size_limit = 67108864");
    if (ask_number(file, "PRAGMA application_id") != application)
        Kt2ExcLeave(code::not_an_archive, 0);
    if (ask_number(file, "PRAGMA user_version") > schema_version)
        Kt2ExcLeave(code::archive_too_new, 0);
    // The first write takes the file for this program, until it closes.
    execute(file, "BEGIN IMMEDIATE; COMMIT");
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
    Statement store(connection.get(), "REPLACE INTO layout (archive, mark) VALUES (?, ?)");
    begin();
    try {
        for (const Archive& archive : archives()) {
            const auto known = marks.find(archive.number);
            if (known != marks.end() && known->second == layout_mark(archive))
                continue;
            lay_out(archive);
            store(std::int64_t {archive.number}, layout_mark(archive));
        }
        commit();
    } catch (const LeaveException&) {
        roll_back();
        throw;
    }
}

void CompanyFile::lay_out(const Archive& archive)
{
    const std::int64_t number = archive.number;
    Statement drop(connection.get(), "DELETE FROM entry WHERE part >= ? AND part < ?");
    drop(number << 24, (number + 1) << 24);
    std::int64_t last = number << 48;
    for (;;) {
        std::vector<std::byte> record;
        {
            Run run = sql->read_ids_after.run(last, ((number + 1) << 48) - 1, 1);
            if (!run.next())
                return;
            last = run.number(0);
            record.assign(run.bytes(1).begin(), run.bytes(1).end());
        }
        if (record.size() > archive.length)
            Kt2ExcLeave(code::archive_too_new, 0);
        record.resize(archive.length);
        sql->store(last, ConstBytes(record));
        const OwnedArchive owned {&archive, static_cast<std::int32_t>(last >> 32 & 0xFFFF)};
        add_entries(owned, static_cast<std::int32_t>(last & INT32_MAX), record);
    }
}

// All else relies on a record being as long as its archive says.
static ConstBytes whole(const OwnedArchive& owned, ConstBytes record)
{
    if (record.size() != owned.archive->length)
        Kt2ExcLeave(code::archive_damaged, 0);
    return record;
}

bool CompanyFile::read(const OwnedArchive& owned, std::int32_t id, std::vector<std::byte>& out)
{
    Run run = sql->read.run(place_of(owned, id));
    if (!run.next())
        return false;
    const auto data = whole(owned, run.bytes(0));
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
        if (fits(whole(owned, run.bytes(1))))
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

CompanyFile::Tally& CompanyFile::tally(const OwnedArchive& owned)
{
    const std::int64_t part = part_of(owned);
    if (const auto known = tallies.find(part); known != tallies.end())
        return known->second;
    Tally stored;
    Run run = sql->read_tally.run(part);
    if (run.next())
        stored = {static_cast<std::int32_t>(run.number(0)), static_cast<std::int32_t>(run.number(1))};
    return tallies.emplace(part, stored).first->second;
}

void CompanyFile::store_tally(const OwnedArchive& owned)
{
    const Tally& now = tally(owned);
    sql->store_tally(part_of(owned), now.count, now.last_id);
}

std::int32_t CompanyFile::key_holder(const OwnedArchive& owned, std::int32_t id, ConstBytes record)
{
    int number = 0;
    for (const Key& key : owned.archive->keys) {
        ++number;
        if (key.repeats || key.segments.empty())
            continue;
        const std::string wanted = encode_whole(key, native_key(key, record));
        for (const Entry& entry : entries_after(owned, number, before(wanted), 2))
            if (entry.key == wanted && entry.id != id)
                return entry.id;
    }
    return 0;
}

std::int32_t key_refusal(const Archive& archive)
{
    return code_text(archive.code).starts_with("TB") ? code::table_key_present : code::key_present;
}

void CompanyFile::add_entry(const OwnedArchive& owned, int key, const Entry& entry)
{
    changed = true;
    const std::int64_t part = part_of(owned, key);
    sql->add_entry(part, entry.key, entry.id);
    const auto known = orders.find(part);
    if (known == orders.end() || !known->second.added(entry))
        return;
    const Entry mark = known->second.of(entry).mark;
    if (const auto middle = entry_at(part, mark, Order::spacing))
        known->second.split(entry, *middle, Order::spacing);
}

void CompanyFile::add_entries(const OwnedArchive& owned, std::int32_t id, ConstBytes record)
{
    int number = 0;
    for (const Key& key : owned.archive->keys) {
        ++number;
        if (!key.segments.empty())
            add_entry(owned, number, {encode_whole(key, native_key(key, record)), id});
    }
}

void CompanyFile::remove_entry(const OwnedArchive& owned, int key, const Entry& entry)
{
    changed = true;
    const std::int64_t part = part_of(owned, key);
    sql->remove_entry(part, entry.key, entry.id);
    if (const auto known = orders.find(part); known != orders.end())
        known->second.removed(entry);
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
    Tally& now = tally(owned);
    if (id == 0)
        id = now.last_id + 1;
    record.resize(owned.archive->length);
    if (has_card_header(*owned.archive))
        store_little<std::int32_t>(record.data(), id);
    if (key_holder(owned, id, record) != 0)
        Kt2ExcLeave(key_refusal(*owned.archive), 0);
    add_entries(owned, id, record);
    sql->store(place_of(owned, id), ConstBytes(record));
    changed = true;
    ++now.count;
    now.last_id = std::max(now.last_id, id);
    store_tally(owned);
    ++change_counts[part_of(owned)];
    return id;
}

void CompanyFile::rewrite(const OwnedArchive& owned, std::int32_t id, ConstBytes record)
{
    const auto old = this->record(owned, id);
    if (!old)
        Kt2ExcLeave(code::write_refused, 0);
    if (key_holder(owned, id, record) != 0)
        Kt2ExcLeave(key_refusal(*owned.archive), 0);
    int number = 0;
    for (const Key& key : owned.archive->keys) {
        ++number;
        const std::string from = native_key(key, *old);
        const std::string to = native_key(key, record);
        if (from == to)
            continue;
        remove_entry(owned, number, {encode_whole(key, from), id});
        add_entry(owned, number, {encode_whole(key, to), id});
    }
    sql->store(place_of(owned, id), record);
    changed = true;
    ++change_counts[part_of(owned)];
}

void CompanyFile::remove(const OwnedArchive& owned, std::int32_t id)
{
    const auto old = record(owned, id);
    if (!old)
        Kt2ExcLeave(code::write_refused, 0);
    int number = 0;
    for (const Key& key : owned.archive->keys) {
        ++number;
        if (!key.segments.empty())
            remove_entry(owned, number, {encode_whole(key, native_key(key, *old)), id});
    }
    changed = true;
    sql->remove(place_of(owned, id));
    --tally(owned).count;
    store_tally(owned);
    ++change_counts[part_of(owned)];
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
            page.append(static_cast<std::int32_t>(run.number(0)), {}, whole(owned, run.bytes(1)));
        return;
    }
    Run run = sql->read_after.run(place_of(owned, 0), part_of(owned, key), last.key, last.id, count);
    while (run.next())
        page.append(static_cast<std::int32_t>(run.number(0)), run.bytes(1), whole(owned, run.bytes(2)));
}

const Page* CompanyFile::find(const OwnedArchive& owned, int key, std::string_view native)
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
        if (search->native.empty() || begins_with(native_key(order, found.record(0)), search->native))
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
    return tally(owned).count;
}

std::int32_t CompanyFile::last_id(const OwnedArchive& owned)
{
    return tally(owned).last_id;
}

std::int32_t CompanyFile::changes(const OwnedArchive& owned)
{
    return change_counts[part_of(owned)];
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
    while (result == SQLITE_OK && wanted) {
        result = sqlite3_backup_step(backup, pages_a_step);
        const int total = sqlite3_backup_pagecount(backup);
        wanted = !progress || progress(total - sqlite3_backup_remaining(backup), total);
    }
    sqlite3_backup_finish(backup);
    if (!wanted)
        return code::cancelled;
    if (result != SQLITE_DONE)
        return code_from_sqlite(result);
    Statement check {copy.get(), "PRAGMA integrity_check(1)"};
    Run run = check.run();
    return run.next() && run.text(0) == "ok" ? 0 : code::archive_damaged;
}

std::int64_t CompanyFile::setting(std::string_view name)
{
    Run run = sql->setting.run(name);
    return run.next() ? run.number(0) : 0;
}

void CompanyFile::store_setting(std::string_view name, std::int64_t value)
{
    sql->store_setting(name, value);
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

// SQLite may give up the whole transaction by itself when the disk fails. A job then can't go on: what it
// wrote so far is gone.
void CompanyFile::begin()
{
    if (job == Job::lost)
        Kt2ExcLeave(code::write_refused, 0);
    if (job == Job::open) {
        execute(connection.get(), "SAVEPOINT call");
    } else {
        changed = false;
        sql->begin();
    }
    writing = true;
}

void CompanyFile::commit()
{
    if (job == Job::open)
        execute(connection.get(), "RELEASE call");
    else
        sql->commit();
    writing = false;
}

void CompanyFile::roll_back()
{
    if (!std::exchange(writing, false))
        return;
    forget_changes();
    if (job == Job::none)
        undo("ROLLBACK");
    else if (!undo("ROLLBACK TO call; RELEASE call"))
        job = Job::lost;
}

// Answers false when SQLite had gone back to the start before.
bool CompanyFile::undo(const char* statement)
{
    return !sqlite3_get_autocommit(connection.get())
        && sqlite3_exec(connection.get(), statement, nullptr, nullptr, nullptr) == SQLITE_OK;
}

// What memory knows of counts and orders is read from the file again.
void CompanyFile::forget_changes()
{
    if (!changed)
        return;
    tallies.clear();
    orders.clear();
    for (auto& [part, count] : change_counts)
        ++count;
}

void CompanyFile::begin_job()
{
    changed = false;
    sql->begin();
    job = Job::open;
}

void CompanyFile::commit_job()
{
    try {
        if (job == Job::lost)
            Kt2ExcLeave(code::write_refused, 0);
        sql->commit();
        job = Job::none;
    } catch (const LeaveException&) {
        cancel_job();
        throw;
    }
}

void CompanyFile::cancel_job()
{
    job = Job::none;
    forget_changes();
    undo("ROLLBACK");
}

}
