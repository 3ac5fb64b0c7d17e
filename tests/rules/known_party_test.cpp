// Every way in which a line without a code and a card may agree, differ or say nothing.
#include "rules/known_party.h"

#include <gtest/gtest.h>

#include <array>

using enum rules::Agreement;
using enum rules::MeantParty;
using rules::Agreement;
using rules::MeantParty;
using rules::PartyEvidence;

// Runs through 3 x 3 x 3 x 4 x 4 x 2 = 864 combinations and hands each to the visitor with its
// verdict, so a rule is tested as a statement about all of them and not by samples.
static void for_each_evidence(const auto& visit)
{
    constexpr std::array all {same, in_part, other, missing};
    // Numbers and codes agree or don't; the one case of a code that agrees in part has its own
    // test at the end.
    constexpr std::array whole {same, other, missing};
    for (const Agreement vat_number : whole)
        for (const Agreement tax_code : whole)
            for (const Agreement other_code : whole)
                for (const Agreement name : all)
                    for (const Agreement place : all)
                        for (const bool has_number : {false, true}) {
                            const PartyEvidence evidence {
                                vat_number, tax_code, other_code, name, place, has_number};
                            // Its text is added to failures only while this scope lasts, so the
                            // visitor has to be called inside it.
                            SCOPED_TRACE(testing::Message()
                                << "VAT number " << int(vat_number) << ", tax code " << int(tax_code)
                                << ", other code " << int(other_code) << ", name " << int(name) << ", place "
                                << int(place) << ", a number in the line " << has_number);
                            visit(evidence, rules::whom_a_line_means(evidence));
                        }
}

static bool is_same_number(const PartyEvidence& e)
{
    // One of the two is enough, even if the other one differs.
    return e.vat_number == same || e.tax_code == same;
}

static bool is_other_number(const PartyEvidence& e)
{
    return e.vat_number == other || e.tax_code == other;
}

// Of two programs.
static bool has_only_another_code(const PartyEvidence& e)
{
    return e.vat_number == missing && e.tax_code == missing && e.other_code == other && e.name == same
        && e.place == same;
}

TEST(KnownParty, is_taken_only_where_something_proves_him_and_nothing_speaks_against_it)
{
    // An equivalence: he must be taken where the condition holds and must not be where it doesn't.
    // The two tests after this one each demand one direction only, and what none of them settles
    // is free.
    for_each_evidence([](const PartyEvidence& e, MeantParty meant) {
        const bool is_called_so
            = e.name == same && (e.place == same || (e.place == missing && !e.line_has_number));
        // A differing VAT number or tax code always counts against him. A differing name or place
        // counts only as long as his other code doesn't agree.
        const bool speaks_against = is_other_number(e) || e.other_code == other
            || (e.other_code != same
                && (e.name == other || e.name == in_part || e.place == other || e.place == in_part));
        const bool is_proved = e.other_code == same || is_same_number(e) || is_called_so;
        EXPECT_EQ(meant == this_one, is_proved && !speaks_against);
    });
}

// A firm of the same group has its own tax code and name.
TEST(KnownParty, is_never_doubled_where_a_number_or_name_and_town_agree)
{
    for_each_evidence([](const PartyEvidence& e, MeantParty meant) {
        // The shared VAT number proves nothing here, because tax code and name both differ, so
        // this case is taken out of the rule.
        const bool is_of_group = e.vat_number == same && e.tax_code == other && e.name == other;
        const bool is_called_so = e.name == same && e.place != other && e.other_code != other;
        if (e.other_code == same || (is_same_number(e) && !is_of_group) || is_called_so
            || has_only_another_code(e)) {
            // Both other verdicts will do: the point is only that no second card is made for him.
            EXPECT_NE(meant, another);
        }
    });
}

TEST(KnownParty, is_another_one_where_nothing_agrees_but_a_name_that_several_have)
{
    for_each_evidence([](const PartyEvidence& e, MeantParty meant) {
        // Part of a name isn't enough once a number or the place differs. With the same place, or
        // none, this test demands nothing.
        const bool has_half_a_name = e.name == in_part && (is_other_number(e) || e.place == other);
        const bool is_elsewhere = e.name == same && e.place == other;
        // Without a name that agrees, the same place alone doesn't help: it is another party.
        const bool has_no_name = e.name == other || e.name == missing;
        if (e.other_code != same && !is_same_number(e) && !has_only_another_code(e)
            && (has_half_a_name || is_elsewhere || has_no_name || e.other_code == other)) {
            EXPECT_EQ(meant, another);
        }
    });
}

// His code in the program before is the line's but for zeros: beside another name that is another program's.
TEST(KnownParty, may_have_a_code_that_has_lost_its_zeros)
{
    // The agreeing part of the code is enough beside the same name or none, and a VAT number that
    // agrees outweighs another name. A VAT number or place that differs leaves a doubt even beside
    // the same name.
    const struct {
        Agreement vat_number, name, place;
        MeantParty meant;
    } cases[] = {
        {missing, same, missing, this_one},
        {missing, missing, missing, this_one},
        {same, other, missing, this_one},
        {missing, same, other, perhaps},
        {missing, in_part, missing, perhaps},
        {other, same, same, perhaps},
        {missing, other, same, another},
    };
    for (const auto& c : cases)
        EXPECT_EQ(rules::whom_a_line_means(
                      {.vat_number = c.vat_number, .other_code = in_part, .name = c.name, .place = c.place}),
            c.meant)
            << &c - cases;
}
