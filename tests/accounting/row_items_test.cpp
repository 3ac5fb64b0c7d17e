// Which open item a row of money names, by what is open, what was typed and what the head says.
#include "common/journal.h"
#include "common/meanwhile.h"
#include "tests/accounting/answered_questions.h"
#include "tests/accounting/journal_fixture.h"

#include <gtest/gtest.h>

#include <sstream>

namespace norvo {
namespace {

// The cases speak in totals with VAT at 22: a taxable of 1000 is open as 1220, 500 as 610 and 100
// as 122. Invoice 1 is open as item 261 and invoice 12 as item 2612, that is 26 followed by the
// number. An empty item in an expectation means that the row must name none.
class RowItems : public JournalCards {
protected:
    static constexpr const char* lawyer = "F00010";

    RowItems()
        : JournalCards("professionals")
    {
    }

    static std::string party_of(std::string_view reason)
    {
        // A V anywhere makes it a sale, which covers FV, FVC, NCV and NCVF; IN at the start covers
        // INC, INCC and INSO. RIMC has neither and is named by itself. Whatever is left, such as
        // FA, NCA, PAG and RIMF, falls to the supplier, so a new reason must be checked against
        // this line.
        const bool is_sale = reason.find('V') != reason.npos || reason.starts_with("IN") || reason == "RIMC";
        return is_sale ? customer : supplier;
    }
    // "FV 1 1000, INC 261 500": invoices with their number and taxable, money with its item.
    void write(const std::string& books, const std::string& payee = {})
    {
        // Entries are split at commas, and the blank after a comma is skipped by the extraction
        // below. A reference of "-" holds the place of an empty one, without which the amount
        // would be read as the item.
        std::istringstream entries(books);
        for (std::string entry; std::getline(entries, entry, ',');) {
            std::istringstream words(entry);
            std::string reason;
            std::string reference;
            std::string amount;
            words >> reason >> reference >> amount;
            if (reference == "-")
                reference.clear();
            // A payee given by the caller stands for the party of every entry in the string, money
            // included. Sales or purchases then follow from the party and not from the reason.
            const std::string party = payee.empty() ? party_of(reason) : payee;
            const std::string account = party == customer ? sales : purchases;
            // INC also takes in INCC. Money received debits the bank and credits the party, PAG
            // does the reverse, and every other reason becomes an invoice with one line. A refund
            // therefore cannot be stated in this shorthand; the test that needs a stored one calls
            // transfer itself.
            const JournalEntry stated = reason.starts_with("INC")
                ? transfer(reason, bank, party, reference, amount)
                : reason == "PAG" ? transfer(reason, party, bank, reference, amount)
                                  : invoice(reason, party, reference, {line(account, amount, "22")});
            entries_written.push_back((forn_is_perc(stated.party) ? with_fee : written)(stated).number());
        }
    }
    void take_back()
    {
        // Goes from the newest entry to the oldest, so that a payment is gone before the invoice
        // it settles. A number is dropped only after its entry was deleted, and the vector ends
        // empty, which lets the next case count from its own first entry.
        for (; !entries_written.empty(); entries_written.pop_back())
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, entries_written.back()), 0);
    }
    // Types the party first and the amount after it, on both sides of the row. With an empty
    // amount only the party is typed, so what the row then shows was proposed by the card or typed
    // before. The reference returned is the card's own row, and callers go on typing into it.
    Row& row_for(const std::string& party, std::string_view amount)
    {
        const std::string reason = card().text(DBPN::reason);
        const bool goes_back = reason == "INSO" || reason.starts_with("RIM");
        // A supplier is debited when paid and a customer credited when paying; INSO and the RIM
        // reasons turn this round. For RIMC with a customer, starting with F is false and going
        // back is true, so they differ and the customer is debited.
        const bool is_debited = party.starts_with('F') != goes_back;
        Row& row = card().rows()[1];
        EXPECT_EQ(type(row, is_debited ? DBRN::debit_account : DBRN::credit_account, party), 0);
        if (!amount.empty()) {
            type(row, DBRN::debit, euro(amount));
            type(row, DBRN::credit, euro(amount));
        }
        return row;
    }

