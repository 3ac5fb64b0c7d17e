/*
 * Checks what customers are reported to owe against their credit limit. Tests confirm invoices,
 * enter payments on open items and mark bank receipts, then compare the remaining credit, the
 * amount still due of each bill and the lines that the two credit panels print. In the bar's
 * tests, the open item and its bills speak of the same money, so most figures prove that it is
 * counted once. Order matters: bills are numbered as invoices are confirmed, and printed text
 * gathers while a Printed object lives. The last part asks the deletion checks about parties and
 * banks.
 */
#include "norvo/sales/credit_lists.h"

#include "common/corrections.h"
#include "norvo/accounting/credit.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/cards/makers.h"
#include "norvo/session/status.h"
#include "records/DBBZ.h"
#include "records/DBEF.h"
#include "records/DBOR.h"
#include "records/DBPA.h"
#include "records/DBRP.h"
#include "tests/prints/printed.h"
#include "tests/sales/sales_fixture.h"

namespace norvo {
namespace {

TEST_F(Sales, a_customer_is_listed_only_beyond_credit_and_tolerance)
{
    change(DBCF::by_code(hotel), [](auto& customer) { customer.set(DBCF::CFFI, euro(200)); });
    confirmed(draft("FT", 12, hotel, {{"MAC", 1}}));
    Printed printed;
    // The invoice is 190 plus 22% VAT, 231,80, so the hotel is 31,80 beyond its limit of 200. A
    // tolerance of exactly 31,80 still keeps it off the list, while 31,50 lets it appear.
    EXPECT_EQ(OverCreditPanel().run({.tolerance = euro("31,80"_d)}), 0);
    EXPECT_TRUE(printed.pages.empty()) << printed.text();
    EXPECT_EQ(OverCreditPanel().run({.tolerance = euro("31,50"_d), .details = true}), 0);
    EXPECT_NE(printed.text().find("Tolleranza 31,50"), std::string::npos) << printed.text();
    EXPECT_TRUE(printed.has_line({"Hotel Gabbiano", "200,00", "231,80", "-31,80"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"Partita 1", "12/03/2026", "231,80"})) << printed.text();
}

// Of an invoice of 109,80 in two bank receipts.
class BilledCredit : public Sales {
protected:
    // 300 less the invoice of 109,80 leaves 190,20, the figure from which the tests below start.
    // The limit is set before the invoice is confirmed.
    BilledCredit()
    {
        change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFFI, euro(300)); });
        confirmed(draft("FT", 12, bar, {{"TAZ", 4}}));
    }
    // Adds a payment row to the bar's open item for the given document of year 26. It writes to
    // the card of the item and makes no journal entry, so a test can enter money without touching
    // the bills. The amount lowers the item, and a negative one raises it again, as when a credit
    // note is settled.
    static void pay(
        std::string_view reason, const Dec& amount, const char* document = "1", DayNumber day = march(20))
    {
        const auto item = find_record(DBPA::by_document(bar, "26", document));
        ASSERT_GE((change_card<DBPA::Stored, DBRP::Stored>(item[DBPA::number],
                      [&](auto& card) {
                          card.rows.emplace_back().set(DBRP::date, day).set(DBRP::reason, reason);
                          card.rows.back().set(DBRP::amount, euro(amount)).set(DBRP::lowers, true);
                          return 0;
                      })),
            0);
    }
    // Sets one mark on the bill and enters no money, so the bill's state and the item's balance
    // can be moved apart on purpose.
    static void mark(std::int32_t bill, const Bit<DBEF::Stored>& as)
    {
        ASSERT_GE(change_card<DBEF::Stored>(bill, [&](auto& card) { return card.set(as), 0; }), 0);
    }
    // Each call also compares two ways to the same figure: the RemainingCredit object that lives
    // through the whole test, and a calculation made on the spot. Whatever the object keeps from
    // an earlier call must therefore have been renewed after every payment or mark in between.
    Dec left()
    {
        EXPECT_GE(read_status(), 0);  // as in idle moments
        const auto customer = find_record(DBCF::by_code(bar));
        EXPECT_EQ(credit_in_card.of(customer), remaining_credit(customer));
        return remaining_credit(customer).euro;
    }
    RemainingCredit credit_in_card;
    using Due = std::map<std::int32_t, Dec>;  // by the bill's number
    // A bill that is paid is missing from the map, while one that is covered by other money stays
    // in it with 0. The tests compare whole maps, so this difference counts.
    static Due due()
    {
        EntriesWithoutItem entries;
        return PartysBills(std::string(bar)).still_due(entries);
    }
};

