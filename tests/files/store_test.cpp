#include "kt4/files/store.h"

#include "kt4/files/replace.h"
#include "tests/files/power_cut.h"

#include <gtest/gtest.h>

#include <random>

static std::span<const std::byte> bytes(std::string_view text)
{
    return std::as_bytes(std::span(text));
}

static std::string text_of(const SRResFile& file, Code type, std::int32_t id)
{
    std::span<const std::byte> data;
    if (const Result found = SRLoadResource(file, type, id, data); !found.ok())
        return "(" + std::to_string(found) + ")";
    return {reinterpret_cast<const char*>(data.data()), data.size()};
}

class StoreTest : public testing::Test {
protected:
    void SetUp() override { ASSERT_EQ(SRCreateResFile(path, id("Norv"), id("VPRF"), 0), 0); }
    void open(int flags = store_flag::write) { ASSERT_EQ(SROpenResFile(store, path, flags), 0); }
    void reopen()
    {
        ASSERT_EQ(SRCloseResFile(store), 0);
        open();
    }
    void add(std::int32_t number, std::string_view text)
    {
        ASSERT_EQ(SRAddResource(store, id("cstr"), number, bytes(text)), 0);
    }
    std::vector<std::byte> file_bytes() const
    {
        std::vector<std::byte> content;
        EXPECT_EQ(read_file(path, content), 0);
        return content;
    }

    Scratch scratch;
    std::string path = scratch / "texts.res";
    SRResFile store;
};

TEST_F(StoreTest, the_file_has_the_layout_that_other_readers_know)
{
    EXPECT_EQ(file_bytes().size(), 32u + 1024);
    open();
    add(7, "abc");
    ASSERT_EQ(SRCloseResFile(store), 0);
    const auto content = file_bytes();
    const auto word = [&](std::size_t at) { return load_little<std::uint32_t>(content.data() + at); };
    const std::uint32_t all = 0xFFFFFFFF;
    const std::uint32_t expected[][4]
        = {{id("mapl"), all, 16, 0}, {id("rmap"), all, 1, 1024}, {id("cstr"), 7, 1056, 3}};
    for (std::size_t i = 0; i < 12; ++i)
        EXPECT_EQ(word(4 * i), expected[i / 4][i % 4]) << i;
    EXPECT_EQ(word(1056), id("cstr"));
    EXPECT_EQ(content.size(), 1056u + 16 + 3);
}

TEST_F(StoreTest, room_is_used_again_for_the_same_length)
{
    open();
    add(1, "one");
    add(2, "two");
    add(1, "eleven");
    const std::size_t size = [&] {
        reopen();
        return file_bytes().size();
    }();
    add(3, "new");
    add(2, "TWO");
    reopen();
    EXPECT_EQ(file_bytes().size(), size);
    EXPECT_EQ(text_of(store, id("cstr"), 1), "eleven");
    EXPECT_EQ(text_of(store, id("cstr"), 2), "TWO");
    EXPECT_EQ(text_of(store, id("cstr"), 3), "new");
    EXPECT_EQ(text_of(store, id("cstr"), store_flag::any), "new");
    ASSERT_EQ(SRDeleteResource(store, id("cstr"), 2), 0);
    EXPECT_EQ(SRDeleteResource(store, id("cstr"), 2), not_found);
    EXPECT_EQ(SRDeleteResource(store, id("rmap"), -1), bad_argument);
    reopen();
    EXPECT_EQ(text_of(store, id("cstr"), 2), "(" + std::to_string(not_found) + ")");
}

TEST_F(StoreTest, the_map_moves_when_it_outgrows_its_room)
{
    open();
    for (int i = 0; i < 65; ++i)
        add(i, std::to_string(i));
    reopen();
    const auto content = file_bytes();
    const auto map = load_little<std::uint32_t>(content.data() + 8);
    EXPECT_EQ(map + 16 + 2048, content.size());
    EXPECT_EQ(load_little<Code>(content.data() + 16), id("rdel"));
    for (int i = 0; i < 65; ++i)
        EXPECT_EQ(text_of(store, id("cstr"), i), std::to_string(i));
}

TEST_F(StoreTest, a_walk_goes_in_file_order_and_stops_when_told)
{
    open();
    add(5, "five");
    add(3, "three");
    std::string seen;
    const auto collect = [](const SRResHeader& header, std::span<const std::byte>, void* user) {
        *static_cast<std::string*>(user) += code_text(header.type) + std::to_string(header.id) + " ";
        return header.id == 3 ? -77 : 0;
    };
    EXPECT_EQ(SRWalkThru(store, static_cast<Code>(store_flag::any), store_flag::any, collect, &seen), -77);
    EXPECT_EQ(seen, "mapl-1 rmap-1 cstr5 cstr3 ");
}

TEST_F(StoreTest, data_may_come_in_pieces_but_never_run_over)
{
    open();
    add(1, "before");
    ASSERT_EQ(SRAddResourceHeader(store, {id("cstr"), 2, 7, 6}), 0);
    add(3, "behind");
    ASSERT_EQ(SRAddResourceHeader(store, {id("cstr"), 2, 7, 6}), 0);
    ASSERT_EQ(SRAppendData(store, bytes("abc")), 0);
    EXPECT_EQ(SRAppendData(store, bytes("defg")), bad_argument);
    ASSERT_EQ(SRAppendData(store, bytes("def")), 0);
    reopen();
    EXPECT_EQ(text_of(store, id("cstr"), 2), "abcdef");
    EXPECT_EQ(text_of(store, id("cstr"), 3), "behind");
    ResourceWalk walk = SRFirst(id("cstr"), 2);
    ASSERT_EQ(SRNext(store, walk), 0);
    EXPECT_EQ(walk.header.attributes, 7);
    EXPECT_EQ(SRNext(store, walk), 1);
}

