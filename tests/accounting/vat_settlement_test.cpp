/*
 * Runs VAT settlements from entry to year's end and checks what they print, store and hand on. The
 * tests write invoices, takings or payments, settle up to a day, and then compare printed lines
 * with the company status, which holds the credits, the advance and the last settled day. The
 * definitive print of the year needs its registers closed first; it then opens the next VAT year
 * and leaves the credit available. Other tests move the settled day back, undo or correct a
 * settlement, or refuse writes one by one.
 */
#include "rules/vat_settlement.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/journal.h"
#include "common/lists.h"
#include "common/vat.h"
#include "norvo/accounting/vat_cards/vat_declaration_print.h"
#include "norvo/cards/makers.h"
#include "tests/accounting/vat_fixture.h"

namespace norvo {
namespace {

// Writes the whole status record, not just the one field, so a change made to company_status()
// just before is stored along with it.
void change_status(const auto& field, const rules::Dec& amount)
{
    company_status().set(field, rules::in_both(amount));
    ASSERT_TRUE(ZRTWrite_Systatus(zrt_udp.status).ok());
}

// Puts the last settled day back to the end of February, so March and what follows count as open
// again. The settlement records stay as they are.
void open_march_again()
{
    company_status().set(SYST::settled_to, march(1) - 1);
    ASSERT_TRUE(ZRTWrite_Systatus(zrt_udp.status).ok());
}

// Goes through the three steps of a deletion on one handler: before_delete() while the record can
// still be read, the deletion, then after_delete(). The id is looked up first, as the number finds
// nothing afterwards.
void delete_settlement()
{
    const auto settlement = get_extra_proc(TBLQ::code);
    const std::int32_t id = find_record(TBLQ::by_number(1)).id;
    settlement->before_delete(id);
    ASSERT_EQ(ZRTDeleteArc(TBLQ::code, id), 0);
    settlement->after_delete();
}

TEST_F(Vat, a_credit_goes_on_to_the_next_period_and_the_next_year)
{
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    written(invoice("FVD", customer, "2", {line(sales, "1000", "22")}));
    written(invoice("FA", supplier, "1", {line(purchases, "300", "22")}));
    // March deducts 66 on the 300 bought and owes 22 on the 100 sold, hence the credit of 44. The
    // 220 of the FVD invoice is deferred and stays out.
    ASSERT_TRUE(list_calc_liqiva({.to = march(31), .activity = 1, .definitive = true}).ok());
    EXPECT_TRUE(printed.has_line({"Credito da riportare", "44,00"})) << printed.text();
    EXPECT_EQ(list_liqiva({.to = march(31), .definitive = true}), refusal::wrong_period);
    ASSERT_TRUE(list_stampa_liqiva({.settlement = 1, .definitive = true}).ok());
    EXPECT_TRUE(settlements_of(2026).at(0)[TBLQ::is_final]);

    // Nothing is entered after March, so December only hands on the 44.
    ASSERT_TRUE(list_liqiva({.to = years_end, .declares = true, .definitive = true}).ok());
    EXPECT_TRUE(printed.has_line({"Credito del periodo precedente", "44,00"}));
    EXPECT_EQ(shown(find_record(TBDP::by_number(1))[TBDP::DP36]), "44.00");

    EXPECT_FALSE(list_stampa_liqiva_annuale({.definitive = true}).ok()) << "the registers aren't printed";
    close_registers(years_end);
    ASSERT_TRUE(list_stampa_liqiva_annuale({.definitive = true}).ok());
    EXPECT_TRUE(printed.has_line({"Credito dell'anno", "44,00"}));
    // The definitive year's print also moves the company on: the next VAT year is open, protocols
    // start from 0 and the running total is empty.
    EXPECT_EQ(company_status()[SYST::vat_year], 2027);
    EXPECT_EQ(shown(available_credit()), "44.00");
    EXPECT_EQ((*register_at(sales_place))[TBRV::last_protocol], 0);
    EXPECT_EQ(progressive("V1", TBPI::vat), "0.00");
}

TEST_F(Vat, a_settlement_can_only_be_deleted_once_its_days_are_open_again)
{
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    ASSERT_TRUE(list_calc_liqiva({.to = march(31), .activity = 1, .definitive = true}).ok());
    // Asks about the settlement and about its V1 total at 22%. Both must give the same answer, or
    // totals could vanish from a settlement that has to stay.
    const auto expect_deletion = [](std::int32_t answer) {
        const std::int32_t totals = find_record(TBPI::by_settlement(1, "V1", "22")).id;
        EXPECT_EQ(get_extra_proc(TBLQ::code)->may_delete(find_record(TBLQ::by_number(1)).id), answer);
        EXPECT_EQ(get_extra_proc(TBPI::code)->may_delete(totals), answer);
    };
    expect_deletion(refusal::vat_settled);  // also when it was only calculated
    const std::int32_t copy = add_card(settlements_of(2026).at(0).set(TBLQ::number, 2)).code;
    EXPECT_EQ(get_extra_proc(TBLQ::code)->may_delete(copy), 0);
    expect_deletion(refusal::vat_settled);
    open_march_again();
    expect_deletion(0);
    // The last settled day is still the end of February here, so the later settlement alone
    // forbids the deletion.
    const DayNumber later = Kt2ToDate(2026, 4, 30);
    ASSERT_TRUE(add_card(settlements_of(2026).at(0).set(TBLQ::number, 3).set(TBLQ::to, later)).ok());
    expect_deletion(refusal::vat_settled);
}

TEST_F(Vat, a_deleted_settlement_gives_back_the_credit_that_it_had_found)
{
    change_status(SYST::period_credit, 100);
    change_status(SYST::IDCT, 50);
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    // Of the 22 due, credit_used covers 10 and the period credit 12, so that one falls from 100 to
    // 88. The deletion has to restore both.
    ASSERT_TRUE(list_liqiva({.to = march(31), .credit_used = 10, .definitive = true}).ok());
    EXPECT_EQ(shown(company_status()[SYST::period_credit].euro), "88.00");
    open_march_again();
    delete_settlement();
    EXPECT_EQ(shown(company_status()[SYST::period_credit].euro), "100.00");
    EXPECT_EQ(shown(available_credit()), "50.00");
}

TEST_F(Vat, a_settlement_that_is_deleted_and_made_again_has_its_totals_once)
{
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    ASSERT_TRUE(settle(march(31)).ok());
    open_march_again();
    delete_settlement();
    ASSERT_TRUE(settle(march(31)).ok());
    rules::Dec settled;
    // Totals with settlement 0 are the register's running ones and are passed over. If the
    // deletion left its own behind, the sum would be 44.
    for (const auto& totals : scan(TBPI::by_register("V1", "22")))
        if (totals[TBPI::settlement] != 0)
            settled = settled + totals[TBPI::vat].euro;
    EXPECT_EQ(shown(settled), "22.00");
}

TEST_F(Vat, a_deleted_settlement_gives_back_its_credit_though_its_payment_was_corrected)
{
    change_status(SYST::period_credit, 50);
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    ASSERT_TRUE(list_liqiva({.to = march(31), .definitive = true}).ok());
    open_march_again();
    // Of 220 due the credit covered 50, so 170 was to pay. The record is handed over with 100
    // instead; a credit worked out from that payment would be 120.
    ASSERT_TRUE(take_back_credits(settlements_of(2026).at(0).set(TBLQ::to_pay, 100)).ok());
    EXPECT_EQ(shown(company_status()[SYST::period_credit].euro), "50.00");
}

TEST_F(Vat, credit_that_was_used_since_a_deleted_december_stays_used)
{
    written(invoice("FA", supplier, "1", {line(purchases, "100", "22")}));
    ASSERT_TRUE(list_liqiva({.to = years_end, .definitive = true}).ok());
    // December found a credit of 22, and 10 of it is used before the settlement is undone. Made
    // again, it must leave 12 and not the full 22.
    change_status(SYST::IUCL, 10);
    open_march_again();
    ASSERT_TRUE(take_back_credits(settlements_of(2026).at(0).set(TBLQ::to_pay, 5)).ok());  // as corrected
    ASSERT_TRUE(list_liqiva({.to = years_end, .definitive = true}).ok());
    EXPECT_EQ(shown(available_credit()), "12.00");
}

TEST_F(Vat, deferred_vat_enters_when_it_is_collected_or_paid)
{
    written(invoice("FVD", customer, "1", {line(sales, "1000", "22")}));
    written(invoice("FAC", supplier, "2", {line(purchases, "500", "22D4")}));
    // The amounts are the VAT in what was collected or paid: 132 of the 220 on the sale, and 55 of
    // the 110 on the purchase.
    written(dated(collection("INCD", 132), 10, 4));
    written(dated(collection("PAGC", 55, 2), 11, 4));
    // In March all of it waits: 220 on the sale and 44 on the purchase, as 22D4 lets only 40% of
    // the 110 be deducted.
    ASSERT_TRUE(settle(march(31)).ok());
    expect_lines({{"IVA sulle vendite non ancora esigibile", "220,00"},
        {"IVA sugli acquisti non ancora detraibile", "44,00"}, {"IVA da versare", "0,00"}});
    // April takes in 132, less 40% of the 55 paid, which is 22, and so 110 is to pay.
    ASSERT_TRUE(settle(Kt2ToDate(2026, 4, 30)).ok());
    expect_lines({{"IVA esigibile", "132,00"}, {"IVA detratta", "22,00"}, {"IVA da versare", "110,00"}});
    ASSERT_TRUE(list_regiva({.place = sales_place, .period = {Kt2ToDate(2026, 4, 1), years_end}}).ok());
    expect_lines({{"10/04/2026", "Hotel Gabbiano", "220,00", "132,00"}, {"Totale", "132,00"}});
}

TEST_F(Vat, a_credit_note_lowers_what_waits_and_makes_nothing_due)
{
    written(invoice("FVD", customer, "1", {line(sales, "1000", "22")}));
    JournalEntry note = invoice("NCVF", customer, "2", {line(sales, "400", "22")});
    // The item ties the note to invoice 1, so its 88 comes off the 220 that waits. A note is no
    // collection, hence no line may say that VAT has fallen due.
    note.open_item = "261";
    written(note);
    ASSERT_TRUE(settle(march(31)).ok());
    EXPECT_EQ(printed.text().find("divenuta esigibile"), std::string::npos) << printed.text();
    expect_lines({{"IVA sulle vendite non ancora esigibile", "132,00"}, {"IVA da versare", "0,00"}});
}

TEST_F(Vat, takings_are_apportioned_as_the_goods_were_bought)
{
    written(takings_to_apportion("3420"));
    // This account isn't one of goods to apportion by, so the settlement is refused rather than
    // made without a proportion.
    written(invoice("FA", supplier, "1", {line("31.02.005", "100", "4")}));
    EXPECT_EQ(settle(march(31)), refusal::nothing_to_apportion_by);
    // With VAT the goods cost 220 and 122, together 342, a tenth of the takings. So 2200 is taken
    // at 10% and 1220 at 22%, with VAT of 200 and 220. Less 4 + 20 + 22 deducted, 374 is to pay.
    written(invoice("FA", supplier, "2", {line(purchases, "200", "10"), line(purchases, "100", "22")}));
    ASSERT_TRUE(settle(march(31)).ok());
    expect_lines({{"10", "2.000,00", "200,00"}, {"22", "1.000,00", "220,00"}, {"IVA da versare", "374,00"}});
    EXPECT_EQ(shown(company_status()[SYST::apportioned_in_period].euro), "3420.00");

    // The year's purchases are 220 at 10% and 1220 at 22%.
    written(dated(invoice("FA", supplier, "3", {line(purchases, "900", "22")}), 1, 6));
    ASSERT_TRUE(settle(years_end).ok());
    close_registers(years_end);
    ASSERT_TRUE(list_stampa_liqiva_annuale({.definitive = true}).ok());
    // Of 1440 bought, 220 is at 10%, so the takings split into 522,50 and 2.897,50 with VAT of
    // 47,50 and 522,50. Less 244 deducted, the year owes 326; the 374 paid in March leaves 48.
    expect_lines({{"IVA esigibile", "570,00"}, {"Credito dell'anno", "48,00"}});
    EXPECT_EQ(shown(available_credit()), "48.00") << "not the 198 of December";
}

TEST_F(Vat, takings_to_apportion_that_were_typed_with_a_rate_are_taxed_once)
{
    // The row has a rate, yet the goods decide here too and the VAT is 420. At its own 22% the
    // 3420 would hold 616,72, which mustn't be added.
    written(invoice("CORV", "", "", {takings_row("40.01.003", 3420, "22")}, DBPN::takings));
    written(invoice("FA", supplier, "1", {line(purchases, "200", "10"), line(purchases, "100", "22")}));
    ASSERT_TRUE(close(apportioned_place).ok());
    expect_lines({{"Totale dei corrispettivi", "3.420,00"}});
    ASSERT_TRUE(settle(march(31)).ok());
    expect_lines({{"10", "2.000,00", "200,00"}, {"22", "1.000,00", "220,00"}, {"IVA esigibile", "420,00"}});
}

TEST_F(Vat, takings_of_january_go_by_a_closed_year_whose_entries_are_gone)
{
    written(invoice("FA", supplier, "2", {line(purchases, "200", "10"), line(purchases, "100", "22")}));
    ASSERT_TRUE(settle(years_end).ok());
    close_registers(years_end);
    ASSERT_TRUE(list_stampa_liqiva_annuale({.definitive = true}).ok());
    // Entry 1 holds the purchases that give the proportion. January has none of its own, so the
    // shares must come from what the closed year left stored.
    ASSERT_TRUE(ZRTKillArchFromRecID(DBPN::code, 1).ok());
    JournalEntry takings = takings_to_apportion("3420");
    takings.head.set(DBPN::date, years_end + 15);
    written(takings);
    // Drops the prints of the closed year, so the lines below can only come from January.
    printed.pages.clear();
    ASSERT_TRUE(settle(years_end + 31).ok());
    expect_lines({{"10", "2.000,00", "200,00"}, {"22", "1.000,00", "220,00"}});
}

TEST_F(Vat, a_credit_that_the_firm_began_with_counts_in_its_year)
{
    change_status(SYST::period_credit, 100);
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    ASSERT_TRUE(settle(march(31)).ok());
    ASSERT_TRUE(settle(years_end).ok());
    close_registers(years_end);
    ASSERT_TRUE(list_stampa_liqiva_annuale({.definitive = true}).ok());
    // Without the 100 brought in, the year would show 22 owed instead of 100 - 22 = 78 in credit.
    expect_lines({{"Credito riportato all'inizio", "100,00"}, {"Credito dell'anno", "78,00"}});
    EXPECT_EQ(shown(available_credit()), "78.00");
}

TEST_F(Vat, a_year_asks_for_no_vat_that_was_settled_elsewhere_and_gives_its_credit_once)
{
    written(invoice("FA", supplier, "1", {line(purchases, "1000", "22")}));
    // The days up to March are closed without a settlement record. The field is only set here;
    // change_status() on the next line writes both changes.
    company_status().set(SYST::settled_to, march(31));
    change_status(SYST::period_credit, 220);
    written(dated(invoice("FV", customer, "1", {line(sales, "100", "22")}), 10, 4));
    ASSERT_TRUE(settle(years_end).ok());
    close_registers(years_end);
    ASSERT_TRUE(list_stampa_liqiva_annuale({.definitive = true}).ok());
    // The year deducts 220 and owes 22, and the 220 brought along is that same credit again. The
    // line of -220 takes it off once, so 198 is left and not 418.
    expect_lines({{"IVA dei periodi già liquidati altrove", "-220,00"}, {"Credito dell'anno", "198,00"}});
    EXPECT_EQ(shown(available_credit()), "198.00");
}

TEST_F(Vat, what_was_paid_by_a_corrected_settlement_counts_in_its_year)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    ASSERT_TRUE(list_calc_liqiva({.to = march(31), .activity = 1, .definitive = true}).ok());
    // 220 is due but 500 is recorded as paid. The year goes by the stored payment, so 280 comes
    // back.
    change(TBLQ::by_number(1), [](auto& paid) { paid.set(TBLQ::to_pay, 500); });
    ASSERT_TRUE(settle(years_end).ok());
    ASSERT_TRUE(list_stampa_liqiva_annuale({}).ok());
    expect_lines({{"Credito dell'anno", "280,00"}});
}

TEST_F(Vat, what_is_still_to_pay_by_a_corrected_december_is_no_credit)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    ASSERT_TRUE(settle(years_end).ok());
    // The stored payment falls from 220 to 120. The missing 100 is still owed and mustn't turn
    // into credit.
    change(TBLQ::by_number(1), [](auto& paid) { paid.set(TBLQ::to_pay, 120); });
    close_registers(years_end);
    ASSERT_TRUE(list_stampa_liqiva_annuale({.definitive = true}).ok());
    EXPECT_EQ(shown(available_credit()), "0.00");
}

