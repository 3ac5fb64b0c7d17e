/*
 * Works with the program's memory blocks: movable ones reached through a token, fixed ones reached
 * by address, and counted ones for finding leaks. The tests follow a block through locking,
 * resizing and disposal and check that a refused call leaves it usable. A last test splits error
 * codes into package and local number.
 */
#include "kt4/base/memory.h"

#include "kt4/base/pointer.h"

#include <gtest/gtest.h>

#include <string_view>

TEST(Memory, a_disposed_block_is_not_found_through_its_old_token)
{
    const Handle first = kt2newhandleclear(8);
    kt2disposehandle(first);
    // Made right after the disposal, this block could take over the place of the first one; its
    // token must still differ, or the late second disposal of the old token below would hit it.
    const Handle second = kt2newhandleclear(4);
    EXPECT_NE(first, second);
    EXPECT_EQ(kt2lockhandle(first), nullptr);
    EXPECT_EQ(kt2gethandlesize(second), 4);
    kt2disposehandle(first);
    EXPECT_NE(kt2lockhandle(second), nullptr);
    kt2disposehandle(second);
}

TEST(Memory, a_grown_block_keeps_its_bytes_and_clears_the_new_ones)
{
    const Handle handle = kt2newhandleclear(2);
    store_big<std::int16_t>(kt2lockhandle(handle), 0x1234);
    ASSERT_EQ(kt2sethandlesizeclear(handle, 4), 0);
    // Read high byte first, the old 0x1234 stays in front and the two added bytes are zeros.
    EXPECT_EQ(load_big<std::int32_t>(kt2lockhandle(handle)), 0x12340000);
    EXPECT_EQ(kt2sethandlesize(handle, -1), bad_argument);
    kt2disposehandle(handle);
}

TEST(Memory, a_nested_lock_leaves_the_block_as_it_was)
{
    const Handle handle = kt2newhandleclear(4);
    void* data = kt2lockhandle(handle);
    EXPECT_EQ(kt2recoverhandle(data), handle);
    // The address of a local variable belongs to no block, so the answer is an empty handle.
    EXPECT_FALSE(kt2recoverhandle(&data));
    std::int16_t was_locked = 0;
    EXPECT_EQ(kt2lockhandleex(handle, &was_locked), data);
    // Restores the state noted in was_locked. The block was locked before, so it stays locked
    // until the outer unlock.
    kt2unlockhandleex(handle, was_locked);
    EXPECT_TRUE(kt2handleislocked(handle));
    kt2unlockhandle(handle);
    EXPECT_FALSE(kt2handleislocked(handle));
    kt2disposehandle(handle);
    EXPECT_FALSE(kt2newhandlecopy(handle));
}

TEST(Memory, a_fixed_block_grows_only_where_it_stands)
{
    auto* block = static_cast<char*>(kt2newptrclear(4));
    std::memcpy(block, "abcd", 4);
    // Four bytes were asked for at the start, so 5 is refused and the size stays 4. After
    // shrinking to 2 the block may return to 4, with the regained bytes cleared.
    EXPECT_EQ(kt2setptrsize(block, 5), out_of_memory);
    EXPECT_EQ(kt2getptrsize(block), 4);
    EXPECT_EQ(kt2setptrsize(block, 2), 0);
    EXPECT_EQ(kt2setptrsizeclear(block, 4), 0);
    EXPECT_EQ(std::string_view(block, 4), std::string_view("ab\0\0", 4));
    kt2disposeptr(block);
    EXPECT_EQ(kt2newptr(-1), nullptr);
}

TEST(Memory, lost_blocks_are_counted)
{
    // Compared with a starting count, because other tests may have left blocks of their own.
    const int before = kt2mleak();
    // Room for 5 characters and a closing zero, the unused part filled with zeros.
    char* text = ktnew_strncpy("abc", 5);
    EXPECT_EQ(std::string_view(text, 6), std::string_view("abc\0\0\0", 6));
    text = static_cast<char*>(kt2realloc(text, 100));
    // The resized block still counts as one.
    EXPECT_EQ(kt2mleak(), before + 1);
    kt2free(text);
    kt2free(nullptr);
    EXPECT_EQ(kt2mleak(), before);
}

TEST(Error, a_code_names_its_package)
{
    const struct {
        std::int32_t code;
        std::int32_t local;
        const char* package;
    } cases[] = {
        {-43, -43, "Local OS"},
        {out_of_memory, -2, "Kt2 General"},
        {error_code(Package::file_index, -1), -1, "File Index Package"},
        {-(20 * 8388608) - 3, -3, "??"},
        {5, 5, ""},
    };
    for (const auto& c : cases) {
        std::string package;
        EXPECT_EQ(Kt2NormalizeError(c.code, nullptr, nullptr, &package), c.local);
        EXPECT_EQ(package, c.package) << c.code;
    }
}