    // Numbers in the order of writing, added to by each call of write until take_back empties it.
    // Index 1 is thus the second entry of the first call, which in the tests that open it is the
    // payment.
    std::vector<std::int32_t> entries_written;
};

TEST_F(RowItems, follow_from_what_is_open_and_what_was_typed)
{
    // An amount that equals what is left on one item picks it: 610 finds 262 beside an open 1220.
    // Two items with 610 left give none, and neither does 300, which fits both only in part. With
    // a credit note of 122 open, 1098 is 1220 less 122 and names the invoice. Refunds look at
    // items already paid, and RIMC stays empty when money on account could be what goes back: 1220
    // paid on 261 and 1220 on account leave it open, whereas INSO still names 261.
    const struct {
        const char* books;
        const char* reason;
        const char* amount;
        const char* item;
    } cases[] = {
        {"FV 1 1000", "INC", "", "261"},
        {"FV 1 1000", "INC", "500", "261"},
        {"FV 1 1000, FV 2 500", "INC", "", ""},
        {"FV 1 1000, FV 2 500", "INC", "610", "262"},
        {"FV 1 1000, FV 2 500", "INC", "300", ""},
        {"FV 1 1000, FV 2 500, INC 261 610", "INC", "610", ""},
        {"FV 1 1000, INC 261 1220", "INC", "", ""},
        {"FV 1 1000, INC 261 1220", "RIMC", "100", "261"},
        {"FV 1 1000, INC 261 1220, NCV 2 100", "INC", "300", ""},
        {"FV 1 1000, NCV 2 100", "INC", "1098", "261"},
        {"FV 1 1000, NCV 2 100", "INC", "-122", "262"},
        {"FV 1 1000, NCV 2 100", "RIMC", "122", "262"},
        {"FV 1 1000, INC 261 1220, FV 2 500", "RIMC", "100", "261"},
        {"FV 1 1000, FV 2 1000, FV 3 1000, INC 261 1220, INC 262 1220", "RIMC", "100", ""},
        {"FV 1 1000, INC 261 1220, FV 2 500", "INSO", "500", "261"},
        {"FV 1 1000, INC 261 1220, FV 2 500, INC 262 610, FV 3 700", "INSO", "610", "262"},
        {"FV 1 1000, INC 261 1220, FV 2 500", "INSO", "1240", "261"},
        {"FV 1 1000", "RIMC", "", ""},
        {"FV 1 1000, INC 261 300", "RIMC", "", ""},
        {"FV 1 1000, INC 261 300", "RIMC", "300", "261"},
        {"FA 1 1000, PAG 261 1220, PAG 261 1220, FA 2 500", "RIMF", "", "261"},
        {"FV 1 1000, INC - 500", "RIMC", "500", ""},
        {"FV 1 1000, INC 261 1220, INC - 1220", "RIMC", "1220", ""},
        {"FV 1 1000, INC 261 1220, INC - 1220", "INSO", "1220", "261"},
        {"FA 1 1000, PAG 261 1220", "RIMF", "1220", "261"},
        {"FA 1 1000, PAG 261 1220, PAG - 1220", "RIMF", "1220", ""},
        {"FA 1 1000, NCA 2 100", "PAG", "1098", "261"},
        {"FA 1 1000, PAG 261 1220, NCA 2 100", "PAG", "300", ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.books) + " / " + c.reason + ' ' + c.amount);
        write(c.books);
        begin(DBPN::general, c.reason);
        EXPECT_EQ(row_for(party_of(c.reason), c.amount)[DBRN::open_item], c.item);
        // The same case is run again with the amount typed before the party, since the order of
        // typing must not change the item. A fresh card is begun for it, because the first one
        // already has its item. Cases without an amount have no second order to try.
        if (*c.amount) {
            begin(DBPN::general, c.reason);
            Row& row = card().rows()[1];
            type(row, DBRN::debit, euro(c.amount));
            EXPECT_EQ(row_for(party_of(c.reason), "")[DBRN::open_item], c.item) << "the amount first";
        }
        sheet.card.leave();
        take_back();
    }
}

