/*
 * Reads the same cards in different ways and checks that the answers agree: by row along a key, in
 * blocks, by part of a text, by conditions, and as counts in the status. add_customers() ties
 * number, code and name of a card together, so the expected row can be worked out for either key.
 * Entries and specs are read byte by byte, which binds the tests to their layout.
 */
#include "company.h"

#include "kt4/base/dds.h"

#include <cstring>

class Lists : public Company {
protected:
    static constexpr Code customers = id("DBCF");

    // Codes rise while names fall, so the two keys run against each other.
    void add_customers(int count)
    {
        Transaction transaction;
        // With 20 cards, number 1 is C00001 with the name D00020, and number 20 is C00020 with
        // D00001. The numbers equal i only in an archive that had no customers.
        for (int i = 1; i <= count; ++i) {
            ASSERT_EQ(
                ZRTPutRecordFromRecID(customers, 0, customer(numbered('C', i), numbered('D', count - i + 1))),
                i);
        }
        ASSERT_EQ(transaction.commit(), 0);
    }
};

TEST_F(Lists, rows_and_records_agree_through_changes)
{
    add_customers(2000);
    KeyEntry entry {};
    RawRecord record(2176);
    // Goes both ways: from the row to the card, then from the code back to the row. In an entry
    // the number stands at 4, the row at 8 and the key from 12.
    const auto check = [&](int row, const char* code) {
        ASSERT_EQ(ZRTGetData(customers, 1, data_nth, row, entry, record), 0);
        EXPECT_EQ(text_at(record, 26, 6), code) << row;
        RecordSpec spec;
        ASSERT_GT(ZRTKey2RecSpec(customers, 1, key_bytes(code), &spec), 0);
        EXPECT_EQ(spec.row, row);
        EXPECT_EQ(spec.id, load_little<std::int32_t>(entry.data() + 4));
        EXPECT_EQ(std::memcmp(entry.data() + 12, code, 6), 0);
    };
    check(1, "C00001");
    check(1999, "C01999");
    for (int i = 1; i <= 700; ++i)  // enough to empty whole stretches
        ASSERT_EQ(ZRTDeleteRecordFromRecID(customers, 500 + i), 0);
    // C00501 to C01200 are gone, so C01201 moves up to row 501 and the last of the 1300 that
    // remain is C02000.
    check(501, "C01201");
    check(1300, "C02000");
    for (int i = 0; i < 600; ++i)  // and to fill one beyond its measure
        ASSERT_GT(ZRTPutRecordFromRecID(customers, 0, customer("B" + std::to_string(10000 + i), "x")), 0);
    // The new codes sort before every C, so they take the first 600 rows and C00001 comes to 601.
    check(1, "B10000");
    check(600, "B10599");
    check(601, "C00001");
    check(1900, "C02000");
    EXPECT_EQ(ZRTGetKey(customers, 1, key_nth, 1901, entry), database::code::end_of_walk);
    ASSERT_EQ(ZRTGetData(customers, 1, key_nth, 600, entry, record), 0);
    // data_next goes on from what entry holds, here row 600, and not from the row argument.
    ASSERT_EQ(ZRTGetData(customers, 1, data_next, 0, entry, record), 0);
    EXPECT_EQ(text_at(record, 26, 6), "C00001");
    EXPECT_EQ(load_little<std::int32_t>(entry.data() + 8), 601);
}

TEST_F(Lists, a_block_gives_as_many_records_as_there_are)
{
    add_customers(20);
    KeyEntry last {};
    RawRecord slots(12 * 100);
    EXPECT_EQ(ZRTGetCache(customers, 2, 1, last, slots, 100, 12), 12);
    // By name the last card comes first, so row 12 is number 20 - 12 + 1 = 9. From row 15 on there
    // are 6 cards left, from 21 none.
    EXPECT_EQ(text_at(slots, 26, 6), "C00020");
    EXPECT_EQ(text_at(slots, 11 * 100 + 26, 6), "C00009");
    EXPECT_EQ(load_little<std::int32_t>(last.data() + 4), 9);
    EXPECT_EQ(load_little<std::int32_t>(last.data() + 8), 12);
    EXPECT_EQ(ZRTGetCache(customers, 2, 15, last, slots, 100, 12), 6);
    EXPECT_EQ(ZRTGetCache(customers, 2, 21, last, slots, 100, 12), 0);
}

