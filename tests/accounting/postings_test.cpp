// What journal entries post, with figures worked out by hand.
#include "ledger_fixture.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/journal.h"
#include "common/ledger.h"
#include "common/lists.h"
#include "norvo/accounting/reasons.h"
#include "records/SYST.h"
#include "records/TBAI.h"
#include "records/TBPG.h"
#include "records/TBRV.h"
#include "tests/database/put_card.h"

namespace norvo {

TEST_F(Ledger, a_purchase_is_paid_in_part_and_lowered_by_a_credit_note)
{
    change(TBPG::by_code("RB306090"), [](auto& terms) { terms.set(TBPG::CPTG, lcpg::invoice_day); });
    JournalEntry bought
        = invoice("FA", supplier, "7", {line(purchases, "1000", "22"), line(purchases, "250", "22N4")});
    bought.head.set(DBPN::terms, "RB306090");
    auto code = find_record(TBAI::by_code("22"));
    ASSERT_GT(store_record(code.set(TBAI::AICD, "22N4").set(TBAI::undeductible, 40), 0), 0);
    bought = written(bought);
    EXPECT_EQ(posted(bought.number()),
        "C F00004 1525.00, D 30.01.001 1000.00, D 30.01.001 272.00, D 12.01.001 253.00");
    EXPECT_EQ(bought.head[DBPN::protocol], 1);
    std::string schedule;
    for (const auto& [due, amount] : bought.instalments)
        schedule += shown(amount.euro) + " on " + date_text(due, date_form::separators) + ' ';
    EXPECT_EQ(schedule, "508.33 on 15/04/26 508.33 on 15/05/26 508.34 on 15/06/26 ");

    written(transfer("PAG", supplier, bank, "267", "508,33"));
    EXPECT_EQ(item_balance(supplier, "267"), "1016.67");
    EXPECT_EQ(balance(supplier), "-1016.67");

    JournalEntry note = invoice("NCAF", supplier, "8", {line(purchases, "100", "22")});
    note.open_item = "267";
    note = written(note);
    EXPECT_EQ(posted(note.number()), "C F00004 -122.00, D 30.01.001 -100.00, D 12.01.001 -22.00");
    EXPECT_EQ(shown(note.vat_rows.at(0).taxable), "100.00");
    EXPECT_EQ(item_balance(supplier, "267"), "894.67");
    EXPECT_EQ(balance(supplier), "-894.67");
    EXPECT_EQ(balance("23.01.001"), "-894.67");
    EXPECT_EQ(shown(find_record(DBCF::by_code(supplier))[DBCF::open_items].euro), "894.67");
    rules::Dec taxable;
    rules::Dec vat;
    for (const auto& row : scan(DBRN::by_entry()))
        if (row[DBRN::vat_code] == "22") {
            taxable = taxable + row[DBRN::taxable];
            vat = vat + row[DBRN::vat];
        }
    EXPECT_EQ(shown(taxable) + ' ' + shown(vat), "900.00 198.00");
}

TEST_F(Ledger, vat_that_the_party_does_not_pay_goes_past_it)
{
    const struct {
        JournalEntry entry;
        const char* rows;
        const char* item;
    } cases[] = {
        {invoice("FARC", supplier, "1", {line(purchases, "800", "22")}),
            "C F00004 800.00, D 30.01.001 800.00, D 12.01.001 176.00, C CINV 176.00", "800.00"},
        {invoice("FARM", supplier, "2", {line(purchases, "100", "22D5"), line(purchases, "200", "22R")}),
            "C F00004 322.00, D 30.01.001 111.00, D 30.01.001 200.00, D 12.01.001 11.00, D 12.01.001 44.00, "
            "C CINV 44.00",
            "322.00"},
        {invoice("FAAU", supplier, "3", {line(purchases, "100", "22I")}),
            "C F00004 100.00, D 30.01.001 122.00, D 12.01.001 0.00, C CAUTO 22.00", "100.00"},
        {invoice("FAUE", supplier, "4", {line(purchases, "500", "22")}, DBPN::intra_eu),
            "D 30.01.001 500.00, C F00004 500.00, D 12.01.002 110.00, C CUE 110.00", "500.00"},
        {invoice("FVSP", customer, "5", {line(sales, "1000", "22")}),
            "D C00002 1000.00, C 40.01.001 1000.00, D 12.01.003 220.00, C 24.01.001 220.00", "1000.00"},
        {invoice("NCSP", customer, "6", {line(sales, "100", "22")}),
            "D C00002 -100.00, C 40.01.001 -100.00, D 12.01.003 -22.00, C 24.01.001 -22.00", "-100.00"},
        {invoice("CORR", "", "", {takings_row(sales, euro("122"), "22")}, DBPN::takings),
            "D 14.02.002 122.00, C 40.01.001 100.00, C 24.01.002 22.00", "none"},
        {invoice("CORV", "", "", {{.taxable = 50}}, DBPN::apportioned_takings),
            "D 14.02.002 50.00, C 40.01.003 50.00", "none"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.entry.head[DBPN::reason]);
        JournalEntry entry = written(c.entry);
        EXPECT_EQ(posted(entry.number()), c.rows);
        EXPECT_EQ(item_balance(entry.party, "26" + entry.head[DBPN::document]), c.item);
        EXPECT_EQ(posted(written(entry).number()), c.rows) << "as it was read, it is the same entry";
    }
}

TEST_F(Ledger, deferred_vat_falls_due_as_it_is_collected)
{
    const JournalEntry sold = written(invoice("FVD", customer, "1", {line(sales, "1000", "22")}));
    const auto outstanding
        = [&] { return shown(find_record(DBFD::by_entry(sold.number()))[DBFD::outstanding].euro); };
    JournalEntry half = transfer("INCD", bank, customer, "261", "610");
    half.head.set(DBPN::deferred_document, find_record(DBFD::by_entry(sold.number())).id).set(DBPN::vat, 110);
    half = written(half);
    EXPECT_EQ(half.rows.size(), 1u);
    EXPECT_EQ(outstanding(), "110.00");
    EXPECT_EQ(balance("24.01.003") + balance("24.01.001"), "-110.00-110.00");
    EXPECT_EQ(ZRTDeleteArc(DBPN::code, sold.number()), refusal::already_paid);
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, half.number()), 0);
    EXPECT_EQ(outstanding(), "220.00");
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, sold.number()), 0);
    EXPECT_FALSE(has_record(DBFD::by_number()));
}

