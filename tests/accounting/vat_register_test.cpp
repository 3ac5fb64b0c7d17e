/*
 * Closes VAT registers and compares what they print with what they store, and both with the
 * entries behind them. A definitive print first sums its period, then stores the sums by VAT code
 * and how far the register is printed; the settlement is made up after that. The tests also cover
 * prints that must store nothing: a refused write, an entry added meanwhile, a period that leaves
 * entries behind. The last part enters invoices drawn at random and has registers, settlement and
 * ledger agree on them.
 */
#include "common/errors.h"
#include "common/lists.h"
#include "common/meanwhile.h"
#include "common/vat.h"
#include "database/protocol.h"
#include "norvo/session/program_options.h"
#include "records/DBCF.h"
#include "records/TBAI.h"
#include "records/TBCC.h"
#include "records/TBIC.h"
#include "tests/accounting/vat_fixture.h"

#include <random>
#include <sstream>

namespace norvo {
namespace {

using rules::Dec;

TEST_F(Vat, the_summary_keeps_special_operations_apart)
{
    const auto undeductible = [](int share) {
        change(TBAI::by_code("22"), [&](auto& code) { code.set(TBAI::undeductible, share); });
    };
    change(TBCC::by_code("FAAU"), [](auto& reason) { reason.set(TBCC::vat_handling, lcai::split_payment); });
    // The share is changed between the invoices, and the first keeps the one it was written with:
    // 8,80 of its 22 cannot be deducted, even though the code is back at 0 when the register is
    // printed.
    undeductible(40);
    written(invoice("FA", supplier, "1", {line(purchases, "100", "22")}));
    undeductible(0);
    written(invoice("FAAU", supplier, "2", {line(purchases, "200", "22")}));
    written(invoice("FARC", supplier, "3", {line(purchases, "50", "22")}));
    written(invoice("FAC", supplier, "4", {line(purchases, "10", "22")}));
    ASSERT_TRUE(close(purchases_place).ok());
    // The line of 22 has the plain and the deferred invoice, 100 + 10 taxable and 13,20 + 2,20 =
    // 15,40 of VAT, with the deferred 2,20 shown again at its end. The total takes in the special
    // operations: 15,40 + 11,00 + 44,00 = 70,40.
    expect_lines({{"22", "110,00", "15,40", "8,80", "2,20"}, {"Inversione contabile", "50,00", "11,00"},
        {"Scissione dei pagamenti", "200,00", "44,00"}, {"Totale", "360,00", "70,40", "8,80"}});
    EXPECT_EQ(progressive("A1", TBPI::taxable), "360.00");
    // Here the reverse charge counts with the rest, 15.40 + 11.00, while the split VAT is kept by
    // itself.
    EXPECT_EQ(progressive("A1", TBPI::vat), "26.40");
    EXPECT_EQ(progressive("A1", TBPI::split_vat), "44.00");
}

TEST_F(Vat, an_invoice_of_last_months_goods_names_that_month_unless_its_customer_pays_the_vat)
{
    const struct {
        int handling;
        std::string words;
    } cases[] = {{lcai::ordinary, "Comp. 31/03/26"}, {lcai::reverse_charge, "Invers. Contabile"}};
    const DayNumber april = Kt2ToDate(2026, 4, 2);
    for (const auto& [handling, words] : cases) {
        change(TBCC::by_code("FV"), [&](auto& reason) { reason.set(TBCC::vat_handling, handling); });
        // The handling also serves as the document's number, so that the two invoices do not share
        // one.
        JournalEntry entry = invoice("FV", customer, std::to_string(handling), {line(sales, "100", "22")});
        entry.head.set(DBPN::date, april).set(DBPN::vat_date, march(31));
        written(entry);
        // Not definitive, so the same day can be printed again for the second case.
        ASSERT_TRUE(list_regiva({.place = sales_place, .period = {april, april}}).ok());
        expect_lines({{words}});
    }
}

TEST_F(Vat, a_register_has_surname_and_name_of_a_person)
{
    change(DBCF::by_code(customer), [](auto& card) {
        card.set(DBCF::CFPF, true).set(DBCF::CFCM, "Rossi").set(DBCF::CFNM, "Mario");
        card.set(DBCF::CFDE, "Rossi").set(DBCF::CFDX, "Mario");
    });
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    ASSERT_TRUE(list_regiva({.place = sales_place, .period = {march(1), march(31)}}).ok());
    expect_lines({{"Rossi Mario"}});
}

TEST_F(Vat, a_register_counts_no_period_twice_and_nothing_unprinted)
{
    const Period month {march(1), march(31)};
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    // Called when the print asks the user to agree. At that moment another session writes an
    // invoice into the period, as a colleague might, and then the question is answered with yes.
    // The session of the print has to be put back before returning, or the print would go on in
    // the wrong one.
    printed.desk.agrees = [](std::string_view) {
        const std::int32_t own = database::client_session();
        database::use_client_session(ZRTInternalLogin(0));
        EXPECT_GE(ZRTClientSetCurrentAzienda(1), 0);
        written(invoice("FV", customer, "2", {line(sales, "50", "22")}));
        database::use_client_session(own);
        return true;
    };
    // The sums were made before the second invoice came, so the register must refuse to close and
    // store nothing.
    EXPECT_EQ(close(sales_place, month), refusal::printed_data_changed);
    EXPECT_EQ(progressive("V1", TBPI::vat), "0.00");
    printed.desk.agrees = {};
    EXPECT_EQ(close(sales_place, {march(31), march(1)}), refusal::wrong_period);
    EXPECT_TRUE(close(sales_place, month).ok());
    EXPECT_FALSE(close(sales_place, month).ok());
    // 22 + 11: both invoices are in, and the refused second closing has added nothing.
    EXPECT_EQ(progressive("V1", TBPI::vat), "33.00");

    // Forced prints: the same again, an earlier end, and on from there.
    const std::pair<Period, const char*> forced[]
        = {{month, "33.00"}, {{march(1), march(10)}, "0.00"}, {month, "33.00"}};
    // Calls the steps below list_regiva directly, past its refusal to print a period again.
    // Closing must replace the sums and not add to them: the whole month gives 33.00 again, not
    // 66.00, and an end on the 10th takes both invoices out.
    for (const auto& [period, vat] : forced) {
        // Read anew on each pass, because the closing before has changed the stored register.
        const VatRegister book = *register_at(sales_place);
        RegisterSums sums;
        PleaseWait wait("", 1);
        ASSERT_TRUE(sum_register(book, period, sums, wait).ok());
        ASSERT_TRUE(close_register(book, period, sums, 1).ok());
        EXPECT_EQ(progressive("V1", TBPI::vat), vat);
    }
}

TEST_F(Vat, protocols_begin_again_within_a_fiscal_year_from_july_to_june)
{
    const Period year {Kt2ToDate(2026, 7, 1), Kt2ToDate(2027, 6, 30)};
    const auto sold = [](std::string_view document, DayNumber day) {
        JournalEntry entry = invoice("FV", customer, std::string(document), {line(sales, "100", "22")});
        entry.head.set(DBPN::date, day).set(DBPN::document_date, day);
        return written(entry);
    };
    // The protocols given on writing are 1 and 2 in 2026, then 1 and 2 again from January, within
    // one fiscal year. Starting over at the turn of the year is no gap.
    sold("1", Kt2ToDate(2026, 7, 31));
    sold("2", Kt2ToDate(2026, 12, 31));
    sold("1", Kt2ToDate(2027, 1, 15));
    JournalEntry last = sold("2", Kt2ToDate(2027, 1, 16));
    EXPECT_EQ(chkprotiva("V1", year), 0u);
    // Now 3 follows 1 in the new year. The entry is written under its own number, so it replaces
    // the old one and protocol 2 is missing.
    last.head.set(DBPN::protocol, 3);
    written(last);
    std::string place;
    EXPECT_EQ(chkprotiva("V1", year, &place), text_id::NSB2);
    EXPECT_EQ(place, "Dopo il protocollo 1 del 15/01/2027 viene il n. 3 del 16/01/2027.");
}

TEST_F(Vat, a_register_that_would_leave_entries_behind_is_a_trial)
{
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    // The invoice is of the 15th. A period from the 16th would pass it over, so the print comes
    // out marked as a trial and the user is told.
    EXPECT_FALSE(close(sales_place, {march(16), march(31)}).ok());
    EXPECT_TRUE(printed.desk.said.front().starts_with(MGetString(text_id::SRIg)));
    expect_lines({{"Dal 16/03/2026 al 31/03/2026 · Stampa di prova"}});
    EXPECT_TRUE(close(sales_place, {march(15), march(20)}).ok());
    expect_lines({{"Dal 15/03/2026 al 20/03/2026"}});
    EXPECT_TRUE(close(sales_place, {march(25), march(31)}).ok()) << "the days between hold nothing";
    EXPECT_EQ((*register_at(sales_place))[TBRV::last_printed], 0);
}

TEST_F(Vat, a_register_stores_nothing_whichever_write_is_refused)
{
    written(invoice("FA", supplier, "1", {line(purchases, "100", "22"), line(purchases, "50", "10")}));
    int nth = 0;
    // Each turn lets one more write through before refusing, so the failure moves through the
    // whole closing. Once nth is past the last write, the closing succeeds and the loop ends.
    for (refuse_write(++nth); !close(purchases_place).ok(); refuse_write(++nth)) {
        // Keeps the loop from running on if the closing fails for some other reason.
        ASSERT_LT(nth, 100);
        // Whatever had been written before the refused write must be gone again.
        ASSERT_FALSE(has_record(TBPI::by_settlement()) || has_record(TBIC::by_code())) << nth;
        ASSERT_EQ((*register_at(purchases_place))[TBRV::printed_to], 0) << nth;
    }
    // Shows that at least five different writes were refused; fewer would prove little.
    EXPECT_GT(nth, 5);
    EXPECT_EQ(progressive("A1", TBPI::vat), "22.00");
    EXPECT_EQ(shown(find_record(TBIC::by_code("10"))[TBIC::taxable].euro), "50.00");
}

TEST_F(Vat, an_intra_eu_purchase_stands_in_two_registers_and_owes_what_it_deducts)
{
    begin(DBPN::intra_eu, "FAUE", supplier, "7");
    // The amount in currency stands beside the 1000 in euro and has its own line and total in the
    // register.
    add_line(purchases, "1000", "22").set(DBRN::taxable_in_currency, 7450);
    ASSERT_GT(save(), 0);
    ASSERT_TRUE(close(intra_eu_place).ok());
    expect_lines({{"F00004", "22", "1.000,00", "220,00"}, {"Importo in valuta", "7.450,00"},
        {"Totale in valuta", "7.450,00", "1.220,00"}, {"22", "Operazioni intra UE", "1.000,00", "220,00"}});
    ASSERT_TRUE(close(mirrors_place).ok());
    expect_lines({{"F00004", "Ingrosso Padano", "1.000,00"}, {"Operazioni intra UE", "1.000,00", "220,00"}});
    EXPECT_EQ(progressive("AE", TBPI::intra_eu), "1000.00");
    // The same 1000 is counted as integrated in the mirror register and not as intra-EU a second
    // time.
    EXPECT_EQ(progressive("VI", TBPI::integrated) + ' ' + progressive("VI", TBPI::intra_eu), "1000.00 0.00");
    ASSERT_TRUE(settle(march(31)).ok());
    // The VAT is owed through one register and deducted through the other, so 220 - 220 leaves
    // nothing to pay.
    expect_lines({{"IVA esigibile", "220,00"}, {"IVA detratta", "220,00"}, {"IVA da versare", "0,00"}});
}

TEST_F(Vat, takings_have_their_own_titles_and_pages_go_on_from_the_last_print)
{
    turn(program_option::numbers_statutory_pages, true);
    written(invoice("CORR", "", "", {takings_row("40.01.003", 122, "22"), takings_row("40.01.003", 55, "10")},
        DBPN::takings));
    written(takings_to_apportion("500"));
    ASSERT_TRUE(close(takings_place).ok());
    // Takings are entered with VAT included: 122 is 100 + 22 and 55 is 50 + 5, together 150
    // taxable and 27 of VAT. The 500 to apportion belong to another register and are not in the
    // 177.
    expect_lines({{"Corrispettivi", "Totale giorno"}, {"Totale dei corrispettivi", "177,00"},
        {"Totale", "150,00", "27,00"}, {"Emilia Forniture Srl - RE · Corrispettivi · Anno 2026"}});
    ASSERT_TRUE(close(takings_place, {Kt2ToDate(2026, 4, 1), years_end}).ok());
    // The pages of the first print were cleared by expect_lines, so page 3 can only come from this
    // one.
    EXPECT_NE(printed.text().find("Pagina 3"), std::string::npos) << printed.text();
    EXPECT_EQ((*register_at(takings_place))[TBRV::last_page], 4);
    printed.pages.clear();
    // The fiscal year now runs from July to June, but the title must still name the single year of
    // the register.
    company_record().set(TBUT::UTIC, Kt2ToDate(2025, 7, 1)).set(TBUT::UTFC, Kt2ToDate(2026, 6, 30));
    set_calculation_settings();
    ASSERT_TRUE(close(apportioned_place).ok());
    EXPECT_EQ(printed.pages.size(), 1u);
    expect_lines({{"Totale dei corrispettivi", "500,00"},
        {"Emilia Forniture Srl - RE · Corrispettivi ventilati · Anno 2026"}});
    // Turned off again, as it was on for this test only.
    turn(program_option::numbers_statutory_pages, false);
}

// ---- Whatever is entered

class AnyVat : public Vat {
protected:
    // From 0 to limit - 1; the limit must not be 0.
    std::size_t below(std::size_t limit) { return dice() % limit; }
    std::string one_of(std::initializer_list<const char*> all) { return all.begin()[below(all.size())]; }
    // From 1,10 to 900,99. The cents start at 10 so that there are two digits without padding.
    std::string amount() { return std::to_string(1 + below(900)) + ',' + std::to_string(10 + below(90)); }

