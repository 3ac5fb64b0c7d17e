// Invoices whose VAT falls due as they are paid, and what happens to it when a payment is another one after
// all.
#include "tests/accounting/vat_fixture.h"

#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/journal.h"
#include "common/vat-cards.h"
#include "norvo/accounting/unlinking.h"
#include "records/DBEF.h"

#include <future>
#include <optional>
#include <random>
#include <set>

namespace norvo {
namespace {

// Drives journal entries, item cards and settlements through cash-basis VAT, whose due part
// follows the money that comes in. Most tests write an invoice, move money against its open item
// and compare two figures: the VAT owed for a period and the VAT that still waits on the deferred
// document. Data goes either straight to the store or through the entry card, so that both posting
// and proposals are covered. Later steps rely on what earlier ones stored, so the order of writes
// and deletions within a test matters.
class DueVat : public Vat {
protected:
    // Returns the entry as stored, with its number, so that writing it again corrects it and makes
    // no second one. The item it opens is named after the year and the document: document 1 gives
    // "261" and document 7 gives "267". The argument of waiting() is another number, that of the
    // deferred document, which counts sales and purchases together.
    static JournalEntry sold(const char* document, const char* taxable, const char* code = "22")
    {
        return written(invoice("FVC", customer, document, {line(sales, taxable, code)}));
    }
    // Takes both fields from a fresh FVC entry, because the reason and its VAT handling are stored
    // side by side in the head and have to agree. The sale comes by value and keeps its number, so
    // writing the result turns a stored FV invoice into a cash-basis one in place.
    static JournalEntry on_cash_basis(JournalEntry sale)
    {
        const JournalEntry other = new_entry(DBPN::invoice, "FVC", march(15));
        sale.head.set(DBPN::reason, other.head[DBPN::reason])
            .set(DBPN::vat_handling, other.head[DBPN::vat_handling]);
        return sale;
    }
    static JournalEntry bought(const char* document, const char* taxable, const char* code = "22")
    {
        return written(invoice("FAC", supplier, document, {line(purchases, taxable, code)}));
    }
    // Sums the period straight from the settlement, as owed less deducted, so VAT to pay is
    // positive and deductible VAT negative. Fails the test when the sum itself can't be made.
    static std::string due_in_march()
    {
        Settlement settlement;
        EXPECT_TRUE(sum_period({march(1), march(31)}, {}, settlement, Waits::to_the_end).ok());
        return shown(settlement.figures[TBLQ::owed] - settlement.figures[TBLQ::deducted]);
    }
    // What its card does to the first invoice's item when a bill is marked as paid or unpaid. Earlier
    // versions have noted its number as the document alone.
    enum Mark { unpaid, paid };
    // Appends a row to item card 1 without any journal entry, so the item moves while no money
    // does. An unpaid mark raises what is owed and a paid one lowers it. Each has the date 25
    // March, which matters to tests that put a payment before or after it. With bill 0 the row
    // keeps just the document "7" to go by.
    static void mark_bill(Mark mark, const char* amount, std::int32_t bill = 7)
    {
        // The extra parentheses are needed: without them the preprocessor would take the comma
        // between the template arguments for one between macro arguments.
        ASSERT_TRUE((change_card<DBPA::Stored, DBRP::Stored>(1, [&](auto& item) {
            item.rows.emplace_back()
                .set(DBRP::date, march(25))
                .set(DBRP::bill, bill)
                .set(DBRP::document, "7")
                .set(DBRP::reason, mark == paid ? "INC" : "INSO")
                .set(DBRP::lowers, mark == paid)
                .set(DBRP::amount, rules::in_both(euro(amount)));
            return 0;
        })).ok());
    }
    // Half of the first invoice; it came back.
    static void add_bill(std::int32_t number)
    {
        using namespace DBEF::Document;
        Record<DBEF::Stored> bill;
        bill.set(DBEF::party, customer).set(DBEF::unpaid);
        bill[DBEF::document[0]].set(reference, "1").set(date, march(15));
        bill[DBEF::document[0]].set(DBEF::Document::instalment, rules::in_both(610));
        ASSERT_EQ(add_card(bill), number);
    }
    // Types what a bank has paid for a bill of 610.
    Row& collect(const char* reason)
    {
        begin(DBPN::general, reason);
        Row& row = card().rows()[1];
        EXPECT_EQ(type(row, DBRN::debit_account, bank), 0);
        EXPECT_EQ(type(row, DBRN::credit_account, "11.02.001"), 0);
        type(row, DBRN::debit, euro("610"));
        type(row, DBRN::credit, euro("610"));
        return row;
    }
    // Changes the status in memory and then stores it. A day of 0 means that nothing is settled,
    // which tests use to be allowed to delete money again.
    static void settle_to(DayNumber day)
    {
        company_status().set(SYST::settled_to, day);
        ASSERT_TRUE(ZRTWrite_Systatus(zrt_udp.status).ok());
    }
    using Dec = rules::Dec;
};

// The arguments of transfer are reason, debited account, credited account, item and amount. The
// invoices come to 976 with 176 of VAT and to 366 with 66, so one entry that pays both frees 242.
TEST_F(DueVat, falls_due_with_each_item_that_is_paid_whatever_the_reason)
{
    sold("1", "800");
    sold("2", "300");
    for (const char* reason : {"INCC", "INC"}) {
        JournalEntry both = transfer(reason, bank, customer, "261", "976");
        both.rows.push_back({bank, customer, "262", euro("366"), euro("366")});
        both = written(both);
        EXPECT_EQ(owed_for_march() + ' ' + waiting(1) + ' ' + waiting(2), "242.00 0.00 0.00") << reason;
        // Still two rows: what is posted for the VAT must not pile up in the entry each time it is
        // saved.
        EXPECT_EQ(written(both).rows.size(), 2u);
        EXPECT_EQ(owed_for_march(), "242.00") << "saved again it frees no more";
        JournalEntry copy = both;
        // Number 0 makes the copy a new entry while it keeps the rest of the head, including the
        // VAT noted there. The items are paid already, so it has nothing left to free.
        copy.head.set(DBPN::number, 0);
        copy = written(copy);
        EXPECT_EQ(owed_for_march(), "242.00") << "nor does its copy";
        // The copy pays the same items, so the VAT must pass over to it when the original goes. It
        // waits again after the second deletion, which also leaves the invoices unpaid for the
        // next reason.
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, both.number()), 0);
        EXPECT_EQ(owed_for_march(), "242.00") << "which is the payment now";
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, copy.number()), 0);
        EXPECT_EQ(owed_for_march() + ' ' + waiting(1) + ' ' + waiting(2), "0.00 176.00 66.00");
    }
}

// The total is 256,07 + 56,34 = 312,41, which the three parts add up to exactly. Each frees 18,78,
// and three times 18,78 is 56,34, so no cent is left waiting.
TEST_F(DueVat, falls_due_in_parts_of_which_none_is_lost)
{
    bought("1", "256,07", "22D4");  // 56,34, of which 22,54 can be deducted
    std::vector<JournalEntry> thirds;
    for (const char* part : {"104,14", "104,14", "104,13"})
        thirds.push_back(written(transfer("PAGC", supplier, bank, "261", part)));
    EXPECT_EQ(shown(thirds[0].head[DBPN::vat]), "18.78");
    EXPECT_EQ(waiting(1) + ' ' + balance("24.01.003") + ' ' + owed_for_march(), "0.00 0.00 -22.54");
    // Now 100,00 of the 312,41 is unpaid again, and 56,34 x 100 / 312,41 = 18,03 waits. Of that
    // 40% or 7,21 could be deducted, which leaves 22,54 - 7,21 = 15,33 for March.
    thirds[1].rows[0].debit = thirds[1].rows[0].credit = euro("4,14");
    written(thirds[1]);
    EXPECT_EQ(waiting(1), "18.03");
    EXPECT_EQ(owed_for_march(), "-15.33");
    // With the first part gone too, 204,14 is unpaid: 56,34 x 204,14 / 312,41 = 36,81.
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, thirds[0].number()), 0);
    EXPECT_EQ(waiting(1), "36.81");
    owed_for_march();
}

// At first 550 of 1220 is paid, which frees 220 x 550 / 1220 = 99,18. At 10% the invoice comes to
// 1100 with 100 of VAT, and the same 550 is half of it. The payment is not written again, so the
// correction of the invoice has to work out its share anew.
TEST_F(DueVat, follows_an_invoice_that_is_corrected_after_its_payment)
{
    JournalEntry invoice = sold("1", "1000");
    written(transfer("INCC", bank, customer, "261", "550"));
    EXPECT_EQ(owed_for_march(), "99.18");
    invoice.vat_rows = {line(sales, "1000", "10")};
    written(invoice);
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "50.00 50.00");
}

// At 1000 the invoice comes to 1220 and needs both payments of 610. At 300 it comes to 366, which
// the first covers alone, so the second frees nothing and must lose its document number, then get
// it back when the invoice is 1000 again.
TEST_F(DueVat, is_named_by_those_payments_that_free_some_of_it)
{
    JournalEntry purchase = bought("1", "1000");
    written(transfer("PAGC", supplier, bank, "261", "610"));
    const std::int32_t second = written(transfer("PAGC", supplier, bank, "261", "610")).number();
    for (const auto& [taxable, document] : {std::pair("1000", 1), {"300", 0}, {"1000", 1}}) {
        purchase.vat_rows = {line(purchases, taxable, "22")};
        purchase = written(purchase);
        EXPECT_EQ(record_by_id<DBPN::Stored>(second)[DBPN::deferred_document], document) << taxable;
    }
}

// The sale has 154 of VAT on 854. A note for the whole cancels it without making any due;
// corrected to 200 it takes 44, so that 110 waits and 610 is left to pay.
TEST_F(DueVat, a_credit_note_takes_from_what_still_waits)
{
    sold("1", "700");
    bought("1", "500");
    JournalEntry note = invoice("NCVF", customer, "2", {line(sales, "700", "22")});
    note.open_item = "261";
    note = written(note);
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "0.00 0.00");
    note.vat_rows = {line(sales, "200", "22")};
    written(note);
    written(transfer("INC", bank, customer, "261", "610"));
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "110.00 0.00");
    note = invoice("NCAF", supplier, "3", {line(purchases, "500", "22")});
    // The same item name as the customer's: an item is found by its account together with its
    // name. The purchase was registered second, so its VAT is on deferred document 2.
    note.open_item = "261";
    written(note);
    EXPECT_EQ(waiting(2), "0.00");
}

