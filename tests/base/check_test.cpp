/*
 * Checks typed fields by number: CKFieldSyntax() judges a whole text and gives 0 when it is good,
 * CKFieldByChar() gives back an accepted character, and CKFieldAdjust() rewrites what was typed
 * into the plain form. A program can replace these steps for a field number, and CKOpen() brings
 * the initial checks back. Further tests cover patterns, points in numbers and months typed
 * without a day.
 */
#include "kt4/base/check.h"

#include "kt4/base/date.h"

#include <gtest/gtest.h>

#include <locale.h>

TEST(Check, takes_whole_texts_or_refuses_them)
{
    using namespace field_check;
    // An empty decimal and one ending in a comma pass, but a point is refused here. 29 February
    // passes for 2016 and fails for 2017.
    const struct {
        int number;
        const char* text;
        bool good;
    } cases[] = {
        {integer, "-12", true},
        {integer, "12-", false},
        {unsigned_integer, "-12", false},
        {decimal, "-12,5", true},
        {decimal, "12,", true},
        {decimal, "", true},
        {decimal, "12.5", false},
        {decimal, "1,2,3", false},
        {decimal, "*****", false},
        {unsigned_decimal, "-1", false},
        {date, "290216", true},
        {date, "290217", false},
        {date, "31122016", true},
        {date, "31122", false},
        {date, "000000", false},
        {0, "anything", true},
        {65, "anything", true},
    };
    for (const auto& c : cases)
        EXPECT_EQ(CKFieldSyntax(c.number, c.text) == 0, c.good) << c.number << ": " << c.text;
    EXPECT_EQ(CKFieldSyntax(date, "290217"), -16'777'221);
}

TEST(Check, takes_characters_or_refuses_them)
{
    EXPECT_EQ(CKFieldByChar(4, 0, 0, ','), ',');
    EXPECT_EQ(CKFieldByChar(4, 0, 0, '-'), bad_argument);
    EXPECT_EQ(CKFieldByChar(1, 0, 0, '-'), '-');
    EXPECT_EQ(CKFieldByChar(5, 0, 0, 0x88), bad_argument);
    EXPECT_EQ(CKFieldByChar(65, 0, 0, 0x88), 0x88);
}

TEST(Check, the_program_replaces_checks_and_gets_the_old_ones)
{
    // Number 16 had no check before, so the old one comes back as monostate. Number 65 takes any
    // character but cannot be given a check.
    CharacterCheck old;
    ASSERT_TRUE(CKSetByCharCheck(16, CharacterSet {"AB"}, &old).ok());
    EXPECT_TRUE(std::holds_alternative<std::monostate>(old));
    EXPECT_EQ(CKFieldByChar(16, 0, 0, 'A'), 'A');
    EXPECT_EQ(CKFieldByChar(16, 0, 0, 'C'), bad_argument);
    EXPECT_EQ(CKSetByCharCheck(65, CharacterSet {"AB"}), bad_argument);

    // With 0 stored beside it, the procedure's own result comes through: argument 7 gives -7. A
    // stored number other than 0 takes the place of that result.
    const SyntaxProcedure refuse = [](std::string_view, int argument) { return Result(-argument); };
    ASSERT_TRUE(CKSetSyntaxCheck(16, {refuse, 0}).ok());
    EXPECT_EQ(CKFieldSyntax(16, "", 7), -7);
    ASSERT_TRUE(CKSetSyntaxCheck(16, {refuse, -4013}).ok());
    EXPECT_EQ(CKFieldSyntax(16, "", 7), -4013);

    // The added procedure runs after the built-in one: 1/2 first becomes 0102, then 010226.
    ASSERT_TRUE(CKSetAdjustProc(5, {[](std::string& text) { text += "26"; }}).ok());
    std::string typed = "1/2";
    CKFieldAdjust(5, typed);
    EXPECT_EQ(typed, "010226");
    // Replaced checks outlast the calls that set them, so they are dropped here before other tests
    // use the same numbers.
    CKOpen();
    EXPECT_EQ(CKFieldSyntax(16, "", 7), 0);
}

TEST(Check, patterns_read_accented_characters_whatever_the_desktop_speaks)
{
    // The name is copied because a later setlocale() may overwrite the text it returned.
    const std::string before = setlocale(LC_ALL, nullptr);
    setlocale(LC_ALL, "C.UTF-8");
    // Neither byte is a character by itself in UTF-8, so the pattern has to read single bytes
    // whatever the locale.
    EXPECT_TRUE(Pattern(".*").covers("citt\x88 e \xDB"));
    // A pattern that cannot be read covers everything instead of blocking the field.
    EXPECT_TRUE(Pattern("[a-z").covers("anything"));
    setlocale(LC_ALL, before.c_str());
}