    void type_an_invoice(int document)
    {
        const bool sale = below(2);
        const std::string reason = sale ? one_of({"FV", "FVSP", "FVD", "FVC", "NCV", "NCSP"})
                                        : one_of({"FA", "FAUE", "FARC", "FARM", "FAAU", "FAC", "NCA"});
        // The kind of entry has to go with the reason: FAUE needs the form for intra-EU purchases.
        begin(reason == "FAUE" ? DBPN::intra_eu : DBPN::invoice, reason, sale ? customer : supplier,
            std::to_string(document));
        for (std::size_t rows = 1 + below(3); rows > 0; --rows)
            add_line(sale ? sales : purchases, amount(),
                sale ? one_of({"22", "10", "N4"}) : one_of({"22", "10", "22D4", "22I", "22R", "N4"}));
        // The function passed in returns true whatever code it is given, so only a real refusal
        // can make the check fail.
        EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), 0);
        ASSERT_GT(sheet.card.save(), 0) << reason;
    }
    void collect_some()
    {
        for (const auto& document : scan(DBFD::by_number())) {
            // All, half or a third of what is outstanding, to the cent. About one document in four
            // is left alone, so the settlement meets VAT that is due, partly due and still
            // waiting.
            const Dec part = document[DBFD::outstanding].euro.over(1 + static_cast<int>(below(3)), 2);
            const char* reason = document[DBFD::register_kind] == lrvt::purchases ? "PAGC"
                : document[DBFD::kind] == lfdk::cash_basis                        ? "INCC"
                                                                                  : "INCD";
            // Nothing is collected where nothing is outstanding or the amount is negative.
            if (part.sign() > 0 && below(4) > 0)
                written(collection(reason, part, document[DBFD::number]));
        }
    }
    // Under the heading of the documents' totals, but for what sums them up.
    Dec printed_totals() const
    {
        Dec sum;
        for (const platform::Page& page : printed.pages) {
            const auto says_total
                = [](const platform::PageText& text) { return text.text.starts_with("Total"); };
            // The blank after the word matters: it finds the heading of the column and not some
            // other text that merely begins alike.
            const auto heading = std::ranges::find_if(
                page.texts, [](const auto& text) { return text.text.starts_with("Totale "); });
            for (const platform::PageText& text : page.texts) {
                // A figure is a sum if a text on the same height begins with Total. This leaves
                // out the summary and carried totals, and the heading as well, which is no number
                // for euro to read.
                const bool is_sum = std::ranges::any_of(page.texts, [&](const platform::PageText& other) {
                    return other.box.top == text.box.top && says_total(other);
                });
                // A figure belongs to the column if its right edge is that of the heading. The
                // test for a heading comes first, because a page without one has nothing to
                // compare with.
                if (heading != page.texts.end() && text.box.right == heading->box.right && !is_sum)
                    sum = sum + euro(text.text);
            }
        }
        return sum;
    }
    // The first figures of the summary's last line.
    std::vector<Dec> printed_footer() const
    {
        std::vector<Dec> figures;
        // The points between thousands are taken out, so 1.234,56 is read as 1234,56. Two blanks
        // after the word tell the line of the summary from titles such as Totale giorno; once
        // figures are found, further lines are passed over.
        for (std::string text : printed.lines())
            if (std::erase(text, '.'); figures.empty() && text.starts_with("Totale  ")) {
                // Starts at the first blank, so the word itself is not read as a figure.
                std::istringstream words(text.substr(text.find(' ')));
                for (std::string word; words >> word;)
                    figures.push_back(euro(word));
            }
        return figures;
    }