// In the first two cases 110 + 44 = 154 can be deducted, as 22D4 allows 40%. A note of 100 takes
// 22 under code 22 but 8,80 under 22D4, leaving 132,00 or 145,20. In the others just the 22 of the
// first line counts, since 22I deducts nothing: a note on that line leaves 0, one on the other
// leaves 22.
TEST_F(DueVat, a_credit_note_takes_as_much_as_its_own_lines_deduct)
{
    const struct {
        std::vector<VatRow> bought;
        VatRow credited;
        const char* left;  // to pay
        const char* deducted;
    } cases[] = {
        {{line(purchases, "500", "22"), line(purchases, "500", "22D4")}, line(purchases, "100", "22"), "1098",
            "-132.00"},
        {{line(purchases, "500", "22"), line(purchases, "500", "22D4")}, line(purchases, "100", "22D4"),
            "1098", "-145.20"},
        {{line(purchases, "100", "22"), line(purchases, "1000", "22I")}, line(purchases, "100", "22"), "1220",
            "0.00"},
        {{line(purchases, "100", "22"), line(purchases, "1000", "22I")}, line(purchases, "100", "22I"),
            "1220", "-22.00"},
    };
    for (const auto& c : cases) {
        // The distance from the start of the array is the index of the case, which tells in a
        // failure which one it was.
        SCOPED_TRACE(&c - cases);
        std::vector<JournalEntry> entries {written(invoice("FAC", supplier, "1", c.bought))};
        JournalEntry note = invoice("NCAF", supplier, "2", {c.credited});
        note.open_item = "261";
        entries.push_back(written(note));
        EXPECT_EQ(owed_for_march(), "0.00") << "nothing is paid yet";
        entries.push_back(written(transfer("PAGC", supplier, bank, "261", c.left)));
        EXPECT_EQ(owed_for_march(), c.deducted);
        // The payment goes first, then the note, then the invoice, so no entry is deleted while a
        // later one still refers to it. The next case can then use document 1 again.
        for (; !entries.empty(); entries.pop_back())
            ASSERT_TRUE(ZRTDeleteArc(DBPN::code, entries.back().number()).ok());
    }
}

// Of 242 of VAT 22 can be deducted. The note is on the line that deducts nothing, so those 22 must
// survive when the entries leave. Spreading the note over the whole invoice would give less.
TEST_F(DueVat, of_a_purchase_that_leaves_with_its_year_is_as_much_as_its_credit_note_has_left)
{
    const JournalEntry purchase = written(
        invoice("FAC", supplier, "1", {line(purchases, "100", "22"), line(purchases, "1000", "22I")}));
    JournalEntry note = invoice("NCAF", supplier, "2", {line(purchases, "100", "22I")});
    note.open_item = "261";
    note = written(note);
    ASSERT_TRUE(
        outlive({{purchase.number(), note.number()}, {march(1), march(31)}}, [] { return true; }).ok());
    EXPECT_EQ(waiting(1), "22.00");
}

// The transfer to 11.02.001 closes the customer's item with a promise, so 198 still waits. The
// money then comes from the bills' account: 549 is half of 1098 and frees 99.
TEST_F(DueVat, a_bill_pays_nothing_until_its_money_comes)
{
    sold("1", "900");
    written(transfer("GIRE", "11.02.001", customer, "261", "1098"));
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "0.00 198.00");
    JournalEntry money = transfer("INCC", bank, "11.02.001", "", "549");
    // The row names no item here, so the head has to say which deferred document is meant and how
    // much of its VAT falls due.
    money.head.set(DBPN::deferred_document, 1).set(DBPN::vat, 99);
    money = written(money);
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "99.00 99.00");
    // Types more than the invoice has. The stored head shows the limit of 198, since otherwise the
    // amount waiting would fall below zero.
    money.head.set(DBPN::vat, 300);
    EXPECT_EQ(shown(written(money).head[DBPN::vat]), "198.00") << "never more than there is";
}

// What counts is whether the bank's account takes part. A refund from the bank makes 110 wait
// again, while a bill that goes to 11.02.001 and comes back leaves both figures as they were.
TEST_F(DueVat, money_that_goes_back_takes_its_vat_along_and_a_returned_bill_none)
{
    sold("1", "1000");
    written(transfer("INCC", bank, customer, "261", "610"));
    written(transfer("INSO", customer, bank, "261", "610"));
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "0.00 220.00");
    written(transfer("INCC", bank, customer, "261", "610"));
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "110.00 110.00");
    written(transfer("GIRE", "11.02.001", customer, "261", "610"));
    written(transfer("INSO", customer, "11.02.001", "261", "610"));
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "110.00 110.00");
    // This brings the money received to 1310 on an invoice of 1220. The 90 that go back are just
    // the excess, so all 220 stay due.
    written(transfer("INCC", bank, customer, "261", "700"));
    written(transfer("INSO", customer, bank, "261", "90"));
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "220.00 0.00") << "he had paid too much";
}

// The mark closes the item and the later entry brings the money for it. The entry has to take the
// place of the mark on the item, or the balance would fall to -1220, but it still has to free the
// VAT, which no mark does.
TEST_F(DueVat, comes_and_goes_with_the_money_of_a_bill_that_came_back)
{
    sold("1", "1000");
    written(transfer("GIRE", "11.02.001", customer, "261", "1220"));
    add_bill(1);
    mark_bill(unpaid, "1220");
    EXPECT_EQ(item_balance(customer, "261"), "1220.00");
    mark_bill(paid, "1220");
    EXPECT_EQ(item_balance(customer, "261") + ' ' + waiting(1), "0.00 220.00") << "no money has come yet";

    begin(DBPN::general, "INC");
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::credit_account, customer), 0);
    EXPECT_EQ(row[DBRN::open_item] + ' ' + shown(row[DBRN::credit]), "261 1220.00") << "as proposed";
    const std::int32_t money = save();
    EXPECT_EQ(item_balance(customer, "261") + ' ' + waiting(1), "0.00 0.00");
    EXPECT_EQ(owed_for_march(), "220.00");
    ASSERT_TRUE(sheet.card.show(money).ok() && sheet.card.edit().ok());
    // Saving the entry again with nothing but a new description must find it still tied to the
    // mark, and so move neither the item nor the VAT a second time.
    card().rows()[1].set(DBRN::description, "Bonifico");
    EXPECT_EQ(save(), money);
    EXPECT_EQ(item_balance(customer, "261") + ' ' + waiting(1), "0.00 0.00");
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, money), 0);
    EXPECT_EQ(item_balance(customer, "261") + ' ' + waiting(1), "0.00 220.00") << "the mark stays";
}

// The returned bill raises the item just as long as the transfer that had lowered it is there.
// Without the transfer 1220 is owed; counting the mark as well would make 1830.
TEST_F(DueVat, a_bill_that_came_back_opens_nothing_once_its_transfer_is_deleted)
{
    sold("1", "1000");
    const JournalEntry bills = transfer("GIRE", "11.02.001", customer, "261", "1220");
    JournalEntry stored = written(bills);
    mark_bill(unpaid, "610");
    stored.rows[0].description = "Effetti";
    stored = written(stored);
    EXPECT_EQ(item_balance(customer, "261"), "610.00") << "a correction leaves it open";
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, written(transfer("INC", bank, customer, "261", "100")).number()), 0);
    EXPECT_EQ(item_balance(customer, "261"), "610.00") << "so does another payment that goes";
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, stored.number()), 0);
    EXPECT_EQ(item_balance(customer, "261") + ' ' + waiting(1), "1220.00 220.00");

    // The constant entry has no number, so it is stored as a new transfer. One bill is marked
    // unpaid and then paid, and when the transfer goes the paid mark still lowers the item: 1220 -
    // 610 = 610.
    stored = written(bills);
    mark_bill(unpaid, "610");
    mark_bill(paid, "610");
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, stored.number()), 0);
    EXPECT_EQ(item_balance(customer, "261"), "610.00") << "what was paid stays paid";
}

// In any order: the transfer of both bills comes and goes, each of them comes back and is paid after all, and
// other money comes and goes.
TEST_F(DueVat, a_bill_that_came_back_is_owed_as_long_as_its_transfer_is_there)
{
    sold("1", "1000");
    for (const std::int32_t number : {1, 2})
        add_bill(number);
    // The fixed seed gives the same sequence on each run, so a step that fails can be reached
    // again.
    std::mt19937 dice {7};
    std::optional<JournalEntry> transferred;
    std::vector<JournalEntry> money;
    std::set<std::int32_t> returned;
    std::set<std::int32_t> paid_after_all;
    const auto remove
        = [](const JournalEntry& entry) { EXPECT_TRUE(ZRTDeleteArc(DBPN::code, entry.number()).ok()); };
    // Stops after the first step that fails, since the balances after it would differ as a result
    // and hide the cause.
    for (int step = 0; step < 200 && !HasFailure(); ++step) {
        const std::int32_t bill = 1 + static_cast<std::int32_t>(dice() % 2);
        switch (dice() % 6) {
        case 0:
            // The exchange empties the optional and hands over the old entry in one go, so the
            // test's own picture agrees with the store after the deletion.
            if (transferred)
                remove(*std::exchange(transferred, {}));
            else
                transferred = written(transfer("GIRE", "11.02.001", customer, "261", "1220"));
            break;
        case 1:
            money.push_back(written(transfer("INC", bank, customer, "261", "7")));
            break;
        case 2:
            if (!money.empty())
                remove(money.back()), money.pop_back();
            break;
        case 3:
            for (JournalEntry* entry :
                {transferred ? &*transferred : nullptr, money.empty() ? nullptr : &money[0]})
                if (entry) {
                    // Days 16 to 25 are possible. None is later than the marks of the 25th, so
                    // moving an entry doesn't turn it into money that came after the return, which
                    // would change the expected balance.
                    entry->head.set(DBPN::date, march(16 + static_cast<int>(dice() % 10)));
                    *entry = written(*entry);
                }
            break;
        case 4:
            // Inserting into the set makes sure that a bill is marked once. The set is not emptied
            // when the transfer goes, as the mark stays on the card and counts again with the next
            // transfer.
            if (transferred && returned.insert(bill).second)
                mark_bill(unpaid, "610", bill);
            break;
        default:
            if (transferred && returned.contains(bill) && dice() % 3 == 0
                && paid_after_all.insert(bill).second)
                mark_bill(paid, "610", bill);
        }
        // While the transfer is there, the bills that didn't come back count as paid; those paid
        // after their return count either way. With the transfer, one bill returned and none paid
        // after all, that is 1 bill and 610 owed. The subtraction is unsigned but can't wrap, as
        // at most two bills are in the set.
        const auto bills = static_cast<int>(transferred ? 2 - returned.size() : 0)
            + static_cast<int>(paid_after_all.size());
        EXPECT_EQ(item_balance(customer, "261"),
            shown(Dec(1220 - 610 * bills - 7 * static_cast<int>(money.size()))))
            << step;
    }
    EXPECT_EQ(returned.size() + paid_after_all.size(), 3u) << "all has happened";
}

// The mark reopens a bill only as far as payments had closed it. With nothing paid 1220 is owed,
// not 1830; with 600 paid it is 620, which already includes the bill; with 1220 paid it is the 610
// of the bill.
TEST_F(DueVat, a_bill_that_came_back_is_owed_also_when_the_money_before_it_is_typed_again)
{
    sold("1", "1000");
    add_bill(1);
    const JournalEntry money = transfer("INC", bank, customer, "261", "1220");
    JournalEntry stored = written(money);
    mark_bill(unpaid, "610", 1);
    const auto owed = [] { return item_balance(customer, "261"); };
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, stored.number()).ok());
    EXPECT_EQ(owed(), "1220.00");
    stored = written(money);
    EXPECT_EQ(owed(), "610.00");
    for (const auto& [amount, left] : {std::pair("600", "620.00"), std::pair("1220", "610.00")}) {
        stored.rows[0].debit = stored.rows[0].credit = euro(amount);
        stored = written(stored);
        EXPECT_EQ(owed(), left);
    }
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, stored.number()).ok());
    // The 28th is after the mark of the 25th, so this money also pays for the bill that came back.
    // Moved to the 20th it is the money before the return again, and 610 is open.
    stored = written(dated(money, 28, 3));
    EXPECT_EQ(owed(), "0.00") << "since then he has paid all";
    written(dated(stored, 20, 3));
    EXPECT_EQ(owed(), "610.00") << "or it was the wrong day";
}