TEST_F(RowItems, that_take_nothing_leave_the_amount_that_was_typed)
{
    // Invoice 1 is paid in full, so only 262 has something left and its 610 is proposed. The 500
    // typed over it must then outlive a change to 261, which has nothing left, and the change back
    // to 262, although 610 is open there.
    write("FVC 1 1000, INC 261 1220, FV 2 500");
    const auto stands = [](const Row& row) {
        return row[DBRN::open_item] + ' ' + shown(row[DBRN::debit]) + ' ' + shown(row[DBRN::credit]);
    };
    begin(DBPN::general, "INC");
    Row& row = row_for(customer, "");
    EXPECT_EQ(stands(row), "262 610.00 610.00");
    type(row, DBRN::debit, euro("500"));
    type(row, DBRN::open_item, "261");
    EXPECT_EQ(stands(row), "261 500.00 500.00");
    type(row, DBRN::open_item, "262");
    EXPECT_EQ(stands(row), "262 500.00 500.00");
    begin(DBPN::general, "INCC");
    // Here the item comes from the head: document 1 is the paid invoice, and naming it sets 261
    // without touching the 500.
    const Row& of_head = row_for(customer, "500");
    type(DBPN::deferred_document, 1);
    EXPECT_EQ(stands(of_head), "261 500.00 500.00");
    write("NCV 3 100");
    begin(DBPN::general, "INC");
    Row& of_note = row_for(customer, "");
    type(of_note, DBRN::debit, euro("500"));
    // Item 263 is the credit note and stands at 122 the other way, so it cannot take money
    // received; the amount still stays as typed.
    type(of_note, DBRN::open_item, "263");
    EXPECT_EQ(stands(of_note), "263 500.00 500.00");
}

TEST_F(RowItems, of_a_payee_are_told_by_what_she_gets)
{
    // The lawyer's invoices are paid net of what is withheld: 1220 less 200 is 1020, and 610 less
    // 100 is 510. The net picks an item, and so does the full 610. The 300 equals neither and
    // leaves the item empty.
    write("FA 12 1000, FA 15 500", lawyer);
    for (const auto& [amount, item] :
        {std::pair("510", "2615"), {"610", "2615"}, {"1020", "2612"}, {"300", ""}}) {
        begin(DBPN::general, "PAG");
        EXPECT_EQ(row_for(lawyer, amount)[DBRN::open_item], item) << amount;
    }
}

TEST_F(RowItems, of_a_copied_payment_are_those_that_its_amounts_tell)
{
    // The paid item must not be copied along, since the copy is a new payment. In the second case
    // 819.67 with 22 of VAT is 1000.00, the very amount of the payment, so 264 is chosen though
    // 261 still has 220 open. In the last one 1020 is the net of a second invoice of 1000.
    const std::tuple<const char*, std::string, const char*> cases[]
        = {{"FV 1 1000, INC 261 1220, FV 3 1000, FV 4 500", "", "263"},
            {"FV 1 1000, INC 261 1000, FV 3 100, FV 4 819.67", "", "264"},
            {"FVC 1 1000, INCC 261 1220, FVC 3 1000, FVC 4 500", "", "263"},
            {"FA 1 1000, PAG 261 1020, FA 2 1000", lawyer, "262"}};
    for (const auto& [books, payee, item] : cases) {
        write(books, payee);
        ASSERT_TRUE(sheet.card.show(entries_written[1]).ok());
        sheet.card.start_copy();
        EXPECT_EQ(card().rows()[1][DBRN::open_item], item) << books;
        EXPECT_EQ(sheet.card.check(), 0);
        take_back();
    }
}

TEST_F(RowItems, of_a_copied_payment_follow_the_amount_that_is_typed)
{
    write("FV 1 1000, INC 261 1220, FV 2 1000, FV 3 500");
    ASSERT_TRUE(sheet.card.show(entries_written[1]).ok());
    sheet.card.start_copy();
    Row& row = card().rows()[1];
    EXPECT_EQ(row[DBRN::open_item], "262");
    // Only the debit is typed. The credit has to follow it to 610, and the item moves from 262,
    // which matched the copied 1220, to 263.
    EXPECT_EQ(type(row, DBRN::debit, euro("610")), 0);
    EXPECT_EQ(row[DBRN::open_item] + ' ' + shown(row[DBRN::credit]), "263 610.00");
}

