/*
 * Checks how stored values become display and edit texts, how typed text becomes a value again,
 * and how one type turns into another. Two helpers build an 8-byte integer or decimal amount, and
 * tables run these through the conversions. Dates and times use the integer helper too, as day
 * numbers and milliseconds. A display item has its width in the low bits, with flags joined on by
 * |.
 */
#include "kt4/base/convert.h"

#include "kt4/base/check.h"
#include "kt4/base/date.h"
#include "kt4/base/fixed.h"
#include "kt4/base/integer.h"

#include <gtest/gtest.h>

#include <array>
#include <cstring>

namespace {

using Bytes = std::array<std::byte, 8>;
// The count 2 is shifted into its own bits first and then joined with fit_decimals, which lets
// decimals without room drop off: 12345678,90 in 9 places shows "12345678,".
constexpr Kt2DisplayItem two_decimals = display::fit_decimals | 2 << display::decimals_shift;

Bytes integer(std::int32_t value)
{
    Bytes bytes;
    LongToBin(8, value, bytes.data());
    return bytes;
}

Bytes fixed(std::string_view text)
{
    Bytes bytes;
    BufToFixed(8, -1, Rounding::cut, text, bytes.data());
    return bytes;
}

}

TEST(Convert, shows_values_in_their_width)
{
    using namespace display;
    // The sign needs a place of its own: -123 turns to stars in 3 places while 123 fits. With
    // long_form it is A for minus and D for plus. Zero is blank unless show_zero is set. An amount
    // loses decimals before it turns to stars, so 12345678,90 still shows in 9 places, but its
    // eight whole digits cannot go into 7.
    const struct {
        std::uint16_t type;
        Bytes value;
        Kt2DisplayItem shown;
        const char* text;
    } cases[] = {
        {item_type::integer, integer(1234567), 12 | separators | right, "   1.234.567"},
        {item_type::integer, integer(-5), 6 | sign, "-    5"},
        {item_type::integer, integer(-5), 6 | sign | long_form, "A    5"},
        {item_type::integer, integer(5), 6 | sign | long_form, "D    5"},
        {item_type::integer, integer(-123), 3 | sign, "***"},
        {item_type::integer, integer(123), 3 | sign, "123"},
        {item_type::integer, integer(5), 4 | zero_fill, "0005"},
        {item_type::integer, integer(-5), 4 | zero_fill, "-005"},
        {item_type::integer, integer(0), 3, "   "},
        {item_type::integer, integer(0), 3 | show_zero, "0  "},
        {item_type::integer, integer(123456), 4, "****"},
        {item_type::date, integer(42674), 8 | separators, "31/12/16"},
        {item_type::date, integer(42674), 10 | separators | long_form, "31/12/2016"},
        {item_type::date, integer(0), 8 | separators, "        "},
        {item_type::time, integer(34'215'000), 8 | separators | long_form, "09:30:15"},
        {item_type::time, integer(34'215'000), 5 | separators, "09:30"},
        {item_type::time, integer(-1), 5 | separators, "     "},
        {item_type::fixed, fixed("1234,5"), 8 | separators | two_decimals, "1.234,50"},
        {item_type::fixed, fixed("1234,5"), 8 | separators, "1.234,5 "},
        {item_type::fixed, fixed("-1234,565"), 9 | two_decimals | round, "-1234,57 "},
        {item_type::fixed, fixed("12345678,90"), 9 | two_decimals, "12345678,"},
        {item_type::fixed, fixed("12345678,90"), 7 | two_decimals, "*******"},
        {item_type::fixed, fixed("0,00"), 4, "    "},
        {item_type::text, {std::byte {' '}, std::byte {'a'}, std::byte {'b'}}, 0, ""},
    };
    for (const auto& c : cases)
        EXPECT_EQ(to_display(c.value, c.type, c.shown), c.text);
}

TEST(Convert, today_is_shown_as_the_clock_has_it)
{
    // The clock is shared with other tests, so it is taken away again below, or later ones would
    // get this fixed day.
    install_clock([] { return DateRecord {2016, 12, 31}; });
    // 0xFFFF means today here and follows the clock, though as a plain day number it would be 4
    // August 2079.
    EXPECT_EQ(to_display(integer(0xFFFF), item_type::date, 8 | display::separators), "31/12/16");
    install_clock(nullptr);
}

TEST(Convert, edit_texts_are_plain_and_never_cut)
{
    // Edit texts ignore separators and alignment, but long_form still gives the year four digits.
    const Kt2DisplayItem shown = 10 | display::separators | display::long_form | display::right;
    EXPECT_EQ(to_edit(integer(42674), item_type::date, shown), "31122016");
    EXPECT_EQ(to_edit(fixed("1234,5"), item_type::fixed, shown | two_decimals), "1234,50");
    EXPECT_EQ(to_edit(fixed("0"), item_type::fixed, shown), "");
    // An edit text is read back into the value, so a cut one would change the amount: stars come
    // where to_display shows "12345678,".
    EXPECT_EQ(to_edit(fixed("12345678,90"), item_type::fixed, 9 | two_decimals), "*********");
}