// The mark and the typed entry tell of the same return. Without the transfer the entry alone
// counts: 1220 + 610 = 1830. Once the transfer is back, 1830 - 1220 = 610 is owed; if both returns
// counted, it would be 1220.
TEST_F(DueVat, a_bill_whose_return_was_entered_without_its_transfer_is_owed_once)
{
    sold("1", "1000");
    add_bill(1);
    const JournalEntry bills = transfer("GIRE", "11.02.001", customer, "261", "1220");
    const JournalEntry stored = written(bills);
    mark_bill(unpaid, "610", 1);
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, stored.number()).ok());
    begin(DBPN::general, "INSO");
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::debit_account, customer), 0);
    row.set(DBRN::open_item, "261");
    EXPECT_EQ(type(row, DBRN::debit, euro("610")), 0);
    const std::int32_t returned = save();
    EXPECT_EQ(item_balance(customer, "261"), "1830.00") << "as on his account";
    written(bills);
    EXPECT_EQ(item_balance(customer, "261"), "610.00");
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, returned).ok());
    EXPECT_EQ(item_balance(customer, "261"), "610.00") << "the mark stays";
}

// The mark has already opened the item when the bank's entry arrives, so the entry leaves the
// balance at 1220. It still has to take back the 220 of VAT that the collected bill had made due.
TEST_F(DueVat, goes_back_when_the_bank_takes_the_money_of_a_bill_back)
{
    sold("1", "1000");
    written(transfer("GIRE", "11.02.001", customer, "261", "1220"));
    JournalEntry money = transfer("INCC", bank, "11.02.001", "", "1220");
    money.head.set(DBPN::deferred_document, 1).set(DBPN::vat, 220);
    written(money);
    // Opens the item for 1220. The card then proposes the rest of the entry from the customer's
    // account, which is why no amount is typed before saving.
    mark_bill(unpaid, "1220");
    begin(DBPN::general, "INSO");
    EXPECT_EQ(type(DBPN::date, march(26)), 0);
    EXPECT_EQ(type(card().rows()[1], DBRN::debit_account, customer), 0);
    ASSERT_GT(save(), 0);
    EXPECT_EQ(item_balance(customer, "261") + ' ' + waiting(1), "1220.00 220.00") << "it is opened once";
    EXPECT_EQ(owed_for_march(), "0.00");
}

// One bill is marked, two are entered as returned. The first entry belongs to the mark and leaves
// 610 owed, the second is another bill and makes it 1220. Unlinking after the first must not make
// the second look like the one that the mark stands for.
TEST_F(DueVat, the_next_bill_that_comes_back_opens_its_item_also_after_the_journal_was_printed)
{
    sold("1", "1000");
    written(transfer("GIRE", "11.02.001", customer, "261", "1220"));
    mark_bill(unpaid, "610");
    for (const char* owed : {"610.00", "1220.00"}) {
        begin(DBPN::general, "INSO");
        Row& row = card().rows()[1];
        EXPECT_EQ(type(row, DBRN::debit_account, customer), 0);
        row.set(DBRN::open_item, "261");
        EXPECT_EQ(type(row, DBRN::debit, euro("610")), 0);
        ASSERT_GT(save(), 0);
        EXPECT_EQ(item_balance(customer, "261"), owed);
        ASSERT_GT(unlink_open_items({march(1), march(31)}), 0);
    }
}

TEST_F(DueVat, the_money_of_a_bill_that_an_earlier_version_marked_moves_its_item_once)
{
    sold("1", "1000");
    written(transfer("GIRE", "11.02.001", customer, "261", "1220"));
    // Bill 0 leaves nothing but the document "7" on the mark. The entry of the return must still
    // be recognised as the same event, on saving, on correction and on deletion, so the balance is
    // 1220 throughout.
    mark_bill(unpaid, "1220", 0);
    begin(DBPN::general, "INSO");
    EXPECT_EQ(type(DBPN::date, march(26)), 0);
    EXPECT_EQ(type(card().rows()[1], DBRN::debit_account, customer), 0);
    const std::int32_t money = save();
    ASSERT_GT(money, 0);
    EXPECT_EQ(item_balance(customer, "261"), "1220.00");
    ASSERT_TRUE(sheet.card.show(money).ok() && sheet.card.edit().ok());
    card().rows()[1].set(DBRN::description, "Insoluto");
    EXPECT_EQ(save(), money);
    EXPECT_EQ(item_balance(customer, "261"), "1220.00");
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, money), 0);
    EXPECT_EQ(item_balance(customer, "261"), "1220.00") << "the mark stays";
}

// Another customer's invoice may have the same number by now.
TEST_F(DueVat, stays_with_the_invoice_whose_bill_was_collected)
{
    sold("1", "1000");
    written(transfer("GIRE", "11.02.001", customer, "261", "1220"));
    const std::int32_t money = written(transfer("INCC", bank, "11.02.001", "261", "1220")).number();
    written(invoice("FVC", "C00003", "1", {line(sales, "500", "22")}));
    ASSERT_TRUE(sheet.card.show(money).ok() && sheet.card.edit().ok());
    card().rows()[1].set(DBRN::description, "Accredito");
    EXPECT_EQ(type(card().rows()[1], DBRN::open_item, "261"), 0) << "typed again";
    EXPECT_EQ(shown(card()[DBPN::vat]), "220.00");
    EXPECT_EQ(save(), money);
    EXPECT_EQ(waiting(1) + ' ' + waiting(2), "0.00 110.00");

    // Now three customers have an item "261". A new entry has nothing stored that would tell which
    // of them is meant, so the name alone is refused and none is picked.
    written(invoice("FVC", "C00001", "1", {line(sales, "500", "22")}));
    begin(DBPN::general, "INCC");
    EXPECT_EQ(type(card().rows()[1], DBRN::debit_account, bank), 0);
    EXPECT_EQ(type(card().rows()[1], DBRN::credit_account, "11.02.001"), 0);
    EXPECT_EQ(type(card().rows()[1], DBRN::open_item, "261"), refusal::invoice_of_bill_unclear);
}

// The bank takes 1225, the bill and 5 of costs. The mark covers 1220, so the entry may raise the
// item by just the 5. Deleting it takes those 5 away again and leaves the mark's 1220.
TEST_F(DueVat, a_bill_that_comes_back_with_the_banks_costs_opens_its_item_once)
{
    sold("1", "1000");
    written(transfer("GIRE", "11.02.001", customer, "261", "1220"));
    mark_bill(unpaid, "1220");
    begin(DBPN::general, "INSO");
    EXPECT_EQ(type(DBPN::date, march(26)), 0);
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::debit_account, customer), 0);
    type(row, DBRN::debit, euro("1225"));
    type(row, DBRN::credit, euro("1225"));
    const std::int32_t money = save();
    EXPECT_EQ(item_balance(customer, "261"), "1225.00");
    ASSERT_TRUE(sheet.card.show(money).ok() && sheet.card.edit().ok());
    card().rows()[1].set(DBRN::description, "Insoluto");
    EXPECT_EQ(save(), money);
    EXPECT_EQ(item_balance(customer, "261"), "1225.00");
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, money), 0);
    EXPECT_EQ(item_balance(customer, "261"), "1220.00");
}

// The second had freed nothing.
TEST_F(DueVat, stays_due_by_the_other_when_one_of_two_entries_with_the_same_money_goes)
{
    sold("1", "1000");
    sold("2", "300");
    written(transfer("GIRE", "11.02.001", customer, "261", "1220"));
    for (const bool is_in_head : {false, true}) {
        SCOPED_TRACE(is_in_head);
        JournalEntry money = transfer("INCC", bank, "11.02.001", is_in_head ? "" : "261", "1220");
        if (is_in_head)
            money.head.set(DBPN::deferred_document, 1).set(DBPN::vat, 220);
        JournalEntry first = written(money);
        const JournalEntry second = written(money);
        EXPECT_EQ(owed_for_march(), "220.00");
        // Moves the first entry to the invoice of 366 with 66 of VAT. The second must now free the
        // 220 that the first had held: 220 + 66 = 286.
        if (is_in_head)
            first.head.set(DBPN::deferred_document, 2).set(DBPN::vat, 66);
        else
            first.rows[0].open_item = "262";
        first = written(first);
        EXPECT_EQ(owed_for_march() + ' ' + waiting(1) + ' ' + waiting(2), "286.00 0.00 0.00");
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, first.number()), 0);
        // Stored again, this one comes after the second and finds nothing to free. When the second
        // is deleted it has to take over the 220, and when it goes too all of it waits.
        first = written(money);
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, second.number()), 0);
        EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "220.00 0.00");
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, first.number()), 0);
        EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "0.00 220.00");
    }
}

// 610 is half of the first invoice and all of the second, each time 110 of VAT, so the head shows
// 220 for the two rows together.
TEST_F(DueVat, falls_due_with_the_bills_that_one_entry_collects)
{
    sold("1", "1000");
    sold("2", "500");
    for (const auto& [item, amount] : {std::pair("261", "1220"), std::pair("262", "610")})
        written(transfer("GIRE", "11.02.001", customer, item, amount));
    begin(DBPN::general, "INCC");
    for (const auto& [item, amount] : {std::pair("261", "610"), std::pair("262", "610")}) {
        // The new card already has an empty row 1, which the first item uses; the second gets a
        // row of its own.
        Row& row = card().rows()[1].blank(DBRN::credit_account) ? card().rows()[1] : card().rows().add();
        EXPECT_EQ(type(row, DBRN::debit_account, bank), 0);
        EXPECT_EQ(type(row, DBRN::credit_account, "11.02.001"), 0);
        // A name that no item has is refused, and the right one can be typed in the same row
        // straight afterwards.
        EXPECT_EQ(type(row, DBRN::open_item, "269"), refusal::no_such_open_item);
        EXPECT_EQ(type(row, DBRN::open_item, item), 0);
        type(row, DBRN::debit, euro(amount));
        type(row, DBRN::credit, euro(amount));
    }
    EXPECT_EQ(shown(card()[DBPN::vat]), "220.00");
    const std::int32_t money = save();
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1) + ' ' + waiting(2), "220.00 110.00 0.00");
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, money), 0);
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1) + ' ' + waiting(2), "0.00 220.00 110.00");
}

// As FV the invoice owes its VAT at once, so the payments free nothing when they are written. The
// correction has to look back at them: 122 in cash and 610 from bills are 732 of 1220, or 132 of
// 220. The transfer of 1098 itself counts for nothing.
TEST_F(DueVat, falls_due_also_when_the_invoice_is_corrected_after_its_money_came)
{
    JournalEntry sale = written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    const JournalEntry cash = written(transfer("INC", bank, customer, "261", "122"));
    written(transfer("GIRE", "11.02.001", customer, "261", "1098"));
    const JournalEntry money = written(transfer("INC", bank, "11.02.001", "261", "610"));
    sale = written(on_cash_basis(sale));
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "132.00 88.00");
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, money.number()), 0);
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "22.00 198.00");
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, cash.number()), 0);
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "0.00 220.00");
}