TEST_F(RowItems, stay_out_of_money_that_was_stored_on_account)
{
    write("FV 1 1000, INC - 500");
    ASSERT_TRUE(sheet.card.show(entries_written[1]).ok() && sheet.card.edit().ok());
    // Stored without an item, the money gets one only when the amount is exactly what is open. The
    // 1220 names 261, and the 700 typed next must take it off again instead of leaving it behind.
    for (const auto& [amount, item] : {std::pair("600", ""), {"1220", "261"}, {"700", ""}}) {
        EXPECT_EQ(type(card().rows()[1], DBRN::debit, euro(amount)), 0);
        EXPECT_EQ(card().rows()[1][DBRN::open_item], item);
    }
}

TEST_F(RowItems, stay_what_they_were_when_the_other_account_is_corrected)
{
    const struct {
        const char* books;
        std::string payee;
        const char* item;
    } cases[] = {
        {"FV 1 1000, INC - 500", "", ""},
        {"FV 1 1000, INC - 1220", "", ""},
        {"FV 1 1000, INC 261 1300, FV 2 2000", "", "261"},
        {"FA 1 1000, PAG - 500", "", ""},
        {"FA 1 1000, PAG - 1020", lawyer, ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.books);
        write(c.books, c.payee);
        ASSERT_TRUE(sheet.card.show(entries_written[1]).ok() && sheet.card.edit().ok());
        Row& row = card().rows()[1];
        const bool is_credited = row[DBRN::debit_account] == bank;
        // The party sits on the side opposite the bank. Own is the party's account field and other
        // the bank's, so the same steps serve money received and money paid.
        const auto& [own, other] = is_credited ? std::pair(DBRN::credit_account, DBRN::debit_account)
                                               : std::pair(DBRN::debit_account, DBRN::credit_account);
        EXPECT_EQ(type(row, other, "14.01.002"), 0);
        EXPECT_EQ(row[DBRN::open_item], c.item);
        // A copy of the account is handed over, because the text comes from the very field that is
        // being typed into.
        EXPECT_EQ(type(row, own, std::string(row[own])), 0);
        EXPECT_EQ(row[DBRN::open_item], c.item) << "the same party, typed again";
        sheet.card.leave();
        take_back();
    }

    write("FA 12 1000, FA 15 1000", lawyer);
    // This entry moves the 200 withheld, with the lawyer debited and no bank involved. Both
    // invoices withhold 200, so the amount cannot tell 2612 from 2615; only the stored item can,
    // and it has to survive typing the account twice.
    const auto carried = written(transfer("PAG", lawyer, "24.02.001", "2615", "200")).number();
    ASSERT_TRUE(sheet.card.show(carried).ok() && sheet.card.edit().ok());
    Row& row = card().rows()[1];
    for (int time = 0; time < 2; ++time) {
        EXPECT_EQ(type(row, DBRN::credit_account, "24.02.001"), 0);
        EXPECT_EQ(row[DBRN::open_item], "2615") << "of two invoices that withhold as much";
    }
}

TEST_F(RowItems, stay_out_of_a_stored_refund_of_such_money)
{
    write("FV 1 1000, INC 261 1220, INC - 500");
    const std::int32_t refund = written(transfer("RIMC", customer, bank, "", "500")).number();
    ASSERT_TRUE(sheet.card.show(refund).ok() && sheet.card.edit().ok());
    // Item 261 has 1220 collected and could give back 400 as well, but the refund was stored
    // without an item and a new amount must not tie it to one.
    EXPECT_EQ(type(card().rows()[1], DBRN::debit, euro("400")), 0);
    EXPECT_EQ(card().rows()[1][DBRN::open_item], "");
}