TEST_F(BilledCredit, an_invoice_and_its_bills_are_owed_once)
{
    EXPECT_EQ(left(), "190,20"_d);
    // The payment empties the item, and the two bills of 54,90 take over the debt. Counting both
    // item and bills would have given 80,40 before it.
    pay("GIRE", "109,80"_d);  // to the portfolio: only the bills speak of it now
    EXPECT_EQ(left(), "190,20"_d);
    EXPECT_EQ(due(), (Due {{1, "54,90"_d}, {2, "54,90"_d}}));
    mark(1, DBEF::paid);
    EXPECT_EQ(left(), "245,10"_d);
    EXPECT_EQ(due(), (Due {{2, "54,90"_d}}));
}

TEST_F(BilledCredit, a_bill_that_comes_back_is_owed_again_though_no_total_moves)
{
    // Half the invoice goes to the portfolio, so the item keeps 54,90 for the second bill. Once
    // the first bill is unpaid its 54,90 is owed on top of that, and 190,20 is left again although
    // the item did not change.
    pay("GIRE", "54,90"_d);
    mark(1, DBEF::paid);
    EXPECT_EQ(left(), "245,10"_d);
    mark(1, DBEF::unpaid);
    EXPECT_EQ(left(), "190,20"_d);
}

TEST_F(BilledCredit, a_bill_that_is_marked_as_paid_is_owed_no_more_though_its_money_is_not_entered)
{
    mark(1, DBEF::paid);
    EXPECT_EQ(left(), "245,10"_d);
    // With 40 of credit and 54,90 owed the bar is 14,90 over. The item still shows the full
    // 109,80, so the details need a line of -54,90 for the paid bill to reach the same sum.
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFFI, euro(40)); });
    Printed printed;
    EXPECT_EQ(OverCreditPanel().run({.details = true}), 0);
    EXPECT_TRUE(printed.has_line({"Bar Aurora", "40,00", "54,90", "-14,90"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"Partita 1", "109,80"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"Effetti pagati", "-54,90"})) << printed.text();
    // The money of the paid bill lowers the item to 54,90 and at once replaces the deduction made
    // for the mark, so the result stays -14,90. Deducting both would free the second bill too
    // early.
    pay("INC", "54,90"_d);
    EXPECT_EQ(left(), "-14,90"_d);
    mark(2, DBEF::paid);
    EXPECT_EQ(left(), 40);
}

TEST_F(BilledCredit, what_was_paid_otherwise_is_left_for_no_bill)
{
    // 60,00 covers the first bill of 54,90 and leaves 5,10 for the second: 54,90 - 5,10 = 49,80.
    pay("INC", "60,00"_d);
    EXPECT_EQ(left(), "250,20"_d);
    EXPECT_EQ(due(), (Due {{1, 0}, {2, "49,80"_d}}));

    // The new invoice of 231,80 fits into the 250,20 that are left. Had the bills been counted in
    // full, only 190,20 would be left and its state would be another.
    Document next = draft("FT", 20, bar, {{"MAC", 1}});
    next = saved(next);
    update_dfsf(next.head, Document().head);
    EXPECT_EQ(next.head[DBDF::credit_state], DBDF::within_credit);
    Printed printed;
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFFI, euro(40)); });
    // The limit of 40 is compared with 49,80 from the bills. The saved draft of 231,80 is no part
    // of what is owed here.
    EXPECT_EQ(OverCreditPanel().run({}), 0);
    EXPECT_TRUE(printed.has_line({"Bar Aurora", "40,00", "49,80", "-9,80"})) << printed.text();
}

TEST_F(BilledCredit, nothing_is_owed_of_an_invoice_that_was_paid_otherwise)
{
    pay("INC", "109,80"_d);
    EXPECT_EQ(left(), 300);
    EXPECT_EQ(due(), (Due {{1, 0}, {2, 0}}));
}

TEST_F(BilledCredit, a_credit_note_is_left_for_no_bill)
{
    // The mark decides which bill the note lowers: the definitive one keeps its 54,90, and the
    // 27,45 come off the second. The later note of 82,35 then covers all that remains of the
    // invoice.
    mark(1, DBEF::definitive);  // the bank will collect it
    confirmed(draft("NC", 15, bar, {{"TAZ", 1}}));
    EXPECT_EQ(left(), "217,65"_d);
    EXPECT_EQ(due(), (Due {{1, "54,90"_d}, {2, "27,45"_d}}));
    confirmed(draft("NC", 16, bar, {{"TAZ", 3}}));
    EXPECT_EQ(left(), 300);
    EXPECT_EQ(due()[2], 0);
}