// The money names neither item nor document, which is enough as long as the invoice isn't on a
// cash basis. When it becomes so, the only bills on the account tell whose money it was, and the
// item is filled in on the stored row.
TEST_F(DueVat, finds_the_money_of_its_bills_though_nobody_had_to_say_whose_it_was)
{
    const JournalEntry sale = written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    written(transfer("GIRE", "11.02.001", customer, "261", "1220"));
    const std::int32_t money = written(transfer("INC", bank, "11.02.001", "", "610")).number();
    written(on_cash_basis(sale));
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "110.00 110.00");
    ASSERT_TRUE(sheet.card.show(money).ok());
    EXPECT_EQ(card().rows()[1][DBRN::open_item], "261");
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, money), 0);
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "0.00 220.00");

    const JournalEntry other = written(invoice("FV", "C00003", "2", {line(sales, "500", "22")}));
    written(transfer("GIRE", "11.02.001", "C00003", "262", "610"));
    ASSERT_TRUE(sheet.card.show(other.number()).ok() && sheet.card.edit().ok());
    EXPECT_EQ(type(DBPN::reason, "FVC"), 0);
    EXPECT_EQ(sheet.card.check(), 0);
    // Written while the invoice's card is open. Bills of 1220 and of 610 are now on the account
    // and this money names neither, so the card can't decide by itself and has to ask.
    written(transfer("INC", bank, "11.02.001", "", "610"));
    EXPECT_EQ(sheet.card.check(), warning::bills_may_be_paid);
}

// The payment frees 110 of the first invoice and 55 of the second. Under FV the first owes its 220
// at once, so the payment keeps 55 and March has 275. Back under FVC the payment gets its 110
// again.
TEST_F(DueVat, of_an_invoice_that_owes_it_at_once_after_all_has_been_freed_by_no_payment)
{
    const std::int32_t sale = sold("1", "1000").number();
    sold("2", "500");
    JournalEntry both = transfer("INCC", bank, customer, "261", "610");
    both.rows.push_back({bank, customer, "262", 305, 305});
    const std::int32_t payment = written(both).number();
    const auto correct_reason = [&](const char* reason) {
        ASSERT_TRUE(sheet.card.show(sale).ok() && sheet.card.edit().ok());
        EXPECT_EQ(type(DBPN::reason, reason), 0);
        EXPECT_EQ(save(), sale);
    };
    const auto vat_of_payment = [&] { return shown(find_record(DBPN::by_number(payment))[DBPN::vat]); };
    correct_reason("FV");
    EXPECT_EQ(owed_for_march() + ' ' + vat_of_payment() + ' ' + waiting(2), "275.00 55.00 55.00");
    correct_reason("FVC");
    EXPECT_EQ(owed_for_march() + ' ' + vat_of_payment() + ' ' + waiting(2), "165.00 165.00 55.00");

    const std::int32_t document = find_record(DBFD::by_entry(sale))[DBFD::number];
    // Makes 11 of the VAT due by hand on 10 March and settles up to the 12th. That part is in a
    // settlement already, so the invoice can't go back to owing everything at once, and the card
    // points at the reason as the wrong field.
    written(dated(collection("INCC", 11, document), 10, 3));
    auto status = record_by_id<SYST::Stored>(1);
    status.set(SYST::settled_to, march(12));
    ASSERT_TRUE(store_record(status).ok());
    ASSERT_TRUE(sheet.card.show(sale).ok() && sheet.card.edit().ok());
    EXPECT_EQ(type(DBPN::reason, "FV"), 0);
    EXPECT_EQ(sheet.card.check(), refusal::already_paid) << "a settlement has some of it";
    EXPECT_EQ(card().wrong_field, DBPN::reason.id);
}

// The settlement of that period can't have it any more.
TEST_F(DueVat, falls_due_with_an_invoice_whose_money_came_in_a_settled_period)
{
    const Period both_months {march(1), Kt2ToDate(2026, 4, 30)};
    const struct {
        const char* reason;
        const char* corrected;
        const char* taxable;
        const char* for_march;
        const char* in_all;
    } cases[] = {
        {"FV", "FVC", "1000", "0.00", "220.00"},
        {"FA", "FAC", "1000", "0.00", "-220.00"},
        {"FAC", "FAC", "900", "0.00", "-220.00"},
    };
    const auto due_in = [](const Period& period) {
        Settlement settlement;
        EXPECT_TRUE(sum_period(period, {}, settlement, Waits::to_the_end).ok());
        return shown(settlement.figures[TBLQ::owed] - settlement.figures[TBLQ::deducted]);
    };
    std::int32_t document = 0;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.reason);
        // The second letter of the corrected reason tells sales from purchases: FVC has a V, FAC
        // an A.
        const bool sells = *c.corrected == 'F' && c.corrected[1] == 'V';
        const std::int32_t number = written(dated(invoice(c.reason, sells ? customer : supplier, "1",
                                                      {line(sells ? sales : purchases, c.taxable, "22")}),
                                                10, 4))
                                        .number();
        const std::int32_t money = written(sells ? transfer("INC", bank, customer, "261", "1220")
                                                 : transfer("PAG", supplier, bank, "261", "1220"))
                                       .number();
        settle_to(march(31));
        ASSERT_TRUE(sheet.card.show(number).ok() && sheet.card.edit().ok());
        EXPECT_EQ(type(DBPN::reason, c.corrected), 0);
        EXPECT_EQ(type(card().rows()[1], DBRN::taxable, euro("1000")), 0);
        EXPECT_EQ(save(), number);
        // The invoice is deleted at the end of each round, but the next one gets the next deferred
        // document number, so the test counts along.
        ++document;
        EXPECT_EQ(owed_for(both_months) + ' ' + waiting(document), std::string(c.in_all) + " 0.00");
        EXPECT_EQ(due_in({march(1), march(31)}), c.for_march);
        ASSERT_TRUE(sheet.card.show(number).ok() && sheet.card.edit().ok());
        // Changes nothing, but makes the card save the invoice once more. The VAT that was moved
        // to April must not be moved or counted again.
        EXPECT_EQ(type(DBPN::document, "1"), 0);
        EXPECT_EQ(save(), number);
        EXPECT_EQ(owed_for(both_months) + ' ' + waiting(document), std::string(c.in_all) + " 0.00")
            << "again";
        // With April open and with April settled. A credit note of 100 in May takes its 22 in May,
        // so the sum up to May is 198 while March and April stay at 220.
        for (const DayNumber settled : {march(31), both_months.to}) {
            settle_to(settled);
            JournalEntry note = dated(invoice(sells ? "NCVF" : "NCAF", sells ? customer : supplier, "2",
                                          {line(sells ? sales : purchases, "100", "22")}),
                10, 5);
            note.open_item = "261";
            const std::int32_t credited = written(note).number();
            EXPECT_EQ(due_in(both_months), c.in_all) << "a later credit note leaves it there";
            EXPECT_EQ(owed_for({march(1), Kt2ToDate(2026, 5, 31)}), sells ? "198.00" : "-198.00");
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, credited), 0);
            EXPECT_EQ(owed_for(both_months), c.in_all);
            const std::int32_t beyond = written(dated(sells ? transfer("INC", bank, customer, "261", "100")
                                                            : transfer("PAG", supplier, bank, "261", "100"),
                                                    10, 5))
                                            .number();
            EXPECT_EQ(due_in(both_months), c.in_all) << "nor does money beyond the total take it";
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, beyond), 0);
        }
        // The payment is in a settled period and has VAT due, so its deletion would be refused.
        // Taking the settlement back makes the removal possible and leaves March open for the next
        // case.
        settle_to(0);
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, money), 0);
        EXPECT_EQ(owed_for(both_months), "0.00") << "without the money";
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, number), 0);
    }
}

TEST_F(DueVat, falls_due_with_its_invoice_for_as_much_as_had_come_in_a_settled_period)
{
    // The last day is found as the day before the next month begins, which spares a table of month
    // lengths. It can't be used for December, as the month is simply raised by one.
    const auto due_in = [](int month) {
        Settlement settlement;
        const DayNumber next = Kt2ToDate(2026, month + 1, 1);
        EXPECT_TRUE(sum_period(
            {Kt2ToDate(2026, month, 1), static_cast<DayNumber>(next - 1)}, {}, settlement, Waits::to_the_end)
                        .ok());
        return shown(settlement.figures[TBLQ::owed] - settlement.figures[TBLQ::deducted]);
    };
    const Period to_june {march(1), Kt2ToDate(2026, 6, 30)};
    JournalEntry sale = written(dated(invoice("FV", customer, "1", {line(sales, "1000", "22")}), 10, 4));
    written(transfer("INC", bank, customer, "261", "610"));
    settle_to(march(31));
    // The 610 came in March, which is settled, so its 110 falls due in April, the month of the
    // invoice. The other half waits for the payment in May.
    sale = written(on_cash_basis(sale));
    EXPECT_EQ(due_in(4) + ' ' + waiting(1), "110.00 110.00");
    written(dated(transfer("INCC", bank, customer, "261", "610"), 15, 5));
    EXPECT_EQ(due_in(4) + ' ' + due_in(5), "110.00 110.00");
    // The invoice now comes to 1464 with 264 of VAT. The 1220 received stands for 220 of it, so
    // April and May keep 110 each and the additional 44 waits.
    sale.vat_rows = {line(sales, "1200", "22")};
    written(sale);
    EXPECT_EQ(due_in(4) + ' ' + due_in(5) + ' ' + waiting(1), "110.00 110.00 44.00");

    settle_to(Kt2ToDate(2026, 5, 31));
    const std::int32_t refund
        = written(dated(transfer("INC", customer, bank, "261", "1220"), 10, 6)).number();
    EXPECT_EQ(due_in(6) + ' ' + owed_for(to_june) + ' ' + waiting(1), "-220.00 0.00 264.00");
    written(dated(transfer("INCC", bank, customer, "261", "1464"), 20, 6));
    EXPECT_EQ(due_in(6) + ' ' + owed_for(to_june) + ' ' + waiting(1), "44.00 264.00 0.00");
    // Without the refund 1220 had been paid already, so of the last payment just the missing 44
    // counts in June.
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, refund), 0);
    EXPECT_EQ(due_in(4) + ' ' + due_in(5) + ' ' + due_in(6), "110.00 110.00 44.00");
}

// The deposit is paid in March, before there is any invoice. Its VAT falls due in April with the
// invoice it is taken off from, whether or not March is settled. Half of 1220 is 610, which makes
// 110 due and leaves 110.
TEST_F(DueVat, of_a_deposit_falls_due_when_its_invoice_is_registered)
{
    const Period to_april {march(1), Kt2ToDate(2026, 4, 30)};
    for (const bool sells : {true, false})
        for (const DayNumber settled : {DayNumber(), march(31)}) {
            SCOPED_TRACE(std::string(sells ? "sale" : "purchase") + (settled ? ", settled" : ""));
            const std::string party = sells ? customer : supplier;
            const std::string half = sells ? "110.00" : "-110.00";
            const std::string whole = sells ? "220.00" : "-220.00";
            const std::int32_t deposit = written(
                sells ? transfer("INC", bank, party, "", "610") : transfer("PAG", party, bank, "", "610"))
                                             .number();
            settle_to(settled);
            const JournalEntry bill = written(dated(
                invoice(sells ? "FVC" : "FAC", party, "1", {line(sells ? sales : purchases, "1000", "22")}),
                10, 4));
            const std::int32_t taken = written(dated(deposit_taken_off(party, "261", "610"), 10, 4)).number();
            const std::int32_t document = find_record(DBFD::by_entry(bill.number()))[DBFD::number];
            EXPECT_EQ(due_in_march() + ' ' + owed_for(to_april) + ' ' + waiting(document),
                "0.00 " + half + " 110.00");
            const std::int32_t rest = written(dated(sells ? transfer("INCC", bank, party, "261", "610")
                                                          : transfer("PAGC", party, bank, "261", "610"),
                                                  20, 4))
                                          .number();
            EXPECT_EQ(owed_for(to_april), whole);
            // Opens the last payment again and changes just the text. The card must show the 110
            // that this payment freed and not the nothing that is left now.
            ASSERT_TRUE(sheet.card.show(rest).ok() && sheet.card.edit().ok());
            EXPECT_EQ(type(card().rows()[1], DBRN::description, "Saldo"), 0);
            EXPECT_EQ(shown(card()[DBPN::vat]), "110.00");
            settle_to(0);
            // The latest goes first, so that the invoice is unpaid before it is deleted itself.
            // The settlement is taken back before that, as it would forbid removing the deposit.
            for (const std::int32_t money : {rest, taken, deposit})
                ASSERT_EQ(ZRTDeleteArc(DBPN::code, money), 0);
            EXPECT_EQ(owed_for(to_april), "0.00");
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, bill.number()), 0);
        }
}