TEST_F(Vat, small_debts_wait_and_a_quarter_bears_interest)
{
    change(TBUT::by_code(), [](auto& company) { company.set(TBUT::UTli, lliq::quarterly); });
    open_company();
    change_status(SYST::least_vat_payment, 25);
    change_status(SYST::december_advance, 50);
    change_status(SYST::IDCT, 40);
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    written(dated(invoice("FV", customer, "2", {line(sales, "1000", "22")}), 1, 12));
    // March owes 22, under the least payment of 25, and hands it on as a debt.
    ASSERT_TRUE(settle(march(31)).ok());
    expect_lines({{"Debito da riportare, sotto il minimo", "22,00"},
        {"Credito dell'anno precedente ancora da usare", "40,00"}});
    EXPECT_EQ(list_liqiva({.to = years_end, .credit_used = euro("40,01")}), refusal::credit_exceeded);
    EXPECT_EQ(settle(Kt2ToDate(2028, 1, 31)), refusal::settlement_year_not_open);
    // 22 carried + 220 - 40 of credit - 50 of advance = 152. Interest of 1% is 1,52, so 153,52 is
    // to pay. The year leaves the interest out: 152 + 50 + 40 cover its 242 exactly.
    ASSERT_TRUE(list_liqiva({.to = years_end, .credit_used = 40, .definitive = true}).ok());
    expect_lines({{"Interessi trimestrali", "1,52"}, {"IVA da versare", "153,52"}});
    ASSERT_TRUE(list_stampa_liqiva_annuale({}).ok());
    expect_lines({{"Saldo da versare", "0,00"}});
}