TEST_F(BilledCredit, money_on_account_is_left_for_no_bill_unless_it_was_paid_for_an_order)
{
    // The deposit is written as a journal entry and not on the open item, so the bills can learn
    // of it only from the entries that have no item. Its 60 are used like a direct payment: the
    // first bill falls to 0, the second to 49,80.
    JournalEntry deposit = new_entry(DBPN::general, "INC", march(20));
    deposit.rows = {{"14.01.001", std::string(bar), {}, 60, 60}};
    ASSERT_GT(write_entry(deposit).code, 0);
    EXPECT_EQ(due(), (Due {{1, 0}, {2, "49,80"_d}}));
    EXPECT_EQ(left(), "250,20"_d);
    change_settings([](auto status) { status.set(SYST::checks_credit); });
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFFI, {}); });
    EXPECT_EQ(left(), "-49,80"_d);  // also of who has no limit
    // The same 60 now count as the down payment of the bar's order. They are kept for that order,
    // and both bills are due in full again.
    change(DBOR::by_party(bar), [](auto& order) { order.set(DBOR::down_payment, euro(60)); });
    EXPECT_EQ(due(), (Due {{1, "54,90"_d}, {2, "54,90"_d}}));
}

TEST_F(BilledCredit, a_credit_note_covers_first_what_is_owed_without_a_bill)
{
    // Makes an open item without any bill. A positive amount is a debt, a negative one acts as a
    // credit note.
    const auto add = [](const char* document, int taxable) {
        Record<DBPA::Stored> item;
        item.set(DBPA::party, bar).set(DBPA::year, "26").set(DBPA::document, document);
        ASSERT_TRUE(add_card(item.set(DBPA::taxable, rules::in_both(taxable))).ok());
    };
    // The 60 of the note are taken from the 100 that no bill asks for. With the second note there
    // are 110 to give against those 100, and the 10 that remain lower the first bill to 44,90.
    add("98", 100);
    add("99", -60);
    EXPECT_EQ(due(), (Due {{1, "54,90"_d}, {2, "54,90"_d}}));
    add("97", -50);
    EXPECT_EQ(due(), (Due {{1, "44,90"_d}, {2, "54,90"_d}}));
}

TEST_F(BilledCredit, it_does_so_too_once_the_money_of_a_bill_has_come_without_a_transfer)
{
    const auto item = find_record(DBPA::by_document(bar));
    // Raises the item to 209,80 while its bills still ask for 109,80, so 100 of the invoice are
    // owed without a bill. The note of 60 fits into these.
    ASSERT_TRUE((change_card<DBPA::Stored, DBRP::Stored>(item[DBPA::number], [](auto& card) {
        return card.head.add(DBPA::taxable, rules::in_both(100)), 0;
    })).ok());
    Record<DBPA::Stored> note;
    note.set(DBPA::party, bar).set(DBPA::year, "26").set(DBPA::document, "99");
    ASSERT_TRUE(add_card(note.set(DBPA::taxable, rules::in_both(-60))).ok());
    mark(1, DBEF::paid);
    EXPECT_EQ(due(), (Due {{2, "54,90"_d}}));
    // The payment is entered with the reason of ordinary money, yet its amount is that of the paid
    // bill. It must be taken for that bill: if it were used on the 100, less would be left there
    // for the note and the second bill would fall.
    pay("INC", "54,90"_d);
    EXPECT_EQ(due(), (Due {{2, "54,90"_d}}));
}

TEST_F(BilledCredit, what_has_no_bill_and_was_paid_is_not_the_money_of_a_paid_bill)
{
    const auto item = find_record(DBPA::by_document(bar));
    ASSERT_TRUE((change_card<DBPA::Stored, DBRP::Stored>(item[DBPA::number], [](auto& card) {
        return card.head.add(DBPA::taxable, rules::in_both(50)), 0;
    })).ok());
    Record<DBPA::Stored> note;
    note.set(DBPA::party, bar).set(DBPA::year, "26").set(DBPA::document, "99");
    ASSERT_TRUE(add_card(note.set(DBPA::taxable, rules::in_both(-30))).ok());
    // The 50 pay the part without a bill, so nothing is left there for the note, and its 30 lower
    // the second bill to 24,90. Entering the 54,90 of the first bill afterwards may not change
    // this.
    pay("INC", "50"_d);
    mark(1, DBEF::paid);
    EXPECT_EQ(due(), (Due {{2, "24,90"_d}}));
    pay("INC", "54,90"_d);
    EXPECT_EQ(due(), (Due {{2, "24,90"_d}})) << "and once its money is entered";
}

