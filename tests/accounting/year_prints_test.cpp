/*
 * Closes March bookings into the definitive journal, prints other lists from them and compares
 * lines, stored totals and refusals with fixed figures. The journal tests go through close(),
 * which succeeds once print_registers() has dated the VAT registers. Closing moves the printed-to
 * day and last page in the company status and frees items from their entries, and the next closing
 * starts from that state. The unlinking test calls such steps directly, then saves and deletes the
 * entries. Printed gathers the pages of several lists, so it is cleared wherever an older page
 * could satisfy or spoil a check.
 */
#include "common/errors-accounting.h"
#include "common/meanwhile.h"
#include "common/vat.h"
#include "common/year-books.h"
#include "norvo/accounting/prints/journal_book.h"
#include "norvo/accounting/prints/master_lists.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/accounting/prints/vat_data.h"
#include "norvo/accounting/prints/vat_list_update.h"
#include "norvo/accounting/prints/vat_lists.h"
#include "norvo/accounting/unlinking.h"
#include "norvo/accounting/unlinking_panels.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"
#include "records/DBCF.h"
#include "tests/accounting/ledger_fixture.h"
#include "tests/accounting/month_fixture.h"

namespace norvo {
namespace {

class JournalBook : public MarchBooks {
protected:
    static void print_registers()
    {
        // Dates each register to the 31st, so that a closing of either half of March finds its
        // days covered; without this close() answers register_not_printed.
        for (const VatRegister& book : vat_registers())
            change(TBRV::by_code(book[TBRV::RVCD]), TBRV::printed_to, on(31));
    }
    static Result close(int first, int last)
    {
        return list_giorcont({.period = {on(first), on(last)}, .definitive = true});
    }
    static DayNumber printed_to() { return company_status()[SYST::journal_printed_to]; }
    // Compares just the beginning, so a message that goes on after its fixed text still counts.
    bool said(Code text) const
    {
        return std::ranges::any_of(
            printed.desk.said, [&](const std::string& words) { return words.starts_with(MGetString(text)); });
    }