TEST_F(Ledger, payments_in_parts_leave_nothing_of_a_deductible_share_waiting)
{
    JournalEntry bought = invoice("FAC", supplier, "1", {line(purchases, "150", "22D5")});
    bought.vat_rows[0].vat = euro("33,03");
    written(bought);
    JournalEntry third = transfer("PAGC", supplier, bank, "261", "61,01");
    third.head.set(DBPN::deferred_document, 1).set(DBPN::vat, euro("11,01"));
    const JournalEntry first = written(third);
    written(third);
    written(third);
    EXPECT_EQ(balance("24.01.003") + ' ' + balance("12.01.001"), "0.00 16.51");
    written(first);
    EXPECT_EQ(balance("24.01.003"), "0.00") << "nor does one that is saved again";
}

TEST_F(Ledger, vat_of_a_settled_period_neither_comes_nor_goes)
{
    written(invoice("FVD", customer, "1", {line(sales, "1000", "22")}));
    JournalEntry half = transfer("INCD", bank, customer, "261", "610");
    half.head.set(DBPN::deferred_document, 1).set(DBPN::vat, 110);
    JournalEntry stored = written(half);
    auto status = record_by_id<SYST::Stored>(1);
    status.set(SYST::settled_to, march(20));
    ASSERT_TRUE(store_record(status).ok());
    EXPECT_EQ(check_entry(invoice("FA", supplier, "1", {line(purchases, "1", "22")})), refusal::vat_settled);
    EXPECT_EQ(check_entry(half), refusal::vat_settled);
    EXPECT_EQ(ZRTDeleteArc(DBPN::code, stored.number()), refusal::vat_settled);
    stored.rows[0].debit_account = "14.02.001";
    written(stored);
    written(transfer("GIRO", bank, sales, "", "1"));
    half.head.set(DBPN::date, march(21));
    written(half);
}

TEST_F(Ledger, an_allowance_closes_what_a_payment_left)
{
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    written(invoice("FA", supplier, "1", {line(purchases, "100", "22")}));
    written(transfer("INC", bank, customer, "261", "120"));
    written(transfer("ABBP", "36.01.003", customer, "261", "2"));
    written(transfer("ABBA", supplier, "41.01.001", "261", "2"));
    EXPECT_EQ(item_balance(customer, "261") + ' ' + item_balance(supplier, "261"), "0.00 120.00");
}

