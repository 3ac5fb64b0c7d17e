/*
 * Checks a growing byte buffer: adding, inserting, overwriting, deleting, aligning and translating
 * line ends. A DDS is set up with DDSCreatePresize and given back with DDSDispose, while the tests
 * that use Buffer call neither. DDSStuff gives back the place where the bytes went, which is the
 * old length.
 */
#include "kt4/base/dds.h"
#include "kt4/base/text.h"

#include <gtest/gtest.h>

TEST(Dds, grows_in_whole_steps_and_gives_room_back)
{
    DDS dds;
    ASSERT_EQ(DDSCreatePresize(dds, 10, 0), 0);
    EXPECT_EQ(DDSStuff(dds, nullptr, 11), 0);
    // Ten presized bytes are too few for 11, and room then comes in steps of 1024.
    EXPECT_EQ(dds.allocated, 1024);
    EXPECT_EQ(DDSStuff(dds, nullptr, 1024), 11);
    EXPECT_EQ(dds.allocated, 2048);
    EXPECT_EQ(DDSDelete(dds, 0, 935, 1), 0);
    EXPECT_EQ(dds.length, 100);
    EXPECT_EQ(dds.allocated, 1024);
    DDSDispose(dds);
    EXPECT_EQ(DDSSize(dds), bad_argument);
    EXPECT_EQ(DDSStuff(dds, "x", 1), bad_argument);
}

TEST(Dds, bytes_go_in_and_out_at_any_place_and_never_outside)
{
    Buffer text;
    EXPECT_EQ(DDSStuff(text, "ad", 2), 0);
    EXPECT_EQ(DDSInsert(text, 1, "bc", 2), 0);
    EXPECT_EQ(DDSInsert(text, -1, "e", 1), 0);
    EXPECT_EQ(DDSInsert(text, 6, "x", 1), outside_range);
    EXPECT_EQ(dds_text(text), "abcde");
    EXPECT_EQ(DDSSet(text, "BC", 1, 2), 0);
    EXPECT_EQ(DDSSet(text, "xx", 4, 2), outside_range);
    // 3 plus INT32_MAX does not fit into 32 bits, so a range check that forms this sum would
    // overflow.
    EXPECT_EQ(DDSDelete(text, 3, INT32_MAX, 0), outside_range);
    EXPECT_EQ(DDSDelete(text, 3, 1, 0), 0);
    EXPECT_EQ(dds_text(text), "aBCe");
    char last = 0;
    EXPECT_EQ(DDSGet(text, &last, 3, 1), 4);
    EXPECT_EQ(last, 'e');
    EXPECT_EQ(DDSGet(text, &last, 4, 1), outside_range);
    // The text already ends in 'e', so nothing is added and it stays 4 long.
    EXPECT_EQ(DDSAppendChar(text, 'e', 1), 4);
    EXPECT_EQ(DDSAppendChar(text, 'f', 1), 5);
    EXPECT_EQ(DDSAlign(text, 4), 5);
    EXPECT_EQ(DDSSize(text), 8);
}

TEST(Dds, takes_bytes_from_itself_while_it_grows)
{
    DDS dds;
    ASSERT_EQ(DDSCreatePresize(dds, 3, 1), 0);
    EXPECT_EQ(DDSStuff(dds, "abc", 3), 0);
    EXPECT_EQ(DDSAppend(dds, dds), 3);
    // The source lies in the buffer that grows, and growing may move the block before the bytes
    // are copied.
    EXPECT_EQ(DDSInsert(dds, 1, dds_bytes(dds).data() + 1, 2), 0);
    EXPECT_EQ(dds_text(dds), "abcbcabc");
    DDSDispose(dds);
}

TEST(Dds, line_ends_change_inside_a_longer_text)
{
    Buffer text;
    ASSERT_EQ(DDSStuff(text, "a\nb\nc", 5), 0);
    EXPECT_EQ(DDSEOLTranslate(text, 2, 2, line_end::from_lf | line_end::to_crlf), 3);
    EXPECT_EQ(dds_text(text), "a\nb\r\nc");
    EXPECT_EQ(DDSEOLTranslate(text, 0, -1, line_end::from_crlf | line_end::to_cr), 4);
    EXPECT_EQ(dds_text(text), "ab\rc");
}

TEST(Dds, a_long_list_grows_in_few_moves)
{
    Buffer list;
    int moves = 0;
    for (int i = 0; i < 200'000; ++i) {
        const std::int32_t before = list.allocated;
        ASSERT_GE(DDSStuff(list, &i, sizeof i), 0);
        moves += list.allocated != before;
    }
    // 800'000 bytes in steps of 1024 would take some 780 moves, so the steps must grow with the
    // list.
    EXPECT_LT(moves, 100);
    EXPECT_EQ(load_little<int>(dds_bytes(list).data() + 4 * 199'999), 199'999);
}
