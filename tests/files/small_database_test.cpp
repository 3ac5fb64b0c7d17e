#include "kt4/files/small_database.h"

#include "tests/files/scratch.h"

#include <gtest/gtest.h>

#include <cstring>
#include <random>

using namespace small_database_error;

class SmallDatabaseTest : public testing::Test {
protected:
    void SetUp() override
    {
        SDBCreate(database);
        const std::int32_t info = SDBNewDir(database, 2, 0, "Info");
        const std::int32_t list
            = SDBNewQList(database, 3, info, "CardDesc", list_item::text, list_item::up_to_255);
        ASSERT_GT(list, 0);
        for (int i = 0; i < 50; ++i)
            ASSERT_EQ(SDBAddToQList(database, list, "F" + std::to_string(i), std::string(i, 'x')), 0);
        ASSERT_EQ(SDBAddToQList(database, list, "F7", "a second one"), 0);
        ASSERT_GT(SDBNewHFile(database, id("pict"), 9, 0, "Logo", std::string("\0\1\2", 3)), 0);
        ASSERT_EQ(SRCreateResFile(path, 0, 0, 0), 0);
        ASSERT_EQ(SROpenResFile(store, path, store_flag::write), 0);
    }

    Scratch scratch;
    std::string path = scratch / "dictionary";
    SRResFile store;
    SDB database;
};

TEST_F(SmallDatabaseTest, finds_by_path_and_key_after_it_was_stored)
{
    ASSERT_EQ(SDBSaveToSR(database, store), 0);
    SDB loaded;
    ASSERT_EQ(SDBLoadFromSR(loaded, store), 0);
    SDBEntry entry;
    EXPECT_EQ(SDBGSearchFromPath(loaded, "/Info/CardDesc", &entry), SDBGetReference(loaded, id("sddr"), 2));
    EXPECT_EQ(entry.type, id("sdql"));
    const std::int32_t list = SDBGetReference(loaded, entry.type, entry.id);
    std::string_view value;
    EXPECT_EQ(SDBSearchInQList(loaded, list, "F7", &value), 8);
    EXPECT_EQ(value, "xxxxxxx");
    EXPECT_EQ(SDBSearchInQList(loaded, list, "F", &value), not_found);
    EXPECT_EQ(SDBGetHFile(loaded, SDBGetReference(loaded, id("pict"), 9)), std::string_view("\0\1\2", 3));

    EXPECT_EQ(SDBGSearchFromPath(loaded, "/Info/", nullptr), 0);
    EXPECT_EQ(SDBGSearchFromPath(loaded, "Info", nullptr), bad_argument);
    EXPECT_EQ(SDBGSearchFromPath(loaded, "/Info/None", nullptr), not_found);
    EXPECT_EQ(SDBGSearchFromPath(loaded, "/Logo/More", nullptr), path_through_element);

    SDB child;
    SDBCreate(child, &loaded);
    const SDB* found_in = nullptr;
    EXPECT_GT(SDBGetReferenceEx(child, id("pict"), 9, &found_in), 0);
    EXPECT_EQ(found_in, &loaded);
}

TEST_F(SmallDatabaseTest, refuses_what_does_not_fit)
{
    const std::int32_t list = SDBGetReference(database, id("sdql"), 3);
    EXPECT_EQ(SDBAddToQList(database, list, "key", std::string(256, 'x')), item_too_long);
    EXPECT_EQ(SDBAddToQList(database, 0, "key", ""), not_a_list);
    EXPECT_EQ(SDBAddToQList(database, 99, "key", ""), no_such_node);
    EXPECT_EQ(SDBNewDir(database, 2, 0, "Again"), element_exists);
    EXPECT_EQ(SDBNewDir(database, 5, list, "Below"), not_a_directory);
}

TEST_F(SmallDatabaseTest, what_was_taken_out_is_missed_by_nobody)
{
    const std::int32_t info = SDBGetReference(database, id("sddr"), 2);
    ASSERT_EQ(SDBRemove(database, info), 0);
    EXPECT_EQ(SDBGetReference(database, id("sdql"), 3), not_found);
    EXPECT_EQ(SDBRemove(database, info), no_such_node);
    EXPECT_EQ(SDBRemove(database, 0), bad_argument);
    EXPECT_EQ(SDBNewHFile(database, id("pict"), 10, 0, "Stamp", "ink"), info);

    const SDBEntry elsewhere {.flags = 32, .type = id("LINK"), .id = 1, .name = "Elsewhere"};
    const SDBEntry nowhere {.flags = 16, .type = id("pict"), .id = 99, .name = "Nowhere"};
    ASSERT_EQ(SDBDirAddEntry(database, 0, 0, elsewhere), 0);
    ASSERT_EQ(SDBDirAddEntry(database, 0, -1, nowhere), 0);
    EXPECT_EQ(SDBDirSearchEntry(database, 0, "Nowhere"), 4);

    const std::string saved = scratch / "saved";
    ASSERT_EQ(SDBSave(database, saved, 0, 0), 0);
    SDB loaded;
    ASSERT_EQ(SDBLoad(loaded, saved), 0);
    EXPECT_EQ(SDBDirSearchEntryId(loaded, 0, id("LINK"), 1), 1);
    EXPECT_EQ(SDBDirSearchEntry(loaded, 0, "Nowhere"), bad_argument);
    const std::int32_t stamp = SDBGetReference(loaded, id("pict"), 10);
    Handle copy;
    EXPECT_EQ(SDBGetHFileHCopy(loaded, stamp, copy), 3);
    EXPECT_EQ(std::memcmp(kt2lockhandle(copy), "ink", 3), 0);
    kt2disposehandle(copy);
    EXPECT_EQ(SDBSetHFile(loaded, stamp, "dry"), stamp);
    EXPECT_EQ(SDBGetHFile(loaded, stamp), "dry");
}

TEST_F(SmallDatabaseTest, damaged_parts_never_do_harm)
{
    const struct {
        Code type;
        std::int32_t id;
    } parts[] = {{id("sdrt"), 0}, {id("sddr"), 2}, {id("sdql"), 3}};
    std::mt19937 random(1);
    int refused = 0;
    for (int round = 0; round < 1200; ++round) {
        ASSERT_EQ(SDBSaveToSR(database, store), 0);
        const auto part = parts[round % 3];
        std::span<const std::byte> sound;
        ASSERT_EQ(SRLoadResource(store, part.type, part.id, sound), 0);
        std::vector<std::byte> damaged(sound.begin(), sound.end());
        damaged[60 + random() % (damaged.size() - 60)] = static_cast<std::byte>(random());
        damaged.resize(round % 4 ? damaged.size() : random() % damaged.size());
        ASSERT_EQ(SRAddResource(store, part.type, part.id, damaged), 0);
        SDB loaded;
        refused += !SDBLoadFromSR(loaded, store).ok();
    }
    EXPECT_GT(refused, 200);
}