// The person has typed 50 of the 220, so 170 waits. After the settlement a change to 70 would
// alter March, so writing is refused and the stored amounts stay as they were.
TEST_F(DueVat, that_a_person_types_for_a_settled_period_is_refused)
{
    written(dated(on_cash_basis(invoice("FV", customer, "1", {line(sales, "1000", "22")})), 10, 4));
    JournalEntry by_hand = written(collection("INCC", 50));
    EXPECT_EQ(waiting(1), "170.00");
    settle_to(march(31));
    by_hand.head.set(DBPN::vat, 70);
    EXPECT_EQ(write_entry(by_hand), refusal::vat_settled);
    EXPECT_EQ(waiting(1), "170.00");
}

// The payment is of March, but its 110 was put into April because March was settled. Once April is
// settled too, the payment has to stay: deleting it, moving it to May and entering a refund in
// March are all refused.
TEST_F(DueVat, keeps_the_money_that_has_come_in_a_settled_period)
{
    const DayNumber end_of_april = Kt2ToDate(2026, 4, 30);
    const JournalEntry sale
        = written(dated(invoice("FV", customer, "1", {line(sales, "1000", "22")}), 10, 4));
    JournalEntry money = written(transfer("INC", bank, customer, "261", "610"));
    settle_to(march(31));
    written(on_cash_basis(sale));
    settle_to(end_of_april);
    const auto expect_unchanged = [&](const char* what) {
        EXPECT_EQ(owed_for({march(1), end_of_april}) + ' ' + waiting(1), "110.00 110.00") << what;
    };
    EXPECT_EQ(ZRTDeleteArc(DBPN::code, money.number()), refusal::vat_settled);
    expect_unchanged("deleted");
    JournalEntry later = dated(money, 10, 5);
    EXPECT_EQ(write_entry(later), refusal::vat_settled);
    expect_unchanged("of another month");
    JournalEntry refund = transfer("RIMC", customer, bank, "261", "610");
    EXPECT_EQ(write_entry(refund), refusal::vat_settled);
    expect_unchanged("it had gone back");
    // A change of text moves no VAT, so it is allowed even in a settled period.
    money.rows[0].description = "Corretto";
    written(money);
    expect_unchanged("another word");
    // In May, which is still open, the refund is accepted. It takes the 110 back there, so the sum
    // up to May is 0 and all 220 waits again.
    written(dated(refund, 10, 5));
    EXPECT_EQ(owed_for({march(1), Kt2ToDate(2026, 5, 31)}) + ' ' + waiting(1), "0.00 220.00");
}

// First 88 of 220 can be deducted, and all is paid. With the second line the invoice has 440 of
// VAT, of which 88 + 220 = 308 can be deducted, on a total of 2440. The 1220 paid is half of that:
// 154 is deducted and 220 waits.
TEST_F(DueVat, of_a_purchase_whose_rates_change_is_deducted_as_the_ledger_has_it)
{
    JournalEntry purchase
        = written(dated(invoice("FAC", supplier, "1", {line(purchases, "1000", "22D4")}), 10, 4));
    written(transfer("PAGC", supplier, bank, "261", "1220"));
    settle_to(march(31));
    purchase.vat_rows.push_back(line(purchases, "1000", "22"));
    written(purchase);
    EXPECT_EQ(owed_for({march(1), Kt2ToDate(2026, 4, 30)}) + ' ' + waiting(1), "-154.00 220.00");
}

// The way back couldn't find it again.
TEST_F(DueVat, that_a_person_has_made_due_by_hand_keeps_the_reason_of_the_invoice)
{
    const std::int32_t sale = sold("1", "1000").number();
    const std::int32_t payment = written(collection("INCC", 50)).number();
    const auto check_as = [&](const char* reason) {
        EXPECT_TRUE(sheet.card.show(sale).ok() && sheet.card.edit().ok());
        EXPECT_EQ(type(DBPN::reason, reason), 0);
        return sheet.card.check();
    };
    EXPECT_EQ(check_as("FV"), refusal::already_paid);
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, payment), 0);
    EXPECT_EQ(check_as("FV"), 0);
}

// Makes a second credit note reason that differs in its VAT handling. The note of 200 takes 44
// from the 220 under both, and switching to and fro must not take them twice or give them back.
TEST_F(DueVat, of_a_credit_note_is_the_same_under_a_reason_that_collects_it)
{
    Record<TBCC::Stored> collecting(find_record(TBCC::by_code("NCVF")));
    collecting.set(TBCC::CACD, "NCVX").set(TBCC::vat_handling, lcai::cash_basis_collection);
    ASSERT_TRUE(store_record(collecting, 0).ok());
    sold("1", "1000");
    JournalEntry note = invoice("NCVF", customer, "2", {line(sales, "200", "22")});
    note.open_item = "261";
    const std::int32_t number = written(note).number();
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "0.00 176.00");
    for (const char* reason : {"NCVX", "NCVF"}) {
        ASSERT_TRUE(sheet.card.show(number).ok() && sheet.card.edit().ok());
        EXPECT_EQ(type(DBPN::reason, reason), 0);
        EXPECT_EQ(save(), number);
        EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "0.00 176.00") << reason;
    }
}

// Bills for 610 were transferred, but the entry brings 810 from the bills' account in two rows
// without an item. Just the 610 may be taken for this invoice; the whole 810 would wrongly make
// 146,07 due.
TEST_F(DueVat, takes_of_an_entry_only_the_money_of_its_own_bills)
{
    const JournalEntry sale = written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    written(transfer("GIRE", "11.02.001", customer, "261", "610"));
    JournalEntry money = transfer("INC", bank, "11.02.001", "", "610");
    money.rows.push_back({bank, "11.02.001", {}, 200, 200});
    written(money);
    written(on_cash_basis(sale));
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "110.00 110.00");
}

TEST_F(DueVat, a_payment_shows_what_it_has_made_due_whatever_came_later)
{
    const auto on = [](int day, JournalEntry entry) {
        entry.head.set(DBPN::date, march(day)).set(DBPN::document_date, march(day));
        return written(entry).number();
    };
    sold("1", "1000");
    const std::int32_t first = on(18, transfer("INCC", bank, customer, "261", "610"));
    JournalEntry note = invoice("NCVF", customer, "2", {line(sales, "200", "10")});
    note.open_item = "261";
    on(22, note);
    const std::int32_t second = on(25, transfer("INCC", bank, customer, "261", "200"));
    // After the first payment and the note, 1220 - 610 - 220 = 390 is left to pay and 220 - 110 -
    // 20 = 90 of VAT waits. The second payment frees 90 x 200 / 390 = 46,15. The first must still
    // show its 110, although the note came later.
    for (const auto& [entry, vat] : {std::pair(first, "110.00"), std::pair(second, "46.15")}) {
        ASSERT_TRUE(sheet.card.show(entry).ok() && sheet.card.edit().ok());
        EXPECT_EQ(shown(card()[DBPN::vat]), vat);
        EXPECT_EQ(type(card().rows()[1], DBRN::open_item, "261"), 0) << "typed again";
        EXPECT_EQ(shown(card()[DBPN::vat]), vat);
    }
}

// On the 28th the payment comes after the one of 1000. That leaves 220 of the 1220 to pay, and 220
// x 220 / 1220 = 39,67. The card has to count the entries as they'd follow one another on the new
// day, with itself taken out of its old place.
TEST_F(DueVat, is_shown_for_the_day_that_a_payment_is_moved_to)
{
    sold("1", "1000");
    const std::int32_t first = written(transfer("INCC", bank, customer, "261", "610")).number();
    written(dated(transfer("INCC", bank, customer, "261", "1000"), 25, 3));
    ASSERT_TRUE(sheet.card.show(first).ok() && sheet.card.edit().ok());
    EXPECT_EQ(type(DBPN::date, march(28)), 0);
    EXPECT_EQ(shown(card()[DBPN::vat]), "39.67") << "what the other leaves";
    // The callback answers yes to each question that the check asks, so the save after it isn't
    // held up by a warning.
    EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), 0);
    ASSERT_EQ(sheet.card.save(), first);
    EXPECT_EQ(shown(find_record(DBPN::by_number(first))[DBPN::vat]), "39.67");
}

// That money frees none by itself: it has come before the invoice, or when all was due.
TEST_F(DueVat, is_shown_for_what_the_money_of_a_bill_leaves_to_a_payment)
{
    sold("1", "1000");
    written(transfer("GIRE", "11.02.001", customer, "261", "610"));
    for (const int day : {10, 25}) {
        SCOPED_TRACE(day);
        const std::int32_t payment = written(transfer("INCC", bank, customer, "261", "1220")).number();
        const std::int32_t of_bill
            = written(dated(transfer("INCC", bank, "11.02.001", "261", "610"), day, 3)).number();
        ASSERT_TRUE(sheet.card.show(payment).ok() && sheet.card.edit().ok());
        EXPECT_EQ(type(DBPN::date, march(28)), 0);
        EXPECT_EQ(shown(card()[DBPN::vat]), "110.00");
        EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), 0);
        ASSERT_EQ(sheet.card.save(), payment);
        EXPECT_EQ(shown(find_record(DBPN::by_number(payment))[DBPN::vat]), "110.00");
        for (const std::int32_t money : {payment, of_bill})
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, money), 0);
    }
}

// The original shows the 110 that it has freed. The copy is a new entry on a day when both halves
// are paid, so it must be worked out anew and not inherit that amount.
TEST_F(DueVat, that_is_paid_is_not_shown_by_the_copy_of_an_earlier_payment)
{
    sold("1", "1000");
    const std::int32_t first = written(transfer("INCC", bank, customer, "261", "610")).number();
    written(dated(transfer("INCC", bank, customer, "261", "610"), 25, 3));
    ASSERT_TRUE(sheet.card.show(first).ok());
    EXPECT_EQ(shown(card()[DBPN::vat]), "110.00");
    sheet.card.start_copy();
    EXPECT_EQ(type(DBPN::date, march(25)), 0);
    EXPECT_EQ(shown(card()[DBPN::vat]), "0.00");
}