TEST(Convert, reads_edit_texts_and_keeps_the_value_when_it_refuses)
{
    // Where the result is not 0, the text is that of the old value: 7, 0,7 or day 7, which is 8
    // March 1900. With two decimals 167772,16 counts 16777216 units, one more than three bytes
    // hold, and the fourth byte of the field is taken by sign and decimals.
    const struct {
        std::uint16_t type;
        std::uint16_t length;
        const char* typed;
        Kt2DisplayItem shown;
        std::int32_t result;
        const char* text;
    } cases[] = {
        {item_type::integer, 1, "127", 0, 0, "127"},
        {item_type::integer, 1, "12345", 0, -16'777'222, "7"},
        {item_type::integer, 8, "99999999999999999999999999999999999999999999", 0, -16'777'222, "7"},
        {item_type::integer, 4, "1a", 0, error_code(Package::check, -1), "7"},
        {item_type::integer, 4, " -12 ", 0, 0, "-12"},
        {item_type::fixed, 8, "1234,565", two_decimals | display::round, 0, "1234,57"},
        {item_type::fixed, 8, "1234,565", display::typed_decimals, 0, "1234,565"},
        {item_type::fixed, 8, "-0,001", two_decimals, 0, ""},
        {item_type::fixed, 4, "167772,16", two_decimals, -16'777'222, "0,7"},
        {item_type::fixed, 8, "*****", two_decimals, error_code(Package::check, -3), "0,7"},
        {item_type::date, 2, "010125", 0, 0, "010125"},
        {item_type::date, 2, "", 0, 0, ""},
        {item_type::date, 2, "1.1.25", 0, bad_argument, "080300"},
        {item_type::time, 4, "09:30", 0, 0, "0930"},
        {item_type::time, 4, "", 0, 0, ""},
        {item_type::text, 4, " ab ", 0, 0, "ab"},
    };
    for (const auto& c : cases) {
        Bytes value = integer(7);
        // The first byte holds the decimals and the next ones the digits, low byte first: 1 and 7
        // make 0,7.
        if (c.type == item_type::fixed)
            value = {std::byte {1}, std::byte {7}};
        const auto field = std::span(value).first(c.length);
        EXPECT_EQ(from_edit(c.typed, c.type, c.shown, field), c.result) << c.typed;
        EXPECT_EQ(to_edit(field, c.type, 20), c.text) << c.typed;
    }
}

TEST(Convert, an_edit_field_gets_its_text_back_as_it_is_shown)
{
    Bytes value {};
    // Eleven characters for a width of 10: the last blank must survive, which shows that no
    // closing zero is written behind the field.
    char text[] = "1234,5     ";
    const Kt2DisplayItem shown = 10 | display::separators | display::right | two_decimals;
    ASSERT_EQ(FromEdit(value.data(), item_type::fixed, 8, text, shown), 0);
    EXPECT_STREQ(text, "  1.234,50 ");
    EXPECT_EQ(ToEdit(value.data(), item_type::fixed, 8, text, shown), 7);
    EXPECT_STREQ(text, "1234,50    ");
}

TEST(Convert, values_of_one_type_become_those_of_another)
{
    // A refused date leaves the zeroed value, which shows as blanks. 12345678901234 does fit into
    // 8 bytes; the stars come from showing fourteen digits in 10 places.
    const struct {
        std::uint16_t from;
        const char* text;
        std::uint16_t to;
        std::uint16_t length;
        std::int32_t result;
        const char* back;
    } cases[] = {
        {item_type::text, "31-12-2016", item_type::date, 2, 2, "31/12/16  "},
        {item_type::text, "31/12/16", item_type::date, 2, 2, "31/12/16  "},
        {item_type::text, "31121925", item_type::date, 2, 2, "31/12/25  "},
        {item_type::text, "31.12.2016", item_type::date, 2, bad_argument, "          "},
        {item_type::text, "", item_type::date, 2, 2, "          "},
        {item_type::text, " 42", item_type::integer, 4, 4, "42        "},
        {item_type::text, "-7,25", item_type::fixed, 8, 8, "-7,25     "},
        {item_type::text, "0930", item_type::time, 4, 4, "09:30:00  "},
        {item_type::text, "ab", item_type::characters, 3, 10, "ab        "},
        {item_type::text, "12345678901234", item_type::integer, 8, 8, "**********"},
    };
    for (const auto& c : cases) {
        std::array<std::byte, 14> text;
        const int width = std::max<int>(10, std::strlen(c.text));
        CopyFill(c.text, text.data(), width);
        Bytes value {};
        const DataPointer stored {std::span(value).first(c.length), c.to};
        EXPECT_EQ(Kt2DPConvert({std::span(text).first(width), c.from}, stored), c.result) << c.text;

        char back[] = "          ";
        // Leaving out the eleventh byte keeps the closing zero that EXPECT_STREQ needs.
        const DataPointer field {std::as_writable_bytes(std::span(back)).first(10), item_type::text};
        EXPECT_GE(Kt2DPConvert(stored, field), 0);
        EXPECT_STREQ(back, c.back) << c.text;
    }
    Bytes date = integer(42674);
    Bytes amount {};
    EXPECT_EQ(Kt2DPConvert({date, item_type::date}, {amount, item_type::fixed}), bad_argument);
}

TEST(Convert, an_empty_field_shows_what_belongs_there)
{
    // The pattern holds the mark for text, the mark for digits, then letters for day, month, year,
    // hours, minutes and seconds. A short year takes two of its four letters.
    const char pattern[] = "._ggmmaaaaoommss";
    EXPECT_EQ(PuppetString(pattern, item_type::date, 8 | display::separators), "gg/mm/aa");
    EXPECT_EQ(
        PuppetString(pattern, item_type::time, 8 | display::separators | display::long_form), "oo:mm:ss");
    EXPECT_EQ(PuppetString(pattern, item_type::fixed, 9 | display::separators), "_.___.___");
    EXPECT_EQ(PuppetString(pattern, item_type::text, 3), "...");
}
