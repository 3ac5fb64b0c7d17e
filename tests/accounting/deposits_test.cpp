// Money that came before its invoice, and is taken off it by hand.
#include "common/errors-accounting.h"
#include "common/journal.h"
#include "norvo/accounting/journal/money_on_account.h"
#include "norvo/session/company_records.h"
#include "tests/accounting/journal_fixture.h"

#include <gtest/gtest.h>

namespace norvo {
namespace {

// Enters money that names no invoice, sets it off by hand against an open item with the reason
// COMP, and checks what is asked, proposed and left at each stage. The same steps run for a
// customer and a supplier with debit and credit swapped, which is what the flag sells decides
// throughout. The helpers leave the sheet open with an unsaved entry, so a test must then save it,
// check it or leave it. Item 261 belongs to invoice 1 and 262 to invoice 2, with VAT at 22 per
// cent: 1000 is owed as 1220.00.
class Deposits : public JournalCards {
protected:
    void take_off(const std::string& party, std::string_view amount)
    {
        const bool sells = party == customer;
        sheet.card.start_new(DBPN::general);
        EXPECT_EQ(type(DBPN::date, april(12)), 0);
        EXPECT_EQ(type(DBPN::reason, "COMP"), 0);
        // The amount goes on the side that names the party, opposite the "#". It is typed last,
        // since choosing the accounts may already have proposed another one.
        const auto fill = [&](Row& row, std::string_view debited, std::string_view credited) {
            EXPECT_EQ(type(row, DBRN::debit_account, debited), 0);
            EXPECT_EQ(type(row, DBRN::credit_account, credited), 0);
            EXPECT_EQ(type(row, credited == "#" ? DBRN::debit : DBRN::credit, euro(amount)), 0);
        };
        Row& invoiced = card().rows()[1];
        Row& paid = card().rows().add();
        // For a customer the first row credits him on the invoice and the second debits him for
        // the deposit; for a supplier it is the other way round. His account as a whole doesn't
        // move.
        fill(invoiced, sells ? "#" : party, sells ? party : "#");
        fill(paid, sells ? party : "#", sells ? "#" : party);
        // The first row must have been offered item 261 and the second none, as the deposit has no
        // item. An open invoice 1 is therefore needed beforehand.
        EXPECT_EQ(invoiced[DBRN::open_item] + ' ' + paid[DBRN::open_item], "261 ");
    }
    void correct(std::int32_t entry) { ASSERT_TRUE(sheet.card.show(entry).ok() && sheet.card.edit().ok()); }
    void correct_amount(std::int32_t entry, std::string_view amount)
    {
        correct(entry);
        Row& row = card().rows()[1];
        // A transfer has both accounts in one row, so debit and credit are corrected together to
        // keep it balanced.
        type(row, DBRN::debit, euro(amount));
        type(row, DBRN::credit, euro(amount));
    }
    static DayNumber april(int day) { return Kt2ToDate(2026, 4, day); }
};

}

TEST_F(Deposits, of_a_closed_period_come_off_an_invoice_that_is_corrected_and_deleted)
{
    const std::string opening = fixed_codes()[TBXF::opening_reason];
    // Both parties are tried with an ordinary payment and with an opening entry, where "#" stands
    // in place of the bank.
    for (const std::string party : {customer, supplier})
        for (const std::string& reason : {std::string(party == customer ? "INC" : "PAG"), opening}) {
            SCOPED_TRACE(party + ' ' + reason);
            const bool sells = party == customer;
            const std::string other = reason == opening ? "#" : bank;
            JournalEntry deposit = transfer(reason, sells ? other : party, sells ? party : other, "", "500");
            const std::int32_t money = written(deposit).number();
            // The period is closed after the deposit is written, so from here on its entry can no
            // longer be touched.
            company_status().set(SYST::journal_printed_to, march(31)).set(SYST::settled_to, march(31));
            ASSERT_TRUE(ZRTWrite_Systatus(zrt_udp.status).ok());
            const std::string before = posted(money);

            JournalEntry bill
                = invoice(sells ? "FV" : "FA", party, "1", {line(sells ? sales : purchases, "1000", "22")});
            // The invoice is dated in April because March has just been closed.
            bill.head.set(DBPN::date, april(10)).set(DBPN::document_date, april(10));
            bill = written(bill);
            take_off(party, "500");
            const std::int32_t taken = save();
            ASSERT_GT(taken, 0);
            // The item falls from 1220 to 720. So does the party's account, through the deposit
            // itself, as the set-off moves nothing there: positive for the customer, negative for
            // the supplier.
            EXPECT_EQ(item_balance(party, "261") + ' ' + balance(party),
                sells ? "720.00 720.00" : "720.00 -720.00");

            bill.vat_rows[0] = line(sells ? sales : purchases, "600", "22");
            // The instalments belong to the old total of 1220.00 and go with the row that made it.
            // The new total is 732.00, and less 500 it leaves 232.00.
            bill.instalments.clear();
            ASSERT_GT(write_entry(bill).code, 0);
            EXPECT_EQ(item_balance(party, "261"), "232.00");
            EXPECT_EQ(ZRTDeleteArc(DBPN::code, bill.number()), refusal::already_paid);
            // The order matters: the set-off counts as a payment of the invoice, which is refused
            // above until that entry is gone.
            for (const std::int32_t entry : {taken, bill.number()})
                EXPECT_EQ(ZRTDeleteArc(DBPN::code, entry), 0);
            // The item has vanished with its invoice, while the 500 is back on the account as
            // unused money.
            EXPECT_EQ(
                item_balance(party, "261") + ' ' + balance(party), sells ? "none -500.00" : "none 500.00");
            EXPECT_EQ(posted(money), before);

            // Day 0 opens the period again so that the deposit can be deleted, and the next round
            // finds neither old money nor an old item.
            company_status().set(SYST::journal_printed_to, 0).set(SYST::settled_to, 0);
            ASSERT_TRUE(ZRTWrite_Systatus(zrt_udp.status).ok());
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, money), 0);
        }
}

