/*
 * Checks VAT registers, their running totals and the settlements that follow from them. Invoices
 * are written first; a definitive register print then adds its period to the totals under
 * settlement 0, from which progressive() reads. Settlements carry their credit on until the year's
 * print, which needs the registers closed, empties those totals. The last test calls the rules
 * directly with plain numbers.
 */
#include "common/errors.h"
#include "common/vat.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/accounting/prints/vat_register.h"
#include "norvo/accounting/prints/vat_settlement_runs.h"
#include "norvo/accounting/prints/vat_year.h"
#include "norvo/session/company_records.h"
#include "norvo/tables/vat_declaration_print.h"
#include "rules/vat_settlement.h"
#include "tests/accounting/ledger_fixture.h"
#include "tests/prints/printed.h"

namespace norvo {
namespace {

class Vat : public Ledger {
protected:
    static constexpr int purchases_place = 1;
    static constexpr int sales_place = 5;

    // Prints definitively, so success also stores the totals and a second call for the same period
    // fails.
    static Result close(int place, Period period)
    {
        return list_regiva({.place = place, .period = period, .definitive = true});
    }
    // Settlement 0 marks the register's running totals; only rate 22 is read.
    static std::string progressive(std::string_view book, const auto& field)
    {
        return shown(find_record(TBPI::by_settlement(0, book, "22"))[field].euro);
    }

