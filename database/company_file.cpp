#include "database/company_file.h"

#include "database/client.h"
#include "database/company_statements.h"
#include "database/password_check.h"
#include "database/program.h"

#include <sqlite3.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <utility>

namespace database {

static constexpr std::int64_t application = 0x4E4F5256;
static constexpr std::int64_t schema_version = 6;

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

// Which deposits had their opening stock for the goods of others stood in the article, for all its warehouses
// together. Each has it behind its own stock since then.
static constexpr const char* sixth_schema = R"(
    UPDATE area SET data = CAST(area.data || substr(record.data, 4021, 16) AS BLOB), sum = NULL
        FROM record WHERE record.place = area.place AND area.place >> 48 = 21
        AND begin = 1012 AND length(area.data) = 3008 AND substr(record.data, 4021, 16) > zeroblob(16);
    PRAGMA user_version = 6;
)";

void CompanyFile::DisposeStatements::operator()(Statements* statements) const
{
    delete statements;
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
    if (version < 5)
        execute(file, fifth_schema);
    if (version < schema_version)
        execute(file, sixth_schema);
    execute(file, "COMMIT");
    sql.reset(new Statements {file});
    follow_layouts();
}

CompanyFile::~CompanyFile()
{
    try {
        roll_back_to(0);
        store_tallies();
    } catch (const LeaveException&) {
        roll_back_to(0);  // the next one to open the file counts
    }
    if (log_may_have_gap)  // SQLite moves the log to its place as it closes
        ignore(mend_log(), "the disk refuses it to SQLite too");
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

// ---- The whole file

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

// ---- Settings, identity and passwords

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
    return setting_of(path, identity_name);
}

std::int64_t CompanyFile::setting_of(const std::string& path, std::string_view name)
{
    try {
        const Connection file = connect(file_address(path), SQLITE_OPEN_READONLY | SQLITE_OPEN_URI);
        Statement setting(file.get(), "SELECT value FROM setting WHERE name = ?");
        Run run = setting.run(name);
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

static std::optional<LeavingCard> leaving_card(Run run)
{
    if (!run.next())
        return {};
    const ConstBytes text = run.bytes(2);
    return LeavingCard {static_cast<std::int32_t>(run.number(0)), static_cast<std::int32_t>(run.number(1)),
        {text.begin(), text.end()}};
}

std::optional<LeavingCard> CompanyFile::next_leaving(const OwnedArchive& owned, std::int32_t after)
{
    return leaving_card(sql->next_leaving.run(part_of(owned), after));
}

void CompanyFile::forget_leaving(const OwnedArchive& owned, std::int32_t place)
{
    sql->forget_leaving(part_of(owned), place);
}

// They lie beside the cards that wait to leave, as if for another key of the archive.
static constexpr int in_sheets = 255;

void CompanyFile::keep_sheet(
    const OwnedArchive& owned, std::int32_t card, ConstBytes text, std::int32_t instead_of)
{
    constexpr int exports_kept = 20;
    sql->forget_leaving(part_of(owned, in_sheets), instead_of);
    sql->let_leave(part_of(owned, in_sheets), card, text);
    if (card == 0)
        sql->forget_old_sheets(part_of(owned, in_sheets), exports_kept - 1);
}

std::optional<LeavingCard> CompanyFile::sheet_before(const OwnedArchive& owned, std::int32_t place)
{
    return leaving_card(sql->sheet_before.run(part_of(owned, in_sheets), place));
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