TEST_F(RowItems, are_those_of_the_party_that_was_meant)
{
    write("FA 1 1000, PAG 261 1220");
    // The second supplier has a 261 of 122 and a 265 of 1220. The payment's 1220 therefore leads
    // to 265 when the party changes, and carrying the number 261 over would hit the wrong invoice.
    write("FA 1 100, FA 5 1000", "F00005");
    ASSERT_TRUE(sheet.card.show(entries_written[1]).ok() && sheet.card.edit().ok());
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::debit_account, supplier), 0);
    EXPECT_EQ(row[DBRN::open_item], "261") << "the same one, typed again";
    EXPECT_EQ(type(row, DBRN::debit_account, "F00005"), 0);
    EXPECT_EQ(row[DBRN::open_item], "265") << "he has a 261, too, of another amount";
    EXPECT_EQ(type(row, DBRN::debit_account, supplier), 0);
    EXPECT_EQ(row[DBRN::open_item] + ' ' + shown(row[DBRN::debit]), "261 1220.00");
    // Typing the item by hand makes the difference: before, 261 was found for the party and was
    // looked for anew with the next one; now it stays when the party changes.
    EXPECT_EQ(type(row, DBRN::open_item, "261"), 0);
    EXPECT_EQ(type(row, DBRN::debit_account, "F00005"), 0);
    EXPECT_EQ(row[DBRN::open_item], "261") << "as it was typed";
}

TEST_F(RowItems, are_the_paid_invoice_of_a_credit_note)
{
    // One round is for the customer and one for the supplier, so what the first leaves stored does
    // not enter the balances of the second.
    for (const auto& [paid, note] :
        {std::pair("FV 1 1000, INC 261 1220", "NCVF"), {"FA 1 1000, PAG 261 1220", "NCAF"}}) {
        SCOPED_TRACE(note);
        const std::string party = party_of(note);
        write(paid);
        begin(DBPN::invoice, note, party, "7");
        EXPECT_EQ(card().text(journal::MOAP), "261");
        add_line(party == customer ? sales : purchases, "100", "22");
        EXPECT_EQ(sheet.card.check(), 0) << "goods come back after they were paid for";
        ASSERT_GT(sheet.card.save().code, 0);
        // The invoice was paid in full, so the note of 122 takes the item below zero. The next
        // note adds 1220, and 1342 credited against 1220 charged brings the warning.
        EXPECT_EQ(item_balance(party, "261"), "-122.00");
        begin(DBPN::invoice, note, party, "8");
        add_line(party == customer ? sales : purchases, "1000", "22");
        EXPECT_EQ(sheet.card.check(), warning::item_overpaid) << "more than was charged";

        write(party == customer ? "FV 2 1000, INC 262 1220" : "FA 2 1000, PAG 262 1220");
        begin(DBPN::invoice, note, party, "9");
        // Emptying the proposed item, with paid invoices at hand, is allowed but warned about.
        type(journal::MOAP, "");
        add_line(party == customer ? sales : purchases, "100", "22");
        EXPECT_EQ(sheet.card.check(), warning::no_item_lowered);
    }
}

