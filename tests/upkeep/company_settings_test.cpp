/*
 * Opens the panels for company and label options, changes some of them, saves, and reads the
 * stored status record back. A panel loads its options in prepare() and writes them in run(), and
 * between the two a test may write the same record as a colleague would. What the person changed
 * must then be stored, and what the colleague changed must survive. Other tests check that a
 * choice and its stored number match in both directions, and that saving one option leaves the
 * others as they were.
 */
#include "norvo/upkeep/company_settings.h"

#include "norvo/session/company_records.h"
#include "norvo/upkeep/label_settings.h"
#include "tests/norvo/card_fixture.h"

#include <random>

namespace norvo {

class Settings : public Cards {
protected:
    Settings()
    {
        // Record 1 of both tables is put first, from the global zrt_udp, so that the tests have a
        // status to read and to write. EXPECT is used since ASSERT returns from its function,
        // which a constructor doesn't allow.
        EXPECT_TRUE(ZRTPutRecordFromRecID(SYST::code, 1, zrt_udp.status).ok());
        EXPECT_TRUE(ZRTPutRecordFromRecID(CMMN::code, 1, zrt_udp.common).ok());
    }

    static Record<SYST::Stored> stored_status()
    {
        Record<SYST::Stored> status;
        EXPECT_TRUE(ZRTUpdate_Local_Systatus(status).ok());
        // The checksum is cleared so that two records can be compared whole, by their options
        // alone.
        return status.set(SYST::checksum, 0);
    }

