/*
 * Notes every row that a piece of work inserts or updates in an archive, and each key it adds or
 * removes, commit by commit, and plays them back with bare statements. writes_of catches the
 * connection while the firm opens, then sets temporary triggers and a commit hook on it. The
 * triggers hand each row to note, which puts it into the last element of `commits`; the hook
 * starts the next element. write_bare takes the result and repeats it, one transaction to an
 * element. `newest` and `commits` are shared by the whole file, so only one recording can run at a
 * time.
 */
#include "tests/bench/writes.h"

#include "database/archive.h"
#include "database/client.h"
#include "records/LGLG.h"
#include "tests/bench/firm.h"

#include <sqlite3.h>

#include <algorithm>

namespace bench {

static sqlite3* newest = nullptr;  // of all connections
static std::vector<Writes> commits;

// SQLite calls this for each connection opened while it is registered, and the last one wins.
// Anything but SQLITE_OK would make the opening fail.
static int remember(sqlite3* connection, char**, const sqlite3_api_routines*)
{
    newest = connection;
    return SQLITE_OK;
}

static void note(sqlite3_context*, int, sqlite3_value** values)
{
    const auto bytes = [&](int at) {
        // An empty blob comes as a null pointer with length 0, which gives an empty string.
        const auto* first = static_cast<const char*>(sqlite3_value_blob(values[at]));
        return std::string(first, first + sqlite3_value_bytes(values[at]));
    };
    // The first four values name the row and the fifth is its content, so a row written twice in a
    // commit keeps only its last state.
    commits.back()[{bytes(0), sqlite3_value_int64(values[1]), bytes(2), sqlite3_value_int64(values[3])}]
        = bytes(4);
}

// Nobody waits until the disk has them.
static bool are_journal_lines(const Writes& writes)
{
    // For a record the archive's number is in the bits of place from 48 up; rows of other tables
    // don't matter here. An empty commit passes as well.
    return std::ranges::all_of(writes, [](const auto& write) {
        const auto& [table, place, key, id] = write.first;
        return table != "record" || place >> 48 == database::find_archive(LGLG::code)->number;
    });
}

std::vector<Writes> writes_of(const std::string& archive, const std::function<void()>& work)
{
    // Registered only while the firm opens, so connections made later aren't caught. The reset
    // drops every automatic extension of the process, not just this one.
    sqlite3_auto_extension(reinterpret_cast<void (*)()>(remember));
    const OpenFirm firm(archive);
    sqlite3_reset_auto_extension();
    sqlite3_create_function(newest, "note", 5, SQLITE_UTF8, nullptr, note, nullptr, nullptr);
    // Temporary triggers belong to this connection and leave the schema in the file alone. An
    // entry has no content beyond its key, so 'new' marks one that was added and an empty text one
    // that was removed; write_bare tells them apart by that.
    database::execute(newest, R"(
        CREATE TEMP TRIGGER a AFTER INSERT ON record BEGIN SELECT note('record', new.place, '', 0, new.data); END;
        CREATE TEMP TRIGGER b AFTER UPDATE ON record BEGIN SELECT note('record', new.place, '', 0, new.data); END;
        CREATE TEMP TRIGGER c AFTER INSERT ON area
            BEGIN SELECT note('area', new.place, new.owner, new.begin, new.data); END;
        CREATE TEMP TRIGGER f AFTER UPDATE ON area
            BEGIN SELECT note('area', new.place, new.owner, new.begin, new.data); END;
        CREATE TEMP TRIGGER d AFTER INSERT ON entry BEGIN SELECT note('key', new.part, new.key, new.id, 'new'); END;
        CREATE TEMP TRIGGER e AFTER DELETE ON entry BEGIN SELECT note('key', old.part, old.key, old.id, ''); END;)");
    // note writes to the last element, so there must be one before the work begins.
    commits = {{}};
    // The 0 after the comma lets the commit go on; any other result would turn it into a rollback.
    sqlite3_commit_hook(
        newest, [](void*) { return commits.emplace_back(), 0; }, nullptr);
    work();
    std::vector<Writes> noted;
    Writes waiting;
    // Commits that hold only journal lines wait and are joined to the next one that holds more:
    // journal, card, journal gives one element with the first two, and the last is left out. merge
    // adds only rows that the newer commit lacks, so the later state of a row wins.
    for (Writes& writes : std::exchange(commits, {{}})) {
        writes.merge(waiting);
        waiting = std::move(writes);
        if (!are_journal_lines(waiting))
            noted.push_back(std::exchange(waiting, {}));
    }
    return noted;
}

database::Connection bare_connection(const std::string& archive)
{
    database::Connection bare = database::connect(archive, SQLITE_OPEN_READWRITE);
    // In exclusive mode a lock once taken is kept, and the empty transaction takes it right here,
    // not in the first write that is timed. Without automatic checkpoints no commit has to copy
    // the log back into the archive.
    database::execute(bare.get(),
        "PRAGMA locking_mode = EXCLUSIVE; PRAGMA synchronous = FULL;"
        "PRAGMA wal_autocheckpoint = 0; BEGIN IMMEDIATE; COMMIT");
    return bare;
}

void write_bare(sqlite3* connection, const std::vector<Writes>& all)
{
    using database::Statement;
    // Prepared once for all commits, so that parsing the SQL isn't repeated with each row.
    Statement begin(connection, "BEGIN IMMEDIATE"), commit(connection, "COMMIT");
    Statement record(connection, "REPLACE INTO record (place, data) VALUES (?, ?)");
    Statement area(connection,
        "INSERT INTO area (place, owner, begin, data) VALUES (?, ?, ?, ?) "
        "ON CONFLICT DO UPDATE SET data = excluded.data");
    Statement add_key(connection, "INSERT OR IGNORE INTO entry (part, key, id) VALUES (?, ?, ?)");
    Statement remove_key(connection, "DELETE FROM entry WHERE part = ? AND key = ? AND id = ?");
    for (const Writes& writes : all) {
        begin();
        for (const auto& [row, data] : writes) {
            // `last` is the begin of an area or the id of a key, and a record has no use for it.
            // The owner of an area went through note as bytes and so became digits, which stoll
            // turns back into a number.
            const auto& [table, first, key, last] = row;
            if (table == "record")
                record(first, key_bytes(data));
            else if (table == "area")
                area(first, std::int64_t {std::stoll(key)}, last, key_bytes(data));
            else
                (data.empty() ? remove_key : add_key)(first, key_bytes(key), last);
        }
        commit();
    }
}

}
