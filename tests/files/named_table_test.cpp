#include "kt4/files/named_table.h"

#include "tests/files/scratch.h"

#include <gtest/gtest.h>

#include <random>

class NamedTableTest : public testing::Test {
protected:
    void SetUp() override { ASSERT_EQ(ATCreate(table), 0); }
    void TearDown() override { ATClose(table); }

    NamedTable table;
};

TEST_F(NamedTableTest, entries_are_found_by_id_by_place_and_by_their_beginning)
{
    EXPECT_EQ(ATAdd(table, id("FMER"), "Fattura già emessa"), 1);
    EXPECT_EQ(ATAdd(table, -1, ""), 2);
    EXPECT_EQ(ATAdd(table, -1, "ABCD"), 3);
    EXPECT_EQ(ATAdd(table, id("FMER"), "x"), already_exists);
    EXPECT_EQ(ATAdd(table, 2, "x"), already_exists);
    EXPECT_EQ(ATCount(table), 3);
    EXPECT_EQ(ATGet(table, id("FMER")), "Fattura già emessa");
    EXPECT_EQ(ATGet(table, 1), "Fattura già emessa");
    EXPECT_EQ(ATGet(table, 3), "ABCD");
    EXPECT_EQ(ATGet(table, 0), "");
    EXPECT_EQ(ATGet(table, 4), "");
    EXPECT_EQ(ATGet(table, id("NONE")), "");
    EXPECT_EQ(ATGetName(table, 1), static_cast<std::int32_t>(id("FMER")));
    EXPECT_EQ(ATGetName(table, 4), 0);
    EXPECT_EQ(ATSearchData(table, "abc"), 3);
    EXPECT_EQ(ATSearchData(table, "abcde"), not_found);
}

TEST_F(NamedTableTest, comes_back_from_a_store_and_refuses_damage)
{
    for (int i = 0; i < 50; ++i)
        ASSERT_EQ(ATAdd(table, static_cast<std::int32_t>(id("AAAA")) + i, std::to_string(i)), i + 1);
    Scratch scratch;
    const std::string path = scratch / "texts.res";
    SRResFile store;
    ASSERT_EQ(SRCreateResFile(path, 0, 0, 0), 0);
    ASSERT_EQ(SROpenResFile(store, path, store_flag::write), 0);
    ASSERT_EQ(SRAddResource(store, id("cstr"), 1, handle_bytes(table.block)), 0);
    NamedTable loaded;
    ASSERT_EQ(ATOpen(store, id("cstr"), 1, loaded), 0);
    for (int i = 0; i < 50; ++i)
        EXPECT_EQ(ATGet(loaded, static_cast<std::int32_t>(id("AAAA")) + i), std::to_string(i));
    ATClose(loaded);

    std::mt19937 random(1);
    const auto whole = handle_bytes(table.block);
    int refused = 0;
    for (int round = 0; round < 2000; ++round) {
        std::vector<std::byte> damaged(whole.begin(), whole.end());
        damaged[random() % (round % 2 ? 36 : damaged.size())] = static_cast<std::byte>(random());
        damaged.resize(round % 5 ? damaged.size() : random() % damaged.size());
        ASSERT_EQ(SRAddResource(store, id("cstr"), 1, damaged), 0);
        if (!ATOpen(store, id("cstr"), 1, loaded).ok()) {
            ++refused;
            continue;
        }
        EXPECT_EQ(ATSearchData(loaded, "nowhere"), not_found);
        EXPECT_GT(ATAdd(loaded, -1, "one more"), 0);
        EXPECT_EQ(ATGet(loaded, ATCount(loaded)), "one more");
        ATClose(loaded);
    }
    EXPECT_GT(refused, 200);
}
