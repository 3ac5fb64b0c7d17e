#include "kt4/base/memory.h"

#include <gtest/gtest.h>

TEST(Memory, a_disposed_block_is_not_found_through_its_old_token)
{
    const Handle first = kt2newhandleclear(8);
    kt2disposehandle(first);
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
    EXPECT_EQ(load_big<std::int32_t>(kt2lockhandle(handle)), 0x12340000);
    EXPECT_EQ(kt2sethandlesize(handle, -1), bad_argument);
    kt2disposehandle(handle);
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