TEST_F(Ledger, nothing_is_opened_up_to_the_day_of_the_take_over)
{
    auto status = record_by_id<SYST::Stored>(1);
    status.set(SYST::DUPA, march(15));
    ASSERT_TRUE(store_record(status).ok());
    written(invoice("FVD", customer, "1", {line(sales, "100", "22")}));
    EXPECT_FALSE(has_record(DBPA::by_number()) || has_record(DBFD::by_number()));
    EXPECT_EQ(balance(customer), "122.00");
}

TEST_F(Ledger, an_invoice_paid_at_once_keeps_its_collection_in_step)
{
    JournalEntry sold = invoice("FV", customer, "1", {line(sales, "100", "22")});
    sold.head.set(DBPN::collection_reason, "CONT");
    sold = written(sold);
    const std::int32_t collection = sold.head[DBPN::collection];
    sold.vat_rows = {line(sales, "200", "22")};
    sold.head.set(DBPN::document, "2");
    EXPECT_EQ(written(sold).head[DBPN::collection], collection);
    EXPECT_EQ(posted(collection), "D 14.02.001 244.00, C C00002 244.00");
    EXPECT_EQ(item_balance(customer, "262") + item_balance(customer, "261"), "0.00none");
    EXPECT_EQ(ZRTAskDelete(DBPN::code, collection), refusal::automatic_entry);
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, sold.number()), 0);
    EXPECT_FALSE(has_record(DBPN::by_number()));
    EXPECT_EQ(balance("14.02.001"), "0.00");
}

TEST_F(Ledger, a_protocol_is_given_once_a_year_and_the_last_one_comes_back)
{
    int documents = 0;
    const auto purchase = [&](int protocol, DayNumber date) {
        JournalEntry entry
            = invoice("FA", supplier, std::to_string(++documents), {line(purchases, "10", "22")});
        entry.head.set(DBPN::protocol, protocol).set(DBPN::date, date);
        return written(entry);
    };
    purchase(1, march(15));
    JournalEntry second = purchase(1, march(16));
    EXPECT_EQ(second.head[DBPN::protocol], 2) << "what it proposed was taken meanwhile";
    EXPECT_EQ(purchase(0, Kt2ToDate(2027, 1, 2)).head[DBPN::protocol], 1);
    second.head.set(DBPN::protocol, 1);
    EXPECT_EQ(check_entry(second), refusal::protocol_taken);
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, second.number()), 0);
    const auto vat_register = find_record(TBRV::by_code("A1"));
    EXPECT_EQ(vat_register[TBRV::last_protocol], 1);
    EXPECT_EQ(vat_register[TBRV::last_date], march(15));
}

TEST_F(Ledger, a_register_of_an_earlier_version_begins_again_where_it_began)
{
    const std::int32_t first = written(invoice("FA", supplier, "1", {line(purchases, "10", "22")})).number();
    JournalEntry second = invoice("FA", supplier, "2", {line(purchases, "10", "22")});
    second.head.set(DBPN::date, march(16));
    second = written(second);
    change(TBRV::by_code("A1"), [](auto& book) { book.set(TBRV::first_protocol, 0); });
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, first).ok());
    EXPECT_EQ(find_record(TBRV::by_code("A1"))[TBRV::last_protocol], 2);
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, second.number()).ok());
    EXPECT_EQ(find_record(TBRV::by_code("A1"))[TBRV::last_protocol], 0);
}

TEST_F(Ledger, a_register_whose_entries_are_all_gone_begins_where_it_did)
{
    for (const int begins : {1, 21}) {
        auto vat_register = find_record(TBRV::by_code("V1"));
        vat_register.set(TBRV::last_protocol, begins - 1);
        ASSERT_TRUE(store_record(vat_register).ok());
        const auto sale = [&](const char* document) {
            return written(invoice("FV", customer, document, {line(sales, "10", "22")}));
        };
        const JournalEntry first = sale("1");
        JournalEntry second = sale("2");
        EXPECT_EQ(second.head[DBPN::protocol], begins + 1);
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, first.number()), 0);
        second.head.set(DBPN::date, march(16));
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, written(second).number()), 0);
        EXPECT_EQ(find_record(TBRV::by_code("V1"))[TBRV::last_protocol], begins - 1);
    }
}