TEST_F(BilledCredit, the_money_of_a_paid_bill_is_not_for_an_equal_one_that_came_back)
{
    mark(1, DBEF::unpaid);
    mark(2, DBEF::paid);
    // Both bills are of 54,90, so the amount alone does not tell whose money came. The payment is
    // dated on the day the second one is due, and that one is marked as paid, so the first still
    // counts as owed and takes the note's 30.
    pay("INC", "54,90"_d, "1", find_record(DBEF::by_number(2))[DBEF::due]);
    confirmed(draft("FT", 20, bar, {{"TAZ", 4}}));
    Record<DBPA::Stored> note;
    note.set(DBPA::party, bar).set(DBPA::year, "26").set(DBPA::document, "99");
    ASSERT_TRUE(add_card(note.set(DBPA::taxable, rules::in_both(-30))).ok());
    EXPECT_EQ(due()[3], "54,90"_d) << "the note covers first what came back";
}

TEST_F(BilledCredit, the_money_of_a_paid_bill_is_not_for_one_that_a_credit_note_has_lowered)
{
    // The bill's amount and the instalment of the invoice in it are lowered together, so that the
    // bill still equals the sum of its parts. Of 109,80 the note takes 27,45 and the payment
    // 54,90, which leaves the 27,45 of this bill.
    ASSERT_GE(change_card<DBEF::Stored>(1,
                  [](auto& bill) {
                      bill.set(DBEF::amount, euro("27,45"_d));
                      bill[DBEF::document[0]].set(DBEF::Document::instalment, euro("27,45"_d));
                      return 0;
                  }),
        0);
    confirmed(draft("NC", 15, bar, {{"TAZ", 1}}));
    mark(2, DBEF::paid);
    pay("INC", "54,90"_d);
    EXPECT_EQ(due(), (Due {{1, "27,45"_d}}));
}

TEST_F(BilledCredit, what_came_back_is_owed_once_though_no_open_item_has_it)
{
    using namespace DBEF::Document;
    // Writes a bill straight into its archive, without an invoice or an open item behind it. A
    // copy_of other than 0 says which returned bill it replaces in part.
    const auto write = [](const char* invoice, const Dec& amount, std::int32_t copy_of = 0) {
        Record<DBEF::Stored> bill;
        bill.set(DBEF::party, bar).set(DBEF::due, march(31)).set(DBEF::copy_of, copy_of);
        bill.set(DBEF::amount, euro(amount));
        bill[DBEF::document[0]].set(reference, invoice).set(date, march(1)).set(instalment, euro(amount));
        return add_card(bill).code;
    };
    Record<DBPA::Stored> note;
    note.set(DBPA::party, bar).set(DBPA::year, "26").set(DBPA::document, "99");
    ASSERT_TRUE(add_card(note.set(DBPA::taxable, rules::in_both(-130))).ok());
    for (const char* invoice : {"", "77"}) {
        SCOPED_TRACE(invoice);
        const std::int32_t returned = write(invoice, 100);
        mark(returned, DBEF::unpaid);
        // 130 of credit less the returned 100 leaves 30, and 54,90 - 30 = 24,90.
        EXPECT_EQ(due()[1], "24,90"_d) << "the note covers first what came back";
        // The 40 are a part of the same 100 and add no debt, so the first bill keeps its 24,90.
        const std::int32_t part = write(invoice, 40, returned);
        EXPECT_EQ(due()[part], 0) << "and then the new bill for a part of it";
        EXPECT_EQ(due()[1], "24,90"_d);
        // Now 60 of the returned bill are owed. Of the 130, 70 remain: 54,90 clear the first bill
        // and 15,10 lower the second to 39,80.
        mark(part, DBEF::paid);
        EXPECT_EQ(due()[2], "39,80"_d);
        // Closes the returned bill, so the second round starts from the same debt as the first.
        mark(returned, DBEF::paid);
    }
}

