/*
 * Checks how money that a party has paid, or been paid, without naming an invoice is offered to a
 * later invoice and set off against it. Most tests write the money first and the invoice second,
 * put the question through an unattended session, then compare the open item's balance with what
 * is left on account. Many go on to change or delete one of the two entries and expect the set-off
 * to follow. Balances are read back from the records, so the tests that loop delete their entries
 * before the next case starts.
 */
#include "norvo/accounting/money_on_account.h"

#include "common/journal.h"
#include "norvo/session/company_records.h"
#include "norvo/session/unattended.h"
#include "records/DBFD.h"
#include "tests/accounting/answered_questions.h"
#include "tests/accounting/journal_fixture.h"

#include <gtest/gtest.h>

using namespace norvo;

namespace {

class OnAccount : public JournalCards {
protected:
    static constexpr const char* lawyer = "F00010";

    OnAccount()
        : JournalCards("professionals")
    {
    }

    // What the question says about money for this invoice, with the same answer each time.
    enum class For { invoice, other };
    static std::string asked(const JournalEntry& bill, For answer = For::invoice)
    {
        Unattended desk;
        desk.decides = [&](std::string_view) { return answer == For::invoice; };
        const bool was_given = ask_about_money_on_account(bill.number());
        // Money counts as given exactly when a question was put and accepted. An invoice with
        // nothing to offer it must return false without asking, even though the answer would have
        // been yes.
        EXPECT_EQ(was_given, !desk.said.empty() && answer == For::invoice);
        std::string amounts;
        for (const std::string& question : desk.said) {
            // Cuts the amount out of the question's wording, from behind " di " to two decimals
            // past the comma. With the comma three places in, the length is 3 + 3, which yields
            // "500,00". The question writes a decimal comma, whereas shown() writes a point, so
            // expectations differ in form between asked() and on_account().
            const std::size_t amount = question.find(" di ") + 4;
            amounts += question.substr(amount, question.find(',', amount) + 3 - amount) + ' ';
        }
        return amounts;
    }
    static JournalEntry sold(std::string_view document, std::string_view taxable)
    {
        return written(invoice("FV", customer, document, {line(sales, taxable, "22")}));
    }
    // Without an item the money stays on account; with one it is a payment of that item.
    static std::int32_t received(std::string_view amount, std::string item = {})
    {
        return written(transfer("INC", bank, customer, std::move(item), amount)).number();
    }
    // Gives one amount with a trailing space for each sum on account, and an empty string when
    // there is none.
    static std::string on_account(const std::string& party = customer)
    {
        std::string amounts;
        for (const MoneyOnAccount& money : money_on_account(party))
            amounts += shown(money.amount) + ' ';
        return amounts;
    }
    // Starts a payment on the card and returns the item and amount the card fills in once the
    // party is typed. Nothing is saved. The party goes into the credit account when a customer
    // pays and into the debit account when a supplier is paid.
    std::string proposed(std::string_view reason, const std::string& party)
    {
        const bool is_customer = party == customer;
        begin(DBPN::general, reason);
        Row& row = card().rows()[1];
        EXPECT_EQ(type(row, is_customer ? DBRN::credit_account : DBRN::debit_account, party), 0);
        return row[DBRN::open_item] + ' ' + shown(row[DBRN::debit]);
    }
};

}

TEST_F(OnAccount, is_none_once_it_went_back_or_paid_a_receipt)
{
    // Of the 650 paid, 300 comes back and 50 is matched by the receipt, so a single sum of 300
    // must remain. The invoice for 300 written last doesn't take it, because nobody is asked here.
    for (const char* amount : {"300", "50", "300"})
        written(transfer("PAG", supplier, bank, "", amount));
    written(transfer("RIMF", bank, supplier, "", "300"));
    written(transfer("GIRO", purchases, supplier, "", "50"));
    written(invoice("FA", supplier, "12", {line(purchases, "300", "N1")}));
    const auto left = money_on_account(supplier);
    ASSERT_EQ(left.size(), 1);
    EXPECT_EQ(shown(left[0].amount), "300.00");
}

