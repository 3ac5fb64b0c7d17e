// Whatever a firm has goes on from year to year: balances, open items, VAT that waits.
#include "tests/upkeep/firm_years.h"

#include "common/errors-accounting.h"
#include "norvo/accounting/prints/journal_book.h"
#include "norvo/accounting/prints/ledger_cards.h"
#include "norvo/accounting/prints/trial_balance.h"
#include "norvo/accounting/prints/vat_list_update.h"
#include "norvo/accounting/prints/vat_settlement.h"
#include "norvo/session/company_data.h"

#include "records/TBRV.h"

#include <random>

namespace norvo {
namespace {

// Ten years, with a last_day_of_year of June or December.
class TenYears : public FirmYears, public testing::WithParamInterface<int> {
protected:
    // With 6 the company's year is stored as 1 July 2025 to 30 June 2026, and the company is
    // opened after that, before the test makes an entry. With 12 the dates of the fixture stay as
    // they are.
    TenYears()
    {
        if (GetParam() == 6) {
            auto company = record_by_id<TBUT::Stored>(1);
            company.set(TBUT::UTIC, Kt2ToDate(2025, 7, 1)).set(TBUT::UTFC, Kt2ToDate(2026, 6, 30));
            EXPECT_TRUE(store_record(company).ok());
            open_company();
        }
    }

    // From 0 to limit - 1. The limit must be above zero, since it is the divisor.
    int below(int limit) { return static_cast<int>(random() % limit); }
    // Drawn in cents, with two decimals: an up_to of 300 gives from 0,01 to 300,00, so an entry is
    // never made for nothing.
    Dec any_amount(int up_to) { return {1 + below(100 * up_to), 2}; }

    // Some years make a loss, some items are paid in the year after, or never.
    void work(int first, int last)
    {
        // Drawn once for each call, from 200 to 1699, while purchases go up to 900 whatever it is.
        // A low draw can thus leave a year with more bought than sold, which the count of losses
        // in the test relies on.
        const int most_sold = 200 + below(1500);
        for (int step = 0; step < 12; ++step) {
            // Multiplies before it divides, so the twelve days are spread evenly and rise: from 40
            // to 300 they are 40, 61, 83 and so on up to 278. The last day itself isn't reached.
            const DayNumber day = day_of_year(first + (last - first) * step / 12);
            switch (below(4)) {
            case 0:
                open.emplace_back(customer, sell(any_amount(most_sold), day));
                break;
            case 1:
                open.emplace_back(supplier, buy(any_amount(900), day));
                break;
            case 2:
                move(bank, capital, any_amount(300), day);
                move(guarantees, guaranteed, any_amount(5000), day);
                break;
            default:
                pay(day);
            }
        }
    }

private:
    void pay(DayNumber day)
    {
        // Nothing has been sold or bought yet, and below(0) would divide by zero.
        if (open.empty())
            return;
        // The pair stays in the list when it is paid, so the same item can be drawn again, also in
        // a later year.
        const auto [party, item] = open[below(static_cast<int>(open.size()))];
        const Dec rest = items[{party, item}];
        // Either all that is left or half of it, in cents. An item that was paid up before leaves
        // nothing here, and the next check passes over it.
        const Dec part = below(2) ? rest : rest.over(2, 2);
        if (part.sign() <= 0)
            return;
        // The first account of move() is debited and the second credited: a customer's money comes
        // into the bank, a supplier's goes out of it.
        if (party[0] == 'C')
            move(bank, party, part, day, item, "INC");
        else
            move(party, bank, part, day, item, "PAG");
    }