// Typing works out proposals from the store, and this must not wait for a transaction that another
// session has open. Both ways to get at the VAT are tried: by the item of the row and by the
// document in the head.
TEST_F(DueVat, that_is_paid_lets_nobody_wait_who_types_while_a_colleague_writes)
{
    sold("1", "1000");
    for (const bool names_document : {false, true}) {
        std::promise<void> writes, is_typed;
        // Must run on a thread of its own: a deferred task would not start before get(), and the
        // wait for its first signal would last forever.
        auto colleague = std::async(std::launch::async, [&] {
            EXPECT_GT(ZRTInternalLogin(0), 0);
            const Transaction job;
            writes.set_value();
            // If typing did wait for the transaction, neither side could go on. The limit of 20
            // seconds ends that as a failed expectation, and the transaction is given up when the
            // function returns.
            EXPECT_EQ(is_typed.get_future().wait_for(std::chrono::seconds(20)), std::future_status::ready);
        });
        writes.get_future().wait();
        if (names_document) {
            collect("INCC");
            EXPECT_EQ(type(DBPN::deferred_document, 1), 0);
        } else {
            begin(DBPN::general, "INCC");
            Row& row = card().rows()[1];
            EXPECT_EQ(type(row, DBRN::debit_account, bank), 0);
            EXPECT_EQ(type(row, DBRN::credit_account, customer), 0);
            EXPECT_EQ(type(row, DBRN::open_item, "261"), 0);
            type(row, DBRN::debit, euro("610"));
            type(row, DBRN::credit, euro("610"));
        }
        is_typed.set_value();
        // Waits until the colleague's transaction is over, since saving has to write and so can't
        // be done beside it.
        colleague.get();
        const std::int32_t number = sheet.card.check_and_save([](std::int32_t) { return true; }).code;
        EXPECT_EQ(shown(find_record(DBPN::by_number(number))[DBPN::vat]), "110.00") << names_document;
    }
}

// The note has taken 24 more than was left to pay.
TEST_F(DueVat, money_that_goes_back_after_a_credit_note_takes_the_vat_along_that_is_shown)
{
    const auto on = [](int day, JournalEntry entry) {
        entry.head.set(DBPN::date, march(day)).set(DBPN::document_date, march(day));
        return written(entry).number();
    };
    sold("1", "1000");
    // 1000 of 1220 is paid, so 220 is left, and the note comes to 244. A refund of 24 returns just
    // that excess and no VAT. A refund of 124 goes 100 further and takes 220 x 100 / 1220 = 18,03
    // back.
    on(18, transfer("INCC", bank, customer, "261", "1000"));
    JournalEntry note = invoice("NCVF", customer, "2", {line(sales, "200", "22")});
    note.open_item = "261";
    on(22, note);
    // Tried without a settlement and with one up to the day of the note. The refund is of the
    // 25th, so it is in the open period both times and has to show the same.
    for (const int settled_to : {0, 22})
        for (const auto& [money, vat] : {std::pair("24", "0.00"), std::pair("124", "-18.03")}) {
            SCOPED_TRACE(testing::Message() << settled_to << ' ' << money);
            company_status().set(SYST::settled_to, settled_to != 0 ? march(settled_to) : DayNumber {0});
            ASSERT_TRUE(ZRTWrite_Systatus(zrt_udp.status).ok());
            const std::int32_t refund = on(25, transfer("INCC", customer, bank, "261", money));
            ASSERT_TRUE(sheet.card.show(refund).ok() && sheet.card.edit().ok());
            EXPECT_EQ(shown(card()[DBPN::vat]), vat);
            EXPECT_EQ(type(card().rows()[1], DBRN::open_item, "261"), 0) << "typed again";
            EXPECT_EQ(shown(card()[DBPN::vat]), vat);
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, refund), 0);
        }
}

// The bills were transferred under INC, not GIRE. It's the accounts of the entry that tell a
// promise from money: the 1220 on 11.02.001 frees nothing, the 610 that reach the bank free 110.
TEST_F(DueVat, falls_due_also_when_its_bills_were_carried_over_under_another_reason)
{
    JournalEntry sale = written(invoice("FV", customer, "1", {line(sales, "1000", "22")}));
    written(transfer("INC", "11.02.001", customer, "261", "1220"));
    const JournalEntry money = written(transfer("INC", bank, "11.02.001", "261", "610"));
    sale = written(on_cash_basis(sale));
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "110.00 110.00");
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, money.number()), 0);
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "0.00 220.00");
}

// The stored entry is not asked about, because it's the one that paid the bills. Its copy still
// names item 261, where none waits any more. Pointed to 262 it brings the 610 of the other
// invoice: 220 + 110 = 330.
TEST_F(DueVat, copied_money_of_bills_that_are_paid_is_asked_about)
{
    sold("1", "1000");
    written(transfer("GIRE", "11.02.001", customer, "261", "1220"));
    const std::int32_t money = written(transfer("INCC", bank, "11.02.001", "261", "1220")).number();
    written(invoice("FVC", "C00001", "2", {line(sales, "500", "22")}));
    written(transfer("GIRE", "11.02.001", "C00001", "262", "610"));
    ASSERT_TRUE(sheet.card.show(money).ok());
    EXPECT_EQ(sheet.card.check(), 0) << "the stored one";
    sheet.card.start_copy();
    EXPECT_EQ(type(DBPN::date, march(25)), 0);
    Row& row = card().rows()[1];
    type(row, DBRN::debit, euro("610"));
    type(row, DBRN::credit, euro("610"));
    EXPECT_EQ(sheet.card.check(), warning::bills_already_paid);
    EXPECT_EQ(type(row, DBRN::open_item, "262"), 0);
    ASSERT_GT(save(), 0);
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1) + ' ' + waiting(2), "330.00 0.00 0.00");
}

// The question is worth asking just while bills of a cash-basis invoice wait for money. Those of
// the second customer are under FV, whose VAT is due anyway, so once the first customer's bills
// came back there is nothing to ask.
TEST_F(DueVat, only_bills_that_are_still_to_be_paid_are_asked_about)
{
    sold("1", "1000");
    written(transfer("GIRE", "11.02.001", customer, "261", "1220"));
    written(invoice("FV", "C00003", "2", {line(sales, "500", "22")}));
    written(transfer("GIRE", "11.02.001", "C00003", "262", "610"));
    const auto asked = [&](const char* reason) { return collect(reason), sheet.card.check(); };
    EXPECT_EQ(asked("INC"), warning::bills_of_nobody);
    EXPECT_EQ(asked("GIRO"), warning::bills_under_other_reason);
    // The return is shown in two ways, by an entry and then, after its deletion, by a mark on the
    // card. Both have to take the bills off the list of those still to be paid.
    const std::int32_t returned = written(transfer("INSO", customer, "11.02.001", "261", "1220")).number();
    EXPECT_EQ(asked("INC"), 0) << "it came back";
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, returned), 0);
    mark_bill(unpaid, "1220");
    EXPECT_EQ(asked("INC"), 0) << "as its card says, too";
}

TEST_F(DueVat, a_transfer_whose_bills_came_back_is_corrected_without_a_question)
{
    sold("1", "1000");
    const std::int32_t bills = written(transfer("GIRE", "11.02.001", customer, "261", "1220")).number();
    for (const std::int32_t number : {1, 2}) {
        add_bill(number);
        mark_bill(unpaid, "610", number);
    }
    written(transfer("INC", bank, customer, "261", "1220"));
    // Both bills came back and the customer paid the 1220 afterwards. Halving the transfer and
    // restoring it must leave the item at 0, so the returns may open no more than the transfer has
    // closed.
    for (const char* amount : {"610", "1220"}) {
        ASSERT_TRUE(sheet.card.show(bills).ok() && sheet.card.edit().ok());
        Row& row = card().rows()[1];
        type(row, DBRN::debit, euro(amount));
        type(row, DBRN::credit, euro(amount));
        EXPECT_EQ(sheet.card.check(), 0) << amount;
        ASSERT_EQ(sheet.card.save(), bills);
        EXPECT_EQ(item_balance(customer, "261"), "0.00") << amount;
    }
}

// While one invoice alone has bills on the account, its item is proposed, and a change of bank
// leaves it in place. When the person empties it the card has to ask, since the VAT would go on
// waiting.
TEST_F(DueVat, of_a_bills_money_goes_to_the_only_invoice_or_is_asked_about)
{
    sold("1", "1000");
    written(transfer("GIRE", "11.02.001", customer, "261", "1220"));
    for (const char* reason : {"INC", "INCC"}) {
        EXPECT_EQ(collect(reason)[DBRN::open_item], "261") << reason;
        EXPECT_EQ(type(card().rows()[1], DBRN::debit_account, "14.01.002"), 0);
        EXPECT_EQ(card().rows()[1][DBRN::open_item], "261") << "another bank";
    }
    type(card().rows()[1], DBRN::open_item, "");
    EXPECT_EQ(sheet.card.check(), warning::bills_of_nobody);
    type(card().rows()[1], DBRN::open_item, "261");
    const std::int32_t first = save();
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "110.00 110.00");
    const std::int32_t rest = written(transfer("INCC", bank, "11.02.001", "261", "610")).number();
    ASSERT_TRUE(sheet.card.show(first).ok() && sheet.card.edit().ok());
    // Moves the row to another account and back. By now both halves are paid, so the item can be
    // proposed again just because the card leaves out the money of the very entry it shows.
    for (const char* account : {"14.01.002", "11.02.001"})
        EXPECT_EQ(type(card().rows()[1], DBRN::credit_account, account), 0);
    EXPECT_EQ(card().rows()[1][DBRN::open_item], "261") << "corrected twice";
    type(card().rows()[1], DBRN::open_item, "");
    EXPECT_EQ(sheet.card.check(), warning::bills_of_nobody) << "this very entry brings its money";
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, rest), 0);

    written(invoice("FV", "C00003", "2", {line(sales, "500", "22")}));
    written(transfer("GIRE", "11.02.001", "C00003", "262", "610"));
    EXPECT_EQ(collect("INC")[DBRN::open_item], "") << "it may be for the other";
    EXPECT_EQ(sheet.card.check(), warning::bills_of_nobody);
    Row& other = card().rows().add();
    type(other, DBRN::debit_account, bank);
    type(other, DBRN::credit_account, "11.02.001");
    type(other, DBRN::open_item, "261");
    // The first invoice has 610 of bills left and the first row names nobody. With 609 assigned to
    // "261" one euro still waits and the question stays; with 610 the unnamed money can only be
    // for the other invoice, which has no VAT waiting.
    for (const auto& [amount, asked] : {std::pair("609", warning::bills_of_nobody), std::pair("610", 0)}) {
        type(other, DBRN::debit, euro(amount));
        type(other, DBRN::credit, euro(amount));
        EXPECT_EQ(sheet.card.check(), asked) << amount;
    }
    written(transfer("INCC", bank, "11.02.001", "261", "610"));
    EXPECT_EQ(collect("INC")[DBRN::open_item], "");
    EXPECT_EQ(sheet.card.check(), 0) << "none waits any more";
}

// Closing the year takes the entries away and leaves one opening balance on the bills' account.
// The item must still be found from what is kept of the invoice, both when none of its bills was
// paid and when half of them was.
TEST_F(DueVat, of_a_bills_money_goes_to_its_invoice_also_once_its_year_is_closed)
{
    const char* const bills = "11.02.001";
    for (const char* document : {"1", "2"}) {
        SCOPED_TRACE(document);
        const std::string item = std::string("26") + document;
        sold(document, "1000");
        written(transfer("GIRE", bills, customer, item, "1220"));
        const bool was_half_paid = item == "262";
        if (was_half_paid)
            written(transfer("INCC", bank, bills, item, "610"));
        LeavingEntries entries {{}, {march(1), march(31)}};
        // Gathers the numbers first, as outlive has to see the entries while they're still there;
        // they are removed afterwards.
        for (const auto& entry : scan(DBPN::by_number()))
            entries.numbers.push_back(entry[DBPN::number]);
        ASSERT_TRUE(outlive(entries, [] { return true; }).ok());
        remove_all_entries();
        written(
            transfer(fixed_codes()[TBXF::opening_reason], bills, "#", "", was_half_paid ? "610" : "1220"));
        EXPECT_EQ(collect("INCC")[DBRN::open_item], item);
        EXPECT_EQ(sheet.card.check(), 0);
        // Pays the bills of the first round, so that in the second just one invoice has bills
        // waiting and the proposal has a single answer.
        if (!was_half_paid)
            written(transfer("INCC", bank, bills, item, "1220"));
    }
}