TEST_F(OnAccount, that_went_back_in_part_is_given_for_the_rest_alone)
{
    written(transfer("INC", bank, customer, "", "1000"));
    written(transfer("RIMC", customer, bank, "", "900"));
    // 1000 received less 900 returned leaves 100 to offer, and the invoice falls from 1220 to
    // 1120.
    EXPECT_EQ(asked(sold("12", "1000")), "100,00 ");
    EXPECT_EQ(item_balance(customer, "2612"), "1120.00");
}

TEST_F(OnAccount, follows_its_invoice)
{
    // Each change starts from 500 set off against an invoice of 610. Lowering the taxable sum to
    // 300 makes the invoice 366, so 134 returns to the account; raising it to 600 makes 732, of
    // which 232 stays open. A balance of "none" means the item doesn't exist, unlike "0.00", which
    // is an item that is settled.
    const struct {
        const char* what;
        std::function<void(JournalEntry&)> change;
        const char* balances;  // of items 261 and 262 of the customer
        const char* left;
    } cases[] = {
        {"day", [](JournalEntry& bill) { bill.head.set(DBPN::date, march(28)); }, "110.00 none", ""},
        {"number", [](JournalEntry& bill) { bill.head.set(DBPN::document, "2"); }, "none 110.00", ""},
        {"less", [](JournalEntry& bill) { bill.vat_rows = {line(sales, "300", "22")}; }, "0.00 none",
            "134.00 "},
        {"more", [](JournalEntry& bill) { bill.vat_rows = {line(sales, "600", "22")}; }, "232.00 none", ""},
        {"customer", [](JournalEntry& bill) { bill.party = "C00003"; }, "none none", "500.00 "},
        {"paid at once", [](JournalEntry& bill) { bill.head.set(DBPN::collection_reason, "CONT"); },
            "0.00 none", "500.00 "},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const std::int32_t money = received("500");
        JournalEntry bill = sold("1", "500");
        EXPECT_EQ(asked(bill), "500,00 ");
        EXPECT_EQ(item_balance(customer, "261") + ' ' + on_account(), "110.00 ");
        // The instalments belong to the total of 610 and would no longer fit the cases that change
        // it.
        bill.instalments.clear();
        c.change(bill);
        ASSERT_GT(write_entry(bill), 0);
        EXPECT_EQ(item_balance(customer, "261") + ' ' + item_balance(customer, "262"), c.balances);
        EXPECT_EQ(on_account(), c.left);
        // Deleting the invoice frees the whole 500, whatever the change had left set off. Deleting
        // the money as well must leave no entry behind, so the set-off can't survive on its own.
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, bill.number()), 0);
        EXPECT_EQ(on_account(), "500.00 ");
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, money), 0);
        EXPECT_FALSE(has_record(DBPN::by_number()));
        EXPECT_EQ(balance(customer), "0.00");
    }
}

TEST_F(OnAccount, keeps_nobody_from_correcting_its_invoice)
{
    received("500");
    const JournalEntry bill = sold("1", "1000");
    EXPECT_EQ(asked(bill), "500,00 ");
    ASSERT_TRUE(sheet.card.show(bill.number()).ok() && sheet.card.edit().ok());
    // 300 taxable makes 366, so 134 of the 500 given comes back on account.
    EXPECT_EQ(type(card().rows()[1], DBRN::taxable, euro("300")), 0);
    EXPECT_EQ(save(), bill.number());
    EXPECT_EQ(on_account(), "134.00 ");
}

TEST_F(OnAccount, corrected_on_its_card_is_still_given)
{
    const std::int32_t money = received("500");
    EXPECT_EQ(asked(sold("1", "1000")), "500,00 ");
    ASSERT_TRUE(sheet.card.show(money).ok() && sheet.card.edit().ok());
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::debit, euro("400")), 0);
    // The row must stay without an item while it is retyped, although its money has already been
    // set off. After saving, the 400 is still given: 1220 - 400 = 820.
    EXPECT_EQ(row[DBRN::open_item], "");
    EXPECT_EQ(type(row, DBRN::credit, euro("400")), 0);
    EXPECT_EQ(row[DBRN::open_item], "");
    EXPECT_EQ(save(), money);
    EXPECT_EQ(item_balance(customer, "261") + ' ' + on_account(), "820.00 ");
}