TEST_F(RowItems, follow_the_document_that_the_head_names)
{
    write("FVC 1 1000, FVC 2 500");
    const auto stands = [&](const Row& row) { return row[DBRN::open_item] + ' ' + shown(card()[DBPN::vat]); };
    begin(DBPN::general, "INCC");
    type(DBPN::deferred_document, 1);
    const Row& whole = row_for(customer, "");
    EXPECT_EQ(stands(whole) + ' ' + shown(whole[DBRN::credit]), "261 220.00 1220.00");
    // Neither amount was typed, so item, VAT and amount all move with the document in the head.
    type(DBPN::deferred_document, 2);
    EXPECT_EQ(stands(whole) + ' ' + shown(whole[DBRN::credit]), "262 110.00 610.00");

    begin(DBPN::general, "INCC");
    EXPECT_EQ(type(DBPN::deferred_document, 1), 0);
    // The head wins over the amount: 610 is exactly what 262 has open, but document 1 was named.
    // The VAT is the part within the amount, 610 × 22 / 122 = 110.
    EXPECT_EQ(stands(row_for(customer, "610")), "261 110.00");
    ASSERT_GT(save(), 0);
    EXPECT_EQ(item_balance(customer, "261") + ' ' + item_balance(customer, "262"), "610.00 610.00");

    begin(DBPN::general, "INCC");
    type(DBPN::deferred_document, 1);
    row_for(customer, "610");
    EXPECT_EQ(type(DBPN::deferred_document, 0), 0);
    EXPECT_EQ(card().rows()[1][DBRN::open_item], "") << "both have 610,00 left";

    begin(DBPN::general, "INCC");
    Row& row = row_for(customer, "600");
    EXPECT_EQ(type(DBPN::deferred_document, 2), 0);
    // The head may also come after the row. The 600 stays, and its VAT is 600 × 22 / 122, rounded
    // to 108.20.
    EXPECT_EQ(stands(row), "262 108.20") << "typed last";
    type(row, DBRN::open_item, "261");
    EXPECT_EQ(type(DBPN::deferred_document, 2), 0);
    // A row typed to 261 against a head that names document 2 is refused at the check. The next
    // step shows that an item of a plain FV beside the same head is accepted.
    EXPECT_EQ(sheet.card.check(), refusal::head_names_other_invoice);

    write("FV 3 1000");
    type(row, DBRN::open_item, "263");
    EXPECT_EQ(sheet.card.check(), 0) << "its VAT waits for nothing";
}

TEST_F(RowItems, are_as_before_once_a_slip_in_the_head_is_corrected)
{
    write("FVC 1 1000, FVC 2 500, FVC 4 100");
    written(invoice("FVC", "C00001", "5", {line(sales, "700", "22")}));
    // Puts all rows, the document and the VAT into one text, so that a comparison of two runs
    // catches a trace left in any of them.
    const auto stand = [&] {
        std::string rows;
        for (const Row& row : card().rows())
            rows += row[DBRN::open_item] + ' ' + shown(row[DBRN::credit]) + ", ";
        return rows + std::to_string(card()[DBPN::deferred_document]) + ' ' + shown(card()[DBPN::vat]);
    };
    JournalEntry of_two = transfer("INCC", bank, customer, "261", "122");
    of_two.rows.push_back(of_two.rows.front());
    of_two.rows.back().open_item = "262";
    const std::int32_t stored = written(of_two).number();
    const auto type_new = [&](const char* amount) {
        begin(DBPN::general, "INCC");
        row_for(customer, amount);
        Row& second = card().rows().add();
        type(second, DBRN::debit_account, bank);
        type(second, DBRN::credit_account, customer);
        type(second, DBRN::open_item, "262");
    };
    // An empty amount opens the stored entry for editing, any other types a new one with two rows.
    // The documents are typed in turn and the state is read before leaving. Nothing is saved, so
    // each run starts from the same books.
    const auto typed_in_head = [&](const char* amount, const std::vector<int>& documents) {
        if (*amount)
            type_new(amount);
        else
            EXPECT_TRUE(sheet.card.show(stored).ok() && sheet.card.edit().ok());
        for (const int document : documents)
            EXPECT_EQ(type(DBPN::deferred_document, document), 0);
        const std::string rows = stand();
        sheet.card.leave();
        return rows;
    };
    // Documents count the deferred invoices as they were written, not by invoice number: 3 is
    // invoice 4, hence item 264, and 4 is invoice 5 of the other customer.
    constexpr int of_another = 4;
    for (const char* const amount : {"", "1098", "300"}) {
        EXPECT_TRUE(typed_in_head(amount, {3}).starts_with("264 ")) << amount;
        // Typing a wrong document and then the right one must end exactly where typing the right
        // one alone does. A corrected 0 empties the head again.
        for (const int slip : {3, of_another})
            for (const int corrected : {2, 1, 0})
                EXPECT_EQ(typed_in_head(amount, {slip, corrected}), typed_in_head(amount, {corrected}))
                    << amount << ' ' << slip << ' ' << corrected;
    }
}

}
}
