/*
 * Checks that bit searches stop before their limit and give -1 when nothing is found, and that
 * setting or clearing one bit leaves its neighbours alone.
 */
#include "kt4/base/bits.h"

#include <gtest/gtest.h>

TEST(Bits, are_found_below_a_limit)
{
    const std::uint8_t map[] {0xFF, 0x0F};
    const std::uint32_t wide[] {0, 2};
    EXPECT_EQ(Kt2BitSearch(map, 12, 0), -1);
    EXPECT_EQ(Kt2BitSearch(map, 13, 0), 12);
    EXPECT_EQ(Kt2BitSearch(map, 16, 1), 0);
    EXPECT_EQ(Kt2BitSearch32(wide, 64, 1), 33);
    EXPECT_EQ(Kt2BitSearch32(wide, 33, 1), -1);
    EXPECT_EQ(Kt2Bit8FindOne(0x80), 7);
    EXPECT_EQ(Kt2Bit8FindOne(0), -1);
    EXPECT_EQ(Kt2Bit8FindZero(0x7F), 7);
    EXPECT_EQ(Kt2Bit16FindZero(0xFFFF), -1);
}

TEST(Bits, are_set_and_cleared_alone)
{
    std::uint16_t map[] {0, 0, 0};
    // Bits 31 and 32 lie on either side of a word boundary.
    Kt2BitSet16(map, 31);
    Kt2BitSet16(map, 32);
    EXPECT_EQ(map[1], 0x8000);
    EXPECT_EQ(map[2], 1);
    Kt2BitClear16(map, 31);
    EXPECT_EQ(Kt2BitTest16(map, 31), 0);
    EXPECT_EQ(Kt2BitTest16(map, 32), 1);
}