// The first invoice was paid in cash and had no bills, the second has bills for 610. Money from
// the bills' account therefore belongs to "262", even where the entry being corrected or copied
// names "261".
TEST_F(DueVat, of_a_bills_money_goes_to_its_invoice_also_when_a_stored_or_copied_entry_is_corrected)
{
    const char* const bills = "11.02.001";
    sold("1", "1000");
    written(invoice("FVC", "C00001", "2", {line(sales, "500", "22")}));
    written(transfer("GIRE", bills, "C00001", "262", "610"));
    for (const char* reason : {"INC", "INCC"}) {
        SCOPED_TRACE(reason);
        const std::int32_t cash = written(transfer(reason, bank, customer, "261", "1220")).number();
        ASSERT_TRUE(sheet.card.show(cash).ok() && sheet.card.edit().ok());
        Row& added = card().rows().add();
        EXPECT_EQ(type(added, DBRN::debit_account, bank), 0);
        EXPECT_EQ(type(added, DBRN::credit_account, bills), 0);
        EXPECT_EQ(added[DBRN::open_item], "262");
        ASSERT_TRUE(sheet.card.show(cash).ok());
        sheet.card.start_copy();
        EXPECT_EQ(type(card().rows()[1], DBRN::credit_account, bills), 0);
        EXPECT_EQ(card().rows()[1][DBRN::open_item], "262") << "261 never had bills";

        const std::int32_t money = written(transfer(reason, bank, bills, "262", "610")).number();
        ASSERT_TRUE(sheet.card.show(money).ok() && sheet.card.edit().ok());
        Row& row = card().rows()[1];
        // After the detour over another account the row has to find "262" again, although this
        // entry's own money has already paid those bills.
        for (const char* account : {"14.01.002", bills})
            EXPECT_EQ(type(row, DBRN::credit_account, account), 0);
        EXPECT_EQ(row[DBRN::open_item], "262") << "corrected twice";
        type(row, DBRN::open_item, "");
        EXPECT_EQ(sheet.card.check(), warning::bills_of_nobody);
        for (const std::int32_t entry : {cash, money})
            ASSERT_TRUE(ZRTDeleteArc(DBPN::code, entry).ok());
    }
    begin(DBPN::general, "GIRO");
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::debit_account, bank), 0);
    EXPECT_EQ(type(row, DBRN::credit_account, bills), 0);
    // Under GIRO the row was typed without a proposal to rely on. Changing the reason has to go
    // over the rows that are there already and propose the item afterwards.
    EXPECT_EQ(type(DBPN::reason, "INC"), 0);
    EXPECT_EQ(row[DBRN::open_item], "262") << "the reason was the wrong one";
}

// With no amount yet the head proposes all that waits, 220; with 610 in the row it follows to 110.
// An amount that a person typed must not be overwritten by later changes of the money.
TEST_F(DueVat, is_proposed_by_the_money_where_the_head_names_its_document)
{
    sold("1", "1000");
    written(transfer("GIRE", "11.02.001", customer, "261", "1220"));
    begin(DBPN::general, "INCC");
    EXPECT_EQ(type(DBPN::deferred_document, 1), 0);
    EXPECT_EQ(shown(card()[DBPN::vat]), "220.00");
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::credit_account, "11.02.001"), 0);
    type(row, DBRN::debit, euro("610"));
    type(row, DBRN::credit, euro("610"));
    EXPECT_EQ(shown(card()[DBPN::vat]), "110.00");
    card().set(DBPN::vat, 40);
    type(row, DBRN::debit, euro("600"));
    EXPECT_EQ(shown(card()[DBPN::vat]), "40.00") << "what was typed stays";
    const auto correct = [&](std::int32_t money, const char* amount) {
        EXPECT_TRUE(sheet.card.show(money).ok() && sheet.card.edit().ok());
        Row& row = card().rows()[1];
        type(row, DBRN::debit, euro(amount));
        type(row, DBRN::credit, euro(amount));
        EXPECT_EQ(save(), money);
        return shown(card()[DBPN::vat]);
    };
    type(row, DBRN::credit, euro("600"));
    const std::int32_t money = save();
    EXPECT_EQ(correct(money, "610"), "40.00") << "also later";
    EXPECT_TRUE(sheet.card.show(money).ok() && sheet.card.edit().ok());
    // 110 is exactly what 610 would propose, so from here on the amount counts as proposed and
    // follows the money to 220. The 40 before it differed from the proposal and therefore stayed.
    card().set(DBPN::vat, 110);
    EXPECT_EQ(save(), money);
    EXPECT_EQ(correct(money, "1220"), "220.00") << "what was proposed follows the money";
    ASSERT_TRUE(sheet.card.show(money).ok());
    // The stored entry has made all 220 due, so its copy finds nothing to propose.
    sheet.card.start_copy();
    EXPECT_EQ(shown(card()[DBPN::vat]), "0.00") << "all of it is due";
}

// The reason INC stands for a payment that needn't free VAT, yet this one pays a cash-basis
// invoice. Correcting the reason must neither lose the 110 nor make them wait again.
TEST_F(DueVat, stays_due_under_another_reason_for_the_payment)
{
    sold("1", "1000");
    const std::int32_t money = written(transfer("INCC", bank, customer, "261", "610")).number();
    ASSERT_TRUE(sheet.card.show(money).ok() && sheet.card.edit().ok());
    EXPECT_EQ(type(DBPN::reason, "INC"), 0);
    EXPECT_EQ(save(), money);
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "110.00 110.00");
}

// NCV would give the VAT back at once while that of the invoice still waits, hence the question.
// NCVC makes the note wait as well, and NCVF is fine as long as it names the invoice it lowers.
TEST_F(DueVat, is_asked_about_when_a_credit_note_would_give_back_what_still_waits)
{
    sold("1", "1000");
    for (const auto& [reason, answer] : {std::pair("NCV", warning::vat_still_waits), std::pair("NCVC", 0)}) {
        begin(DBPN::invoice, reason, customer, "2");
        add_line(sales, "1000", "22");
        EXPECT_EQ(sheet.card.check(), answer) << reason;
    }
    ASSERT_GT(sheet.card.save(), 0);
    EXPECT_EQ(owed_for_march(), "0.00");
    begin(DBPN::invoice, "NCVF", customer, "3");
    add_line(sales, "1000", "22");
    for (const auto& [item, answer] : {std::pair("261", 0), std::pair("", warning::vat_still_waits)}) {
        card().set(journal::MOAP, item);
        EXPECT_EQ(sheet.card.check(), answer) << item;
    }
    // Sets the invoice off against the note of the same amount: one row credits item 261, the
    // other debits 262, both against "#". Each has its 220 fall due, and as they have opposite
    // signs March owes nothing.
    JournalEntry both = transfer("COMP", "", customer, "261", "1220");
    both.rows[0].debit = {};
    both.rows[0].debit_account = "#";
    both.rows.push_back({customer, "#", "262", euro("1220"), {}});
    written(both);
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1) + ' ' + waiting(2), "0.00 0.00 0.00");
}

// Its reference was proposed under a reason that lowers an invoice.
TEST_F(DueVat, waits_for_a_credit_note_whose_reason_no_longer_names_an_invoice)
{
    sold("1", "1000");
    begin(DBPN::invoice, "NCVF", customer, "2");
    add_line(sales, "300", "22");
    EXPECT_EQ(card().text(journal::MOAP), "261");
    EXPECT_EQ(type(DBPN::reason, "NCVC"), 0);
    const std::int32_t note = save();
    EXPECT_EQ(owed_for_march(), "0.00");
    EXPECT_EQ(item_balance(customer, "261") + ' ' + item_balance(customer, "262"), "1220.00 -366.00");
    ASSERT_TRUE(sheet.card.show(note).ok());
    EXPECT_EQ(card().text(journal::MOAP), "");
}

// The invoices come to 1037 and 366, so 500 matches neither. The item is emptied last, as earlier
// typing may propose one, and each reason has its own question to ask.
TEST_F(DueVat, is_asked_about_when_a_payment_names_no_invoice)
{
    sold("1", "850");
    sold("2", "300");
    for (const auto& [reason, answer] :
        {std::pair("INCC", warning::payment_of_no_invoice), std::pair("INC", warning::payment_on_account),
            std::pair("GIRO", warning::payment_under_other_reason)}) {
        begin(DBPN::general, reason);
        Row& row = card().rows()[1];
        EXPECT_EQ(type(row, DBRN::debit_account, bank), 0);
        EXPECT_EQ(type(row, DBRN::credit_account, customer), 0);
        type(row, DBRN::debit, euro("500"));
        type(row, DBRN::credit, euro("500"));
        type(row, DBRN::open_item, "");
        EXPECT_EQ(sheet.card.check(), answer) << reason;
    }
}

// The row that textbooks have is added when the payment is posted.
TEST_F(DueVat, is_asked_about_when_its_own_row_is_typed_too)
{
    sold("1", "1000");
    const std::int32_t money = written(transfer("INCC", bank, customer, "261", "610")).number();
    const auto type_row = [&](const char* debited, const char* credited) {
        Row& row = card().rows().add();
        EXPECT_EQ(type(row, DBRN::debit_account, debited), 0);
        EXPECT_EQ(type(row, DBRN::credit_account, credited), 0);
        type(row, DBRN::debit, euro("110"));
        type(row, DBRN::credit, euro("110"));
        return sheet.card.check();
    };
    ASSERT_TRUE(sheet.card.show(money).ok() && sheet.card.edit().ok());
    EXPECT_EQ(sheet.card.check(), 0);
    EXPECT_EQ(type_row("24.01.003", "24.01.001"), warning::vat_moves_twice);
    EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), 0);
    ASSERT_EQ(sheet.card.save(), money);
    ASSERT_TRUE(sheet.card.show(money).ok() && sheet.card.edit().ok());
    EXPECT_EQ(sheet.card.check(), 0) << "it was agreed to";
    begin(DBPN::general, "INCC");
    EXPECT_EQ(type_row("24.01.003", "24.01.001"), 0) << "no invoice is paid";
}

// The other customer has two open invoices of 366, so after the change of account no single one
// can be taken for granted and the item stays empty.
TEST_F(DueVat, is_asked_about_when_a_corrected_payment_names_no_invoice_any_more)
{
    constexpr const char* other = "C00001";
    sold("1", "500");
    for (const char* document : {"2", "3"})
        written(invoice("FVC", other, document, {line(sales, "300", "22")}));
    const std::int32_t money = written(transfer("INCC", bank, customer, "261", "610")).number();
    // Loads the stored entry anew each time, so the change of one call isn't there in the next
    // unless it was saved in between.
    const auto correct = [&](const auto& field, const char* text) {
        EXPECT_TRUE(sheet.card.show(money).ok() && sheet.card.edit().ok());
        EXPECT_EQ(type(card().rows()[1], field, text), 0);
        return sheet.card.check();
    };
    EXPECT_EQ(correct(DBRN::description, "Bonifico"), 0);
    EXPECT_EQ(correct(DBRN::open_item, ""), warning::payment_of_no_invoice);
    EXPECT_EQ(correct(DBRN::credit_account, other), warning::payment_of_no_invoice);
    EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), 0);
    ASSERT_EQ(sheet.card.save(), money);
    EXPECT_EQ(correct(DBRN::description, "Acconto"), 0) << "it was agreed to";
}