TEST_F(BilledCredit, a_bill_of_two_invoices_asks_for_what_either_has_left)
{
    // With bills joined, the second invoice of 109,80 / 1,25 = 87,84 is added to the existing two,
    // 43,92 to each: 54,90 + 43,92 = 98,82.
    change_settings([](auto status) { status.set(SYST::joins_bills); });
    Document abroad = draft("FT", 12, bar, {{"TAZ", 4}});
    abroad.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, "1,25"_d);
    confirmed(abroad);  // 87,84
    EXPECT_EQ(left(), "102,36"_d);
    EXPECT_EQ(due(), (Due {{1, "98,82"_d}, {2, "98,82"_d}}));
    // The payment belongs to the first invoice and covers only its shares. The first bill keeps
    // the 43,92 of the other invoice, the second 49,80 + 43,92 = 93,72.
    pay("INC", "60"_d);
    EXPECT_EQ(due(), (Due {{1, "43,92"_d}, {2, "93,72"_d}}));
    EXPECT_EQ(left(), "162,36"_d);
}

TEST_F(BilledCredit, a_credit_note_that_is_set_off_in_a_bill_lowers_no_other)
{
    using namespace DBEF::Document;
    const Due expected {{1, "54,90"_d}, {2, "27,45"_d}};
    confirmed(draft("NC", 15, bar, {{"TAZ", 1}}));
    // The note is written into the second bill as a negative part: 54,90 - 27,45 = 27,45. As that
    // bill already has the note inside, taking it off once more from either bill would be wrong.
    ASSERT_GE(change_card<DBEF::Stored>(2,
                  [](auto& bill) {
                      bill.set(DBEF::amount, euro("27,45"_d));
                      bill[DBEF::document[1]].set(reference, "1/NC").set(date, march(15));
                      bill[DBEF::document[1]].set(instalment, euro("-27,45"_d));
                      return 0;
                  }),
        0);
    EXPECT_EQ(due(), expected);
    EXPECT_EQ(left(), "217,65"_d);
    pay("COMP", "27,45"_d);
    pay("COMP", "-27,45"_d, "1/NC");
    EXPECT_EQ(due(), expected) << "once both are settled against each other in the ledger, too";
    EXPECT_EQ(left(), "217,65"_d);
    // 82,35 is what the item still has after the settlement. With both items at zero, the figures
    // come from the bills alone and must be the same.
    pay("GIRE", "82,35"_d);
    EXPECT_EQ(due(), expected);
    EXPECT_EQ(left(), "217,65"_d);
}

TEST_F(BilledCredit, who_owes_and_whose_bills_wait_is_asked_about_before_he_is_deleted)
{
    // Finds the check by the archive of the key, so one lambda serves customers and banks. The
    // check gives 0 when nothing stands against the deletion, and otherwise the warning to show.
    const auto asked = []<class Of>(const KeyValue<Of>& key) {
        return get_extra_proc(Of::code)->may_delete(find_record(key).id);
    };
    EXPECT_EQ(asked(DBCF::by_code(bar)), warning::party_owes_and_has_work) << "an order too";
    EXPECT_EQ(asked(DBCF::by_code(hotel)), 0);
    for (const std::int32_t bill : {1, 2})
        change(DBEF::by_number(bill), [](auto& card) { card.set(DBEF::our_bank, "BANCA"); });
    // The first bill is in a list already, so the second alone still keeps the bank. Once it is
    // paid, the bank may go although both bills name it.
    mark(1, DBEF::in_list);
    EXPECT_EQ(asked(DBBZ::by_code("BANCA")), warning::bank_has_bills);
    mark(2, DBEF::paid);
    EXPECT_EQ(asked(DBBZ::by_code("BANCA")), 0);
}

TEST_F(Sales, who_has_something_to_finish_is_asked_about_before_he_is_deleted)
{
    const auto asked = [](std::string_view party) {
        return get_extra_proc(DBCF::code)->may_delete(find_record(DBCF::by_code(party)).id);
    };
    EXPECT_EQ(asked(hotel), 0);
    // The state of one customer grows step by step: a draft, a confirmed note that is still to be
    // invoiced, and at last an invoice that he owes.
    Document note = saved(draft("DT", 12, hotel, {{"TAZ", 1}}));
    EXPECT_EQ(asked(hotel), warning::party_has_work) << "a draft";
    ASSERT_EQ(confirm(note), newly_confirmed);
    EXPECT_EQ(asked(hotel), warning::party_has_work) << "a note to invoice";
    confirmed(draft("FT", 12, hotel, {{"TAZ", 1}}));
    EXPECT_EQ(asked(hotel), warning::party_owes_and_has_work);
    const std::string orderer = find_record(DBOR::by_number(1))[DBOR::party];
    EXPECT_EQ(asked(orderer), warning::party_has_work) << orderer;
}