TEST_F(OnAccount, of_the_year_before_is_in_its_opening)
{
    JournalEntry opening = new_entry(DBPN::general, fixed_codes()[TBXF::opening_reason], march(1));
    opening.rows = {{"#", customer, {}, {}, 700}, {"#", "C00003", {}, {}, 300}};
    written(opening);
    // The first invoice takes 610 of the 700 brought forward, which leaves 90 for the second. The
    // other party's 300 is declined once and so isn't offered for its next invoice.
    EXPECT_EQ(asked(sold("1", "500")), "700,00 ");
    EXPECT_EQ(asked(sold("2", "500")), "90,00 ");
    JournalEntry bill = invoice("FV", "C00003", "3", {line(sales, "500", "22")});
    EXPECT_EQ(asked(written(bill), For::other), "300,00 ");
    bill.head.set(DBPN::document, "4");
    EXPECT_EQ(asked(written(bill)), "");
}

TEST_F(OnAccount, follows_the_entry_that_has_brought_it)
{
    const struct {
        const char* what;
        std::function<void(JournalEntry&)> change;
        const char* balance;
        const char* left;
    } cases[] = {
        {"less", [](JournalEntry& money) { money.rows[0].debit = money.rows[0].credit = 200; }, "410.00", ""},
        {"more", [](JournalEntry& money) { money.rows[0].debit = money.rows[0].credit = 700; }, "0.00",
            "90.00 "},
        {"another's", [](JournalEntry& money) { money.rows[0].credit_account = "C00003"; }, "610.00", ""},
        {"for the item", [](JournalEntry& money) { money.rows[0].open_item = "261"; }, "110.00", ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        JournalEntry money;
        // The entry is read before the set-off takes place, so the later write comes from a copy
        // that knows nothing of it. The set-off must still be adjusted: with 200 the invoice keeps
        // 410 open, and with 700 it is settled and 90 is left over.
        ASSERT_TRUE(read_entry(received("500"), money).ok());
        const JournalEntry bill = sold("1", "500");
        EXPECT_EQ(asked(bill), "500,00 ");
        c.change(money);
        ASSERT_GT(write_entry(money), 0);
        EXPECT_EQ(item_balance(customer, "261"), c.balance);
        EXPECT_EQ(on_account(), c.left);
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, money.number()), 0);
        EXPECT_EQ(item_balance(customer, "261"), "610.00");
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, bill.number()), 0);
        EXPECT_FALSE(has_record(DBPN::by_number()));
    }
}

TEST_F(OnAccount, for_something_else_is_asked_about_once)
{
    received("500");
    EXPECT_EQ(asked(sold("1", "1000"), For::other), "500,00 ");
    // The declined 500 stays on account but isn't asked about again, so the second invoice is
    // offered the new 300 alone.
    received("300");
    EXPECT_EQ(asked(sold("2", "1000")), "300,00 ");
    EXPECT_EQ(asked(sold("3", "1000")), "");
    EXPECT_EQ(on_account(), "500.00 ");
}

TEST_F(OnAccount, that_pays_an_older_invoice_is_no_newer_ones)
{
    sold("1", "1000");
    // No item is named, yet the sum equals the older invoice's 1220, so nothing is left to offer
    // the second one.
    received("1220");
    EXPECT_EQ(asked(sold("2", "500")), "");
}

TEST_F(OnAccount, is_also_what_an_invoice_was_paid_too_much)
{
    sold("1", "1000");
    JournalEntry money;
    ASSERT_TRUE(read_entry(received("1300", "261"), money).ok());
    // 1300 paid on an invoice of 1220 leaves 80 over, which brings the second invoice down to
    // 1140. Once the payment is corrected to 1220 the surplus is gone, and the second invoice must
    // be fully open again.
    EXPECT_EQ(asked(sold("2", "1000")), "80,00 ");
    EXPECT_EQ(item_balance(customer, "261") + ' ' + item_balance(customer, "262"), "0.00 1140.00");
    money.rows[0].debit = money.rows[0].credit = 1220;
    ASSERT_GT(write_entry(money), 0);
    EXPECT_EQ(item_balance(customer, "261") + ' ' + item_balance(customer, "262"), "0.00 1220.00");
}

