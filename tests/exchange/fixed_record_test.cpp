/*
 * Writes values into the columns of a fixed-width line and reads them back with the same column
 * descriptions. Line refuses numbers that have no room, while text is cut or padded to its width;
 * Fields returns nothing for a day or number it cannot read.
 */
#include "norvo/exchange/fixed_record.h"

#include <gtest/gtest.h>

using norvo::fixed::Column;
using norvo::fixed::digits;
using norvo::fixed::Fields;
using norvo::fixed::Letters;
using norvo::fixed::letters;
using norvo::fixed::Line;
using norvo::fixed::signed_digits;
using rules::Dec;

// Letters fill places 0 to 4, so digits from place 4 overlap them. In the next check 5 + 6 = 11
// goes past the length of 10.
static_assert(!norvo::fixed::well_formed({letters(0, 5), digits(4, 2)}, 10));
static_assert(!norvo::fixed::well_formed({letters(0, 5), digits(5, 6)}, 10));

TEST(FixedRecords, read_back_what_was_written)
{
    constexpr Column padded {0, 8, Column::Fill::blanks_before, 2, Column::Sign::first_if_negative};
    const struct {
        Column column;
        Dec value;
        const char* field;  // none: it has no room
    } cases[] = {
        {digits(0, 8, 3), Dec(5, 1), "00000500"},
        {digits(0, 8, 2), Dec(12345, 4), "00000123"},
        {digits(0, 8, 2), Dec(12350, 4), "00000124"},
        {cut(digits(0, 8, 2)), Dec(12350, 4), "00000123"},
        {digits(0, 8, 2), Dec(123456789, 2), nullptr},
        {digits(0, 8), -1, nullptr},
        {signed_digits(0, 8, 2), Dec(-125, 2), "-0000125"},
        {signed_digits(0, 8, 2), Dec(12345678, 2), nullptr},
        {padded, Dec(-125, 2), "    -125"},
        {digits(0, 2, 2), Dec(99, 2), "99"},
    };
    // 1.2350 rounds to 1.24 but is cut to 1.23. A sign takes one of the eight places, so 123456.78
    // no longer fits.
    for (const auto& c : cases) {
        Line line(8);
        line.put(c.column, c.value);
        EXPECT_EQ(line.is_sound(), c.field != nullptr) << c.value.text();
        if (!c.field)
            continue;
        EXPECT_EQ(line.text().substr(0, c.column.width), c.field);
        // What comes back is the value at the column's decimals: 1.2345 was written as 1.23.
        EXPECT_EQ(Fields(line.text()).number(c.column), c.value.at(c.column.decimals, c.column.rounding));
    }
}

TEST(FixedRecords, keep_their_columns_whatever_the_text)
{
    Line plain(12);
    // Each line break character becomes a blank, and the eight letters are cut to six so the next
    // column cannot move.
    plain.put(letters(0, 6), "è\r\n\"€").put(letters(6, 6), "abcdefgh");
    EXPECT_EQ(plain.text(), "e  \"E abcdef");
    Line stored(8, Letters::as_stored);
    stored.put(letters(0, 6), "è\té");
    EXPECT_EQ(stored.text().size(), 8u);
    EXPECT_EQ(Fields(stored.text()).text(letters(0, 6)), "è é");
    EXPECT_EQ(Fields("ab").text(letters(1, 6)), "b");
}

TEST(FixedRecords, refuse_days_and_numbers_that_are_none)
{
    const auto day = static_cast<DayNumber>(day_number(2026, 3, 31));
    EXPECT_EQ(Line(8).put_day(digits(0, 8), day).text(), "20260331");
    EXPECT_EQ(Line(8).put_day(digits(0, 8), 0).text(), "00000000");
    EXPECT_EQ(Fields("20260331").day(digits(0, 8)), day);
    // Blanks mean day 0, which differs from the empty result for a date that does not exist, such
    // as 31 February.
    EXPECT_EQ(Fields("        ").day(digits(0, 8)), DayNumber {0});
    for (const char* none : {"20260231", "20261301", "2026-3-1", "99999999"})
        EXPECT_FALSE(Fields(none).day(digits(0, 8))) << none;
    EXPECT_FALSE(Fields("12A").number(digits(0, 3)));
}