// Items would ask for less than is owed.
TEST_F(Deposits, are_set_off_once_and_stay_what_was_set_off)
{
    constexpr int asked = warning::account_overdrawn;
    for (const std::string party : {customer, supplier}) {
        SCOPED_TRACE(party);
        const bool sells = party == customer;
        written(invoice(sells ? "FV" : "FA", party, "1", {line(sells ? sales : purchases, "1000", "22")}));
        take_off(party, "300");
        // Without a deposit the item would drop to 920 while the account still owes 1220, so the
        // user is asked.
        EXPECT_EQ(sheet.card.check(), asked) << "there is none";
        const std::int32_t agreed = sheet.card.save().code;
        correct(agreed);
        card().rows()[1].set(DBRN::description, "Acconto");
        // The set-off was agreed to when it was saved. Correcting its words takes off nothing more
        // and raises no new question.
        EXPECT_EQ(sheet.card.check(), 0);
        sheet.card.leave();
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, agreed), 0);

        const std::int32_t deposit
            = written(transfer(sells ? "INC" : "PAG", sells ? bank : party, sells ? party : bank, "", "300"))
                  .number();
        EXPECT_EQ(card().may_delete(deposit), 0);
        take_off(party, "300");
        const std::int32_t taken = save();
        EXPECT_EQ(card().may_delete(taken), 0);
        // The deposit now carries a set-off of 300, so removing it would leave that without money.
        // Deleting the set-off itself just gives the deposit back.
        EXPECT_EQ(card().may_delete(deposit), asked);
        ASSERT_TRUE(sheet.card.show(taken).ok());
        // A copy would take the same 300 a second time, and there is nothing left for it.
        sheet.card.start_copy();
        EXPECT_EQ(sheet.card.check(), asked);
        // At 299 the deposit no longer covers the 300 taken off; 300 just does, and 400 leaves
        // some over. Leaving the card unsaved starts each round from 300 again.
        for (const auto& [amount, answer] :
            {std::pair("299", asked), std::pair("300", 0), std::pair("400", 0)}) {
            correct_amount(deposit, amount);
            EXPECT_EQ(sheet.card.check(), answer) << amount;
            sheet.card.leave();
        }
        correct(deposit);
        // Named on the deposit, item 261 would get 300 from it directly and another 300 from the
        // set-off.
        type(card().rows()[1], DBRN::open_item, "261");
        EXPECT_EQ(sheet.card.check(), asked) << "the item would have it twice";
        sheet.card.leave();
    }
}

