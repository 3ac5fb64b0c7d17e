/*
 * Takes a table of texts through its life: made, filled, searched, emptied, stored and loaded
 * again. An entry is reached by its id or by its place, which counts from 1 and moves up when an
 * earlier entry goes. The last test damages a stored table at random and expects ATLoad either to
 * refuse it or to give a table that can still be searched and added to.
 */
#include "kt4/files/named_table.h"

#include "tests/files/scratch.h"

#include <gtest/gtest.h>

#include <random>

class NamedTable : public testing::Test {
protected:
    void TearDown() override { ATUnload(table); }

    ATTable table;
};

TEST_F(NamedTable, entries_are_found_by_id_by_place_and_by_their_beginning)
{
    EXPECT_EQ(ATAdd(table, 1, "no block"), bad_argument);
    ASSERT_EQ(ATNew(table, id("cstr"), 20, 4), 0);
    EXPECT_EQ(ATAdd(table, id("FMER"), std::string_view("Fattura\0", 8)), 1);
    // With -1 an entry has no id of its own, so several may be added this way.
    EXPECT_EQ(ATAdd(table, -1, ""), 2);
    EXPECT_EQ(ATAdd(table, -1, "ABCD"), 3);
    EXPECT_EQ(ATAdd(table, id("FMER"), "x"), already_exists);
    // 2 is already the place of an entry, so it can't serve as an id.
    EXPECT_EQ(ATAdd(table, 2, "x"), already_exists);
    EXPECT_EQ(ATAdd(table, -1, std::string(70, 'x')), table_full);
    EXPECT_EQ(ATGetNumOfEntries(table), 3);
    EXPECT_EQ(ATGet(table, id("FMER")), "Fattura");
    // The zero at the end is part of the 8 bytes, though ATGet stops before it.
    EXPECT_EQ(ATGetAddress(table, 1).size(), 8u);
    EXPECT_EQ(ATGet(table, 3), "ABCD");
    for (const std::int32_t key : {0, 4, static_cast<std::int32_t>(id("NONE"))}) {
        EXPECT_EQ(AT_n_entry(table, key), not_found);
        EXPECT_EQ(ATGet(table, key), "");
    }
    EXPECT_EQ(ATGetName(table, 1), static_cast<std::int32_t>(id("FMER")));
    EXPECT_EQ(ATGetName(table, 4), 0);
    // "abc" is the beginning of "ABCD"; one letter more than the entry has finds nothing.
    EXPECT_EQ(ATSearchData(table, "abc", Letters::any_case), 3);
    EXPECT_EQ(ATSearchData(table, "abc", Letters::exact), bad_argument);
    EXPECT_EQ(ATSearchData(table, "abcde", Letters::any_case), bad_argument);

    const Handle list = kt2newhandle(4);
    EXPECT_EQ(ATAddReference(table, id("lALI"), list), 4);
    EXPECT_EQ(ATGetReference(table, id("lALI")), list);
    EXPECT_EQ(ATGet(table, 4), "");
    EXPECT_EQ(ATAddReference(table, id("lAL2"), list), table_full);
    // The table holds only a reference, so the handle is disposed of here.
    kt2disposehandle(list);
}

