/*
 * Formats values into strings, fixed arrays and a growing buffer, and compares the texts. Tables
 * of finished texts cover the directives known from printf and those for the program's own types,
 * where # mostly asks for a barer form. The remaining tests pin down what happens when a directive
 * fails or room runs out, and the helpers that group digits and pack codes.
 */
#include "kt4/base/format.h"

#include "kt4/base/fixed.h"

#include <gtest/gtest.h>

#include <limits>

TEST(Format, writes_numbers_and_texts_as_printf_does)
{
    // Some results differ from the usual C library. Halves go away from zero, so 0.25 gives 0.3
    // and 0.5 gives 1; -1.005 gives -1.01 although its binary value lies slightly nearer zero;
    // minus infinity loses its sign. With %#s the first byte is the length, so "\3three" yields
    // "thr". %hd keeps 16 bits: 70000 - 65536 = 4464.
    const struct {
        std::string text;
        const char* expected;
    } cases[] = {
        {formatted("%05d", -42), "-0042"},
        {formatted("%-5d|", 42), "42   |"},
        {formatted("%+d % d", 0, 7), "+0  7"},
        {formatted("[%.0d]", 0), "[]"},
        {formatted("%05.3d", 7), "  007"},
        {formatted("%*d|%-*d|", 4, 7, 3, 7), "   7|7  |"},
        {formatted("%hd %hu %u", 70000, -1, -1), "4464 65535 4294967295"},
        {formatted("%d", std::numeric_limits<std::int64_t>::min()), "-9223372036854775808"},
        {formatted("%#o %#x %X %#06x", 8, 255, 255, 1), "010 0xff FF 0x0001"},
        {formatted("%5s|%-4s|%05s|%.2s", "ab", "ab", "ab", "abc"), "   ab|ab  |000ab|ab"},
        {formatted("%s %s %#s", std::string("one"), std::string_view("two"), "\3three"), "one two thr"},
        {formatted("%c%%", 'A'), "A%"},
        {formatted("%.1f %.0f %.2f", 0.25, 0.5, -1.005), "0.3 1 -1.01"},
        {formatted("%.20f", 0.1), "0.10000000000000000000"},
        {formatted("%f %8.2f %-8.1f|%07.1f", 9.9999999, 3.14159, 2.0, -2.5),
            "10.000000     3.14 2.0     |-0002.5"},
        {formatted("%.2f %.3f", 0.001, 0.0006), "0.00 0.001"},
        {formatted("%e %.0e %.2E", 12345.678, 0.00095, 0.0), "1.234568e+04 1e-03 0.00E+00"},
        {formatted("%g %g %g %g", 0.0001, 0.00001, 1e6, 123.5), "0.0001 1e-05 1e+06 123.5"},
        {formatted("%f", -std::numeric_limits<double>::infinity()), "Inf"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.text, c.expected);
    EXPECT_EQ(formatted("%p", static_cast<const void*>(nullptr)), "0x00000000");
}

TEST(Format, writes_the_programs_own_values)
{
    // %B and %F take two arguments, the length in bytes and the address of the value.
    const std::int64_t integer = -1234567;
    unsigned char amount[8];
    BufToFixed(8, 2, Rounding::cut, "1234567,89", amount);
    // Times are milliseconds since midnight: 34,215,000 is 9 hours, 30 minutes and 15 seconds. %t
    // repeats a character: tabs by default, blanks with #, and with a number in front the
    // character of that code, 42 being the asterisk.
    const struct {
        std::string text;
        const char* expected;
    } cases[] = {
        {formatted("%B %#B", 8, &integer, 8, &integer), "-1.234.567 -1234567"},
        {formatted("%F %#F", 8, &amount, 8, &amount), "1.234.567,89 1234567,89"},
        {formatted("%10D %#D", 42674, 42674), "31/12/16 311216"},
        {formatted("%T %+T %#T", 34'215'000, 34'215'000, 34'215'000), "09:30 09:30:15 0930"},
        {formatted("%R|%#R", Code {0x44420000}, Code {0x44420141}), "DB  |DB.A"},
        {formatted("%t%#t%42t", 3, 2, 3), "\t\t\t  ***"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(c.text, c.expected);
}

TEST(Format, a_wrong_directive_or_argument_leaves_the_rest_as_it_stands)
{
    // The first directive that fails ends the formatting: the rest of the format is copied as it
    // stands, even a later %d that would have been good.
    EXPECT_EQ(formatted("abc%Qdef %d", 1), "abc%Qdef %d");
    EXPECT_EQ(formatted("%600d", 1), "%600d");
    EXPECT_EQ(formatted("%.600f", 1.0), "%.600f");
    EXPECT_EQ(formatted("%d and %s", 1, 2), "1 and %s");
    EXPECT_EQ(formatted("%d %d", 1), "1 %d");
    EXPECT_EQ(formatted("%B", 900, "a text"), "%B");
    EXPECT_EQ(formatted("%Ld %hs %", 1), "%Ld %hs %");
}

TEST(Format, fills_buffers_up_to_their_limit)
{
    char text[8] = "#######";
    // The limit leaves out the closing zero: five characters go in, the zero lands in text[5], and
    // text[6] keeps its mark.
    EXPECT_EQ(Kt2sprintf(text, 5, "%s", "abcdefgh"), 5);
    EXPECT_EQ((std::string_view {text, 7}), (std::string_view {"abcde\0#", 7}));
    // Without a limit the size of the array counts, here 7 characters and the zero.
    EXPECT_EQ(Kt2sprintf(text, "%s", "abcdefgh"), 7);
    EXPECT_STREQ(text, "abcdefg");
    EXPECT_EQ(Kt2vsprintf(text, 0, "x", {}), bad_argument);
    int count = 0;
    // A limit of -1 means none; %n stores the 3 characters written so far and adds nothing itself.
    EXPECT_EQ(Kt2sprintf(text, -1, "abc%nd", &count), 4);
    EXPECT_EQ(count, 3);

    Buffer buffer;
    // Unlike a width of 600, an argument of 600 characters is accepted, and the buffer grows to
    // hold it.
    ASSERT_TRUE(DDSPrintf(buffer, "%s!", std::string(600, 'x')).ok());
    EXPECT_EQ(dds_text(buffer).size(), 601u);
}

TEST(Format, groups_digits_and_packs_codes)
{
    std::string text = "-1234567,89";
    // Grouping starts at index 1, behind the sign, and leaves the decimals alone.
    NumberFormat(text, 1, 3, 3, '.');
    EXPECT_EQ(text, "-1.234.567,89");
    EXPECT_EQ(grouped("-123"), "-123");
    EXPECT_EQ(String2ID("AB", code_form::blanks), id("AB  "));
    char code[5];
    EXPECT_EQ(ID2String(String2ID("AB", 0), code, 0), 2);
    EXPECT_STREQ(code, "AB");
}

TEST(Format, a_limit_of_zero_is_no_format)
{
    char text[8] {};
    // A literal 0 could also pass for a null format in the form that takes an array. The plain
    // pointer carries no array size, so equal answers show that 0 was read as the limit.
    EXPECT_EQ(Kt2sprintf(text, 0, "%s", "a"), Kt2sprintf(&text[0], 0, "%s", "a"));
}