    // The seed is fixed, so each run draws from the same sequence and a failure can be repeated.
    std::mt19937 dice {22};
};

TEST_F(AnyVat, registers_progressives_settlement_and_ledger_agree)
{
    for (int document = 1; document <= 150; ++document)
        type_an_invoice(document);
    // The invoices never reach the register of takings, so it gets an entry of its own.
    written(invoice("CORR", "", "", {takings_row("40.01.003", euro(amount()), "22")}, DBPN::takings));
    collect_some();

    for (const int place : {purchases_place, intra_eu_place, takings_place, sales_place, mirrors_place}) {
        const VatRegister book = *register_at(place);
        SCOPED_TRACE(book[TBRV::RVCD]);
        TaxedAmount entered;
        for (const auto& head : entries_of(book[TBRV::RVCD], {march(1), march(31)}))
            entered.add({head[DBPN::taxable], head[DBPN::vat]});
        // An empty register would agree with anything, 0 with 0.
        ASSERT_NE(entered.vat.sign(), 0);
        // printed_totals adds up all captured pages, so those of the register before must go.
        printed.pages.clear();
        ASSERT_TRUE(close(place).ok());
        EXPECT_EQ(shown(printed_totals()), shown(entered.taxable + entered.vat));
        const auto footer = printed_footer();
        EXPECT_EQ(shown(footer.at(0)), shown(entered.taxable));
        // A register of purchases prints the VAT that cannot be deducted in a column of its own;
        // the entries have both parts in one figure.
        EXPECT_EQ(shown(footer.at(1) + (book[TBRV::kind] == lrvt::purchases ? footer.at(2) : Dec())),
            shown(entered.vat));
        TaxedAmount kept;
        for (const auto& row : scan(TBPI::by_settlement(0, book[TBRV::RVCD])))
            kept.add({row[TBPI::taxable].euro,
                row[TBPI::vat].euro + row[TBPI::split_vat].euro + row[TBPI::undeductible].euro});
        EXPECT_EQ(shown(kept.taxable) + shown(kept.vat), shown(entered.taxable) + shown(entered.vat));
    }

    // Credit balances are negative in the ledger, so they are subtracted to give a positive sum:
    // -220 and -30 make 250.
    const auto credit_of = [](std::initializer_list<const char*> accounts) {
        Dec sum;
        for (const char* account : accounts)
            sum = sum - find_record(DBSK::by_code(account))[DBSK::totals[0]][DBSK::Totals::balance];
        return sum;
    };
    ASSERT_TRUE(settle(march(31)).ok());
    const SettlementFigures settled = settlements_of(2026).at(0);
    // The settlement is compared with the balances as they stand after it was made. Deducted VAT
    // lies on the debit side, so its sign is turned once more below.
    EXPECT_EQ(
        shown(settled[TBLQ::owed]), shown(credit_of({"24.01.001", "24.01.002", "24.01.004", "12.01.003"})));
    EXPECT_EQ(shown(settled[TBLQ::deducted]), shown(-credit_of({"12.01.001", "12.01.002"})));
    // Sales and purchases share one account for the VAT that still waits, which therefore shows
    // only the difference of the two stored amounts.
    EXPECT_EQ(
        shown(company_status()[SYST::sales_deferred].euro - company_status()[SYST::purchases_deferred].euro),
        shown(credit_of({"24.01.003"})));
}

}
}
