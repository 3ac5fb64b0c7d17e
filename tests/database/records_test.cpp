/*
 * Checks that records can be stored, found by number and by key, walked, renamed and deleted, and
 * that the keys keep in step with the records. The tests work through the ZRT calls on the archive
 * that Company opens for them, mostly with customers, whose code lies at byte 26 and name at byte
 * 32. Key 1 follows the code and key 2 the name. Some tests close and open the archive in between,
 * so that what they check comes from the file.
 */
#include "company.h"

#include "database/protocol.h"

#include <map>
#include <random>
#include <sqlite3.h>

class Records : public Company { };

static constexpr Code customers = id("DBCF");

TEST_F(Records, a_record_is_found_by_id_and_by_every_key)
{
    const Result added = ZRTPutRecordFromRecID(customers, 0, customer("C00001", "Rossi & Figli"));
    ASSERT_EQ(added, 1);
    RawRecord found(2176);
    // The stored name is "Rossi & Figli": the key is found by its beginning and without regard to
    // capitals.
    ASSERT_EQ(ZRTGetRecordFromKey(customers, 2, key_bytes("rossi"), found), 0);
    EXPECT_EQ(text_at(found, 26, 6), "C00001");
    // The engine has written the number into the first four bytes of the record as it stored it.
    EXPECT_EQ(load_little<std::int32_t>(found.data()), 1) << "the internal number";

    put_text(found, 32, "Bianchi", 40);
    ASSERT_EQ(ZRTPutRecordFromRecID(customers, 1, found), 1);
    // The change must take the old name out of the key as well as put the new one in.
    EXPECT_EQ(ZRTGetRecordFromKey(customers, 2, key_bytes("rossi"), found), database::code::key_not_found);
    EXPECT_EQ(ZRTKey2RecID(customers, 2, key_bytes("BIANCHI")), 1);

    EXPECT_EQ(
        ZRTPutRecordFromRecID(customers, 0, customer("C00001", "Un altro")), database::code::key_present);
    EXPECT_EQ(ZRTPutRecordFromRecID(customers, 77, found), database::code::write_refused) << "it isn't there";
    // The write refused above for its code must leave nothing behind, not even the entry for its
    // name.
    EXPECT_FALSE(ZRTKeyExists(customers, 2, key_bytes("Un altro")));
}

TEST_F(Records, wrong_requests_are_refused)
{
    RawRecord record(2176);
    EXPECT_EQ(ZRTGetRecordFromRecID(id("ZZZZ"), 1, record), bad_argument);
    EXPECT_EQ(ZRTGetRecordFromKey(customers, 9, key_bytes("x"), record), bad_argument);
    // No walk with the number 12 was opened.
    EXPECT_EQ(ZRTScanNext(customers, 12, record), bad_argument);
    std::vector<std::byte> reply;
    EXPECT_EQ(database::handle(database::client_session(), RawRecord(10), reply), bad_argument);
    EXPECT_EQ(database::handle(99, RawRecord(226), reply), database::code::no_company);
}

TEST_F(Records, a_walk_goes_on_while_it_deletes_and_renames)
{
    // Enough records that the walk is long. By turns one is deleted, one renamed and one left
    // alone.
    for (int i = 0; i < 600; ++i) {
        ASSERT_GT(ZRTPutRecordFromRecID(customers, 0, customer(numbered('C', i), "x")), 0);
    }
    const Result scan = ZRTScanOpen(customers, 1);
    ASSERT_GT(scan, 0);
    RawRecord record(2176);
    int seen = 0;
    while (ZRTScanNext(customers, scan, record).ok()) {
        // The code must be the very next one: a walk that lost its place after a deletion would
        // skip or repeat a record. The renaming changes key 2, not the key that is walked.
        ASSERT_EQ(text_at(record, 26, 6), numbered('C', seen));
        const auto number = load_little<std::int32_t>(record.data());
        if (seen % 3 == 0) {
            ASSERT_EQ(ZRTDeleteRecordFromRecID(customers, number), 0);
        } else if (seen % 3 == 1) {
            put_text(record, 32, "y", 40);
            ASSERT_EQ(ZRTPutRecordFromRecID(customers, number, record), number);
        }
        ++seen;
    }
    EXPECT_EQ(seen, 600);
    // C00003 was deleted, as 3 is divisible by 3, so the walk settles on the next code there is,
    // and goes on from that one.
    ASSERT_EQ(ZRTScanLocate(customers, scan, key_bytes("C00003"), record), 0);
    EXPECT_EQ(text_at(record, 26, 6), "C00004");
    ASSERT_EQ(ZRTScanNext(customers, scan, record), 0);
    EXPECT_EQ(text_at(record, 26, 6), "C00005");
    ZRTScanClose(scan);
}