TEST_F(Vat, a_quarter_bears_no_interest_where_the_law_asks_for_none)
{
    change(TBUT::by_code(), [](auto& company) { company.set(TBUT::UTli, lliq::quarterly); });
    open_company();
    // With this rate empty the quarter asks for the bare 220, not 222,20.
    change_settings([](auto status) { status.set(SYST::quarterly_interest, {}); });
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    ASSERT_TRUE(list_liqiva({.to = march(31)}).ok());
    expect_lines({{"IVA da versare", "220,00"}});
}

TEST_F(Vat, the_end_of_a_year_is_settled_by_the_month_or_quarter_as_the_rest_was)
{
    written(dated(invoice("FV", customer, "1", {line(sales, "1000", "22")}), 1, 12));
    company_record().set(TBUT::UTli, lliq::quarterly);
    ASSERT_TRUE(settle(Kt2ToDate(2026, 6, 30)).ok());
    ASSERT_TRUE(settle(Kt2ToDate(2026, 9, 30)).ok());
    install_clock([] { return DateRecord {.year = 2027, .month = 1, .day = 10}; });
    // The company turns monthly after two quarters were settled. The rest of the year still closes
    // as a quarter and bears 1% on 220.
    company_record().set(TBUT::UTli, lliq::monthly);
    // Not definitive, so the months before December can still be settled below.
    ASSERT_TRUE(list_liqiva({.to = years_end}).ok());
    expect_lines({{"Interessi trimestrali", "2,20"}, {"IVA da versare", "222,20"}});

    ASSERT_TRUE(settle(Kt2ToDate(2026, 10, 31)).ok());
    ASSERT_TRUE(settle(Kt2ToDate(2026, 11, 30)).ok());
    // The other way round: October and November were settled singly, so December is a month
    // without interest although the company is quarterly now.
    company_record().set(TBUT::UTli, lliq::quarterly);
    ASSERT_TRUE(list_liqiva({.to = years_end}).ok());
    expect_lines({{"IVA da versare", "220,00"}});
    install_clock(nullptr);
}