// Old debts may have no items.
TEST_F(Deposits, arent_asked_about_where_an_opening_has_more_than_the_items)
{
    const std::string opening = fixed_codes()[TBXF::opening_reason];
    // An opening debt without an item: the account owes 1000 and no item says so. A payment
    // against it mustn't be taken for a deposit that was used up.
    const std::int32_t debt = written(transfer(opening, customer, "#", "", "1000")).number();
    const std::int32_t paid = written(transfer("INC", bank, customer, "", "1000")).number();
    EXPECT_EQ(card().may_delete(paid), 0);
    correct_amount(paid, "900");
    EXPECT_EQ(sheet.card.check(), 0);
    ASSERT_GT(sheet.card.save().code, 0);
    // The payment now stands at 900. Raising the old debt to 1100 makes the account owe still more
    // than the items, which is no reason to ask.
    correct_amount(debt, "1100");
    EXPECT_EQ(sheet.card.check(), 0);
    sheet.card.leave();

    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    written(transfer("INC", bank, customer, "", "300"));
    take_off(customer, "300");
    EXPECT_GT(save(), 0);
    begin(DBPN::general, "RIMC");
    Row& refund = card().rows()[1];
    type(refund, DBRN::debit_account, customer);
    type(refund, DBRN::credit_account, bank);
    // The item is emptied on purpose, so the refund of 50 goes to the account and not to an
    // invoice.
    type(refund, DBRN::open_item, "");
    type(refund, DBRN::debit, euro("50"));
    EXPECT_EQ(sheet.card.check(), 0);
    sheet.card.leave();

    // Here the opening credits the customer, so the 300 is money he has on account, and the 5
    // after it is a charge.
    written(transfer(opening, "#", "C00001", "", "300"));
    written(transfer("GIRO", "C00001", sales, "", "5"));
    written(invoice("FV", "C00001", "2", {line(sales, "1000", "22")}));
    const auto proposed = [&] {
        begin(DBPN::general, "COMP");
        Row& invoiced = card().rows()[1];
        type(invoiced, DBRN::debit_account, "#");
        type(invoiced, DBRN::credit_account, "C00001");
        type(invoiced, DBRN::open_item, "262");
        type(invoiced, DBRN::credit, euro("300"));
        Row& deposit = card().rows().add();
        type(deposit, DBRN::debit_account, "C00001");
        type(deposit, DBRN::credit_account, "#");
        // The second row is typed without item or amount. An empty item leaves the leading space
        // in the expected text, and the 300.00 is what the sheet proposed.
        return deposit[DBRN::open_item] + ' ' + shown(deposit[DBRN::debit]);
    };
    EXPECT_EQ(proposed(), " 300.00");
    EXPECT_EQ(sheet.card.check(), 0);
    // A credit note also credits the customer, but has an item of its own. The deposit row must
    // still be offered without one.
    written(invoice("NCV", "C00001", "3", {line(sales, "100", "22")}));
    EXPECT_EQ(proposed(), " 300.00") << "it isn't the credit note's";
}

TEST_F(Deposits, that_were_kept_for_good_come_off_no_invoice)
{
    for (const std::string party : {customer, supplier}) {
        SCOPED_TRACE(party);
        const bool sells = party == customer;
        written(transfer(sells ? "INC" : "PAG", sells ? bank : party, sells ? party : bank, "", "300"));
        // The deposit is turned into income, or into a cost for a supplier. This uses it up before
        // the invoice exists, so the later set-off finds nothing.
        written(transfer("COMP", sells ? party : purchases, sells ? sales : party, "", "300"));
        written(invoice(sells ? "FV" : "FA", party, "1", {line(sells ? sales : purchases, "1000", "22")}));
        take_off(party, "300");
        EXPECT_EQ(sheet.card.check(), warning::account_overdrawn);
        sheet.card.leave();
    }
}

TEST_F(Deposits, pay_no_costs_that_are_charged_beside_a_payment)
{
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    written(invoice("FV", customer, "2", {line(sales, "1000", "22")}));
    begin(DBPN::general, "INC");
    const auto fill
        = [&](Row& row, const char* debited, const char* credited, const char* item, const char* amount) {
              type(row, DBRN::debit_account, debited);
              type(row, DBRN::credit_account, credited);
              type(row, DBRN::open_item, item);
              type(row, DBRN::debit, euro(amount));
              type(row, DBRN::credit, euro(amount));
          };
    fill(card().rows()[1], bank, customer, "262", "1220");
    // Costs of 5 are charged to the customer in the same entry that collects invoice 2, without an
    // item.
    fill(card().rows().add(), customer, sales, "", "5");
    EXPECT_GT(save(), 0);

    begin(DBPN::general, "INC");
    fill(card().rows()[1], bank, customer, "261", "500");
    // The same charge, now with the debit and the credit in separate rows. Its item is emptied so
    // that the 5 isn't put on an invoice.
    Row& charged = card().rows().add();
    type(charged, DBRN::debit_account, customer);
    type(charged, DBRN::open_item, "");
    type(charged, DBRN::debit, euro("5"));
    Row& earned = card().rows().add();
    type(earned, DBRN::credit_account, sales);
    type(earned, DBRN::credit, euro("5"));
    EXPECT_GT(save(), 0) << "each account in a row of its own";

    written(transfer("INC", bank, customer, "", "300"));
    // The whole 300 must still be free. Had the two charges of 5 been paid from it, 290 would
    // remain and the set-off would be questioned.
    take_off(customer, "300");
    EXPECT_GT(save(), 0);
}