TEST_F(NamedTable, a_new_entry_takes_the_room_of_a_deleted_one)
{
    std::vector<std::byte> block(2000);
    ASSERT_EQ(ATInit(block, 0), 0);
    // The free room starts at 1036 of 2000 bytes, which leaves 964. A block of 1035 bytes is
    // therefore too small.
    EXPECT_EQ(load_little<std::int32_t>(block.data() + 20), 1036);
    EXPECT_EQ(load_little<std::int32_t>(block.data() + 28), 964);
    EXPECT_EQ(ATInit(std::span(block).first(1035), 0), bad_argument);

    ASSERT_EQ(ATInit(block, 3), 0);
    for (const char* text : {"first", "second", "third"})
        EXPECT_GT(ATAdd(block, -1, text), 0);
    EXPECT_EQ(ATDel(block, 4), not_found);
    EXPECT_EQ(ATDel(block, 1), 1);
    // "second" has moved up to place 1, so the same number deletes another entry.
    EXPECT_EQ(ATDel(block, 1), 1);
    EXPECT_EQ(ATGet(block, 1), "third");
    // The deleted entries left rooms of 5 and 6 bytes. "seventh" needs 7 and fits neither,
    // "sixth!" takes the 6 and "fifth" the 5.
    EXPECT_EQ(ATAdd(block, -1, "seventh"), table_full);
    EXPECT_EQ(ATAdd(block, -1, "sixth!"), 2);
    EXPECT_EQ(ATAdd(block, -1, "fifth"), 3);
    EXPECT_EQ(ATAdd(block, -1, ""), table_full);
    EXPECT_EQ(ATGet(block, 1), "third");
    EXPECT_EQ(ATGet(block, 2), "sixth!");
    EXPECT_EQ(ATGet(block, 3), "fifth");
    EXPECT_EQ(ATVoid(block), 0);
    EXPECT_EQ(ATGetNumOfEntries(block), 0);
    EXPECT_EQ(ATAdd(block, -1, "new"), 1);
}

TEST_F(NamedTable, comes_back_from_a_store_and_refuses_damage)
{
    ASSERT_EQ(ATNew(table, 0, 12, 52), 0);
    for (int i = 0; i < 51; ++i)
        ASSERT_EQ(ATAdd(table, static_cast<std::int32_t>(id("AAAA")) + i, std::to_string(i)), i + 1);
    ASSERT_EQ(ATDel(table, 51), 51);
    const Scratch scratch;
    const std::string path = scratch / "texts.res";
    SRResFile store;
    ASSERT_EQ(SRCreateResFile(path, 0, 0, 0), 0);
    ASSERT_EQ(SROpenResFile(store, path, store_flag::write), 0);
    const ATBlock whole = table;
    ASSERT_EQ(SRAddResource(store, id("cstr"), 1, whole), 0);
    EXPECT_EQ(ATLength(store, id("cstr"), 1), static_cast<std::int32_t>(whole.size()));
    EXPECT_EQ(ATLength(store, id("cstr"), 2), not_found);
    ATTable loaded;
    ASSERT_EQ(ATLoad(loaded, store, id("cstr"), 1), 0);
    for (int i = 0; i < 50; ++i)
        EXPECT_EQ(ATGet(loaded, static_cast<std::int32_t>(id("AAAA")) + i), std::to_string(i));
    ATUnload(loaded);

    // A fixed seed repeats the same damage in each run.
    std::mt19937 random(1);
    int refused = 0;
    for (int round = 0; round < 2000; ++round) {
        std::vector<std::byte> damaged(whole.begin(), whole.end());
        // Odd rounds hit one of the first 36 bytes, even rounds any byte of the block.
        damaged[random() % (round % 2 ? 36 : damaged.size())] = static_cast<std::byte>(random());
        // Every fifth round also cuts the block to a random shorter length.
        damaged.resize(round % 5 ? damaged.size() : random() % damaged.size());
        ASSERT_EQ(SRAddResource(store, id("cstr"), 1, damaged), 0);
        if (!ATLoad(loaded, store, id("cstr"), 1).ok()) {
            ++refused;
            continue;
        }
        EXPECT_EQ(ATSearchData(loaded, "nowhere", Letters::any_case), bad_argument);
        for (const Result added : {ATAdd(loaded, -1, "1"), ATAdd(loaded, -1, "2")})
            EXPECT_TRUE(added == table_full || !ATGet(loaded, added).empty());
        ATUnload(loaded);
    }
    // 400 of the 2000 rounds cut the block, so a load that accepts nearly everything would show
    // here.
    EXPECT_GT(refused, 200);
}