TEST_F(Vat, an_advance_beyond_the_debt_bears_no_interest_and_comes_back_whole)
{
    change(TBUT::by_code(), [](auto& company) { company.set(TBUT::UTli, lliq::quarterly); });
    open_company();
    change_status(SYST::december_advance, 300);
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    // The advance exceeds the 220 due by 80. Interest on the debt before the advance would be 2,20
    // and would eat into what comes back.
    ASSERT_TRUE(list_liqiva({.to = years_end, .declares = true, .definitive = true}).ok());
    expect_lines({{"Acconto versato", "300,00"}, {"Credito da riportare", "80,00"}});
    EXPECT_EQ(printed.text().find("Interessi"), std::string::npos) << printed.text();
    EXPECT_TRUE(find_record(TBDP::by_number(1)).blank(TBDP::DP40));
    EXPECT_EQ(shown(available_credit()), "80.00");
    ASSERT_TRUE(list_stampa_liqiva_annuale({}).ok());
    expect_lines({{"Credito dell'anno", "80,00"}});
}

TEST_F(Vat, an_advance_counts_in_its_year_before_december_is_settled)
{
    change_status(SYST::december_advance, 50);
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    // No settlement has taken the advance off yet, so the year does it: 220 - 50 = 170.
    ASSERT_TRUE(list_stampa_liqiva_annuale({}).ok());
    expect_lines(
        {{"Versamenti periodici e acconto, senza interessi", "50,00"}, {"Saldo da versare", "170,00"}});

    AnnualSettlement year;
    ASSERT_TRUE(calculate_year(year, Waits::to_the_end).ok());
    ASSERT_TRUE(close_vat_year(year).ok());
    EXPECT_TRUE(company_status().blank(SYST::december_advance))
        << "the next December would take it off again";
}

