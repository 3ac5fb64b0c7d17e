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
    SDBCreateEx(child, &loaded);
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

TEST_F(SmallDatabaseTest, what_was_disposed_of_does_not_hinder_loading)
{
    const std::int32_t logo = SDBGetReference(database, id("pict"), 9);
    EXPECT_EQ(SDBCloseNode(database, logo), not_open);
    const SDBNode* open = SDBOpenNode(database, logo);
    ASSERT_EQ(SDBOpenNode(database, logo), open);
    EXPECT_EQ(SDBGetUsers(database, logo), 2);
    EXPECT_EQ(SDBSetHFile(database, logo, "new"), in_use);
    EXPECT_EQ(SDBCloseNode(database, logo, SDBClosing::dispose), in_use);
    EXPECT_EQ(SDBCloseNode(database, logo), 0);
    EXPECT_EQ(SDBCloseNode(database, logo, SDBClosing::dispose), 0);
    EXPECT_EQ(SDBGetUsers(database, logo), no_such_node);
    EXPECT_EQ(SDBOpenNode(database, logo), nullptr);
    EXPECT_EQ(SDBNewHFile(database, id("pict"), 10, 0, "Stamp", "ink"), logo);
    EXPECT_GT(SDBNewHFile(database, id("pict"), 9, 0, "Logo", "again"), logo);

    const SDBEntry elsewhere {.flags = 32, .type = id("LINK"), .id = 1, .name = "Elsewhere"};
    const SDBEntry nowhere {.flags = 16, .type = id("pict"), .id = 99, .name = "Nowhere"};
    ASSERT_EQ(SDBDirAddEntry(database, 0, 0, elsewhere), 0);
    ASSERT_EQ(SDBDirAddEntry(database, 0, -1, nowhere), 0);
    EXPECT_EQ(SDBDirSearchEntry(database, 0, "Nowhere"), 6);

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

TEST_F(SmallDatabaseTest, walks_both_ways)
{
    SDBDirCursor line;
    ASSERT_EQ(SDBDirStartEnum(database, line, 0, SDBStart::before_first), 0);
    EXPECT_EQ(SDBDirNextEnum(database, line), 1);
    EXPECT_EQ(line.line.name, "Info");
    EXPECT_EQ(SDBDirNextEnum(database, line), 2);
    EXPECT_EQ(SDBDirNextEnum(database, line), after_last);
    EXPECT_EQ(SDBDirPrevEnum(database, line), 2);
    EXPECT_EQ(line.line.name, "Logo");

    const std::int32_t list = SDBGetReference(database, id("sdql"), 3);
    SDBQListCursor item;
    EXPECT_EQ(SDBDirStartEnum(database, line, list, SDBStart::before_first), not_a_directory);
    EXPECT_EQ(SDBQListStartEnum(database, item, 0, SDBStart::before_first), not_a_list);
    ASSERT_EQ(SDBQListStartEnum(database, item, list, SDBStart::after_last), 0);
    EXPECT_EQ(SDBQListPrevEnum(database, item), 51);
    EXPECT_EQ(item.line.value, "a second one");
    while (SDBQListPrevEnum(database, item) > 0) { }
    EXPECT_EQ(SDBQListPrevEnum(database, item), before_first);
    EXPECT_EQ(SDBQListNextEnum(database, item), 1);

    std::string_view text;
    EXPECT_EQ(SDBQListGetByIndex(database, list, 8, SDBPart::key, text), 2);
    EXPECT_EQ(text, "F7");
    EXPECT_EQ(SDBQListGetByIndex(database, list, 52, SDBPart::value, text), outside_range);
}

TEST_F(SmallDatabaseTest, is_stored_in_either_byte_order)
{
    const std::int32_t logo = SDBGetReference(database, id("pict"), 9);
    const Handle block = kt2newhandleclear(5);
    ASSERT_EQ(SDBSetHFileHandle(database, logo, block), logo);
    Handle same;
    EXPECT_EQ(SDBGetHFileHandle(database, logo, same), logo);
    EXPECT_EQ(same, block);
    EXPECT_EQ(SDBSetHFileHandle(database, logo, same), logo);
    EXPECT_EQ(SDBSetHFileHCopy(database, logo, same), 5);
    EXPECT_GT(SDBNewHFile(database, id("pict"), 20, 0, "Empty", ""), logo);
    ASSERT_GT(SDBNewNode(database, id("note"), 1, logo, "Plain", "text"), 0);

    const std::string swapped = scratch / "swapped";
    ASSERT_EQ(create_store(store, swapped, 0, 0, store_flag::create_swapped), 0);
    EXPECT_EQ(SDBCheckFromSR(store), not_found);
    ASSERT_EQ(SDBSaveDirToSR(database, store, 0, SDBDepth::with_contents), 0);
    ASSERT_EQ(SRCloseResFile(store), 0);
    const int flags = store_flag::read | store_flag::swapped;
    EXPECT_EQ(SDBCheck(swapped, flags), 0);
    SDB loaded;
    EXPECT_FALSE(SDBIsValid(loaded));
    EXPECT_FALSE(SDBLoadEx(loaded, swapped, flags, std::endian::little).ok());
    ASSERT_EQ(SDBLoadEx(loaded, swapped, flags, std::endian::big), 0);
    const std::int32_t list = SDBGetReference(loaded, id("sdql"), 3);
    EXPECT_EQ(SDBSearchInQList(loaded, list, "F49", nullptr), 50);
    EXPECT_EQ(SDBGetHFile(loaded, SDBGetReference(loaded, id("pict"), 9)).size(), 5u);
    SDBVoid(loaded);
    EXPECT_TRUE(SDBIsValid(loaded));
    EXPECT_EQ(SDBGetReference(loaded, id("sdql"), 3), not_found);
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
