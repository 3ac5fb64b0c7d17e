// The company archive next to bare SQLite statements on the same rows in the same process.
#include "database/client.h"
#include "database/engine.h"
#include "database/sqlite.h"
#include "database/transaction.h"
#include "kt4/base/memory.h"
#include "tests/bench/bench.h"
#include "tests/bench/writes.h"
#include "tests/drive/session.h"

#include <algorithm>
#include <filesystem>
#include <sqlite3.h>
#include <unistd.h>
#include <vector>

namespace bench {

using Record = std::vector<std::byte>;
using database::Run;
using database::Statement;

static constexpr Code customers = id("DBCF");
static constexpr Code groups = id("TBRG");
static constexpr Code discounts = id("DBCS");
// In the bare tables a record's place is this number << 48 | its id, and the part of an entry is
// this number << 24 | the key's index. Key 1 of the customers is thus part 8 << 24 | 1, or
// 134217729.
static constexpr std::int64_t customers_number = 8;
static constexpr std::int64_t discounts_number = 9;
static constexpr std::int64_t journal_number = 91;
static constexpr int customer_count = 50000;
static constexpr int group_count = 300000;

static void need(bool good, const char* what)
{
    if (!good)
        throw drive::StepFailed {std::string(what) + " failed"};
}

// Blanks the whole field first, since the records are reused and a shorter text would leave the
// tail of the one before. The text must not be longer than the width, as nothing cuts it.
static void put_text(Record& record, std::size_t at, std::string_view text, std::size_t width)
{
    std::fill_n(record.begin() + static_cast<std::ptrdiff_t>(at), width, std::byte {' '});
    const ConstBytes bytes = key_bytes(text);
    std::copy(bytes.begin(), bytes.end(), record.begin() + static_cast<std::ptrdiff_t>(at));
}

static std::string customer_code(int n)
{
    return "C" + std::to_string(100000 + n).substr(1);
}

// Four characters, in rising order.
static std::string group_code(int n)
{
    std::string code(4, ' ');
    // Writes n in base 36 from the last digit back: 37 gives "0011" and 150,000 gives "37QO".
    // Digits come before letters in ASCII, so the order of the codes is that of the numbers, and
    // four places hold far more than the 300,000 needed.
    for (int i = 3; i >= 0; --i, n /= 36)
        code[static_cast<std::size_t>(i)] = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ"[n % 36];
    return code;
}

static void fill_archive()
{
    need(ZRTPutRecordFromRecID(id("SYST"), 1, Record(946)).ok(), "the company's status");
    Transaction transaction;
    Record customer(2176);
    for (int i = 0; i < customer_count; ++i) {
        put_text(customer, 26, customer_code(i), 6);
        // 7919 and 50021 share no factor and there are fewer customers than 50021, so each name is
        // different while their order is mixed: 0, 7919, 15838, and for the eighth 5412.
        put_text(customer, 32, "Ditta " + std::to_string(i * 7919L % 50021), 40);
        need(ZRTPutRecordFromRecID(customers, 0, customer).ok(), "a customer");
    }
    Record group(72);
    for (int i = 0; i < group_count; ++i) {
        put_text(group, 26, group_code(i), 4);
        // The L matters here: 299,999 * 7919 is 2,375,692,081, more than a 32-bit int holds.
        put_text(group, 30, "Gruppo " + std::to_string(i * 7919L % 300007), 40);
        need(ZRTPutRecordFromRecID(groups, 0, group).ok(), "a group");
    }
    need(transaction.commit().ok(), "commit");
}

// Saves through a request, not through ZRTPutRecordFromRecID as fill_archive does. The number has
// a field of four characters, which is why the caller keeps it below 10,000.
static void save_discount(int n)
{
    Record master(38);
    put_text(master, 26, "C00001", 6);
    put_text(master, 32, std::to_string(n), 4);
    ZRTHeader header;
    ZRTFillSimpleHeader(header, discounts, request::write_new, 0);
    // Must equal the size of the master appended below, and is set before the header goes into the
    // new request.
    header.master_length = 38;
    ZRTRequest* request = ZRTAppendData2Req(ZRTInitNewReq(header), master);
    need(ZRTProcessReq(request).ok(), "a save");
    ZRTDestroyReq(request);
}

static void measure(Table& table, sqlite3* bare)
{
    Record record(2176);
    int place = 0;
    // Strides through 0 to count - 1, so ids need 1 added. 7919 shares no factor with the counts
    // used here, so a long run under one count reaches every value before it repeats. Both sides
    // of a comparison draw on the same place and so don't read the same card twice in a row.
    const auto next = [&place](int count) { return place = (place + 7919) % count; };
    // The engine's calls fill the record, so the bare side copies its bytes there too and does the
    // same work.
    const auto copy = [&](ConstBytes from) { std::copy(from.begin(), from.end(), record.begin()); };

    // First, so that both have their caches full for what comes after.
    Statement walk(
        bare, "SELECT data FROM entry JOIN record ON place = ?1 | id WHERE part = ?2 ORDER BY key, id");
    table.compare(
        "a walk of 50,000 cards",
        [&] {
            const Result scan = ZRTScanOpen(customers, 2);
            while (ZRTScanNext(customers, scan, record).ok()) { }
            ZRTScanClose(scan);
        },
        "bare SELECT",
        [&] {
            // The first value is a place with id 0; the statement adds the id of each entry to it
            // with | to find the record.
            Run run = walk.run(customers_number << 48, customers_number << 24 | 2);
            while (run.next())
                copy(run.bytes(0));
        },
        1.5);

    Statement by_key(bare,
        "SELECT data FROM record WHERE place = ?1 | (SELECT id FROM entry WHERE part = ?2 AND key = ?3 LIMIT "
        "1)");
    table.compare(
        "a card by its key",
        [&] {
            need(ZRTGetRecordFromKey(customers, 1, key_bytes(customer_code(next(customer_count))), record)
                     .ok(),
                "a key");
        },
        "bare SELECT",
        [&] {
            const std::string code = customer_code(next(customer_count));
            Run run = by_key.run(customers_number << 48, customers_number << 24 | 1, code);
            need(run.next(), "a bare key");
            copy(run.bytes(0));
        },
        1.5);

    // The yardstick for the two searches by row below, which have no simple bare statement beside
    // them here.
    const auto twenty_reads = [&] {
        for (int i = 0; i < 20; ++i)
            need(ZRTGetRecordFromRecID(groups, 1 + next(group_count), record).ok(), "an id");
    };
    KeyEntry entry {};
    // Done once outside the timing, so that whatever the first such read costs stays out of the
    // figures.
    need(ZRTGetData(groups, 1, data_nth, 1, entry, record).ok(), "the first row");
    // Rows 150,000 to 150,499, in the middle of the table, where counting from either end would be
    // longest.
    table.compare(
        "the 150,000th row of 300,000",
        [&] { need(ZRTGetData(groups, 1, data_nth, 150000 + next(500), entry, record).ok(), "a row"); },
        "20 reads by id", twenty_reads, 1);
    table.compare(
        "the row of a key",
        [&] {
            RecordSpec spec;
            need(ZRTKey2RecSpec(groups, 1, key_bytes(group_code(150000 + next(500))), &spec) > 0,
                "a key's row");
        },
        "20 reads by id", twenty_reads, 1);

    Statement begin(bare, "BEGIN IMMEDIATE");
    Statement commit(bare, "COMMIT");
    Statement store(bare, "REPLACE INTO record (place, data) VALUES (?, ?)");
    Statement add(bare, "INSERT INTO entry (part, key, id) VALUES (?, ?, ?)");
    int saved = 0;
    // Starts well above the 350,001 records that fill_archive writes, and grows by one with each
    // bare save, so the new rows don't meet those.
    std::int64_t number = 1000000;
    // The remainder keeps the number within its four characters: after 9999 comes 0.
    table.compare(
        "a card with 3 keys is saved", [&] { save_discount(++saved % 10000); }, "bare INSERTs",
        [&] {
            ++number;
            begin();
            store(discounts_number << 48 | number, ConstBytes(record).first(38));
            store(journal_number << 48 | number, ConstBytes(record).first(82));
            // Three entries, to match the three keys of the card saved on the other side.
            const std::string keys[] = {std::to_string(number), "C00001", std::to_string(number % 10000)};
            for (std::size_t key = 0; key < 3; ++key)
                add(discounts_number << 24 | static_cast<std::int64_t>(key + 1), keys[key], number);
            commit();
        },
        1.3);
}

// A job within a job: each write looks back on all that the outer one has changed.
static void measure_long_transaction(Table& table)
{
    // Nothing here commits either transaction, so all the rewriting below happens inside one job
    // that keeps growing.
    const Transaction job;
    const Transaction within;
    Record customer(2176);
    std::int32_t number = 0;
    const auto rewrite = [&] {
        // Goes from 1 to 50,000 and then back to 1, relying on fill_archive having numbered the
        // customers without gaps.
        number = number % customer_count + 1;
        need(ZRTGetRecordFromRecID(customers, number, customer).ok(), "a customer");
        put_text(customer, 32, "Ditta rinominata " + std::to_string(number), 40);
        need(ZRTPutRecordFromRecID(customers, number, customer).ok(), "a new name");
    };
    const auto some = [&] { return seconds(rewrite, 400); };
    // Taken while the job is still young. They can't be measured again once it has grown, so they
    // are kept and handed out one by one in the comparison below.
    Figures first {};
    std::ranges::generate(first, some);
    // Not timed: it only makes the job long before the later writes are measured.
    seconds(rewrite, 40'000);
    std::size_t turn = 0;
    table.take_turns(
        "the last of 40,000 cards in a job", some, "the first", [&] { return first[turn++ % first.size()]; },
        1.5);
}

void measure_database(Table& table)
{
    const std::filesystem::path folder
        = std::filesystem::temp_directory_path() / ("norvo-bench-" + std::to_string(::getpid()));
    std::filesystem::create_directories(folder);
    const std::string path = folder / "Prova.norv";
    const std::string copy = folder / "Metro.norv";
    need(database::create_archive(path).ok(), "creating");
    need(ZRTServerLoadCompanyEx(path, 0, 0, 0).ok() && ZRTInternalLogin(0).ok(), "opening");
    fill_archive();
    // Copied after the filling and before any measuring, so both sides start from the same rows.
    // The bare statements then write to their own file and don't contend with the open archive for
    // its lock.
    need(back_up_archive(copy).ok(), "copying");
    {
        // The inner block closes this connection before the folder is removed; the statements made
        // in measure are gone by then, as SQLite wants before a close.
        const database::Connection bare = bare_connection(copy);
        measure(table, bare.get());
    }
    measure_long_transaction(table);
    ignore(ZRTLogout(), "closing");
    ZRTServerUnloadCompany(0, 0);
    std::filesystem::remove_all(folder);
}

}