TEST_F(Vat, a_settlement_and_the_years_end_store_nothing_whichever_write_is_refused)
{
    written(invoice("FA", supplier, "1", {line(purchases, "100", "22"), line(purchases, "50", "10")}));
    const auto state = [] {
        EXPECT_TRUE(refresh_company().ok());
        return std::tuple(Record<SYST::Stored>(company_status().bytes()), vat_registers(),
            settlements_of(2026).size(), find_record(TBPI::by_settlement(0)).id,
            find_record(TBPI::by_settlement(1)).id);
    };
    // Repeats the work with its first write refused, then its second and so on, until it needs
    // fewer writes than that and succeeds. After each refusal the state must equal the one before
    // the first attempt. The limit of 100 ends a loop that would never succeed.
    const auto until_it_works = [&](const std::function<Result()>& work) {
        const auto before = state();
        int nth = 0;
        for (refuse_write(++nth); !work().ok(); refuse_write(++nth))
            ASSERT_TRUE(nth < 100 && state() == before) << nth;
        // At least five writes must have been refused, or the loop has proved little.
        EXPECT_GT(nth, 5);
        refuse_write(0);
    };
    close_registers(years_end);
    until_it_works([&] { return settle(years_end); });
    until_it_works([] { return list_stampa_liqiva_annuale({.definitive = true}); });
    EXPECT_EQ(company_status()[SYST::vat_year], 2027);
    EXPECT_EQ(shown(available_credit()), "27.00");
}