    // A fixed seed, and the standard fixes the numbers that mt19937 gives, so a failure comes back
    // with the same entries. Another seed, or one more draw anywhere, changes all entries after it
    // and with them the number of losses.
    std::mt19937 random {37};
    // Party and item of each sale and purchase so far, in the order they were made.
    std::vector<std::pair<std::string, std::string>> open;
};

// Each turn works in the old year, opens the next, enters something there too and then compares
// the sheets, first while both years are open and again after the closing. The column for the
// previous year must repeat what the sheet of the year before showed as its current one.
TEST_P(TenYears, every_balance_and_open_item_goes_on_and_each_sheet_repeats_the_last)
{
    // Empty at first: the first year has none before it, so its sheet must have nothing in the
    // previous column.
    Sheet last;
    int losses = 0;
    // Stops after the first year that fails, as later years are built on its balances and would
    // only repeat the failure.
    for (int year = 1; year <= 10 && !HasFailure(); ++year) {
        SCOPED_TRACE(year);
        work(40, 300);
        // Read before open_year(), since the record then has the dates of the new year, while the
        // books further down are printed to the end of the old one.
        const Range<DayNumber> days {company_record()[TBUT::UTIC], company_record()[TBUT::UTFC]};
        // In years 3, 6 and 9. For the firm whose year ends in June this is 9 July.
        if (year % 3 == 0)  // of January, but the new year isn't open yet
            sell(70, days.to + 9);
        open_year();
        // Credits are negative in these balances, so a result above zero is a debit: the year has
        // cost more than it brought.
        losses += last_result.sign() > 0;
        work(11, 39);
        // The new year has entries of its own by now, and the sheet of the old one must not take
        // them in.
        work_on_previous_year(true);
        const Sheet sheet = balance_sheet();
        EXPECT_EQ(sheet.previous, last.current);
        // Kept before going back to the new year, whose sheet must show these very figures as its
        // previous ones.
        last = sheet;
        work_on_previous_year(false);
        const Sheet before = balance_sheet();
        EXPECT_EQ(before.previous, last.current);
        // The books of the old year are printed to its last day before it is closed.
        print_books(days.to);
        close_year();
        expect_balances();
        expect_one_year();
        // The closing replaces the old year by openings, and the figures of the year that goes on
        // must not feel it.
        EXPECT_EQ(balance_sheet().current, before.current);
        const DayNumber late = day_of_year(300);
        // Work in the new year has ended before day 39, so a sheet up to day 300 has the same
        // entries as one of the whole year and must give the same figures, openings or not.
        EXPECT_EQ(balance_sheet({.basis = STCE::Basis::to_date, .date = late, .exact = true}).current,
            before.current);
    }
    // Ten years of one kind would leave the other way of carrying a result untried, so the draws
    // must give at least one loss and one year without.
    EXPECT_TRUE(losses > 0 && losses < 10) << losses;
}

// The month in which the year ends. The constructor changes the dates for 6 alone.
INSTANTIATE_TEST_SUITE_P(OfBothKinds, TenYears, testing::Values(12, 6));

TEST_F(FirmYears, the_trial_balance_is_the_same_before_and_after_but_for_the_name_of_the_result)
{
    const std::string item = sell(1000, day_of_year(60));
    move(bank, customer, 500, day_of_year(80), item, "INC");
    buy(200, day_of_year(90));
    open_year();
    move(bank, capital, 40, day_of_year(5));
    print_books(company_record()[TBUT::UTFP]);
    // The first turn prints while the year before is still open and closes it at its end, the
    // second prints what the closing has left. Just the title of the result may differ.
    for (const bool closed : {false, true}) {
        Printed printed;
        list_bilver({});
        // The customer owes 1.220 - 500 = 720, and the bank has 500 + 40 = 540. The purchase of
        // 200 makes 44 of VAT and 244 for the supplier, the sale 220 of VAT. The result is 1.000 -
        // 200 = 800. Debits are 720 + 540 + 44 = 1.304, credits 244 + 220 + 40 + 800 = 1.304.
        const std::vector<std::vector<std::string>> lines {{"11.01.001", "720,00"}, {bank, "540,00"},
            {"12.01.001", "44,00"}, {"23.01.001", "244,00"}, {"24.01.001", "220,00"}, {capital, "40,00"},
            {closed ? "Utile d'esercizio" : "Risultato dell'esercizio precedente", "800,00"},
            {"Totale generale", "1.304,00", "1.304,00"}};
        for (const auto& texts : lines)
            EXPECT_TRUE(printed.has_line(texts)) << testing::PrintToString(texts) << '\n' << printed.text();
        if (!closed)
            close_year();
    }
    // The closing has written an entry for the first day of the year. Its date must not become the
    // one proposed next, which stays that of the last entry typed, day 5.
    const auto opening = find_record(DBPN::by_date(day_of_year(1)));
    EXPECT_EQ(opening[DBPN::reason], "APE");
    EXPECT_EQ(company_status()[SYST::entry_date], day_of_year(5)) << "the date proposed next";
}

// Its openings belong to it all the same, and it can be closed in its turn.
TEST_F(FirmYears, a_year_whose_journal_was_printed_to_its_end_still_gets_its_openings)
{
    move(bank, capital, 10000, day_of_year(2));
    open_year();
    move(bank, capital, 900, day_of_year(100));
    // Read after open_year(), so it is the end of the new year, 31/12/2027, and the journal of
    // that year is printed in full before its openings exist.
    const DayNumber years_end = company_record()[TBUT::UTFC];
    print_books(years_end);
    close_year();
    EXPECT_NE(desk.said.back().find("porta la data del 31/12/2027"), std::string::npos) << desk.said.back();
    expect_balances();
    // The openings are written into a period that counts as printed, and the mark must not go back
    // for them.
    EXPECT_EQ(company_status()[SYST::journal_printed_to], years_end);
    Printed printed;
    // Up to the last day of the year: 10.000 from the opening and 900 of the year itself.
    list_bilver({.period = BILV::Period::to_date, .dates = {0, years_end}});
    EXPECT_TRUE(printed.has_line({bank, "10.900,00"})) << printed.text();
    // The year with the late openings is now the old one. Had they been left out of it, the
    // balances carried from here would miss the 10.000.
    open_year();
    close_year();
    expect_balances();
    expect_one_year();
}

// The difference stands on an account of its own: the journal must balance.
TEST_F(FirmYears, a_balance_typed_on_a_card_is_carried_too)
{
    sell(100, day_of_year(60));
    // Changes the totals on the card itself, with no entry behind them, so debits are 300 above
    // credits when the year is closed.
    change(DBSK::by_code(bank), [](auto& account) {
        account[DBSK::totals[0]].set(DBSK::Totals::debit, 300).set(DBSK::Totals::balance, 300);
    });
    balances[bank] = 300;
    open_year();
    print_books(company_record()[TBUT::UTFP]);
    close_year();
    // The bank opens with 300 in debit, so the account for differences must take 300 in credit for
    // the openings to come to zero.
    balances[difference] = -300;
    expect_balances();
    expect_one_year();
}

// Else what nobody has typed yet would pass for a profit.
TEST_F(FirmYears, what_is_left_on_the_closing_account_stays_there)
{
    // Leaves 5.792 in credit on the closing account. The result is made of the 320 sold, of which
    // 100 are moved by hand: 220 are left on sales and 100 stand on profit and loss, which
    // together are still 320.
    move(bank, difference, 5792, day_of_year(1));
    sell(320, day_of_year(60));
    move(sales, profit_and_loss, 100, day_of_year(300));
    open_year();
    print_books(company_record()[TBUT::UTFP]);
    // The title before the closing, then the one after it. The old year is closed at the end of
    // the first turn, and the second finds it closed.
    for (const char* result : {"Risultato dell'esercizio precedente", "Utile d'esercizio"}) {
        Printed printed;
        list_bilver({});
        EXPECT_TRUE(printed.has_line({difference, "5.792,00"})) << printed.text();
        EXPECT_TRUE(printed.has_line({result, "320,00"})) << printed.text();
        if (company_status()[SYST::previous_year_open])
            close_year();
    }
    expect_balances();
}

TEST_F(FirmYears, accounts_that_were_all_closed_by_hand_bring_nothing)
{
    // After these three the bank and the sales are at zero. What remains is 100 in credit on
    // profit and loss and 100 in debit on the closing account, which cancel each other.
    move(bank, sales, 100, day_of_year(60));
    move(sales, profit_and_loss, 100, day_of_year(365));
    move(difference, bank, 100, day_of_year(365));
    open_year();
    {
        Printed printed;
        list_bilver({});
        list_partitari({.accounts = {difference, difference}, .dates = {0, day_of_year(365)}});
        // Neither the trial balance nor the card of the closing account may bring the 100 into the
        // new year.
        EXPECT_FALSE(printed.has_line({"100,00"})) << printed.text();
    }
    print_books(company_record()[TBUT::UTFP]);
    close_year();
    // The fixture still expects what the entries have added up to, but here no account may have a
    // balance.
    balances.clear();
    expect_balances();
}

TEST_F(FirmYears, a_firm_that_types_its_openings_gets_no_others)
{
    sell(100, day_of_year(60));
    open_year();
    change_status([](auto status) { status.set(SYST::adds_previous_balances, 0); });
    print_books(company_record()[TBUT::UTFP]);
    // With adds_previous_balances at 0 nothing is brought over, so no balance is expected in the
    // new year until one is typed.
    balances.clear();
    const auto unopened = ledger_of_company();
    // The books are printed, yet the closing refuses: the old balances would be gone with no
    // opening in their place. The ledger must be just as it was before the attempt.
    EXPECT_EQ(partenza_chiusura_esercizio(), refusal::previous_year_movements);
    EXPECT_NE(desk.said.back().find("nessuna registrazione apre"), std::string::npos) << desk.said.back();
    EXPECT_EQ(ledger_of_company(), unopened);
    // A single entry with the reason APE is enough for the closing to go through. It opens the
    // customer with the 122 of the sale, 100 and 22 of VAT.
    JournalEntry typed = new_entry(DBPN::general, "APE", day_of_year(2));
    typed.rows = {{customer, "24.01.001", {}, 122, 122}};
    written(typed);
    const auto before = ledger_of_company();
    close_year();
    // The 122 that were typed: openings made by the closing as well would double them to 244.
    EXPECT_EQ(balance(customer), "122.00");
    EXPECT_EQ(balance(profit), "0.00");
    expect_one_year();
    // The closing has done its work all the same, though it added no balances.
    EXPECT_NE(ledger_of_company(), before);
}

TEST_F(FirmYears, the_vat_lists_of_a_closed_year_stay_as_they_are)
{
    sell(500, day_of_year(60));
    open_year();
    print_books(company_record()[TBUT::UTFP]);
    // The same call before and after the closing, so that nothing but the closing can explain the
    // different answer.
    const auto update = [] {
        return aggiorna_dati_elenco_cf(2026, {Kt2ToDate(2026, 1, 1), Kt2ToDate(2027, 4, 29)});
    };
    EXPECT_TRUE(update().ok());
    close_year();
    const auto before = ledger_of_company();
    // Refused as a whole: the message names the closed year and no record is touched.
    EXPECT_FALSE(update().ok());
    EXPECT_NE(desk.said.back().find("Prova-2026"), std::string::npos) << desk.said.back();
    EXPECT_EQ(ledger_of_company(), before);
}

TEST_F(FirmYears, another_company_keeps_its_ledger_to_the_byte)
{
    // Reads the record of the first company, lets the caller change it and stores it with id 0,
    // which adds a new one beside it.
    const auto copy = []<class Of>(const Of&, const auto& change) {
        Record<Of> record = record_by_id<Of>(1);
        change(record);
        EXPECT_GT(store_record(record, 0).code, 0);
    };
    const auto as_it_is = [](auto&) {};
    copy(SYST::Stored(), as_it_is);
    copy(TBXF::Stored(), as_it_is);
    copy(TBUT::Stored(), [](auto& company) { company.set(TBUT::UTCO, "00000002"); });
    // Collected while the first company is the current one, and stored again after the change to
    // the second.
    std::vector<Record<TBRV::Stored>> registers;
    for (const auto& book : scan(TBRV::by_code()))
        registers.push_back(book);
    EXPECT_TRUE(ZRTWrite_CmmnData(common_data().set(CMMN::companies, 2)).ok());
    // All of this goes together: the client counts companies from 1 and zrt_udp from 0, so company
    // 2 is 1 there, and the records and settings in memory must be read again for the new one.
    const auto work_in = [](int company) {
        EXPECT_TRUE(ZRTClientSetCurrentAzienda(company).ok());
        zrt_udp.company = company - 1;
        EXPECT_TRUE(read_company_records().ok());
        set_calculation_settings();
    };
    work_in(2);
    for (const auto& book : registers)
        EXPECT_GT(store_record(book, 0).code, 0);
    // The second company gets an entry in each of its years, so that a closing that reached too
    // far would be seen in either.
    written(invoice("FVC", customer, "9", {line(sales, "70", "22")}));
    work_on_previous_year(true);
    written(invoice("FAC", supplier, "9", {line(purchases, "70", "22D4")}));
    const auto others = ledger_of_company();
    work_on_previous_year(false);
    work_in(1);
    sell(100, day_of_year(60));
    open_year();
    print_books(company_record()[TBUT::UTFP]);
    close_year();
    expect_balances();
    work_in(2);
    expect_same(others, "of the other company");
}

// ---- Entries of January

TEST_F(FirmYears, those_typed_before_their_year_was_opened_go_along_also_from_printed_books)
{
    // Read while the old year is the current one: the entries below are dated 2 and 9 days after
    // its end.
    const DayNumber years_end = company_record()[TBUT::UTFC];
    sell(100, day_of_year(60));
    sell(50, years_end + 2);
    sell(70, years_end + 9);
    move(bank, capital, 40, years_end + 9);
    // Register, settlement and journal are all marked as done up to 31 January, past the entries
    // that have to move. That must not hold them back.
    change(TBRV::by_code("V1"), [&](auto& book) { book.set(TBRV::printed_to, years_end + 31); });
    change_status([&](auto status) {
        status.set(SYST::settled_to, years_end + 31).set(SYST::journal_printed_to, years_end + 31);
        status.set(SYST::vat_year, 2027);
    });
    open_year();
    // The two sales and the payment into the bank dated after the year's end. The sale of day 60
    // stays.
    EXPECT_NE(desk.said.back().find("ora contano in quello: 3."), std::string::npos) << desk.said.back();
    // 50 and 70 count in the new year, while the 100 of the old one stand on the same card in the
    // totals of the year before.
    EXPECT_EQ(balance(sales), "-120.00");
    EXPECT_EQ(find_record(DBSK::by_code(sales))[DBSK::totals[2]][DBSK::Totals::credit], 100);
    close_year();
    expect_balances();
    expect_one_year();
}

// ---- Others that somebody has typed into the old year

TEST_F(FirmYears, the_journal_goes_on_from_pages_whose_entries_left_with_the_year_before)
{
    sell(100, day_of_year(60));
    open_year();
    // 70 and its VAT make 85,40, dated in the new year but entered in the old. With the 40 moved
    // on day 5 the journal comes to 125,40.
    sell_in_old_year(70, day_of_year(9));
    const DayNumber last_printed = day_of_year(31);
    move(bank, capital, 40, day_of_year(5));
    // Gives an empty text if the line is there and else all that was printed, so that a failure
    // shows it.
    const auto printed_totals = [](const char* title, DayNumber from, DayNumber to) {
        Printed printed;
        EXPECT_TRUE(list_giorcont({.period = {from, to}}).ok());
        return printed.has_line({title, "125,40", "125,40"}) ? "" : printed.text();
    };
    EXPECT_EQ(printed_totals("Totali progressivi", day_of_year(1), last_printed), "");
    print_books(last_printed);
    close_year();
    // The 85,40 have left with the old year, but the pages that had them are printed, and the next
    // page must carry on from 125,40.
    EXPECT_EQ(printed_totals("Riporto", last_printed + 1, last_printed + 28), "");
    open_year();  // the last pages of a year are printed after its end
    EXPECT_EQ(printed_totals("Riporto", last_printed + 1, last_printed + 28), "");
    Printed next;
    // After open_year() these days, 1 to 28 February, are those of the year after. It has no
    // entries and must not carry the total of the other.
    EXPECT_TRUE(list_giorcont({.period = {day_of_year(32), day_of_year(59)}}).ok());
    EXPECT_EQ(next.text(), "");
}

TEST_F(FirmYears, its_totals_have_only_those_of_the_days_before)
{
    open_year();
    const DayNumber first = day_of_year(9);
    sell_in_old_year(100, first);
    sell_in_old_year(50, first + 10);
    move(bank, capital, 40, day_of_year(30));
    print_books(day_of_year(31));
    close_year();
    // From day 14 just the sale of day 9 comes before: 122. From day 24 the one of day 19 does
    // too: 122 + 61 = 183. The 40 of day 30 belong to neither.
    for (const auto& [from, brought] : {std::pair(first + 5, "122,00"), std::pair(first + 15, "183,00")}) {
        Printed printed;
        EXPECT_TRUE(list_giorcont({.period = {static_cast<DayNumber>(from), day_of_year(31)}}).ok());
        EXPECT_TRUE(printed.has_line({"Riporto", brought, brought})) << printed.text();
    }
}

TEST_F(FirmYears, the_closing_names_them_and_does_not_wait_for_their_books_once_they_were_typed_again)
{
    sell(100, day_of_year(60));
    open_year();
    const DayNumber day = day_of_year(9);
    sell_in_old_year(70, day);
    // The number is kept now, since the message must name it and the entry is deleted by it later.
    const std::int32_t old = find_record(DBPN::by_date(day))[DBPN::number];
    print_books(company_record()[TBUT::UTFP]);
    // Printing the books is not enough while an entry of the old year has a date in the new one.
    EXPECT_EQ(partenza_chiusura_esercizio(), refusal::previous_year_movements);
    const std::string named = "n. " + std::to_string(old) + " del 09/01/2027";
    EXPECT_NE(desk.said.back().find(named), std::string::npos) << desk.said.back();
    // Typed again where it belongs, then deleted from the old year, which must be the one worked
    // on for that. The closing then passes with no further printing.
    sell(70, day);
    work_on_previous_year(true);
    EXPECT_EQ(ZRTDeleteArc(DBPN::code, old), 0);
    work_on_previous_year(false);
    close_year();
    expect_one_year();
    // 122 of the first sale and 85,40 of the second, counted once.
    EXPECT_EQ(balance(customer), "207.40");
}

// ---- VAT that falls due with the payment

class WaitingVat : public FirmYears {
protected:
    // Pays a part of each of the two invoices and adds the VAT that each payment has freed, first
    // the sale's and then the purchase's. The item is the year and the document's number: 261 is
    // document 1 of 2026.
    void pay(const char* on_sale, const char* on_purchase, DayNumber day)
    {
        for (JournalEntry payment : {transfer("INCC", bank, customer, "261", on_sale),
                 transfer("PAGC", supplier, bank, "262", on_purchase)}) {
            payment.head.set(DBPN::date, day).set(DBPN::document_date, day);
            freed.push_back(shown(written(payment).head[DBPN::vat]));
        }
    }
    // What the settlements of a calendar year come to: VAT owed less VAT deducted, so it is below
    // zero when more is deducted.
    static Dec settled(int year)
    {
        Settlement settlement;
        const Period whole {Kt2ToDate(year, 1, 1), Kt2ToDate(year, 12, 31)};
        EXPECT_TRUE(sum_period(whole, {}, settlement, Waits::to_the_end).ok());
        return settlement.figures[TBLQ::owed] - settlement.figures[TBLQ::deducted];
    }
    // The same sum from the two VAT accounts. Credits are negative in the balances, so the sign is
    // turned to compare with settled().
    static Dec in_ledger()
    {
        Dec sum;
        for (const char* account : {"24.01.001", "12.01.001"})
            sum = sum - find_record(DBSK::by_code(account))[DBSK::totals[0]][DBSK::Totals::balance];
        return sum;
    }