// Thousands of random changes, checked against a map in memory, also after closing and opening again.
TEST_F(Records, a_random_run_agrees_with_a_plain_model)
{
    std::mt19937 random(20);
    const auto roll = [&](int n) { return static_cast<int>(random() % static_cast<unsigned>(n)); };
    std::map<std::string, std::pair<std::int32_t, std::string>> model;
    for (int step = 0; step < 3000; ++step) {
        // 400 codes from C10000 to C10399 for 3000 steps, so most codes come up again and are then
        // deleted or renamed with equal chances.
        const std::string code = "C" + std::to_string(10000 + roll(400));
        const std::string name(1, static_cast<char>('a' + roll(26)));
        const auto known = model.find(code);
        if (known == model.end()) {
            const Result added = ZRTPutRecordFromRecID(customers, 0, customer(code, name));
            ASSERT_GT(added, 0);
            model[code] = {added, name};
        } else if (roll(2)) {
            ASSERT_EQ(ZRTDeleteRecordFromRecID(customers, known->second.first), 0);
            model.erase(known);
        } else {
            ASSERT_GT(ZRTPutRecordFromRecID(customers, known->second.first, customer(code, name)), 0);
            known->second.second = name;
        }
    }
    close();
    open();
    for (const int key : {1, 2}) {
        const Result scan = ZRTScanOpen(customers, key);
        RawRecord record(2176);
        auto code = model.begin();
        std::string last;
        std::size_t count = 0;
        for (; ZRTScanNext(customers, scan, record).ok(); ++count) {
            const std::string text = text_at(record, 26, 6);
            // Has to stop the test here, because model[text] below would add a missing code to the
            // model and so spoil the count.
            ASSERT_TRUE(model.contains(text));
            EXPECT_EQ(text_at(record, 32, 1), model[text].second);
            // The map is sorted by code like key 1, so both can be followed side by side. Key 2
            // goes by name, where the order is checked through the last text alone.
            if (key == 1) {
                EXPECT_EQ(text, (code++)->first);
            }
            EXPECT_LE(last, text_at(record, key == 1 ? 26 : 32, 6));
            last = text_at(record, key == 1 ? 26 : 32, 6);
        }
        // Catches records that the walk left out, which the checks inside the loop can't see.
        EXPECT_EQ(count, model.size());
    }
}

// A program whose archives have other keys than the one before finds everything by them.
TEST_F(Records, keys_that_changed_are_made_anew_at_the_next_opening)
{
    ASSERT_EQ(ZRTPutRecordFromRecID(customers, 0, customer("C00001", "Rossi")), 1);
    close();
    sqlite3* file = nullptr;
    ASSERT_EQ(sqlite3_open(path.c_str(), &file), SQLITE_OK);
    // Spoils the keys behind the engine's back while the archive is closed. The mark of 0 is what
    // must make the next opening build them anew.
    ASSERT_EQ(sqlite3_exec(file, "UPDATE entry SET key = 'old'; UPDATE layout SET mark = 0", nullptr, nullptr,
                  nullptr),
        SQLITE_OK);
    sqlite3_close(file);
    open();
    EXPECT_EQ(ZRTKey2RecID(customers, 2, key_bytes("rossi")), 1);
    EXPECT_FALSE(ZRTKeyExists(customers, 1, key_bytes("old")));
}