TEST_F(Vat, a_declaration_counts_no_purchase_as_a_sale)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    // VAT on these purchases is owed by the buyer: DP24 is 220 + 88 + 88 = 396. Their 800 belongs
    // to the purchases, so sales stay at 1000 and not 1800.
    for (const char* reason : {"FAAU", "FARC"}) {
        begin(DBPN::invoice, reason, supplier, reason);
        add_line(purchases, "400", "22");
        save();
    }
    ASSERT_TRUE(list_liqiva({.to = march(31), .form = LIPE::Form::declaration, .declares = true}).ok());
    const auto declared = find_record(TBDP::by_number(1));
    EXPECT_EQ(shown(declared[TBDP::DPoa]) + " " + shown(declared[TBDP::DPpa]), "1000.00 800.00");
    EXPECT_EQ(shown(declared[TBDP::DP24]), "396.00");
}

TEST_F(Vat, a_declaration_asks_for_no_debt_that_is_too_small_to_pay)
{
    change_status(SYST::least_vat_payment, 25);
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    ASSERT_TRUE(list_liqiva({.to = march(31), .form = LIPE::Form::declaration, .declares = true}).ok());
    const auto declared = find_record(TBDP::by_number(1));
    // The 22 is declared, but as it is below the least payment of 25, the two boxes checked next
    // stay empty.
    EXPECT_EQ(shown(declared[TBDP::DP35]), "22.00");
    EXPECT_TRUE(declared.blank(TBDP::DP40) && declared.blank(TBDP::DP41));
}