TEST_F(OnAccount, goes_to_one_invoice_alone)
{
    received("500");
    const auto first = find_record(DBPA::by_entry(sold("1", "1000").number()));
    const auto second = find_record(DBPA::by_entry(sold("2", "1000").number()));
    // This copy of the money is used for both calls on purpose. The first set-off makes it out of
    // date, so the second must be refused and leave item 262 untouched.
    const MoneyOnAccount money = money_on_account(customer).at(0);
    EXPECT_EQ(set_off(money, first, 1220), 0);
    EXPECT_EQ(set_off(money, second, 1220), refusal::money_given_meanwhile);
    EXPECT_EQ(item_balance(customer, "262"), "1220.00");
}

TEST_F(OnAccount, goes_by_any_reason_that_lowers_items_between_no_accounts)
{
    received("500");
    const auto bill = find_record(DBPA::by_entry(sold("1", "1000").number()));
    // Reads the money afresh on each call, so a refusal can't come from an outdated copy. Giving
    // 100 lowers the item from 1220 to 1120.
    const auto given = [&] { return set_off(money_on_account(customer).at(0), bill, 100); };
    // Putting an account on a reason makes it unfit for set-offs. With COMP unfit another reason
    // still serves; once CONT is unfit too, the set-off is refused.
    const auto lose = [](const char* reason) {
        change(TBCC::by_code(reason), [](auto& lost) { lost.set(TBCC::CAA[0], bank); });
    };
    lose("COMP");
    EXPECT_EQ(given(), 0);
    EXPECT_EQ(item_balance(customer, "261"), "1120.00");
    lose("CONT");
    EXPECT_EQ(given(), refusal::set_off_reason_missing);
}

TEST_F(OnAccount, of_a_printed_journal_stays_as_it_is)
{
    const std::int32_t money = received("500");
    company_status().set(SYST::journal_printed_to, march(31));
    ASSERT_TRUE(ZRTWrite_Systatus(zrt_udp.status).ok());
    // Taken before the set-off, to prove that the money's own postings don't change. The invoice
    // is dated 10 April, after the printed span that ends on 31 March, and still comes down to
    // 720.
    const std::string before = posted(money);
    JournalEntry bill = invoice("FV", customer, "1", {line(sales, "1000", "22")});
    bill.head.set(DBPN::date, Kt2ToDate(2026, 4, 10));
    EXPECT_EQ(asked(written(bill)), "500,00 ");
    EXPECT_EQ(item_balance(customer, "261"), "720.00");
    EXPECT_EQ(posted(money), before);
}

TEST_F(OnAccount, that_goes_back_opens_no_settled_invoice)
{
    for (const std::string party : {customer, supplier}) {
        const bool sells = party == customer;
        const auto pay = [&](const char* item) {
            written(sells ? transfer("INC", bank, party, item, "1220")
                          : transfer("PAG", party, bank, item, "1220"));
        };
        // Begins a repayment on the card and returns its row, so the proposed item can be read. Of
        // the repayments begun here, the last one alone is saved.
        const auto pay_back = [&](const char* reason) -> Row& {
            begin(DBPN::general, reason);
            Row& row = card().rows()[1];
            EXPECT_EQ(type(row, sells ? DBRN::debit_account : DBRN::credit_account, party), 0);
            EXPECT_EQ(type(row, sells ? DBRN::credit_account : DBRN::debit_account, bank), 0);
            return row;
        };
        const char* const refund = sells ? "RIMC" : "RIMF";
        written(invoice(sells ? "FV" : "FA", party, "12", {line(sells ? sales : purchases, "1000", "22")}));
        pay("2612");
        // With nothing on account, a repayment is taken to reopen the settled invoice. After a
        // second payment without an item, the same reason must propose no item, since that money
        // is what goes back; INSO still points to the invoice.
        EXPECT_EQ(pay_back(refund)[DBRN::open_item], "2612");
        pay("");
        if (sells) {
            EXPECT_EQ(pay_back("INSO")[DBRN::open_item], "2612");
        }
        Row& row = pay_back(refund);
        EXPECT_EQ(row[DBRN::open_item], "");
        for (const auto& amount : {DBRN::debit, DBRN::credit})
            EXPECT_EQ(type(row, amount, euro("1220")), 0);
        EXPECT_EQ(sheet.card.check(), 0);
        ASSERT_GT(save(), 0);
        // The repayment uses up the 1220 on account, and the invoice stays settled.
        EXPECT_EQ(item_balance(party, "2612"), "0.00");
        EXPECT_TRUE(money_on_account(party).empty());
    }
}