    Printed printed {destination::printer};
};

TEST_F(JournalBook, closes_its_period_and_the_next_goes_on_from_its_totals)
{
    EXPECT_EQ(close(1, 15), refusal::register_not_printed);
    print_registers();
    ASSERT_TRUE(close(1, 15).ok());
    EXPECT_TRUE(printed.has_line({"Totali progressivi", "1.745,52", "1.745,52"})) << printed.text();
    EXPECT_EQ(printed_to(), on(15));
    EXPECT_EQ(company_status()[SYST::last_journal_page], 1);
    // Closing cuts the item loose from its entry: the record stays, but its entry number becomes
    // 0.
    EXPECT_EQ(find_record(database::item_key("C00002", "261"))[DBPA::entry], 0);
    EXPECT_EQ(find_record(DBRP::by_item())[DBRP::entry], 3) << "the payment is of a later day";

    // With the book closed to the 15th, the next period has to begin on the 16th. A refusal must
    // leave the closed day where it was.
    for (const int first : {15, 17}) {  // a day again; a day with an entry left out
        EXPECT_FALSE(close(first, 31).ok());
        EXPECT_TRUE(said(text_id::NSB1));
        EXPECT_EQ(printed_to(), on(15));
    }
    // The first closing printed 1.745,52 as well, so its page has to go before the carried figure
    // is looked for. The second half adds 7.322,53 to it, which gives 9.068,05.
    printed.pages.clear();
    ASSERT_TRUE(close(16, 31).ok());
    EXPECT_TRUE(printed.has_line({"Riporto", "1.745,52", "1.745,52"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"Totali progressivi", "9.068,05", "9.068,05"})) << printed.text();
}

TEST_F(JournalBook, numbers_its_pages_anew_in_each_year)
{
    turn(program_option::numbers_statutory_pages, true);
    print_registers();
    // Pretends that last year's book ended on page 120. The first closing of 2026 must then store
    // page 1 and not 121, while the second, in the same year, goes on to 2.
    ASSERT_GE(ZRTWrite_Systatus(company_status()
                                    .set(SYST::journal_printed_to, Kt2ToDate(2025, 12, 31))
                                    .set(SYST::last_journal_page, 120)),
        0);
    EXPECT_TRUE(close(1, 15).ok());
    EXPECT_EQ(company_status()[SYST::last_journal_page], 1);
    EXPECT_TRUE(close(16, 31).ok());
    EXPECT_EQ(company_status()[SYST::last_journal_page], 2);
    turn(program_option::numbers_statutory_pages, false);
}

TEST_F(JournalBook, begins_with_last_year_while_that_is_open)
{
    // The open-year flag lives in the company status but the year's dates in the settings, so both
    // are set before prepare() works out the period to propose.
    ASSERT_GE(ZRTWrite_Systatus(company_status().set(SYST::previous_year_open)), 0);
    rules::Settings settings = rules::settings();
    settings.previous_year.start = Kt2ToDate(2025, 1, 1);
    settings.previous_year.end = Kt2ToDate(2025, 12, 31);
    xx_do_local_set(settings);
    JournalBookPanel panel;
    panel.prepare();
    EXPECT_EQ(panel.options.period, Period(settings.previous_year.start, settings.previous_year.end));
}

TEST_F(JournalBook, every_page_begins_with_what_the_one_before_came_to)
{
    // Forty more entries push the journal past one page, since a carried figure needs a second
    // page to appear on.
    for (int i = 0; i < 40; ++i)
        transfer(31, "INC", bank, "C00002", "", "1");
    // No definitive closing is asked for, so the list is printed although no register has been
    // dated.
    ASSERT_TRUE(list_giorcont({.period = {on(1), on(31)}}).ok());
    ASSERT_GT(printed.pages.size(), 1u);
    // Gives what follows the title on its line. If the line is missing it gives the title itself,
    // and as the two titles differ, a page without totals fails the comparison instead of matching
    // another empty result.
    const auto figures = [&](std::size_t page, std::string_view title) {
        for (const std::string& line : printed.lines(page))
            if (line.starts_with(title))
                return line.substr(title.size());
        return std::string(title);
    };
    EXPECT_EQ(figures(1, "Totali progressivi"), figures(2, "Riporto"));
}

TEST_F(JournalBook, stores_nothing_after_a_warning_or_a_change_behind_its_back)
{
    print_registers();
    // The desk answers yes, but books a new transfer while the question is open. The closing has
    // to notice that the journal is no longer what was printed and store nothing.
    printed.desk.agrees = [](std::string_view) {
        transfer(20, "INC", bank, "C00002", "", "1");
        return true;
    };
    EXPECT_EQ(close(1, 31), refusal::printed_data_changed);
    // Without this reset the next closing could book yet another transfer.
    printed.desk.agrees = {};

    // One cent more on the debit side puts the entry out of balance. The amount is put back
    // afterwards so that the next refusal has a single cause.
    change(DBRN::by_entry(3), DBRN::debit, euro("1364,40"));
    EXPECT_FALSE(close(1, 31).ok());
    EXPECT_TRUE(said(text_id::NSB4));
    change(DBRN::by_entry(3), DBRN::debit, euro("1364,39"));

    // Moving this protocol number to 9 leaves a hole in the numbering. That is a question and not
    // a plain refusal, so the answer no is what stops the closing, before a page is printed.
    change(DBPN::by_number(8), DBPN::protocol, 9);
    printed.pages.clear();
    printed.desk.agrees = [](std::string_view) { return false; };
    EXPECT_FALSE(close(1, 31).ok());
    EXPECT_NE(printed.desk.said.back().find("manca un numero"), std::string::npos);
    EXPECT_TRUE(printed.pages.empty());
    // Three attempts have failed by now, and neither the closed day nor the item's link to its
    // entry may have moved.
    EXPECT_EQ(printed_to(), 0);
    EXPECT_NE(find_record(database::item_key("C00002", "261"))[DBPA::entry], 0);
}

using Unlinking = Ledger;

TEST_F(Unlinking, an_entry_saved_again_or_deleted_touches_neither_item_nor_deferred_vat)
{
    const Unattended desk;
    JournalEntry sale = written(invoice("FVD", customer, "1", {line(sales, "100", "22")}));
    // The sale comes to 122 with its VAT and the payment takes 22 off, so the item stands at
    // 100.00 from here on.
    JournalEntry payment = written(transfer("INC", bank, customer, "261", "22"));
    const std::int32_t number = sale.head[DBPN::number];
    // A period without a first day is refused before anything is unlinked.
    EXPECT_EQ(do_unlink_paperte({0, march(31)}), refusal::wrong_period);
    EXPECT_EQ(do_unlink_paperte({march(1), march(31)}), 2);
    EXPECT_EQ(do_unlink_ivadiff({march(1), march(31)}), 2);
    // A second run finds nothing left to unlink, so repeating it does no harm.
    EXPECT_EQ(do_unlink_paperte({march(1), march(31)}), 0);

    // Were the entries still linked, saving 500 plus 110 VAT would bring the item to 588 and the
    // deferred VAT to 110. Both must keep their old figures.
    sale.vat_rows = {line(sales, "500", "22")};
    written(sale);
    written(payment);
    EXPECT_EQ(item_balance(customer, "261"), "100.00");
    const auto document = find_record(DBFD::by_number());
    // The link field is emptied, yet the document still knows its entry through
    // entry_of_deferred_vat(), while a search by entry no longer finds it.
    EXPECT_EQ(document[DBFD::entry], 0);
    EXPECT_EQ(entry_of_deferred_vat(document), number);
    EXPECT_EQ(shown(document[DBFD::vat].euro), "22.00");
    EXPECT_FALSE(find_record(DBFD::by_entry(number)));

    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, payment.head[DBPN::number]).ok());
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, number).ok());
    EXPECT_EQ(item_balance(customer, "261"), "100.00");
}