TEST_F(Lists, a_find_gives_every_hit_with_its_row)
{
    ASSERT_GT(ZRTPutRecordFromRecID(customers, 0, customer("C00001", "Bar Forl\x93")), 0);
    ASSERT_GT(ZRTPutRecordFromRecID(customers, 0, customer("C00002", "Forlani & C.")), 0);
    ASSERT_GT(ZRTPutRecordFromRecID(customers, 0, customer("C00003", "Forno del Corso")), 0);
    const struct {
        const char* text;
        int from_start;
        std::vector<int> rows;
    } cases[] = {
        {"for", 1, {2, 3}},
        {"forl                ", 1, {2}},
        {"forli", 0, {1}},
        {"for", 0, {1, 2, 3}},
        {"zeta", 0, {}},
    };
    // The names sort in the order in which they were added, so the rows are 1, 2 and 3. Without
    // from_start a hit may lie anywhere in the name, and blanks at the end of the text do not
    // count.
    for (const auto& c : cases) {
        Buffer specs;
        const Result found = ZRTFindPartialKeys(customers, 2, key_bytes(c.text), c.from_start, specs, 0);
        EXPECT_EQ(found, c.rows.empty() ? database::code::nothing_found : static_cast<int>(c.rows.size()))
            << c.text;
        std::vector<int> rows;
        for (std::size_t at = 0; at < dds_bytes(specs).size(); at += sizeof(RecordSpec))
            rows.push_back(load_little<std::int32_t>(dds_bytes(specs).data() + at + 4));
        EXPECT_EQ(rows, c.rows) << c.text;
    }
}

TEST_F(Lists, a_find_by_conditions_gives_the_records_that_meet_them)
{
    add_customers(5000);
    std::byte block[144] {};  // one condition: the name contains a text
    const std::int32_t words[] = {1, static_cast<std::int32_t>(customers), 1, 16, 9, 0, 32, 40};
    std::memcpy(block, words, sizeof words);
    std::memcpy(block + 32, "d0010", 5);
    block[82] = std::byte {5};
    Buffer specs;
    // Case does not count, so d0010 hits D00100 to D00109. D00109 belongs to card 5000 - 109 + 1 =
    // 4892, the first by code.
    EXPECT_EQ(ZRTFindFromSD(customers, block, specs), 10);
    const auto* first = dds_bytes(specs).data();
    EXPECT_EQ(load_little<std::int32_t>(first), 4892);
    EXPECT_EQ(load_little<std::int32_t>(first + 4), 4892);
    block[32] = std::byte {'x'};
    EXPECT_EQ(ZRTFindFromSD(customers, block, specs), database::code::nothing_found);
}

TEST_F(Lists, the_status_shows_counts_and_changes)
{
    const auto status = [&] {
        ZRTHeader header;
        ZRTFillSimpleHeader(header, 0, request::status, 0);
        ZRTRequest* request = ZRTInitNewReq(header);
        EXPECT_EQ(ZRTProcessReq(request), 0);
        const auto data = ZRTGetRAWDataPtr(request);
        // Copied, because the data belong to the request, which is destroyed below.
        RawRecord copy(data.begin(), data.end());
        EXPECT_EQ(copy.size(), 34u + 14u * static_cast<unsigned>(ZRTGetHeader(request).entries));
        ZRTDestroyReq(request);
        return copy;
    };
    const RawRecord before = status();
    EXPECT_STREQ(text_at(before, 0, 32).c_str(), "Prova.norv");
    ASSERT_GT(ZRTPutRecordFromRecID(customers, 0, customer("C00001", "x")), 0);
    const RawRecord after = status();
    int changed = 0;
    for (std::size_t at = 34; at < after.size(); at += 14) {
        const auto code = load_little<Code>(after.data() + at);
        const bool same = std::equal(before.begin() + static_cast<std::ptrdiff_t>(at),
            before.begin() + static_cast<std::ptrdiff_t>(at + 14),
            after.begin() + static_cast<std::ptrdiff_t>(at));
        EXPECT_EQ(same, code != customers && code != id("LGLG")) << code_text(code);
        changed += !same;
        if (code == customers) {
            EXPECT_EQ(load_little<std::int32_t>(after.data() + at + 4), 1);
        }
    }
    // One write changes two lines, customers and LGLG; the sum also fails if one of them is not in
    // the status.
    EXPECT_EQ(changed, 2);
    ASSERT_EQ(ZRTAskDelete(customers, 1), 0);
    EXPECT_EQ(status(), after) << "a question is no change";
}