TEST_F(OnAccount, comes_off_what_is_left_to_pay)
{
    // The invoice is 1220 each time. 300 paid before leaves 920 to propose, 1220 leaves nothing,
    // and 1500 leaves nothing to pay and 280 on account.
    const struct {
        const char* before;
        const char* proposed;
        const char* left_on_account;
    } cases[] = {
        {"300", "2612 920.00", ""},
        {"1220", " 0.00", ""},
        {"1500", " 0.00", "280.00 "},
    };
    for (const std::string party : {supplier, customer})
        for (const auto& c : cases) {
            const bool is_customer = party == customer;
            const JournalEntry paid = written(is_customer ? transfer("INC", bank, customer, "", c.before)
                                                          : transfer("PAG", supplier, bank, "", c.before));
            const JournalEntry bill = written(invoice(is_customer ? "FV" : "FA", party, "12",
                {line(is_customer ? sales : purchases, "1000", "22")}));
            const std::string before = balance(party);
            asked(bill);
            EXPECT_EQ(proposed(is_customer ? "INC" : "PAG", party), c.proposed) << party << ' ' << c.before;
            // A set-off moves money between items of the same party, so the party's total must not
            // change.
            EXPECT_EQ(balance(party), before);
            EXPECT_EQ(on_account(party), c.left_on_account);
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, paid.number()), 0);
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, bill.number()), 0);
        }
}

TEST_F(OnAccount, gives_a_payee_nothing_of_what_is_withheld)
{
    written(transfer("PAG", lawyer, bank, "", "1100"));
    asked(with_fee(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")})));
    // Of the 1220 invoiced, 200 is withheld and stays open on the item. Just 1020 can be taken
    // from the 1100 paid, which leaves 80 on account.
    EXPECT_EQ(item_balance(lawyer, "2612") + ' ' + on_account(lawyer), "200.00 80.00 ");
}

TEST_F(OnAccount, pays_as_if_it_had_named_the_item)
{
    for (const std::string party : {supplier, lawyer})
        for (const char* amount : {"610", "1020"}) {
            const JournalEntry before = written(transfer("PAGC", party, bank, "", amount));
            JournalEntry bill = invoice("FAC", party, "12", {line(purchases, "1000", "22")});
            bill.head.set(DBPN::payee_in_credit, party == lawyer);
            bill = party == lawyer ? with_fee(bill) : written(bill);
            // Looks the records up again on each call, so the same expression describes the state
            // after the set-off and after the direct payment.
            const auto books = [&] {
                const auto fee = find_record(DBPM::by_entry(bill.number()));
                return item_balance(party, "2612") + ' ' + balance(party) + ' '
                    + shown(find_record(DBFD::by_entry(bill.number()))[DBFD::outstanding].euro) + ' '
                    + std::to_string(fee[DBPM::paid_on]);
            };
            asked(bill);
            const std::string given = books();
            // The earlier payment must go before the same amount is written again with the item
            // named; otherwise both would count. The invoice stays, so the two states differ only
            // in how the money reached it.
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, before.number()), 0);
            JournalEntry afresh = written(transfer("PAGC", party, bank, "2612", amount));
            make_or_pay_fees(afresh);
            EXPECT_EQ(given, books()) << party << ' ' << amount;
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, afresh.number()), 0);
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, bill.number()), 0);
        }
}
