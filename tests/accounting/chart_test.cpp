/*
 * Checks the chart of accounts on books that already hold entries: which accounts may be deleted,
 * which codes and layout lines a card takes, and what a save does with figures posted meanwhile.
 * Most tests type into a Sheet, where 0 means the value was accepted; the save test then reads the
 * stored record. Balance sheet lines have their own deletion check, asked by archive code and
 * record id.
 */
#include "common/accounts.h"
#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/ledger.h"
#include "database/records.h"
#include "norvo/session/company_turns.h"
#include "records/DBSK.h"
#include "records/TBXE.h"
#include "tests/accounting/month_fixture.h"
#include "tests/exchange/second_company.h"

namespace norvo {

using Chart = MarchBooks;

TEST_F(Chart, keeps_accounts_that_the_books_need)
{
    OpenCard card(archive(DBSK::code));
    const std::pair<const char*, std::int32_t> cases[] = {{bank, refusal::account_has_moved},
        {"11.01.001", refusal::account_has_moved}, {"14.01", refusal::has_lower_levels}, {"14.01.002", 0}};
    for (const auto& [code, answer] : cases)
        EXPECT_EQ(card.logic->may_delete(find_record(DBSK::by_code(code)).id), answer) << code;

    add_company("2", "Emilia Due");
    const auto of_other = DBSK::by_code("14.01.002");
    {
        CompanyTurns companies;
        ASSERT_EQ(companies.go_to(1), 0);
        // No entry is posted: a debit in the first totals is enough, and the account that got 0
        // above must now be refused.
        change(of_other, [](auto& account) { account[DBSK::totals[0]].set(DBSK::Totals::debit, 100); });
    }
    EXPECT_EQ(card.logic->may_delete(find_record(of_other).id), refusal::account_has_moved);
}

TEST_F(Chart, a_save_keeps_what_was_posted_while_the_card_was_open)
{
    Sheet sheet(archive(DBSK::code));
    sheet.edit(find_record(DBSK::by_code(bank)).id);
    EXPECT_EQ(sheet.type(DBSK::layout_line, "20.20.20.05"), warning::line_of_other_section);
    // Has to come between edit and save: the card was loaded before this posting, and its save
    // must store the typed line without undoing the new balance.
    transfer(30, "INC", bank, "C00001", "", "5");
    ASSERT_TRUE(sheet.card.save().ok());
    const auto stored = find_record(DBSK::by_code(bank));
    EXPECT_EQ(stored[DBSK::layout_line], "20.20.20.05");
    EXPECT_EQ(stored[DBSK::totals[0]][DBSK::Totals::balance], rules::Dec(36939, 2));
}

TEST_F(Chart, a_code_without_its_upper_levels_can_be_taken_out_again)
{
    Sheet sheet(archive(DBSK::code));
    sheet.card.start_new(lskl::sub_account);
    EXPECT_EQ(sheet.type(DBSK::code_of_account, "77.01.001"), refusal::upper_level_missing);
    EXPECT_EQ(sheet.type(DBSK::code_of_account, ""), 0);
}

TEST_F(Chart, the_balance_sheet_line_that_takes_the_rounding_is_kept)
{
    Record<TBXE::Stored> line;
    const std::int32_t id = store_record(line.set(TBXE::XECD, "75.05.05.99").set(TBXE::XEDE, "Altri"), 0);
    ASSERT_GT(id, 0);
    EXPECT_EQ(ZRTAskDelete(TBXE::code, id), 0);
    // The same line got 0 just before, so being named in the settings is what makes the answer
    // positive.
    change_settings([](auto status) { status.set(SYST::extraordinary_income_group, "75.05.05.99"); });
    EXPECT_GT(ZRTAskDelete(TBXE::code, id), 0) << "it may only be marked";
}

TEST_F(Chart, no_balance_goes_to_a_heading)
{
    Sheet sheet(archive(DBSK::code));
    sheet.edit(find_record(DBSK::by_code(bank)).id);
    for (const auto& line : {DBSK::layout_line, DBSK::other_layout_line})
        EXPECT_EQ(sheet.type(line, "20.20"), refusal::group_takes_no_accounts);
    EXPECT_EQ(sheet.type(DBSK::other_layout_line, "20.20.20.05"), 0);
}

}