TEST_F(Ledger, a_refused_entry_leaves_nothing)
{
    const JournalEntry bought = written(invoice("FA", supplier, "7", {line(purchases, "100", "22")}));
    written(transfer("PAG", supplier, bank, "267", "22"));
    JournalEntry renumbered = bought;
    renumbered.head.set(DBPN::document, "70");
    JournalEntry early = transfer("GIRO", bank, purchases, "", "1");
    early.head.set(DBPN::date, march(1));
    JournalEntry in_printed_register = invoice("FV", customer, "1", {line(sales, "1", "22")});
    auto status = record_by_id<SYST::Stored>(1);
    status.set(SYST::journal_printed_to, march(1));
    auto vat_register = find_record(TBRV::by_code("V1"));
    vat_register.set(TBRV::printed_to, march(15));
    ASSERT_TRUE(store_record(status).ok() && store_record(vat_register).ok());
    const std::pair<JournalEntry, std::int32_t> cases[] = {
        {invoice("FA", supplier, "7", {line(purchases, "5", "22")}), refusal::document_registered},
        {renumbered, refusal::already_paid},
        {transfer("PAG", supplier, bank, "268", "1"), refusal::no_such_open_item},
        {transfer("COMP", supplier, customer, "267", "1"), refusal::row_without_party},
        {transfer("GIRO", bank, "99.99.999", "", "1"), refusal::not_in_archive},
        {transfer("GIRO", bank, "30.01", "", "1"), refusal::account_needed},
        {transfer("FA", bank, purchases, "", "1"), refusal::unsuitable_reason},
        {early, refusal::journal_printed},
        {in_printed_register, refusal::register_printed},
    };
    for (auto [entry, refusal] : cases) {
        EXPECT_EQ(check_entry(entry).code, refusal);
        EXPECT_EQ(write_entry(entry).code, refusal);
    }
    EXPECT_EQ(balance(supplier) + ' ' + balance(bank) + ' ' + balance(purchases), "-100.00 -22.00 100.00");
    EXPECT_EQ(find_record(TBRV::by_code("A1"))[TBRV::last_protocol], 1);
}

TEST_F(Ledger, a_payment_survives_the_card_of_its_item_that_was_open_meanwhile)
{
    written(invoice("FV", customer, "1", {line(sales, "100", "22")}));
    database::OpenItem item;
    ASSERT_EQ(read_card(1, item), 0);
    written(transfer("INC", bank, customer, "261", "100"));
    item.rows.emplace_back()
        .set(DBRP::date, march(25))
        .set(DBRP::amount, rules::in_both(2))
        .set(DBRP::lowers);
    ASSERT_EQ(put_card(item), 1);
    EXPECT_EQ(item_balance(customer, "261"), "20.00");
}

TEST_F(Ledger, a_customer_takes_its_totals_to_another_summary_account)
{
    JournalEntry last_year = invoice("FV", customer, "1", {line(sales, "100", "22")});
    last_year.head.set(DBPN::previous_year);
    written(last_year);
    const std::int32_t party = find_record(DBCF::by_code(customer)).id;
    ASSERT_GT(change_card<DBCF::Stored>(party, [](auto& card) { return card.set(DBCF::summary, 4), 0; }), 0);
    EXPECT_EQ(balance("11.01.001", database::previous_totals), "0.00");
    EXPECT_EQ(balance("11.01.004", database::previous_totals), "122.00");
    EXPECT_EQ(balance("11.01.004"), "0.00");
}

// An invoice with each reason of the preset company, or a payment on such an invoice.
TEST_F(Ledger, every_preset_reason_keeps_items_and_balances_together)
{
    written(invoice("FV", customer, "0", {line(sales, "1000", "22")}));
    written(invoice("FA", supplier, "0", {line(purchases, "1000", "22")}));
    for (const auto& reason : scan(TBCC::by_code())) {
        const std::string code = reason[TBCC::CACD];
        SCOPED_TRACE(code);
        const bool has_items = reason[TBCC::open_items] != lcap::none;
        const bool lowers = reason[TBCC::open_items] == lcap::lowers;
        const std::string party = !has_items ? "CINV" : is_purchase(reason) ? supplier : customer;
        JournalEntry entry = invoice(code, party, code, {line(sales, "10", "22")});
        entry.open_item = lowers ? "260" : "";
        if (reason[TBCC::kind] == lcat::takings)
            entry.head.set(DBPN::type, DBPN::takings);
        if (reason[TBCC::kind] == lcat::general)
            entry = transfer(code, lowers ? bank : party, lowers ? party : bank, "260", "10");
        written(entry);
        for (const char* who : {customer, supplier}) {
            const rules::Dec open = find_record(DBCF::by_code(who))[DBCF::open_items].euro;
            EXPECT_EQ(balance(who), shown(who == customer ? open : -open));
        }
    }
}

}
