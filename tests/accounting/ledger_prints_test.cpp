/*
 * Prints account cards, the journal list and the check of open items from the books of March, and
 * compares what comes out with expected lines. Several tests hand expect_lines a print function,
 * its argument and rows of cells; others keep a Printed object alive while they print and then
 * read its lines, pages or text. Functions ending in _from_form take a short argument, while
 * list_partitari and list_primanota take an Options structure that the test fills in. Some tests
 * add or remove records first, so their figures hold only for the seeded books with those changes.
 */
#include "database/records.h"
#include "kt4/printing/characters.h"
#include "norvo/accounting/prints/journal_listing.h"
#include "norvo/accounting/prints/ledger_cards.h"
#include "norvo/accounting/prints/open_item_check.h"
#include "records/DBCF.h"
#include "records/DBRP.h"
#include "tests/accounting/month_fixture.h"

namespace norvo {

using LedgerPrints = MarchBooks;

TEST_F(LedgerPrints, a_card_runs_to_the_balance_of_its_account)
{
    // The debit total is 198,19 below the invoice of 1.364,39, and the credit side has the full
    // 1.364,39, so the card ends at 1.166,20 - 1.364,39 = -198,19.
    expect_lines(partitari_from_form, "C00002",
        {{"12/03/2026", "1.364,39", "1.364,39"}, {"16/03/2026", "1.364,39", "0,00"}, {"14.01.001 Banca"},
            {"Totale C00002", "1.166,20", "1.364,39", "-198,19"}});
    expect_lines(partitari_from_form, "11.01.001", {{"C00001 Bar Aurora"}, {"Totale 11.01.001", "2.341,54"}});
}

TEST_F(LedgerPrints, a_card_brings_no_accounts_whose_codes_begin_like_its_own)
{
    // The code asked for is the beginning of 14.01.001, so a search by prefix alone would bring
    // that account.
    Printed printed;
    partitari_from_form("14.01.00");
    EXPECT_FALSE(printed.has_line({"Totale 14.01.001"})) << printed.text();
}

TEST_F(LedgerPrints, a_card_that_goes_on_says_whose_it_is_and_no_page_has_its_total_alone)
{
    auto customer = find_record(DBCF::by_code("C00003"));
    ASSERT_GT(store_record(customer.set(DBCF::CFDE, std::string(40, 'i')), customer.id), 0);
    std::size_t pages = 0;
    // The card is printed again after each of fifty invoices, so that the page break falls at
    // changing places. A page without "FV" would have no movement on it, which is how a total left
    // alone shows up.
    for (int document = 10; document < 60; ++document) {
        invoice(31, "FV", "C00003", std::to_string(document), "BB", {line(sales, "100", "22", "22")});
        Printed printed;
        partitari_from_form("C00003");
        pages = printed.pages.size();
        for (std::size_t page = 1; page <= pages; ++page) {
            const std::vector<std::string> lines = printed.lines(page);
            const auto has = [&](std::string_view words) {
                return std::ranges::any_of(
                    lines, [&](const std::string& line) { return line.find(words) != line.npos; });
            };
            EXPECT_TRUE(has("FV")) << document << ", page " << page;
            EXPECT_EQ(has("(segue)") && has("Saldo precedente"), page > 1);
        }
    }
    // A card that never grew past two pages would leave the texts of a middle page untried.
    EXPECT_GT(pages, 2u);
}

TEST_F(LedgerPrints, earlier_rows_make_the_balance_before)
{
    PART::Options wanted;
    wanted.accounts = {"14", "40"};
    // The receipt of 16 March lies before the range and enters only the opening 1.364,39. The
    // 1.000,00 paid within the range leaves 364,39.
    wanted.dates = {on(17), on(27)};
    expect_lines(list_partitari, wanted,
        {{"Saldo precedente", "1.364,39"}, {"Totale 14.01.001", "1.000,00", "364,39"},
            {"Totale 40.02.002", "-15,00"}, {"Totale 40.01.001", "407,55", "-1.535,20"}});
}

TEST_F(LedgerPrints, a_card_can_show_the_movements_of_chosen_entries_alone)
{
    PART::Options wanted;
    wanted.accounts = {"14", "14"};
    // Only the payment counts, so the balance is -1.000,00; with the receipt of 1.364,39 it would
    // be 364,39.
    ASSERT_GE(wanted.conditions.set(DBPN::code, DBPN::reason, "=PAG"), 0);
    expect_lines(list_partitari, wanted, {{"Totale 14.01.001", "1.000,00", "-1.000,00"}});
}

TEST_F(LedgerPrints, the_journal_list_takes_what_is_asked)
{
    LIPN::Options wanted;
    expect_lines(list_primanota, wanted, {{"Totale", "9.068,05", "9.068,05"}});
    wanted.order = LIPN::Order::date;
    wanted.dates = {on(12), on(27)};
    // Emptied first, so that general entries are the only kind asked for. Their 2.364,39 is
    // 1.364,39 plus 1.000,00, and the reason below leaves the second.
    wanted.kinds = {};
    wanted.kinds[LIPN::Kinds::general] = true;
    expect_lines(list_primanota, wanted, {{"Totale", "2.364,39", "2.364,39"}});
    wanted.reason = "PA";  // its first letters do
    expect_lines(list_primanota, wanted, {{"Totale", "1.000,00", "1.000,00"}});
    expect_lines(
        list_primanota_from_form, 1, {{"Spese auto", "22D4", "353,64"}, {"Totale", "381,13", "381,13"}});
    JournalListingPanel panel;
    panel.prepare();
    EXPECT_EQ(panel.options.dates, (Range {on(1, 1), on(31, 12)}));
}

TEST_F(LedgerPrints, a_text_has_no_words_about_a_document_that_an_entry_lacks)
{
    const Printed without_windows;
    const std::string path = scratch / "stampa.txt";
    {
        // The redirection ends with this block, before the file is read.
        const PrintRedirection to_text([&] { return printing::text_destination(path); });
        list_primanota_from_form(3);
    }
    const std::string text = contents_of(path);
    EXPECT_NE(text.find("Incasso da cliente"), std::string::npos) << text;
    for (const char* words : {"Doc.", "del ", "prot."})
        EXPECT_EQ(text.find(words), std::string::npos) << text;
}

TEST_F(LedgerPrints, the_check_names_entries_whose_items_are_gone)
{
    const auto check = [](int) { check_primanota_paperte(); };
    expect_lines(check, 0, {{"Nessuna anomalia: ogni registrazione ha le sue partite."}});
    // A receipt that names no item gives the fourth line of the check. The missing item 261 gives
    // the first two, one from entry 2 that opened it and one from entry 3 that moved it, and the
    // removed automatic row gives the third.
    transfer(30, "INC", bank, "C00001", "", "5");
    ASSERT_TRUE(remove_record(find_record(database::item_key("C00002", "261"))).ok());
    ASSERT_TRUE(remove_record(find_record(DBRP::by_entry(7))).ok());
    expect_lines(check, 0,
        {{"1", "Partita aperta automatica non trovata PN numero: 2"},
            {"2", "Partita aperta non trovata, dovrebbe venire movim. da PN numero: 3, riga 1"},
            {"3", "Riga autom. partita aperta non trovata, PN GEN numero: 7, riga 1"},
            {"4", "Partita aperta non indicata, PN GEN numero: 9, riga 1"}});
}

}