TEST_F(Vat, declarations_are_spaced_for_their_boxes_and_settle_nothing)
{
    written(invoice("FV", customer, "1", {line(sales, "100,50", "22")}));
    // With the declaration form, definitive stores no settlement. VAT on 100,50 is 22,11.
    ASSERT_TRUE(
        list_liqiva({.to = march(31), .form = LIPE::Form::declaration, .declares = true, .definitive = true})
            .ok());
    EXPECT_EQ(printed.pages.size(), 2u);
    expect_lines({{"2 0 2 6", "3", "X"}, {"Importo da versare", "2 2 , 1 1"}});
    EXPECT_TRUE(settlements_of(2026).empty());

    change(TBDP::by_number(1), [](auto& declared) {
        declared.set(TBDP::DPrs, "").set(TBDP::DPcg, "Neri").set(TBDP::DPnm, "Ada").set(TBDP::DPdp, march(9));
        // Too wide for the boxes, so stars fill them instead of a number that is cut short.
        declared.set(TBDP::DPpa, euro("12345678901,23"));
    });
    print_one_tbdp(1);
    expect_lines({{"Neri Ada"}, {"Operazioni passive", "* * * * * * * * * * * * *"}, {"0 9 0 3 2 0 2 6"}});
    // This form shows whole euros: 100,50 becomes 101 and 22,11 becomes 22.
    print_one_tbdp2(1);
    expect_lines({{"Operazioni attive", "101,00"}, {"IVA dovuta", "22,00"}});
}

}
}