// Nobody pays twice for want of knowing.
TEST_F(Deposits, are_named_to_who_enters_the_invoice)
{
    for (const std::string party : {customer, supplier}) {
        SCOPED_TRACE(party);
        const bool sells = party == customer;
        const auto paid = [&](const std::string& item, std::string_view amount) {
            return written(
                transfer(sells ? "INC" : "PAG", sells ? bank : party, sells ? party : bank, item, amount));
        };
        const auto invoiced = [&](const char* number) {
            written(
                invoice(sells ? "FV" : "FA", party, number, {line(sells ? sales : purchases, "1000", "22")}));
        };
        const auto close_journal = [](DayNumber day) {
            company_status().set(SYST::journal_printed_to, day);
            ASSERT_TRUE(ZRTWrite_Systatus(zrt_udp.status).ok());
        };
        invoiced("1");
        EXPECT_EQ(how_to_set_off(party, "261"), "") << "nothing was paid";
        paid("261", "1220");
        JournalEntry deposit = paid("", "500");
        // The 500 is there, but item 261 was paid in full with 1220, so there is nothing to set it
        // off against.
        EXPECT_EQ(how_to_set_off(party, "261"), "") << "it owes nothing";
        invoiced("2");
        // While the deposit's period is open, the advice is to write the item into its own entry,
        // which is named by number.
        EXPECT_EQ(how_to_set_off(party, "262"),
            "Ha già 500,00 in acconto. Se è per la partita 262, scrivila nella registrazione "
                + std::to_string(deposit.number()) + ".");
        // With March printed that entry can't be corrected any more, so the advice turns to a
        // set-off with COMP.
        close_journal(march(31));
        EXPECT_EQ(how_to_set_off(party, "262"),
            "Ha già 500,00 in acconto. Se è per la partita 262, compensala con la causale COMP.");
        close_journal(0);
        // Once 200 is taken off, 300 remains. The advice stays with COMP although the journal is
        // open again, because the deposit is no longer whole.
        const JournalEntry taken = written(deposit_taken_off(party, "262", "200"));
        EXPECT_EQ(how_to_set_off(party, "262"),
            "Ha già 300,00 in acconto. Se è per la partita 262, compensala con la causale COMP.");
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, taken.number()), 0);
        // The first advice is followed here: the item is written into the deposit, and nothing is
        // left to mention.
        deposit.rows[0].open_item = "262";
        written(deposit);
        EXPECT_EQ(how_to_set_off(party, "262"), "");
        // Item 262 still owes 720, less than the 5000 received. Naming it on that payment would
        // overpay it, so COMP is advised even in an open period.
        paid("", "5000");
        EXPECT_EQ(how_to_set_off(party, "262"),
            "Ha già 5.000,00 in acconto. Se è per la partita 262, compensala con la causale COMP.")
            << "the item would be overpaid, and later invoices told nothing";
    }
}

