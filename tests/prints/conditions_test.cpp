/*
 * Checks conditions written as text against the fields of stored records. A condition is set for
 * one field of one archive, and pass then tells whether a record meets the conditions set for its
 * archive. Tables and single cases show how the signs work on texts, and how figures, dates and
 * hours read the same signs in their own way. The last test combines conditions on several fields
 * and two archives.
 */
#include "norvo/cards/conditions.h"

#include "kt4/base/date.h"
#include "kt4/base/memory.h"
#include "kt4/base/record.h"
#include "records/DBCF.h"
#include "records/SYST.h"
#include "records/TBAI.h"

#include <gtest/gtest.h>

namespace norvo {

// Sets one condition and tries it on a fresh record with the value in it; Of::code ties the
// condition to that record's archive.
template <class Of, class Value>
static bool passes(const TypedField<Of, Value>& field, stored::Given<Value> value, std::string_view text)
{
    Conditions conditions;
    EXPECT_EQ(conditions.set(Of::code, field, text), 0) << text;
    return conditions.pass(Record<Of>().set(field, value));
}

TEST(Conditions, on_texts)
{
    // Capitals don't matter. Bare words may stand anywhere in the text, = wants the whole, & the
    // beginning, ! the contrary, and [ means at least. A range takes in what begins like its upper
    // end, so C0599 is within C01 to C05 and C06 isn't. In A|B|C an alternative must be the whole
    // text, ~ asks for both sides, and blanks around signs don't count.
    const struct {
        const char* value;
        const char* condition;
        bool passes;
    } cases[] = {
        {"De Rossi srl", "ROSSI", true},
        {"rossi", "=ROSSI", true},
        {"Rossi srl", "=ROSSI", false},
        {"Rossi srl", "&ROS", true},
        {"De Rossi", "&ROS", false},
        {"Rossi", "!ROSSI", false},
        {"C0099", "<C0100", true},
        {"C0100", "<C0100", false},
        {"C0100", "[C0100", true},
        {"C0599", "C01\\C05", true},
        {"C06", "C01\\C05", false},
        {"B", "A|B|C", true},
        {"BB", "A|B|C", false},
        {"BAR", "|A", true},
        {"Bar Aurora", "&bar~rora", true},
        {"Bar Sport", "&bar~rora", false},
        {"Genova", "Parma | Genova", true},
        {"Bar Aurora", "& bar ~ rora", true},
        {"C0599", "C01 \\ C05", true},
        {"Caffè", "FFÈ", true},
        {"chiunque", "  ", true},
    };
    for (const auto& c : cases)
        EXPECT_EQ(passes(DBCF::CFDE, c.value, c.condition), c.passes) << c.value << ' ' << c.condition;
}

TEST(Conditions, on_figures_dates_and_amounts)
{
    // The point divides decimals in 5.5 but groups thousands in 1.200 below, where a comma divides
    // the decimals.
    EXPECT_TRUE(passes(TBAI::AIal, rules::Dec(550, 2), "5.5"));
    EXPECT_TRUE(passes(TBAI::AIal, rules::Dec(1000, 2), ">4~<22"));
    EXPECT_FALSE(passes(TBAI::AIal, rules::Dec(2200, 2), "4\\10"));
    EXPECT_TRUE(passes(TBAI::AIal, rules::Dec(2200, 2), "4|22"));
    // This field holds two figures. It is the second that is compared, as the cases with an empty
    // first figure show.
    EXPECT_TRUE(passes(SYST::price_step, {rules::Dec(19363), rules::Dec(1000, 2)}, "[10"));
    EXPECT_TRUE(passes(SYST::price_step, {rules::Dec(), rules::Dec(1200)}, "1.200"));
    // Read as 1.2 the condition would let 122 pass; read as 1200 it doesn't.
    EXPECT_FALSE(passes(SYST::price_step, {rules::Dec(), rules::Dec(122)}, ">1.200"));
    EXPECT_TRUE(passes(SYST::price_step, {rules::Dec(), rules::Dec(120050, 2)}, "1.200,50"));
    // A range without a lower end takes in negative amounts too, and 101 lies past its upper end.
    EXPECT_TRUE(passes(SYST::price_step, {rules::Dec(), rules::Dec(-50)}, "\\100"));
    EXPECT_FALSE(passes(SYST::price_step, {rules::Dec(), rules::Dec(101)}, "\\100"));
    EXPECT_TRUE(passes(SYST::last_entry, 1234, "1.234"));
    EXPECT_TRUE(passes(SYST::entry_date, today(), ">01/01/2001"));
    EXPECT_FALSE(passes(SYST::entry_date, today(), "01/01/2001\\31/12/2001"));
    // June has 30 days, so the range is refused when it is set.
    EXPECT_FALSE(Conditions().set(SYST::code, SYST::entry_date, "01/06/2026\\31/06/2026").ok());
}

TEST(Conditions, on_hours_mean_the_whole_minute)
{
    // A field made up for this test on the bytes of a card; it holds 9:30:41.
    constexpr Field made_at {id("ORCR"), 6, 4, item_type::time};
    Record<DBCF::Stored> card;
    store_little<std::int32_t>(made_at.in(card.bytes()).data(), Kt2ToTime(9, 30, 41));
    const auto passes = [&](std::string_view text) {
        Conditions conditions;
        EXPECT_EQ(conditions.set(DBCF::code, made_at, text), 0) << text;
        return conditions.pass(card);
    };
    // 9:30 stands for the whole minute and takes in the 41 seconds, while 9:30:40 names a single
    // second and doesn't match.
    EXPECT_TRUE(passes("9:30"));
    EXPECT_FALSE(passes("9:31"));
    EXPECT_FALSE(passes("9:30:40"));
    // Here the comparison is with the start of the minute, so 41 seconds later is already greater.
    EXPECT_TRUE(passes(">9:30"));
    // As an upper end 9:30 reaches to the end of its minute. 930 is read as 9:30, and a range may
    // lack its upper end.
    for (const char* range : {"9\\12", "930\\", "9:00\\9:30", "[9:30"})
        EXPECT_TRUE(passes(range)) << range;
    // The 9 means 9:00 and not the whole hour.
    EXPECT_FALSE(passes("8\\9"));
    EXPECT_FALSE(Conditions().set(DBCF::code, made_at, "25:00").ok());
}

TEST(Conditions, count_together_and_for_their_own_archive)
{
    Conditions conditions;
    const auto rate = Record<TBAI::Stored>().set(TBAI::AIDE, "IVA 22%").set(TBAI::AIal, 22);
    ASSERT_EQ(conditions.set(DBCF::code, DBCF::CFDE, "Rossi"), 0);
    // The condition is for another archive and says nothing about this record.
    EXPECT_TRUE(conditions.pass(rate));
    ASSERT_EQ(conditions.set(TBAI::code, TBAI::AIDE, "iva"), 0);
    ASSERT_EQ(conditions.set(TBAI::code, TBAI::AIal, "10"), 0);
    // The word is found in the name, but 22 isn't 10, and both conditions must hold.
    EXPECT_FALSE(conditions.pass(rate));
    // A condition that can't be read is refused, and the one set before it stays.
    EXPECT_FALSE(conditions.set(TBAI::code, TBAI::AIal, "molto").ok());
    EXPECT_EQ(conditions.text(TBAI::code, TBAI::AIal.id), "10");
    // An empty text takes the condition away. The one for the other archive still stands, so an
    // empty card fails it below.
    ASSERT_EQ(conditions.set(TBAI::code, TBAI::AIal, ""), 0);
    EXPECT_TRUE(conditions.pass(rate));
    EXPECT_FALSE(conditions.pass(Record<DBCF::Stored>()));
}

}
