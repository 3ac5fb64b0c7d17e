// The keys of an archive made anew, next to bare SQLite that inserts the same keys in their order.
#include "database/remade_keys.h"

#include "database/records.h"
#include "database/sqlite.h"
#include "database/transaction.h"
#include "norvo/session/paths.h"
#include "records/DBRM.h"
#include "tests/bench/bench.h"
#include "tests/bench/firm.h"
#include "tests/files/scratch.h"

#include <sqlite3.h>

namespace bench {

using namespace norvo;

static constexpr int rows = 100'000;

static void fill_movements()
{
    Transaction transaction;
    Record<DBRM::Stored> row;
    // Ten rows to a head and 300 to a date: n = 12,345 gives head 1235, row 6 and date 46,041.
    for (int n = 0; n < rows; ++n) {
        row.set(DBRM::head, 1 + n / 10).set(DBRM::row, 1 + n % 10).set(DBRM::date, 46'000 + n / 300);
        // 7919 and 5003 are primes, so the articles jump about and go through all 5003 values
        // before one returns: n = 1 gives A2916. Only every ninth row has an order other than 0.
        row.set(DBRM::article, 'A' + std::to_string(n * 7919L % 5'003)).set(DBRM::order, n % 9 ? 0 : n);
        need(store_record(row, 0), "a row");
    }
    need(transaction.commit(), "the rows");
}

namespace {
struct KeyInFile {
    std::int64_t part;
    std::string key;
    std::int64_t id;
};
}

static std::vector<KeyInFile> keys_in(const std::string& archive)
{
    constexpr std::int64_t number = 47;
    const database::Connection file = database::connect(archive, SQLITE_OPEN_READWRITE);
    // The archive's number sits above the lowest 24 bits of part, so its keys are those from 47 <<
    // 24 up to, but without, 48 << 24. The order is that of the primary key in insert_plainly,
    // whose inserts therefore append at the end of the tree.
    database::Statement all(
        file.get(), "SELECT part, key, id FROM entry WHERE part >= ? AND part < ? ORDER BY part, key, id");
    std::vector<KeyInFile> keys;
    for (database::Run run = all.run(number << 24, (number + 1) << 24); run.next();)
        keys.push_back({run.number(0), run.text(1), run.number(2)});
    return keys;
}

static void insert_plainly(const std::string& path, const std::vector<KeyInFile>& keys)
{
    const database::Connection file = database::connect(path, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE);
    // The page size must be set before the file has a table or goes into WAL mode, as it is fixed
    // from then on. The same file serves repeated runs: the DELETE empties it in the same
    // transaction that fills it.
    database::execute(file.get(),
        "PRAGMA page_size = 8192; PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL;"
        "CREATE TABLE IF NOT EXISTS entry (part INTEGER, key BLOB, id INTEGER, PRIMARY KEY (part, key, id)) "
        "WITHOUT ROWID; BEGIN; DELETE FROM entry");
    database::Statement add(file.get(), "INSERT INTO entry (part, key, id) VALUES (?, ?, ?)");
    for (const KeyInFile& one : keys)
        add(one.part, one.key, one.id);
    database::execute(file.get(), "COMMIT");
}

void measure_remade_keys(Table& table)
{
    const Scratch folder;
    const std::string archive = folder / "ours.SOLV";
    std::filesystem::copy_file(resource_file("seeds/preset.SOLV"), archive);
    {
        // The block closes the firm before keys_in opens the same file by a connection of its own.
        const OpenFirm firm(archive);
        fill_movements();
    }
    // Read while no firm is open; that connection is closed again when keys_in returns, before the
    // firm below opens.
    const std::vector<KeyInFile> keys = keys_in(archive);
    const OpenFirm firm(archive);
    table.compare(
        "all keys of 100,000 records remade",
        [&] {
            std::vector<database::KeyFault> faults;
            need(database::remake_keys(
                     DBRM::code, 1, [] {}, faults),
                "the keys");
            // A good result alone isn't enough: a single fault in the list counts as a failure.
            need(faults.empty() ? 0 : -1, "a whole record");
        },
        "bare SQLite inserts them", [&] { insert_plainly(folder / "plain", keys); }, 3);
}

}