TEST(Check, amounts_and_dates_can_be_typed_as_they_are_shown)
{
    // Thousands marks go when the grouping is clear: in -1,234,567,8 the last part has one digit
    // and must be decimals, while 1,234,567 stays as typed. Badly grouped numbers and unreadable
    // dates or hours also stay unchanged, for the syntax check to judge.
    const struct {
        int number;
        const char* typed;
        const char* plain;
    } cases[] = {
        {3, "1.234,56", "1234,56"},
        {3, "-1,234,567,8", "-1234567,8"},
        {3, "1.234,567", "1234,567"},
        {3, "1,234", "1,234"},
        {3, "1,234,567", "1,234,567"},
        {3, "1.234.567", "1.234.567"},
        {3, "12.34,56", "12.34,56"},
        {3, "1234.567,89", "1234.567,89"},
        {3, "", ""},
        {5, "1/2/12", "010212"},
        {5, "31.12.2016", "31122016"},
        {5, "1/2", "0102"},
        {5, "311216", "311216"},
        {5, "1//12", "1//12"},
        {5, "x/2/12", "x/2/12"},
        {0, "1/2/12", "1/2/12"},
        {6, "9", "0900"},
        {6, "830", "0830"},
        {6, "8.30", "0830"},
        {6, "18,05", "1805"},
        {6, "8:30:15", "083015"},
        {6, "mai", "mai"},
        {6, "", ""},
    };
    for (const auto& c : cases) {
        std::string text = c.typed;
        CKFieldAdjust(c.number, text);
        EXPECT_EQ(text, c.plain);
    }
}

TEST(Check, a_point_before_three_digits_parts_thousands)
{
    // A lone point parts thousands when three digits follow and one to three, not just a zero,
    // stand before it. Hence 1.200 is 1200, but 0.125 and 1234.567 have decimals. Texts with a
    // comma are left alone.
    const struct {
        const char* typed;
        const char* plain;
    } cases[] = {
        {"1.200", "1200"},
        {"-12.500", "-12500"},
        {"1.234.567", "1234567"},
        {"0.125", "0,125"},
        {"12.5", "12,5"},
        {"1234.567", "1234,567"},
        {"1.200,50", "1.200,50"},
        {"1.2.3", "1.2.3"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(without_points(c.typed), c.plain) << c.typed;
}

TEST(Check, an_hour_is_one_of_the_day)
{
    for (const char* good : {"", "0000", "2359", "235959"})
        EXPECT_EQ(CKFieldSyntax(field_check::time, good), 0) << good;
    // The hour 830 is refused here, though CKFieldAdjust() would make it 0830, so adjusting has to
    // come first.
    for (const char* bad : {"2500", "0860", "083061", "830", "mai"})
        EXPECT_EQ(CKFieldSyntax(field_check::time, bad), field_check::bad_time) << bad;
}

TEST(Check, a_month_by_itself_is_its_last_day)
{
    // The year keeps its typed length, except that 32 and 49 are written out as 2032 and 2049,
    // even in a full date. February follows leap years: 02/28 ends on the 29th. A text such as
    // 9/11 can be a day and a month, so it stays.
    const std::pair<const char*, const char*> cases[] = {{"09/2026", "30/09/2026"}, {"9.26", "30/9/26"},
        {"02/28", "29/02/28"}, {"2027-03", "31/03/2027"}, {"set-26", "30/9/26"}, {"GEN 2027", "31/1/2027"},
        {"settembre2026", "30/9/2026"}, {"sett. 26", "30/9/26"}, {"feb-09", "28/2/09"},
        {"mar-32", "31/3/2032"}, {"3/49", "31/3/2049"}, {"15/3/32", "15/3/2032"}, {"150332", "15032032"},
        // days, and what is neither
        {"9/11", "9/11"}, {"15/3/2026", "15/3/2026"}, {"0926", "0926"}, {"13/2026", "13/2026"},
        {"26-set", "26-set"}, {"set", "set"}, {"9/", "9/"}, {"2026-2027", "2026-2027"}, {"xyz-26", "xyz-26"},
        {"", ""}};
    for (const auto& [typed, day] : cases)
        EXPECT_EQ(last_day_of_month(typed), day) << typed;
}