using YearPrints = MarchBooks;

TEST_F(YearPrints, master_lists_take_their_level_and_their_side)
{
    using enum ARCO::Archive;
    Printed printed;
    // The accounts level stops at 01.01, so the deeper 01.01.001 must not appear.
    list_skede_cont({.archive = chart, .level = ARCO::Level::accounts});
    list_skede_cont({.archive = suppliers, .order = ARCO::Order::name});
    EXPECT_TRUE(printed.has_line({"01.01", "Beni immateriali"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"F00004"}));
    EXPECT_FALSE(printed.has_line({"01.01.001"}) || printed.has_line({"C00002"}));

    printed.pages.clear();
    // Both ends of a range are included, and a missing end leaves it open: F00004 is printed and
    // F00005 is not, while customers run from C00002 onwards.
    list_skede_cont({.archive = suppliers, .codes = {.from = "B", .to = "F00004"}});
    list_skede_cont({.archive = customers, .codes = {.from = "C00002"}});
    EXPECT_TRUE(printed.has_line({"F00004"}) && printed.has_line({"C00002"})) << printed.text();
    EXPECT_FALSE(printed.has_line({"F00005"}) || printed.has_line({"C00001"})) << printed.text();

    printed.pages.clear();
    change(DBCF::by_code("C00002"), DBCF::CFgr, "G1");
    list_skede_cont({.archive = customers, .one_group = true, .group = "G1"});
    EXPECT_TRUE(printed.has_line({"C00002"}) && !printed.has_line({"C00001"})) << printed.text();
    for (const auto archive : {banks, contacts, addresses, company_banks}) {
        printed.pages.clear();
        list_skede_cont({.archive = archive, .details = true});
        EXPECT_EQ(printed.pages.size(), 1u);
    }

    printed.pages.clear();
    // Marking the customer as deleted must also take Hotel Gabbiano out of the address list.
    change(DBCF::by_code("C00002"), any_card::deleted, true);
    list_skede_cont({.archive = addresses});
    EXPECT_TRUE(printed.has_line({"Bar Aurora"}) && !printed.has_line({"Hotel Gabbiano"})) << printed.text();
}

TEST_F(YearPrints, the_vat_lists_are_what_the_journal_holds_however_often_they_are_updated)
{
    const Unattended desk;
    invoice(31, "FV", "C00002", "4", "BB", {line(sales, "40,50", "N4", "0")});
    change(DBCF::by_code("C00001"), DBCF::CFRE, 8);
    change(DBCF::by_code("F00005"), DBCF::CFPI, "0");
    // The second run must replace the first one's figures; if it added to them, the totals below
    // would double.
    for (int run = 0; run < 2; ++run)
        ASSERT_TRUE(aggiorna_dati_elenco_cf(2026, {on(1, 1), on(31, 12)}).ok());
    EXPECT_EQ(company_status()[SYST::vat_lists_year], 2026);

    // The row adds up as 980,20 + 40,50 + 186,00 = 1.206,70, and the two regions together make the
    // general 3.241,45.
    expect_lines(list_dati_iva, LIDI::Options {.year = 2026, .order = LIDI::Order::region},
        {{"C00002", "980,20", "40,50", "186,00", "1.206,70", "3"}, {"Totale Non specificata", "1.550,20"},
            {"Totale Emilia-Romagna", "1.691,25", "278,48"},
            {"Totale generale", "3.241,45", "40,50", "589,88"}});
    // Without decimals 40,50 becomes 41 and 1.206,70 becomes 1.207. The VAT total is 589, not the
    // 590 that rounding the exact 589,88 would give.
    expect_lines(list_elenco_iva_cf, ALLE::Options {.work = ALLE::Work::customers},
        {{"C00002", "980", "186", "41", "1.207"}, {"Totale", "3.241", "589"}});
    ALLE::Options suppliers {.work = ALLE::Work::suppliers, .decimals = true};
    expect_lines(list_alle, suppliers, {{"Totale", "2.160,00", "331,20", "2.491,20", "1"}});
    expect_lines(list_elenco_iva_cf, suppliers, {{"Totale", "2.160,00", "331,20"}});
    // The wider list takes in 312,40 and 68,73 of VAT that the totals above leave out.
    suppliers.everybody = true;
    expect_lines(list_elenco_iva_cf, suppliers, {{"Totale", "2.472,40", "399,93"}});
}

}
}