    // Collects what goes to the printer; its desk answers the questions that a print asks.
    Printed printed {destination::printer};
};

TEST_F(Vat, the_summary_keeps_special_operations_apart)
{
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    written(invoice("FVSP", customer, "2", {line(sales, "200", "22")}));
    written(invoice("FA", supplier, "1", {line(purchases, "100", "22D4")}));
    written(invoice("FARC", supplier, "2", {line(purchases, "50", "22")}));
    written(invoice("FAC", supplier, "3", {line(purchases, "10", "22")}));
    ASSERT_TRUE(close(purchases_place, {march(1), march(31)}).ok());
    ASSERT_TRUE(close(sales_place, {march(1), march(31)}).ok());
    // The 22 on 22D4 splits into 8,80 deductible and 13,20 not. The purchase total of 22,00 is
    // 8,80 + 11,00 + 2,20, and the deferred 2,20 is shown again in its own column.
    for (const auto& texts : std::vector<std::vector<std::string>> {{"22D4", "100,00", "8,80", "13,20"},
             {"Inversione contabile", "50,00", "11,00"}, {"Totale", "160,00", "22,00", "13,20", "2,20"},
             {"Scissione dei pagamenti", "200,00", "44,00"}, {"Totale", "300,00", "66,00"}})
        EXPECT_TRUE(printed.has_line(texts)) << texts[0] << '\n' << printed.text();
    // The taxable amounts add up to 300, but the 44 of split payment is kept out of the 22 of VAT.
    EXPECT_EQ(progressive("V1", TBPI::taxable), "300.00");
    EXPECT_EQ(progressive("V1", TBPI::vat), "22.00");
    EXPECT_EQ(progressive("V1", TBPI::split_vat), "44.00");
}

TEST_F(Vat, a_register_counts_no_period_twice_and_nothing_unprinted)
{
    const Period month {march(1), march(31)};
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    // Writes another invoice while the print waits for its answer. The printed sums are then out
    // of date, so the closing is refused and nothing is counted.
    printed.desk.agrees = [](std::string_view) {
        written(invoice("FV", customer, "2", {line(sales, "50", "22")}));
        return true;
    };
    EXPECT_EQ(close(sales_place, month), refusal::printed_data_changed);
    EXPECT_EQ(progressive("V1", TBPI::vat), "0.00");
    // Otherwise each later print that asks would write one more invoice.
    printed.desk.agrees = {};
    EXPECT_EQ(close(sales_place, {march(31), march(1)}), refusal::wrong_period);
    EXPECT_TRUE(close(sales_place, month).ok());
    EXPECT_FALSE(close(sales_place, month).ok());
    // 22 + 11 for the two invoices, counted once although the closing was tried again.
    EXPECT_EQ(progressive("V1", TBPI::vat), "33.00");

    // Forced prints: the same again, an earlier end, and on from there.
    const std::pair<Period, const char*> forced[]
        = {{month, "33.00"}, {{march(1), march(10)}, "0.00"}, {month, "33.00"}};
    // Skips the print and its checks. A forced closing replaces the period's totals: the month
    // again stays at 33 and doesn't become 66, an end on 10 March gives 0, and the whole month
    // then restores 33.
    for (const auto& [period, vat] : forced) {
        const VatRegister book = *register_at(sales_place);
        RegisterSums sums;
        ASSERT_TRUE(sum_register(book, period, sums).ok());
        ASSERT_TRUE(close_register(book, period, sums, 1).ok());
        EXPECT_EQ(progressive("V1", TBPI::vat), vat);
    }
}

TEST_F(Vat, a_credit_goes_on_to_the_next_period_and_the_next_year)
{
    const DayNumber years_end = Kt2ToDate(2026, 12, 31);
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    written(invoice("FVD", customer, "2", {line(sales, "1000", "22")}));
    written(invoice("FA", supplier, "1", {line(purchases, "300", "22")}));
    // 66 deductible less 22 due; the 220 of the FVD invoice is deferred.
    ASSERT_TRUE(list_calc_liqiva({.to = march(31), .activity = 1, .definitive = true}).ok());
    EXPECT_TRUE(printed.has_line({"Credito da riportare", "44,00"})) << printed.text();
    EXPECT_EQ(list_liqiva({.to = march(31), .definitive = true}), refusal::wrong_period);
    ASSERT_TRUE(list_stampa_liqiva({.settlement = 1, .definitive = true}).ok());
    EXPECT_TRUE(settlements_of(2026).at(0)[TBLQ::is_final]);

    ASSERT_TRUE(list_liqiva({.to = years_end, .declares = true, .definitive = true}).ok());
    EXPECT_TRUE(printed.has_line({"Credito del periodo precedente", "44,00"}));
    print_one_tbdp(1);
    EXPECT_TRUE(printed.has_line({"Credito del periodo", "44,00"})) << printed.text();

    EXPECT_FALSE(list_stampa_liqiva_annuale({.definitive = true}).ok()) << "the registers aren't printed";
    // Goes through the places from 1 until none is found, so it relies on numbering without gaps.
    for (int place = 1; register_at(place); ++place)
        ASSERT_TRUE(close(place, {Kt2ToDate(2026, 1, 1), years_end}).ok());
    ASSERT_TRUE(list_stampa_liqiva_annuale({.definitive = true}).ok());
    EXPECT_TRUE(printed.has_line({"Credito dell'anno", "44,00"}));
    EXPECT_EQ(company_status()[SYST::vat_year], 2027);
    EXPECT_EQ(shown(available_credit()), "44.00");
    EXPECT_EQ((*register_at(sales_place))[TBRV::last_protocol], 0);
    EXPECT_EQ(progressive("V1", TBPI::vat), "0.00");
}

TEST_F(Vat, takings_are_apportioned_and_small_debts_wait)
{
    // Gross purchases of 220 and 122 share 3420 as 2200 and 1220, which hold 200 and 220 of VAT.
    const auto shares = rules::apportion(3420, {{10, 200, 20}, {22, 100, 22}});
    EXPECT_EQ(shown(shares.at(0).vat), "200.00");
    EXPECT_EQ(shown(shares.at(1).vat), "220.00");
    // 20 is under the least payment of 25. A debt that is handed on is negative, a credit
    // positive.
    EXPECT_EQ(shown(rules::settle({.owed = 20, .least_payment = 25}).carried), "-20.00");
    // The carried 20 raises the debt to 200. Interest of 1% adds 2 and the advance takes off 50,
    // which gives 152.
    EXPECT_EQ(shown(rules::settle({.owed = 180, .carried = -20, .interest_rate = 1, .advance = 50}).to_pay),
        "152.00");
}

}
}