    // All options but those that move archives.
    static void store_random_options(std::mt19937& random)
    {
        Record<SYST::Stored> status = stored_status();
        const auto sharing = status[SYST::separate_archives];
        const auto step = status[SYST::price_step];
        // Fills the bytes from quantity_decimals to the second one of cost_centre_options,
        // whatever fields they belong to. Values that no panel would offer come up this way, and
        // saving has to leave them alone, too.
        for (std::size_t at = SYST::quantity_decimals.offset; at < SYST::cost_centre_options.offset + 2u;
             ++at)
            status.bytes()[at] = static_cast<std::byte>(random());
        status.set(SYST::separate_archives, sharing).set(SYST::price_step, step);
        ASSERT_TRUE(ZRTWrite_Systatus(status).ok());
    }
};

TEST_F(Settings, change_only_what_the_person_changed)
{
    // The fixed seed gives the same options in each run, so a round that fails can be repeated.
    std::mt19937 random(7);
    for (int round = 0; round < 20; ++round) {
        store_random_options(random);
        CompanySettings panel;
        panel.prepare();
        panel.options.checks_credit = !panel.options.checks_credit;
        // The new choice has to differ from the one shown, or there would be no change to save:
        // unit is chosen unless it is there already, and then value.
        const bool by_unit = panel.options.transport != XAZI::Transport::unit;
        panel.options.transport = by_unit ? XAZI::Transport::unit : XAZI::Transport::value;
        // Somebody else works meanwhile.
        ASSERT_TRUE(
            ZRTWrite_Systatus(stored_status().set(SYST::fixed_due_day, round).set(SYST::last_entry, round))
                .ok());
        // Read after the colleague's write, so it holds his two fields. If the panel wrote back
        // the whole record that it had loaded, fixed_due_day and last_entry would return to their
        // random values and the comparison would fail.
        Record<SYST::Stored> expected = stored_status();
        expected.set(SYST::checks_credit, panel.options.checks_credit);
        expected.set(
            SYST::transport_charging, by_unit ? SYST::transport_by_article : SYST::transport_by_value);

        EXPECT_EQ(panel.refusal().code, 0);
        ASSERT_EQ(panel.run(panel.options), 0);
        EXPECT_TRUE(stored_status() == expected) << "round " << round;
    }
}

TEST_F(Settings, lots_count_since_a_colleague_has_begun_them)
{
    CompanySettings panel;
    panel.prepare();
    ASSERT_FALSE(panel.options.lots_on_loads);
    panel.options.lots_on_loads = true;
    // The colleague's day lies two days back, so it can be told from today's. The panel switches
    // the same option on, and the day stored already must stay.
    const auto begun = static_cast<DayNumber>(today() - 2);
    ASSERT_TRUE(ZRTWrite_Systatus(stored_status().set(SYST::lots_on_loads).set(SYST::LGID, begun)).ok());
    ASSERT_EQ(panel.run(panel.options), 0);
    EXPECT_EQ(stored_status()[SYST::LGID], begun);
}

TEST_F(Settings, of_labels_leave_what_somebody_else_changes_meanwhile)
{
    ASSERT_TRUE(
        ZRTWrite_Systatus(stored_status().set(SYST::label_format, 0).set(SYST::label_columns, 2)).ok());
    LabelSettingsPanel panel;
    panel.prepare();
    panel.options.source = ETKF::Source::alternative;
    panel.options.font.clear();  // it would be kept in this computer's preferences
    // The panel has loaded 2 columns and the person leaves them, so the 4 written now must
    // survive. The format is stored as 0 but comes out as 2, because the panel saves what it has
    // shown.
    ASSERT_TRUE(ZRTWrite_Systatus(stored_status().set(SYST::label_columns, 4)).ok());
    ASSERT_EQ(panel.run(panel.options), 0);
    const Record<SYST::Stored> status = stored_status();
    EXPECT_EQ(status[SYST::label_code], 3);
    EXPECT_EQ(status[SYST::label_columns], 4);
    EXPECT_EQ(status[SYST::label_format], 2) << "as the panel has shown it";
}

// What the receipts of the till are read by.
TEST_F(Settings, name_the_code_that_the_till_knows)
{
    for (const auto& [choice, stored] : {std::pair(XAZI::TillCode::barcode, SYST::till_knows_barcode),
             {XAZI::TillCode::other, SYST::till_knows_other_code}, {XAZI::TillCode::article, 2}}) {
        CompanySettings panel;
        panel.prepare();
        panel.options.till_code = choice;
        ASSERT_EQ(panel.run(panel.options), 0);
        EXPECT_EQ(stored_status()[SYST::till_code], stored);
    }
}

TEST_F(Settings, leave_the_till_its_articles_whatever_else_is_saved)
{
    ASSERT_TRUE(ZRTWrite_Systatus(stored_status().set(SYST::till_code, 0)).ok());
    CompanySettings panel;
    panel.prepare();
    panel.options.checks_credit = !panel.options.checks_credit;
    ASSERT_EQ(panel.run(panel.options), 0);
    const int code = stored_status()[SYST::till_code];
    // Any number but these two will do, so it doesn't matter whether 0 stays or becomes the 2 that
    // the panel writes for the article.
    EXPECT_TRUE(code != SYST::till_knows_barcode && code != SYST::till_knows_other_code) << code;
}

// Older companies have chosen none: their expenses are taxed as the first row is.
TEST_F(Settings, say_which_rate_expenses_have_and_leave_it_whatever_else_is_saved)
{
    for (const auto& [stored, shown] :
        {std::pair(0, XAZI::ChargesRate::first_row), {1, XAZI::ChargesRate::largest},
            {2, XAZI::ChargesRate::highest}, {4, XAZI::ChargesRate::fixed}}) {
        // Each number is stored directly, shown by a fresh panel and saved along with an unrelated
        // change. 0 must come back as 0 and not as the number of another choice.
        ASSERT_TRUE(ZRTWrite_Systatus(stored_status().set(SYST::charges_rate_choice, stored)).ok());
        CompanySettings panel;
        panel.prepare();
        EXPECT_EQ(panel.options.charges_rate, shown);
        panel.options.checks_credit = !panel.options.checks_credit;
        ASSERT_EQ(panel.run(panel.options), 0);
        EXPECT_EQ(stored_status()[SYST::charges_rate_choice], stored);
    }
}

// An option that is linked to nothing, or two to one place, wouldn't come back.
TEST_F(Settings, every_check_box_is_kept)
{
    CompanySettings first;
    first.prepare();
    // The pointers lead into first.options, so `first` has to stay in place while they are used.
    // The test inside the lambda is made when compiling and lets only options of type bool in.
    std::vector<bool*> boxes;
    first.options.each([&]<class Option>(Option& option) {
        if constexpr (std::same_as<Option, bool>)
            boxes.push_back(&option);
    });
    XAZI::Options& options = first.options;
    for (bool* box : boxes) {
        if (box == &options.lots_on_loads || box == &options.lots_on_unloads || box == &options.cost_centres)
            continue;  // they ask first
        *box = !*box;
        // A box stays changed once its round is over, so later rounds check the earlier boxes
        // again. The failure message gives the position of the box among those collected.
        ASSERT_EQ(first.run(options), 0);
        CompanySettings again;
        again.prepare();
        EXPECT_TRUE(again.options == options) << std::ranges::find(boxes, box) - boxes.begin();
    }
}

}