    std::vector<std::string> freed;
};

TEST_F(WaitingVat, falls_due_with_each_payment_also_when_the_invoice_is_gone)
{
    written(invoice("FVC", customer, "1", {line(sales, "1000", "22")}));
    written(invoice("FAC", supplier, "2", {line(purchases, "256,07", "22D4")}));  // of 56,34 only 22,54
    pay("610", "104,14", day_of_year(100));
    // Half of the sale is paid, which frees 110 of 220. The purchase is 312,41 with its VAT, and a
    // third of it frees 18,78, of which 7,51 can be deducted: 110 - 7,51 = 102,49.
    const Dec first_year = settled(2026);
    EXPECT_EQ(shown(first_year), "102.49");
    open_year();
    pay("305", "104,14", day_of_year(40));
    print_books(company_record()[TBUT::UTFP]);
    close_year();
    // The figure of 2026 was taken before its entries went. The ledger still has both years,
    // through the openings.
    EXPECT_EQ(shown(first_year + settled(2027)), shown(in_ledger()));
    pay("305", "104,13", day_of_year(90));
    // While the invoice is there a payment shows its share of the whole VAT, 18,78 of 56,34. After
    // the closing it shows the share that can be deducted, 7,51 of 22,54.
    EXPECT_EQ(freed, (std::vector<std::string> {"110.00", "18.78", "55.00", "18.78", "55.00", "7.51"}));
    // All is paid: 220 - 22,54 = 197,46, with no cent lost in the three parts. Nothing is left
    // waiting on 24.01.003 or on the documents.
    EXPECT_EQ(shown(first_year + settled(2027)), "197.46");
    EXPECT_EQ(shown(in_ledger()), "197.46");
    EXPECT_EQ(balance("24.01.003"), "0.00");
    for (const auto& document : scan(DBFD::by_number()))
        EXPECT_EQ(shown(document[DBFD::outstanding].euro), "0.00");
}

TEST_F(WaitingVat, a_suppliers_note_takes_the_same_from_it_before_and_after_its_invoice_is_gone)
{
    for (const std::string document : {"1", "2"}) {
        written(invoice("FAC", supplier, document, {line(purchases, "1000", "22D4")}));  // of 220 only 88
        // A quarter of 1.220, so 22 of the 88 are deducted in the first year for each invoice.
        written(transfer("PAGC", supplier, bank, "26" + document, "305"));
    }
    // The same note for either invoice, dated alike. One is entered before the closing and the
    // other after it, when the invoice has gone.
    const auto enter_note = [&](const std::string& item) {
        JournalEntry note = invoice("NCAF", supplier, "N" + item, {line(purchases, "200", "22D4")});
        note.open_item = item;
        note.head.set(DBPN::date, day_of_year(40)).set(DBPN::document_date, day_of_year(40));
        written(note);
    };
    open_year();
    enter_note("261");
    print_books(company_record()[TBUT::UTFP]);
    close_year();
    enter_note("262");
    for (const char* item : {"261", "262"}) {
        JournalEntry payment = transfer("PAGC", supplier, bank, item, "610");
        payment.head.set(DBPN::date, day_of_year(60)).set(DBPN::document_date, day_of_year(60));
        // 610 is half of 1.220 and frees half of the 88, whichever way the note came in.
        EXPECT_EQ(shown(written(payment).head[DBPN::vat]), "44.00") << item;
    }
    // Of the 88, 22 and 44 went with the payments and 17,60 with the note of 200, which leaves
    // 4,40.
    for (const auto& document : scan(DBFD::by_number()))
        EXPECT_EQ(shown(document[DBFD::outstanding].euro), "4.40") << document.id;
    // In 2027 just the two payments of 44 are deducted, and twice 4,40 still wait. With the 22 for
    // each invoice from the year before, the ledger comes to 132.
    EXPECT_EQ(shown(settled(2027)) + ' ' + balance("24.01.003"), "-88.00 8.80");
    EXPECT_EQ(shown(in_ledger()), "-132.00");
}

}
}