// Here the tie is in the head and not in a row. Taking the document out leaves the VAT waiting, so
// the question is asked, and which one depends on whether the money came from the customer or from
// bills.
TEST_F(DueVat, is_asked_about_when_the_head_of_a_stored_entry_names_no_invoice_any_more)
{
    sold("1", "1000");
    written(transfer("GIRE", "11.02.001", customer, "261", "1220"));
    const std::pair<const char*, std::int32_t> cases[]
        = {{customer, warning::payment_of_no_invoice}, {"11.02.001", warning::bills_of_nobody}};
    for (const auto& [account, question] : cases) {
        JournalEntry money = transfer("INCC", bank, account, "", "1220");
        money.head.set(DBPN::deferred_document, 1).set(DBPN::vat, 220);
        const std::int32_t number = written(money).number();
        // The change is handed over as a function because it has to be typed after the card was
        // loaded and opened for editing.
        const auto asked = [&](const auto& change) {
            EXPECT_TRUE(sheet.card.show(number).ok() && sheet.card.edit().ok());
            EXPECT_EQ(change(), 0);
            return sheet.card.check();
        };
        const auto describe = [&] { return type(card().rows()[1], DBRN::description, "Bonifico"); };
        EXPECT_EQ(asked(describe), 0) << account;
        EXPECT_EQ(asked([&] { return type(DBPN::deferred_document, 0); }), question) << account;
        EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), 0);
        ASSERT_EQ(sheet.card.save(), number);
        EXPECT_EQ(waiting(1), "220.00");
        EXPECT_EQ(asked(describe), 0) << "it was agreed to";
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, number), 0);
    }
}

// Within one entry each row is judged by its own accounts: 976 reach the bank and free 176, while
// 366 go to the bills' account and leave 66 waiting.
TEST_F(DueVat, one_entry_takes_cash_for_an_invoice_and_a_bill_for_another)
{
    sold("1", "800");
    sold("2", "300");
    JournalEntry both = transfer("INCC", bank, customer, "261", "976");
    both.rows.push_back({"11.02.001", customer, "262", euro("366"), euro("366")});
    written(both);
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1) + ' ' + waiting(2), "176.00 0.00 66.00");
}

// Half was typed on the item without an entry, so no VAT moved with it. The payment then covers
// all that is left to pay and has to free all that waits, 220, and not the 110 of its own share.
TEST_F(DueVat, falls_due_whole_when_a_part_was_typed_on_the_item)
{
    sold("1", "1000");
    ASSERT_TRUE((change_card<DBPA::Stored, DBRP::Stored>(1, [](auto& item) {
        item.rows.emplace_back()
            .set(DBRP::date, march(16))
            .set(DBRP::reason, "INC")
            .set(DBRP::lowers)
            .set(DBRP::amount, rules::in_both(610));
        return 0;
    })).ok());
    written(transfer("INCC", bank, customer, "261", "610"));
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "220.00 0.00");
}

// As closed periods leave them: neither the item nor the card knows its entries any more.
TEST_F(DueVat, falls_due_by_the_money_that_is_left_when_earlier_payments_are_unlinked)
{
    sold("1", "1000");
    bought("1", "100", "22D4");
    written(transfer("GIRE", "11.02.001", customer, "261", "305"));
    written(transfer("INCC", bank, customer, "261", "305"));
    ASSERT_GT(unlink_open_items({march(1), march(31)}), 0);
    written(transfer("INCC", bank, customer, "261", "305"));
    // Of the money, 305 came before the unlinking and 305 after it, together half of 1220. The 305
    // in bills are a promise and don't count, even though the links that told them apart are gone.
    EXPECT_EQ(waiting(1), "110.00") << "half of the VAT, as half of the money has come";
    ASSERT_GT(unlink_deferred_vat({march(1), march(31)}), 0);
    // After unlinking, the purchase of 122 still has to free its 22. The sale has 110 due and of
    // these 22 just 40% is deducted: 110 - 8,80 = 101,20.
    EXPECT_EQ(shown(written(transfer("PAGC", supplier, bank, "261", "122")).head[DBPN::vat]), "22.00");
    EXPECT_EQ(owed_for_march(), "101.20") << "of 22,00 only 8,80 can be deducted";
}

// The payment is a third of 312,41 and has freed 18,78. With its link to the item gone the card
// can't work that out again, so it has to show what is stored, when read and also when opened for
// editing.
TEST_F(DueVat, a_payment_of_a_printed_period_still_shows_what_it_has_freed)
{
    bought("1", "256,07", "22D4");
    const std::int32_t payment = written(transfer("PAGC", supplier, bank, "261", "104,14")).number();
    auto status = record_by_id<SYST::Stored>(1);
    status.set(SYST::journal_printed_to, march(31));
    ASSERT_TRUE(store_record(status).ok());
    ASSERT_GT(unlink_open_items({march(1), march(31)}), 0);
    ASSERT_TRUE(sheet.card.show(payment).ok());
    EXPECT_EQ(shown(card()[DBPN::vat]), "18.78");
    ASSERT_TRUE(sheet.card.edit().ok());
    EXPECT_EQ(shown(card()[DBPN::vat]), "18.78");
}

// Rows on the item's card lower what is owed but make no VAT due. With 1000 of 1220 the rest can
// still be freed by a later payment; from 1220 on the item is closed and the VAT would be stuck.
TEST_F(DueVat, that_no_entry_makes_due_is_asked_about_on_the_items_card)
{
    sold("1", "1000");
    OpenCard item(archive(DBPA::code));
    // Shows the card again before it adds a row, and nothing is saved, so each amount is tried on
    // the untouched item.
    const auto pay = [&](const char* amount) {
        EXPECT_TRUE(item.show(1).ok());
        EXPECT_TRUE(item.edit().ok());
        Row& row = item.logic->rows().add();
        row.set(DBRP::date, march(20));
        EXPECT_EQ(Sheet::enter(row, DBRP::reason, "INC"), 0);
        EXPECT_EQ(Sheet::enter(row, DBRP::amount, rules::in_both(euro(amount))), 0);
        return item.check();
    };
    EXPECT_EQ(pay("1000"), 0);
    EXPECT_EQ(pay("1220"), warning::vat_left_waiting);
    EXPECT_EQ(pay("1300"), warning::vat_left_waiting);
}

// The rows of 366 and 732 add up to the invoice's 1098. The second must be worked out on what the
// first leaves, so that 66 + 132 = 198 is shown.
TEST_F(DueVat, the_card_shows_what_two_rows_free_of_one_invoice)
{
    bought("7", "900");
    begin(DBPN::general, "PAGC");
    for (const char* part : {"366", "732"}) {
        Row& row = card().rows().add();
        EXPECT_EQ(type(row, DBRN::debit_account, supplier), 0);
        EXPECT_EQ(type(row, DBRN::open_item, "267"), 0);
        type(row, DBRN::debit, euro(part));
        type(row, DBRN::credit, euro(part));
    }
    EXPECT_EQ(shown(card()[DBPN::vat]), "198.00");
}

TEST_F(DueVat, the_card_shows_what_its_rows_make_due)
{
    bought("7", "900");
    written(invoice("FAC", "F00005", "8", {line(purchases, "400", "22")}));
    begin(DBPN::general, "PAGC");
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::debit_account, "F00005"), 0);
    EXPECT_EQ(card()[DBPN::deferred_document], 2);
    EXPECT_EQ(shown(card()[DBPN::vat]), "88.00");
    // Replaces the supplier in the row, so the document in the head has to follow from 2 to 1.
    // With 366 of 1098 the VAT becomes 66, a third of 198, and the other supplier's 88 stays as it
    // was.
    EXPECT_EQ(type(row, DBRN::debit_account, supplier), 0);
    type(row, DBRN::debit, euro("366"));
    type(row, DBRN::credit, euro("366"));
    EXPECT_EQ(card()[DBPN::deferred_document], 1);
    EXPECT_EQ(shown(card()[DBPN::vat]), "66.00");
    ASSERT_GT(save(), 0);
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1) + ' ' + waiting(2), "-66.00 132.00 88.00");
}

// Cash of 200 and 300 from a bill are 500 of 1220 and free 90,16, which leaves 129,84. The next
// 100 are set against the 720 still to pay: 129,84 x 100 / 720 = 18,03. Missing either part of the
// mixed entry would show another figure.
TEST_F(DueVat, the_card_counts_cash_and_the_money_of_a_bill_that_came_together)
{
    sold("1", "1000");
    written(transfer("GIRE", "11.02.001", customer, "261", "610"));
    JournalEntry both = transfer("INCC", bank, customer, "261", "200");
    both.rows.push_back({bank, "11.02.001", "261", 300, 300, {}});
    written(both);
    EXPECT_EQ(waiting(1), "129.84");
    begin(DBPN::general, "INCC");
    EXPECT_EQ(type(DBPN::date, march(25)), 0);
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::credit_account, customer), 0);
    EXPECT_EQ(type(row, DBRN::debit, euro("100")), 0);
    EXPECT_EQ(type(row, DBRN::credit, euro("100")), 0);
    EXPECT_EQ(shown(card()[DBPN::vat]), "18.03");
    ASSERT_GT(save(), 0);
    EXPECT_EQ(waiting(1), "111.81");
}

TEST_F(DueVat, the_card_shows_what_goes_back_with_the_money_of_a_bill)
{
    // Gives the reason for returns the VAT handling of a collection, so the card works out an
    // amount for it as well. Money that goes from the bank back to 11.02.001 then shows it with a
    // minus sign.
    change(TBCC::by_code("INSO"),
        [](auto& reason) { reason.set(TBCC::vat_handling, lcai::cash_basis_collection); });
    sold("1", "1000");
    written(transfer("GIRE", "11.02.001", customer, "261", "1220"));
    written(transfer("INCC", bank, "11.02.001", "261", "1220"));
    begin(DBPN::general, "INSO");
    EXPECT_EQ(type(DBPN::date, march(25)), 0);
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::debit_account, "11.02.001"), 0);
    EXPECT_EQ(type(row, DBRN::open_item, "261"), 0);
    type(row, DBRN::debit, euro("610"));
    type(row, DBRN::credit, euro("610"));
    EXPECT_EQ(shown(card()[DBPN::vat]), "-110.00");
    const std::int32_t returned = save();
    EXPECT_EQ(shown(find_record(DBPN::by_number(returned))[DBPN::vat]), "-110.00");
    EXPECT_EQ(owed_for_march() + ' ' + waiting(1), "110.00 110.00");
}

// The reason says collection, but the debited account is that of the bills. No money has come, so
// the card shows 0 and saving leaves all 198 waiting.
TEST_F(DueVat, the_card_shows_none_for_a_promise_of_money)
{
    sold("7", "900");
    begin(DBPN::general, "INCC");
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::debit_account, "11.02.001"), 0);
    EXPECT_EQ(type(row, DBRN::credit_account, customer), 0);
    type(row, DBRN::debit, euro("366"));
    type(row, DBRN::credit, euro("366"));
    EXPECT_EQ(shown(card()[DBPN::vat]), "0.00");
    ASSERT_GT(save(), 0);
    EXPECT_EQ(waiting(1), "198.00");
}

}
}