TEST_F(Sales, who_is_beyond_his_credit_can_be_given_a_credit_note)
{
    // The hotel owes 463,60 with a limit of 10, and credit is being checked. The note lowers the
    // debt, so its confirmation may not be stopped.
    confirmed(draft("FT", 12, hotel, {{"MAC", 2}}));
    change(DBCF::by_code(hotel), [](auto& customer) { customer.set(DBCF::CFFI, euro(10)); });
    change_settings([](auto status) { status.set(SYST::checks_credit); });
    Document note = saved(draft("NC", 13, hotel, {{"MAC", 1}}));
    EXPECT_EQ(confirm(note), newly_confirmed);
}

TEST_F(Sales, who_has_no_limit_is_over_it_only_where_the_company_checks_them_all)
{
    confirmed(draft("FT", 12, hotel, {{"MAC", 1}}));
    saved(draft("FT", 12, hotel, {{"MAC", 1}}));
    // Both panels print into the same text, so the first round proves that neither of them lists
    // the hotel.
    for (const bool checks : {false, true}) {
        change_settings([&](auto status) { status.set(SYST::checks_credit, checks); });
        Printed printed;
        EXPECT_EQ(OverCreditPanel().run({}), 0);
        EXPECT_EQ(AuthorisationsPanel().run({}), 0);
        EXPECT_EQ(printed.has_line({"Hotel Gabbiano"}), checks) << printed.text();
    }
}

TEST_F(Sales, documents_that_wait_are_listed_apart_from_those_that_were_granted)
{
    change(DBCF::by_code(hotel), [](auto& customer) { customer.set(DBCF::CFFI, euro(1)); });
    for (const auto& [party, state] :
        {std::pair(hotel, DBDF::over_credit), std::pair(bar, DBDF::credit_granted)}) {
        // The states are set by hand, so the list is tested by the state that is stored and not by
        // how it came about.
        Document document = draft("FT", 12, party, {{"MAC", 1}});
        document.head.set(DBDF::credit_state, state);
        saved(document);
    }
    Printed printed;
    EXPECT_EQ(AuthorisationsPanel().run({.archives = DFDA::Archives::both, .numbers = {1, 99}}), 0);
    EXPECT_NE(printed.text().find("Numero da 1 a 99"), std::string::npos) << printed.text();
    EXPECT_TRUE(printed.has_line({"FT da confermare", "Hotel Gabbiano", "231,80"})) << printed.text();
    // This has to be asked before the second run, because the text keeps growing and that run does
    // list the bar.
    EXPECT_FALSE(printed.has_line({"Bar Aurora"}));
    // The amount is shown in the currency of the accounts: 286 / 1,3 = 220.
    Document abroad = draft("FT", 13, town, {{"ZUC", 10}});
    abroad.head.set(DBDF::currency, "US").set(DBDF::exchange_rate, "1,3"_d);
    saved(abroad);
    EXPECT_EQ(AuthorisationsPanel().run({.state = DFDA::State::any}), 0);
    EXPECT_TRUE(printed.has_line({"Comune di Valfonda", "220,00"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"Bar Aurora"})) << printed.text();
}

TEST_F(BilledCredit, its_details_add_up_to_what_is_owed)
{
    // The item keeps 54,90 and the first bill has the other 54,90. With the delivery note of 28,60
    // that is to be invoiced, 10,00 - 54,90 - 54,90 - 28,60 = -128,40; the second delivery note is
    // not to be invoiced and stays out.
    pay("GIRE", "54,90"_d);  // of the first bill
    for (const bool to_invoice : {true, false}) {
        Document note = draft("DT", 13, bar, {{"ZUC", 1}});
        note.head.set(DBDF::to_invoice, to_invoice);
        confirmed(note);
    }
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFFI, euro(10)); });
    Printed printed;
    EXPECT_EQ(OverCreditPanel().run({.details = true}), 0);
    EXPECT_TRUE(printed.has_line({"10,00", "54,90", "54,90", "28,60", "-128,40"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"Partita 1", "54,90"}));
    EXPECT_TRUE(printed.has_line({"Effetto 1", "54,90"}));
    EXPECT_FALSE(printed.has_line({"Effetto 2"})) << "its money is in the item";
    EXPECT_TRUE(printed.has_line({"DdT 1", "13/03/2026", "28,60"})) << printed.text();
    EXPECT_FALSE(printed.has_line({"DdT 2"}));
}

}
}
