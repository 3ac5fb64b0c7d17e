// The keys of an archive follow every write: made anew from the records, they are the same.
#include "company.h"

#include "database/sqlite.h"
#include "records/DBPN.h"
#include "records/DBSK.h"
#include "records/TBXF.h"

#include <random>
#include <sqlite3.h>

// Starts with fifty accounts, "1.1.1" to "1.1.50". The last is also entered as a customer summary,
// so that random rows meet such an account too.
class Index : public Company {
protected:
    static constexpr Code entries = id("DBPN");
    static constexpr Code entry_rows = id("DBRN");

    static constexpr int accounts = 50;
    static std::string account(int number) { return "1.1." + std::to_string(number + 1); }

    Index()
    {
        EXPECT_EQ(ZRTPutRecordFromRecID(id("SYST"), 1, RawRecord(946)), 1);
        for (int number = 0; number < accounts; ++number) {
            Record<DBSK::Stored> stored;
            stored.set(DBSK::PCCD, account(number));
            EXPECT_GT(ZRTPutRecordFromRecID(DBSK::code, 0, stored.bytes()), 0);
        }
        Record<TBXF::Stored> fixed_codes;
        fixed_codes.set(TBXF::customer_summaries[0], account(accounts - 1));
        EXPECT_EQ(ZRTPutRecordFromRecID(TBXF::code, 1, fixed_codes.bytes()), 1);
    }

    // A journal entry whose rows go from these accounts to these others.
    static std::int32_t write(
        std::int32_t number, int day, const std::vector<std::pair<std::string, std::string>>& rows)
    {
        RawRecord master(392);
        RecordRef<DBPN::Stored>(master).set(DBPN::type, DBPN::general);
        // The day lies in two bytes at 28, and the accounts of a row in ten bytes each at 8 and
        // 18; these places have to agree with the stored form of both archives.
        store_little<std::uint16_t>(master.data() + 28, static_cast<std::uint16_t>(day));
        std::vector<RawRecord> records;
        for (const auto& [debit, credit] : rows) {
            put_text(records.emplace_back(148), 8, debit, 10);
            put_text(records.back(), 18, credit, 10);
        }
        // Number 0 asks for a new entry, whose number comes back in given; any other number
        // rewrites that entry. A failure is returned as its code, so callers compare with the
        // number they expect.
        const auto [written, given] = send_card(
            entries, number == 0 ? request::write_new : request::write_existing, number, master, records);
        if (!written.ok())
            return written;
        return number == 0 ? given : number;
    }

    // All keys as the closed file has them.
    std::string keys() const
    {
        // Nothing sorts the rows here, so two results are equal only if the table also gives them
        // in the same order. One line stands for one key.
        const auto file = database::connect(path, SQLITE_OPEN_READWRITE);
        database::Statement statement(file.get(), "SELECT part, id, hex(key) FROM entry");
        database::Run run = statement.run();
        std::string all;
        while (run.next())
            all += run.text(0) + ' ' + run.text(1) + ' ' + run.text(2) + '\n';
        return all;
    }

    static std::int32_t count(Code archive)
    {
        RawRecord status(14);
        EXPECT_EQ(ZRTGetDBStatus(archive, 0, status), 0);
        return load_little<std::int32_t>(status.data() + 4);
    }
};

// About half of the steps add an entry, a quarter rewrite one and a quarter delete one, so some
// three hundred entries remain for the comparison.
TEST_F(Index, is_the_same_when_it_is_made_anew_after_a_random_run)
{
    std::mt19937 random(11);
    const auto any_account = [&] { return account(static_cast<int>(random() % accounts)); };
    std::vector<std::int32_t> numbers;
    for (int step = 0; step < 1200; ++step) {
        std::vector<std::pair<std::string, std::string>> rows(random() % 5);
        for (auto& row : rows)
            row = {any_account(), any_account()};
        const int day = static_cast<int>(40000 + random() % 300);
        // An empty list must not reach the modulo.
        const std::size_t some = numbers.empty() ? 0 : random() % numbers.size();
        if (numbers.empty() || random() % 2) {
            numbers.push_back(write(0, day, rows));
            ASSERT_GT(numbers.back(), 0);
        } else if (random() % 2) {
            ASSERT_EQ(write(numbers[some], day, rows), numbers[some]);
        } else {
            ASSERT_EQ(ZRTDeleteArc(entries, numbers[some]), 0);
            numbers.erase(numbers.begin() + static_cast<std::ptrdiff_t>(some));
        }
    }
    // Counts need the open archive, keys() the closed one, hence this order.
    const std::int32_t rows = count(entry_rows);
    EXPECT_EQ(count(entries), static_cast<std::int32_t>(numbers.size()));
    close();
    const std::string kept = keys();
    EXPECT_GT(std::ranges::count(kept, '\n'), 3 * rows);
    // As after a crash, and with a program that sorts otherwise.
    database::execute(database::connect(path, SQLITE_OPEN_READWRITE).get(),
        "UPDATE layout SET mark = 0; UPDATE tally SET count = -1");
    // Opening has to notice the spoiled mark and the counts of -1 and to make keys and counts
    // anew, or the comparisons below fail.
    open();
    EXPECT_EQ(count(entry_rows), rows);
    EXPECT_EQ(count(entries), static_cast<std::int32_t>(numbers.size()));
    close();
    EXPECT_EQ(keys(), kept);
}

TEST_F(Index, a_journal_row_stands_under_both_its_accounts)
{
    const std::string bank = account(0);
    const std::string cash = account(1);
    ASSERT_EQ(write(0, 40010, {{cash, bank}}), 1);
    ASSERT_EQ(write(0, 40005, {{bank, bank}, {bank, cash}}), 2);
    const Result scan = ZRTScanOpen(entry_rows, 2);
    RawRecord row(148);
    KeyEntry entry {};
    std::string seen;
    Result next = ZRTScanLocateKey(entry_rows, scan, key_bytes(bank), row, entry);
    for (; next.ok(); next = ZRTScanNextKey(entry_rows, scan, row, entry))
        seen += text_at({entry.begin(), entry.end()}, 12, 5) + (entry[26] == std::byte {1} ? "- " : "+ ");
    // Sorted by account, then day, then debit before credit. Day 40005 gives the bank two debits
    // and a credit, day 40010 another credit: + + - -. Cash has a credit on the earlier day and a
    // debit on the later: - +.
    EXPECT_EQ(seen, "1.1.1+ 1.1.1+ 1.1.1- 1.1.1- 1.1.2- 1.1.2+ ");
    // Three rows with two accounts each make six keys, and entry still holds the last one after
    // the scan has run out.
    EXPECT_EQ(load_little<std::int32_t>(entry.data() + 8), 6) << "its place among all";

    const std::int32_t party = ZRTPutRecordFromRecID(id("DBCF"), 0, customer("C00001", "Rossi"));
    EXPECT_EQ(ZRTAskDelete(id("DBCF"), party), 0);
    ASSERT_EQ(write(0, 40011, {{cash, "C00001"}}), 3);
    EXPECT_EQ(ZRTAskDelete(id("DBCF"), party), 3) << "a row refers to it";
}