TEST_F(StoreTest, takes_over_the_resources_of_another)
{
    open();
    add(1, "one");
    add(2, "two");
    add(3, "three");
    ASSERT_EQ(SRDeleteResource(store, id("cstr"), 3), 0);
    ASSERT_EQ(SRCloseResFile(store), 0);
    const std::string other = scratch / "other";
    ASSERT_EQ(SRCreateResFile(other, 0, 0, 0), 0);
    ASSERT_EQ(SROpenResFile(store, other, store_flag::write), 0);
    add(1, "older");
    ASSERT_EQ(SRCloseResFile(store), 0);
    int copied = 0;
    const auto all_but_the_second = [&](int done, const SRResHeader& header) {
        copied += done;
        return header.id == 2;
    };
    ASSERT_EQ(SRJoinResFiles(other, path, all_but_the_second), 0);
    EXPECT_EQ(copied, 1);
    EXPECT_EQ(SRJoinResFiles(other, scratch / "none"), file_error::not_found);
    ASSERT_EQ(SROpenResFile(store, other, store_flag::read), 0);
    EXPECT_EQ(text_of(store, id("cstr"), 1), "one");
    EXPECT_EQ(text_of(store, id("cstr"), 2), "(" + std::to_string(not_found) + ")");
}

TEST_F(StoreTest, says_who_may_write)
{
    open();
    SRResFile second;
    EXPECT_EQ(SROpenResFile(second, path, store_flag::write), file_error::open_for_writing);
    ASSERT_EQ(SROpenResFile(second, path, store_flag::read), 0);
    EXPECT_EQ(SRAddResource(second, id("cstr"), 1, bytes("x")), file_error::write_protected);
    EXPECT_EQ(SRCreateResFile(path, 0, 0, 0), file_error::open_for_writing);
    ASSERT_EQ(SRCloseResFile(store), 0);
    EXPECT_EQ(SRCloseResFile(store), bad_argument);
    EXPECT_EQ(SRCreateResFile(path, 0, 0, 0), file_error::exists);
    EXPECT_EQ(SROpenResFile(second, scratch / "none", store_flag::read), file_error::not_found);
}

TEST_F(StoreTest, headers_may_lie_in_the_other_byte_order)
{
    ASSERT_EQ(SRCreateResFile(path, 0, 0, store_flag::replace | store_flag::create_swapped), 0);
    open(store_flag::write | store_flag::swapped);
    add(7, "abc");
    ASSERT_EQ(SRCloseResFile(store), 0);
    EXPECT_EQ(load_big<Code>(file_bytes().data()), id("mapl"));
    EXPECT_EQ(SROpenResFile(store, path, store_flag::read), bad_argument);
    open(store_flag::read | store_flag::swapped);
    EXPECT_EQ(text_of(store, id("cstr"), 7), "abc");
}

TEST_F(StoreTest, without_a_map_resources_are_only_added)
{
    ASSERT_EQ(SRCreateResFile(path, 0, 0, store_flag::replace | store_flag::without_map), 0);
    open();
    add(1, "first");
    add(1, "second");
    EXPECT_EQ(text_of(store, id("cstr"), 1), "first");
    reopen();
    EXPECT_EQ(file_bytes().size(), 16u + 21 + 22);
    EXPECT_EQ(text_of(store, id("cstr"), 1), "first");
    EXPECT_EQ(SRDeleteResource(store, id("cstr"), 1), not_found);
}

// Every damaged copy opens or is refused; what opens can be read, changed and saved.
TEST_F(StoreTest, damaged_files_never_do_harm)
{
    open();
    for (int i = 0; i < 20; ++i)
        add(i, std::string(i, 'x'));
    ASSERT_EQ(SRDeleteResource(store, id("cstr"), 4), 0);
    ASSERT_EQ(SRCloseResFile(store), 0);
    const auto sound = file_bytes();
    const UnsyncedFileSystem quick;
    std::mt19937 random(1);
    int refused = 0;
    for (int round = 0; round < 300; ++round) {
        auto damaged = sound;
        if (round % 3 == 0)
            damaged.resize(random() % sound.size());
        for (int i = 0; i < 4 && !damaged.empty(); ++i) {
            const std::size_t at = round % 2 ? 12 + random() % 36 : 1056 + random() % 500;
            const std::byte values[]
                = {std::byte {0xFF}, std::byte {0x7F}, std::byte {0}, std::byte(random())};
            damaged[at % damaged.size()] = values[random() % 4];
        }
        ASSERT_EQ(replace_file(path, damaged), 0);
        if (!SROpenResFile(store, path, store_flag::write).ok()) {
            ++refused;
            continue;
        }
        add(3, "another length");
        add(100, "");
        ignore(SRDeleteResource(store, id("cstr"), 5), "it may be gone already");
        EXPECT_EQ(text_of(store, id("cstr"), 3), "another length");
        ASSERT_EQ(SRCloseResFile(store), 0);
        open();
        EXPECT_EQ(text_of(store, id("cstr"), 3), "another length");
        ASSERT_EQ(SRCloseResFile(store), 0);
    }
    EXPECT_GT(refused, 30);
    EXPECT_LT(refused, 270);
}
