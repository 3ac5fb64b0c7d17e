/*
 * Holds the printed trial balance against one month of books that the fixture has posted. Each
 * test sets the options of list_bilver, or keeps its defaults, and names lines that the print must
 * have. The tests share the same month, so an entry added to it moves figures in several of them.
 */
#include "norvo/accounting/prints/trial_balance.h"

#include "database/records.h"
#include "norvo/session/company_records.h"
#include "records/DBSK.h"
#include "tests/accounting/month_fixture.h"

namespace norvo {

using TrialBalanceOfMarch = MarchBooks;

TEST_F(TrialBalanceOfMarch, is_the_same_from_the_cards_and_from_the_journal)
{
    // The dates are set for all three periods, and the lines must come out alike. Revenue of
    // 3.241,45 less costs of 2.513,64 leaves the profit of 727,81.
    for (const BILV::Period period : {BILV::Period::current, BILV::Period::to_date, BILV::Period::between}) {
        BILV::Options wanted;
        wanted.period = period;
        wanted.dates = {on(1), on(31)};
        expect_lines(list_bilver, wanted,
            {{"11.01.001", "2.341,54"}, {bank, "1.364,39", "1.000,00", "364,39"}, {"12.01.001", "358,69"},
                {"12.01.003", "125,40"}, {"30.01.001", "2.160,00"}, {"31.02.005", "353,64"},
                {"23.01.001", "1.872,33"}, {"24.01.001", "589,88"}, {sales, "3.226,45"},
                {"40.02.002", "15,00"}, {"Totale generale", "5.703,66", "5.703,66"},
                {"Utile (ricavi meno costi)", "727,81"}});
    }
}

TEST_F(TrialBalanceOfMarch, takes_both_ends_of_its_dates)
{
    // The bank pays itself on the first of the two dates: 7,00 more on both its sides, and the
    // same balance, 1.371,39 - 7,00 = 1.364,39.
    transfer(16, "GIRO", bank, bank, "", "7");
    BILV::Options wanted;
    wanted.period = BILV::Period::between;
    wanted.dates = {on(16), on(17)};
    expect_lines(list_bilver, wanted,
        {{"11.01.001", "-198,19", "1.364,39", "1.562,58"}, {bank, "1.371,39", "7,00", "1.364,39"},
            {"Totale generale", "1.562,58", "1.562,58"}});
}

TEST_F(TrialBalanceOfMarch, begins_with_the_balances_of_a_year_that_is_still_open)
{
    for (const auto& [code, balance] : {std::pair {bank, 100}, {sales, -100}}) {
        auto account = find_record(DBSK::by_code(code));
        account[DBSK::totals[database::previous_totals]].set(DBSK::Totals::balance, balance);
        ASSERT_TRUE(store_record(account).ok());
    }
    company_status().set(SYST::previous_year_open).set(SYST::adds_previous_balances, 1);
    // The bank takes its 100 along, 364,39 + 100 = 464,39. The 100 of sales stay out of this
    // year's 3.226,45 and become the result of the year before.
    expect_lines(list_bilver, BILV::Options(),
        {{bank, "464,39"}, {sales, "3.226,45"}, {"Risultato dell'esercizio precedente", "100,00"},
            {"Totale generale", "5.803,66", "5.803,66"}});
}

TEST_F(TrialBalanceOfMarch, adds_up_to_upper_levels_and_lists_the_parties)
{
    using enum BILV::Accounts;
    // Upper levels are sums, as 12.01 is 358,69 + 125,40 = 484,09. The balances of the parties are
    // those of 11.01.001 and 23.01.001 in the first test.
    const std::pair<BILV::Accounts, std::vector<std::vector<std::string>>> cases[] = {
        {accounts, {{"12.01", "484,09"}, {"Totale Ricavi", "3.241,45"}}},
        {groups, {{"40", "Ricavi", "3.241,45"}, {"Totale generale", "5.703,66", "5.703,66"}}},
        {customers, {{"C00002", "Hotel Gabbiano", "198,19"}, {"Saldo", "2.341,54"}}},
        {suppliers, {{"F00004", "1.000,00", "2.491,20", "1.491,20"}, {"Saldo", "1.872,33"}}},
    };
    for (const auto& [listed, lines] : cases) {
        BILV::Options wanted;
        wanted.accounts = listed;
        expect_lines(list_bilver, wanted, lines);
    }
}

}
