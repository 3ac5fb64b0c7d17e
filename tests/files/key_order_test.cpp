/*
 * Holds the orders of index keys against pairs of a smaller and a larger key, each compared in
 * both directions and with itself. The second test looks at the bytes that append_key_field lays
 * out for such keys.
 */
#include "kt4/files/key_order.h"

#include "kt4/base/record.h"

#include <gtest/gtest.h>

using namespace std::string_view_literals;

enum Type { bytes, signed_number, text, no_case, compact, compact_no_case, fixed, document, number_ahead };

TEST(KeyOrder, every_type_has_its_own)
{
    // With signed_number, 0x7FFF comes before 0xFFFF and that before 0x8000: keys with the top bit
    // set follow the others.
    const struct {
        int type;
        std::string_view less;
        std::string_view more;
    } cases[] = {
        {bytes, "\x7F"sv, "\x80"sv},
        {99, "a"sv, "b"sv},
        {signed_number, "\x00\x01"sv, "\x7F\xFF"sv},
        {signed_number, "\x7F\xFF"sv, "\xFF\xFF"sv},
        {signed_number, "\xFF\xFF"sv, "\x80\x00"sv},
        {fixed, "\x02\x01"sv, "\x82\x01"sv},
        {no_case, "["sv, "A"sv},
        {text, "A"sv, "["sv},
        {compact, "\2AB"sv, "\3ABC"sv},
        {compact, "\3ABC"sv, "\2ab"sv},
        {compact_no_case, "\2ab"sv, "\3ABC"sv},
        {document, "C0000198999       "sv, "c0000105007       "sv},
        {document, "C000019909        "sv, "C000019910        "sv},
        {document, "C0000199/         "sv, "C00001999         "sv},
        {document, "C0000199007       "sv, "C00001998         "sv},
        {document, "C00001999ABCDEFGHI"sv, "C000019909ABCDEFGH"sv},
        {document, "short"sv, "shorter"sv},
        {number_ahead, "9  "sv, "10 "sv},
        {number_ahead, " 12"sv, "11 "sv},
        {number_ahead, "012"sv, "12 "sv},
    };
    for (const auto& c : cases) {
        const KeyComparison compare = comparison_of(c.type);
        EXPECT_LT(compare(c.less, c.more), 0) << c.type << " " << c.less << " " << c.more;
        EXPECT_GT(compare(c.more, c.less), 0) << c.type << " " << c.more << " " << c.less;
        EXPECT_EQ(compare(c.more, c.more), 0) << c.type << " " << c.more;
    }
    EXPECT_EQ(BT_Compare_NO_CASE("abc", "ABC"), 0);
    // Letters are compared as small ones: 'a' is 97 and '[' is 91, which makes 6.
    EXPECT_EQ(BT_Compare_NO_CASE("a", "["), 6);
    // The length byte counts only after equal letters: 2 - 3 is -1.
    EXPECT_EQ(BT_Compare_COMPACT("\2AB", "\3ABC"), -1);
    EXPECT_EQ(BT_Compare_NUM_DOC("12/A", "12/B"), 0);
}

TEST(KeyOrder, numbers_turn_and_texts_stay)
{
    // The integer is turned round whole; the fixed number keeps its first byte and turns only
    // those behind it.
    std::string key;
    append_key_field(key, "\x02\x01\0\0"sv, item_type::integer);
    append_key_field(key, "AB"sv, item_type::text);
    append_key_field(key, "\x82\x01\x02"sv, item_type::fixed);
    EXPECT_EQ(key,
        "\0\0\x01\x02"
        "AB\x82\x02\x01"sv);
}
