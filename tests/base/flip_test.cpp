/*
 * Turns byte orders in place and compares the result with strings written by hand. The first test
 * works from a bare list of widths and on item descriptions in memory. The second turns a record
 * as its description tells, the third a whole stored description; both then turn it back and must
 * get the starting bytes again.
 */
#include "kt4/base/flip.h"

#include <gtest/gtest.h>

#include <array>
#include <cstring>

TEST(Flip, turns_records_by_their_widths)
{
    std::string record = "\1\2\3\4\5\6\7\x8\x9\xA\xB";
    // A negative width passes over its bytes: 4 and 2 are reversed, 3 stay, 2 are reversed, and
    // the answer is the sum without signs, 11.
    EXPECT_EQ(FlipRecord(record.data(), {4, 2, -3, 2}), 11);
    EXPECT_EQ(record, "\4\3\2\1\6\5\7\x8\x9\xB\xA");

    std::array<Kt2DataItem, 2> items {{{id("NAME"), 0, 4, 0, 1}, {id("AMNT"), 11, 8, 4, 1}}};
    FlipNKt2DataItem(items);
    // The code reads AMNT in memory afterwards and the numbers stand high byte first, so the
    // length 8 read natively is 0x0800.
    EXPECT_EQ(items[1].length, 0x0800);
    EXPECT_EQ(std::memcmp(&items[1], "AMNT\0\xB\0\x8\0\4\0\1", 12), 0);
}

TEST(Flip, turns_a_card_for_another_system_and_back)
{
    constexpr Kt2DataItem items[] = {
        {id("ROWS"), item_type::group | 3, 8, 0, 2},
        {id("NAME"), item_type::text, 2, 0, 1},
        {id("NUMB"), item_type::integer, 2, 2, 1},
        {id("AMNT"), item_type::fixed, 4, 4, 1},
    };
    // Two rows of 8 bytes. In the fixed amount the first byte stays and only the other three are
    // reversed: 82 1 2 3 becomes 82 3 2 1.
    const std::string stored("\x88 \1\2\x82\1\2\3ab\3\4\2\4\5\6", 16);
    const struct {
        FlipMode there;
        FlipMode back;
        std::string flipped;
    } cases[] = {
        {FlipMode::numbers, FlipMode::numbers, {"\x88 \2\1\x82\3\2\1ab\4\3\2\6\5\4", 16}},
        {FlipMode::numbers_and_texts_to_windows, FlipMode::numbers_and_texts_from_windows,
            {"\xE0 \2\1\x82\3\2\1ab\4\3\2\6\5\4", 16}},
        {FlipMode::texts_to_windows, FlipMode::texts_from_windows, {"\xE0 \1\2\x82\1\2\3ab\3\4\2\4\5\6", 16}},
    };
    // Reversing numbers undoes itself, but the conversion of texts needs the opposite mode on the
    // way back.
    for (const auto& c : cases) {
        std::string record = stored;
        const Kt2Image image {items, std::as_writable_bytes(std::span(record))};
        FlipCard(image, c.there);
        EXPECT_EQ(record, c.flipped);
        FlipCard(image, c.back);
        EXPECT_EQ(record, stored);
    }
}

TEST(Flip, turns_a_stored_description_there_and_back_or_not_at_all)
{
    std::string image("\1\0\x10\0--------NAME\0\0\4\0\2\0\1\0", 24);
    const std::string before = image;
    const auto bytes = std::as_writable_bytes(std::span(image));
    // Twelve bytes of head and twelve for the one item make 24; with 20 the item is incomplete,
    // and the refusal must come before a byte is changed.
    EXPECT_EQ(FlipKt2Image(bytes.first(20), ByteOrder::to_stored), bad_argument);
    EXPECT_EQ(image, before);
    ASSERT_EQ(FlipKt2Image(bytes, ByteOrder::to_stored), 0);
    EXPECT_EQ(image, std::string("\0\1\0\x10--------EMAN\0\0\0\4\0\2\0\1", 24));
    ASSERT_EQ(FlipKt2Image(bytes, ByteOrder::from_stored), 0);
    EXPECT_EQ(image, before);
}