TEST_F(Deposits, come_off_the_money_that_is_proposed)
{
    for (const std::string party : {customer, supplier}) {
        SCOPED_TRACE(party);
        const bool sells = party == customer;
        const auto proposed = [&](std::initializer_list<const char*> items) {
            begin(DBPN::general, sells ? "INC" : "PAG");
            std::string amounts;
            for (const char* item : items) {
                // The text collected so far tells whether this is the first item, which uses the
                // row that a new entry already has; later ones add a row.
                Row& row = amounts.empty() ? card().rows()[1] : card().rows().add();
                type(row, DBRN::debit_account, sells ? bank : party);
                type(row, DBRN::credit_account, sells ? party : bank);
                // The item is typed just where the proposal differs from it, so the amount that
                // came with a right proposal is left as it was.
                if (row[DBRN::open_item] != item)
                    type(row, DBRN::open_item, item);
                amounts += shown(row[DBRN::debit]) + ' ' + shown(row[DBRN::credit]) + ' ';
            }
            return amounts;
        };
        const auto invoiced = [&](const char* reason, const char* number, const char* amount) {
            written(invoice(reason, party, number, {line(sells ? sales : purchases, amount, "22")}));
        };
        written(transfer(sells ? "INC" : "PAG", sells ? bank : party, sells ? party : bank, "", "300"));
        invoiced(sells ? "FV" : "FA", "1", "1000");
        EXPECT_EQ(proposed({"261"}), "920.00 920.00 ");
        const std::int32_t paid = save();
        ASSERT_GT(paid, 0);
        // The deposit of 300 and the payment of 920 cover the 1220, so a second payment is
        // proposed at zero.
        EXPECT_EQ(proposed({"261"}), "0.00 0.00 ");
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, paid), 0);

        invoiced(sells ? "FV" : "FA", "2", "100");
        // A row gets the smaller of what its item owes and what the account still owes after the
        // rows before it. The account owes 1342 less 300, or 1042: item 261 takes all of that and
        // 262 gets nothing.
        EXPECT_EQ(proposed({"261", "262"}), "1042.00 1042.00 0.00 0.00 ");
        // In the other order item 262 takes its 122 first, and 920 of the 1042 is left for item
        // 261.
        EXPECT_EQ(proposed({"262", "261"}), "122.00 122.00 920.00 920.00 ");
        written(deposit_taken_off(party, "261", "300"));
        // After the set-off item 261 itself owes 920, so the proposals no longer depend on which
        // item comes first.
        EXPECT_EQ(proposed({"261", "262"}), "920.00 920.00 122.00 122.00 ");
    }
}

// A finance company takes over what he owes, or somebody else has paid for him.
TEST_F(Deposits, are_what_any_entry_leaves_on_the_account)
{
    const std::string other = "C00001";
    const auto has = [](const std::string& party) { return money_on_account(party, {}).text(); };
    // The transfer credits one customer and debits the other with 500. The credited one has money
    // on account, and the other shows 0, not a negative amount.
    const JournalEntry moved = written(transfer("GIRO", other, customer, "", "500"));
    EXPECT_EQ(has(customer) + ' ' + has(other), "500 0");
    written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    EXPECT_EQ(how_to_set_off(customer, "261"),
        "Ha già 500,00 in acconto. Se è per la partita 261, compensala con la causale COMP.")
        << "a transfer names no item";
    take_off(customer, "500");
    EXPECT_GT(save(), 0);
    EXPECT_EQ(has(customer), "0");
    // The transfer now carries the set-off just as an ordinary deposit would, so deleting it is
    // questioned.
    EXPECT_EQ(card().may_delete(moved.number()), warning::account_overdrawn);

    written(transfer("GIRO", customer, sales, "", "5"));
    EXPECT_EQ(has(customer), "0") << "a charge is owed";
    // The customer is credited with 720, exactly what the invoice still owes after the 500, but
    // this doesn't count as money received.
    written(transfer("GIRO", fixed_codes()[TBXF::FXRB], customer, "", "720"));
    EXPECT_EQ(has(customer), "0") << "the bank is still to ask for the bill";
    // A closing entry also credits him without an item, and mustn't be read as a deposit either.
    written(transfer("CHIU", "#", customer, "", "725"));
    EXPECT_EQ(has(customer), "0") << "the year ends";
}

// What other books have brought is owed, though no entry of these says so.
TEST_F(Deposits, arent_seen_in_items_from_other_books)
{
    Record<DBPA::Stored> item;
    item.set(DBPA::party, supplier).set(DBPA::document, "9").set(DBPA::document_date, march(1));
    // The item is stored directly, with no journal entry behind it, so the items ask for 800 more
    // than the account shows. That gap mustn't be taken for a deposit.
    item.set(DBPA::year, "26").set(DBPA::taxable, rules::in_both(800));
    ASSERT_GT(add_card(item).code, 0);
    written(invoice("FA", supplier, "1", {line(purchases, "1000", "22")}));
    EXPECT_EQ(how_to_set_off(supplier, "261"), "");
    written(transfer("PAG", supplier, bank, "", "100"));
    // A real payment of 100 is named as 100,00 and not as 900,00, which adding the gap of 800
    // would give.
    EXPECT_TRUE(how_to_set_off(supplier, "261").starts_with("Ha già 100,00"));
}

}
