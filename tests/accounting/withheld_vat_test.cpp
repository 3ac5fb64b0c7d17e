// A payee's invoice on a cash basis: who has paid her what the withholding leaves has paid the invoice whole.
#include "tests/accounting/answered_questions.h"
#include "tests/accounting/vat_fixture.h"

#include "common/fees.h"
#include "norvo/accounting/unlinking.h"
#include "rules/awaited_vat.h"

#include <array>
#include <functional>
#include <random>
#include <vector>

namespace norvo {
namespace {

// Entries for one payee whose invoice is 1000 + 220 of VAT. With a fee, 200 is withheld and she is
// to get 1020; the VAT becomes deductible in the proportion in which she gets that, not in the
// proportion in which the invoice's 1220 is settled.
class WithheldVat : public Vat {
protected:
    static constexpr const char* lawyer = "F00010";
    static constexpr const char* tax_office = "24.02.001";

    WithheldVat()
        : Vat("professionals")
    {
    }

    // Only enters the invoice. The fee with its withholding is made separately, by with_fee() or
    // make_fees(), so tests can also have an invoice without one.
    static JournalEntry of_payee(std::string_view reason, std::string_view document, const char* taxable)
    {
        JournalEntry entry = invoice(reason, lawyer, document, {line(purchases, taxable, "22")});
        entry.head.set(DBPN::payee_in_credit);
        return entry;
    }
    // Money to the payee herself. Item 2612 is 26 followed by document 12, so this and the next
    // helper settle that invoice only.
    static JournalEntry payment(const char* amount, int day)
    {
        return dated(transfer("PAGC", lawyer, bank, "2612", amount), day, 3);
    }
    // Settles the same item against the tax office. It closes part of the invoice, but she gets
    // nothing by it.
    static JournalEntry withholding(const char* amount, int day)
    {
        return dated(transfer("PAGC", lawyer, tax_office, "2612", amount), day, 3);
    }
    // A credit note has its own document number, so the item of the invoice has to be set by hand
    // to tie the two together.
    static JournalEntry note()
    {
        JournalEntry entry = dated(of_payee("NCAF", "13", "200"), 22, 3);
        entry.open_item = "2612";
        return entry;
    }
    static void remove(std::int32_t entry) { ASSERT_TRUE(ZRTDeleteArc(DBPN::code, entry).ok()) << entry; }
    // First the VAT of March, negative as it is deducted, then what still waits on VAT document 1.
    // Together they always show where the 220 is.
    static std::string deducted_and_waiting() { return owed_for_march() + ' ' + waiting(1); }
};

TEST_F(WithheldVat, falls_due_with_what_she_gets_in_any_order)
{
    with_fee(of_payee("FAC", "12", "1000"));
    // Two halves of the 1020 and the 200 withheld.
    const std::array entries {payment("510", 20), payment("510", 25), withholding("200", 28)};
    // Only the two payments count; the third place, the withholding, must change nothing. One half
    // frees 110, both free 220.
    const auto expected = [](const std::array<std::int32_t, 3>& stored) {
        const int parts = (stored[0] != 0) + (stored[1] != 0);
        return parts == 2 ? "-220.00 0.00" : parts == 1 ? "-110.00 110.00" : "0.00 220.00";
    };
    std::array<std::size_t, 3> order {0, 1, 2};
    // Tries all six orders, and in each removes the entries in the order in which they came. The
    // VAT must be right after every single step, not just at the end.
    do {
        SCOPED_TRACE(testing::PrintToString(order));
        std::array<std::int32_t, 3> stored {};
        for (const std::size_t place : order) {
            stored[place] = written(entries[place]).number();
            EXPECT_EQ(deducted_and_waiting(), expected(stored));
        }
        for (const std::size_t place : order) {
            // The place is emptied before the check below, so expected() already counts without
            // the removed entry.
            remove(std::exchange(stored[place], 0));
            EXPECT_EQ(deducted_and_waiting(), expected(stored));
        }
    } while (!HasFailure() && std::ranges::next_permutation(order).found);
}

TEST_F(WithheldVat, is_shown_before_the_payment_is_saved)
{
    with_fee(of_payee("FAC", "12", "1000"));
    begin(DBPN::general, "PAGC");
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::debit_account, lawyer), 0);
    EXPECT_EQ(type(row, DBRN::credit_account, bank), 0);
    // The item comes last, when both accounts are known. From it the row gets the 1020 that she is
    // to get, not 1220, and the head shows all 220 as falling due.
    EXPECT_EQ(type(row, DBRN::open_item, "2612"), 0);
    EXPECT_EQ(shown(row[DBRN::debit]) + ' ' + shown(card()[DBPN::vat]), "1020.00 220.00");
    save();
    EXPECT_EQ(deducted_and_waiting(), "-220.00 0.00");
    // The new card needs its own reference to the row. With her paid, only the 200 for the tax
    // office is open, and it moves no VAT.
    begin(DBPN::general, "PAGC");
    Row& carried = card().rows()[1];
    EXPECT_EQ(type(carried, DBRN::debit_account, lawyer), 0);
    EXPECT_EQ(type(carried, DBRN::credit_account, tax_office), 0);
    EXPECT_EQ(type(carried, DBRN::open_item, "2612"), 0);
    EXPECT_EQ(shown(carried[DBRN::debit]) + ' ' + shown(card()[DBPN::vat]), "200.00 0.00");
}

TEST_F(WithheldVat, follows_the_fee)
{
    const JournalEntry invoice = written(of_payee("FAC", "12", "1000"));
    const JournalEntry paid = written(payment("1020", 20));
    // Without a fee the payment is 1020 of 1220, and 220 x 1020 / 1220 = 183,93.
    EXPECT_EQ(deducted_and_waiting(), "-183.93 36.07") << "nothing is withheld";
    make_fees(invoice);
    EXPECT_EQ(deducted_and_waiting(), "-220.00 0.00");
    // settle_fee() has to follow the new withholding so that the fee's other amounts agree with
    // it. The comma drops its result and answers 0.
    ASSERT_TRUE(change_card<DBPM::Stored>(1, [](auto& fee) {
        fee.set(DBPM::withholding, rules::in_both(100));
        return rules::settle_fee(fee), 0;
    }).ok());
    // With 100 withheld she is to get 1120, so 220 x 1020 / 1120 = 200,36 is due.
    EXPECT_EQ(deducted_and_waiting(), "-200.36 19.64");
    ASSERT_TRUE(ZRTDeleteArc(DBPM::code, 1).ok());
    // Without the fee, the payment is measured against 1220 again.
    EXPECT_EQ(deducted_and_waiting(), "-183.93 36.07");
    remove(paid.number());
    EXPECT_EQ(deducted_and_waiting(), "0.00 220.00");
}

TEST_F(WithheldVat, is_all_due_with_an_invoice_whose_fee_is_deleted_and_that_of_its_credit_note_isnt)
{
    with_fee(of_payee("FAC", "12", "1000"));
    with_fee(note());
    // Deletes the fee of the invoice; the one of the note, which takes back 40 of withholding,
    // stays.
    ASSERT_TRUE(ZRTDeleteArc(DBPM::code, 1).ok());
    begin(DBPN::general, "PAGC");
    EXPECT_EQ(type(DBPN::date, march(25)), 0);
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::debit_account, lawyer), 0);
    EXPECT_EQ(type(row, DBRN::credit_account, bank), 0);
    EXPECT_EQ(type(row, DBRN::open_item, "2612"), 0);
    // The invoice's 1220 less the note's 244 is 976, with VAT of 220 - 44 = 176. The note's fee
    // alone must not raise what she is to get.
    EXPECT_EQ(shown(row[DBRN::debit]) + ' ' + shown(card()[DBPN::vat]), "976.00 176.00");
    save();
    EXPECT_EQ(deducted_and_waiting(), "-176.00 0.00");
}

TEST_F(WithheldVat, follows_a_fee_that_is_given_to_another_invoice)
{
    for (const char* document : {"12", "13"}) {
        // Neither invoice has a fee, so each payment of 1020 leaves 36,07 waiting.
        written(of_payee("FAC", document, "1000"));
        written(dated(transfer("PAGC", lawyer, bank, std::string("26") + document, "1020"), 20, 3));
    }
    JournalEntry invoice;
    ASSERT_TRUE(read_entry(find_record(DBFD::by_number(1))[DBFD::entry], invoice).ok());
    Fee typed = move_data_in_genpe(invoice).fee;
    // Without an entry number, the fee can find its invoice only by the document that it names.
    typed.set(DBPM::entry, 0);
    const std::int32_t fee = add_card(typed).code;
    ASSERT_GT(fee, 0);
    EXPECT_EQ(waiting(1) + ' ' + waiting(2), "0.00 36.07");
    // Changing the document moves the fee. The invoice that loses it must have its 36,07 wait
    // again, and the other one be freed, so both sides are worked out anew.
    const auto give_to = [&](const char* document) {
        ASSERT_TRUE(change_card<DBPM::Stored>(fee, [&](auto& card) {
            card.set(DBPM::document, document);
            return 0;
        }).ok());
    };
    give_to("13");
    EXPECT_EQ(waiting(1) + ' ' + waiting(2), "36.07 0.00");
    give_to("12");
    EXPECT_EQ(waiting(1) + ' ' + waiting(2), "0.00 36.07");
}

TEST_F(WithheldVat, falls_due_with_what_was_carried_beyond_a_fee_that_is_lowered)
{
    with_fee(of_payee("FAC", "12", "1000"));
    written(payment("1020", 20));
    for (const int day : {21, 22})
        written(withholding("100", day));
    // 200 went to the tax office, but only 100 is to be withheld now. The other 100 counts as
    // hers: 1020 + 100 makes the whole 1120, and all the VAT is due.
    ASSERT_TRUE(change_card<DBPM::Stored>(1, [](auto& fee) {
        fee.set(DBPM::withholding, rules::in_both(100));
        return rules::settle_fee(fee), 0;
    }).ok());
    EXPECT_EQ(deducted_and_waiting(), "-220.00 0.00");
}

TEST_F(WithheldVat, does_not_fall_due_with_contributions_that_are_withheld_too)
{
    with_fee(of_payee("FAC", "12", "1000"));
    // With 85 of contributions withheld as well, she is to get 1220 - 200 - 85 = 935, and 467,50
    // is half of it.
    ASSERT_TRUE(change_card<DBPM::Stored>(1, [](auto& fee) {
        fee.set(DBPM::enasarco, rules::in_both(85));
        return rules::settle_fee(fee), 0;
    }).ok());
    written(payment("467,50", 20));
    written(withholding("200", 21));
    written(dated(transfer("PAGC", lawyer, "25.01.003", "2612", "85"), 22, 3));
    // Neither the 200 nor the 85 has reached her, so the second half of the VAT still waits and
    // the fee isn't paid.
    EXPECT_EQ(deducted_and_waiting(), "-110.00 110.00");
    EXPECT_EQ(find_record(DBPM::by_number(1))[DBPM::paid_on], 0);
    begin(DBPN::general, "PAGC");
    Row& row = card().rows()[1];
    EXPECT_EQ(type(row, DBRN::debit_account, lawyer), 0);
    EXPECT_EQ(type(row, DBRN::credit_account, bank), 0);
    EXPECT_EQ(type(row, DBRN::open_item, "2612"), 0);
    EXPECT_EQ(shown(row[DBRN::debit]), "467.50");
    save();
    with_fee(note());
    ASSERT_TRUE(change_card<DBPM::Stored>(2, [](auto& fee) {
        // Amounts of a credit note's fee are negative.
        fee.set(DBPM::enasarco, rules::in_both(-17));
        return rules::settle_fee(fee), 0;
    }).ok());
    const auto item = find_record(database::item_key(lawyer, "2612"));
    // She had all her 935. The note takes back 244, less 40 and 17 that were withheld, so 187
    // comes back from her.
    EXPECT_EQ(shown(payable_to_payee(item, withheld_from_item(item))), "-187.00") << "she gives back";
}

// Of 1.000 she gives back 200, of which 40 had been withheld.
TEST_F(WithheldVat, is_right_with_a_credit_note_and_what_she_pays_back)
{
    JournalEntry invoice = with_fee(of_payee("FAC", "12", "1000"));
    const JournalEntry refund = dated(transfer("RIMF", bank, lawyer, "2612", "204"), 25, 3);
    // The same end by different ways. She keeps 816, the net of 800 + 176 - 160, either at once or
    // as 1020 less the refund of 204. Whatever comes first, and whether or not the withholding was
    // carried, 176 must be deducted.
    const std::vector<std::vector<JournalEntry>> orders {
        {payment("1020", 20), note(), refund},
        {payment("1020", 20), refund, note()},
        {note(), payment("816", 24)},
        {payment("816", 20), note()},
        {payment("1020", 20), withholding("200", 21), note(), refund},
    };
    for (const auto& order : orders) {
        SCOPED_TRACE(&order - orders.data());
        std::vector<std::int32_t> stored;
        for (const JournalEntry& entry : order) {
            // A credit note needs its own fee, or its 40 of withholding would be unknown.
            const bool has_fee = entry.head[DBPN::credit_note];
            stored.push_back((has_fee ? with_fee(entry) : written(entry)).number());
        }
        EXPECT_EQ(deducted_and_waiting(), "-176.00 0.00");
        // Taken away first to last, so entries that others build on go first.
        for (const std::int32_t entry : stored)
            remove(entry);
        EXPECT_EQ(deducted_and_waiting(), "0.00 220.00");
    }
    // 900 + 198 - 180 = 918 is the net of an invoice of 900, paid before the invoice is corrected
    // to that.
    written(payment("918", 20));
    invoice.vat_rows = {line(purchases, "900", "22")};
    // The instalments still add up to the old total, so they mustn't be stored with the new rows.
    invoice.instalments.clear();
    written(invoice);
    EXPECT_EQ(deducted_and_waiting(), "-198.00 0.00") << "the invoice is corrected to what was paid";
}

TEST_F(WithheldVat, falls_due_with_what_she_gets_also_once_the_invoice_has_gone_with_its_year)
{
    const JournalEntry invoice = with_fee(of_payee("FAC", "12", "1000"));
    // The question is answered with yes. After this and the removal of all entries, the payments
    // must find the proportion without the invoice's own entry.
    ASSERT_TRUE(outlive({{invoice.number()}, {march(1), march(31)}}, [] { return true; }).ok());
    remove_all_entries();
    // The outer date counts: 10 April, not 1 March.
    written(dated(payment("510", 1), 10, 4));
    EXPECT_EQ(waiting(1), "110.00");
    written(dated(payment("510", 1), 12, 4));
    EXPECT_EQ(waiting(1), "0.00");
}

// As a bank's order is typed: the rows of its two sides don't say whose withholding was taken off.
TEST_F(WithheldVat, falls_due_of_each_invoice_that_one_payment_names)
{
    with_fee(of_payee("FAC", "12", "500"));
    with_fee(of_payee("FAC", "13", "1000"));
    // Takes the entry by value, as written() returns it with its number; make_or_pay_fees() needs
    // that stored entry.
    const auto pay = [](JournalEntry entry) {
        entry = written(entry);
        make_or_pay_fees(entry);
        return entry.number();
    };
    // Document 12 brings her 510 net and 100 withheld, document 13 brings 1020 and 200. In one
    // order of 355 and 340 with 100 withheld, the first row can only be 255 + 100, so half of its
    // 110 and a third of the 220 are due: 55 + 73,33 = 128,33. With 305 and 610 less 150, each is
    // half paid.
    const struct {
        const char* first_of_13;  // that she has got before
        const char* of_12;
        const char* of_13;
        const char* withheld;
        // After the order, including what first_of_13 had freed.
        const char* deducted;
        const char* rest_of_12;
        const char* rest_of_13;
    } cases[] = {
        {"", "610", "510", "100", "-220.00", "", "510"},
        {"", "510", "1220", "200", "-330.00", "", ""},
        {"", "610", "1220", "300", "-330.00", "", ""},
        {"", "305", "610", "150", "-165.00", "255", "510"},
        {"", "355", "340", "100", "-128.33", "255", "680"},
        {"510", "255", "710", "200", "-275.00", "255", ""},
        {"1020", "255", "200", "200", "-275.00", "255", ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        std::vector<std::int32_t> stored;
        // An empty amount means that the case has no such payment.
        const auto pay_alone = [&](const char* item, const char* amount, int day) {
            if (*amount != '\0')
                stored.push_back(pay(dated(transfer("PAGC", lawyer, bank, item, amount), day, 3)));
        };
        pay_alone("2613", c.first_of_13, 18);
        JournalEntry order = new_entry(DBPN::general, "PAGC", march(20));
        const rules::Dec all = euro(c.of_12) + euro(c.of_13);
        // The debit rows name the items but no other account; the bank gives the sum less the
        // withholding, and the tax office gets the rest.
        order.rows = {{lawyer, "", "2612", euro(c.of_12), {}, {}},
            {lawyer, "", "2613", euro(c.of_13), {}, {}}, {"", bank, "", {}, all - euro(c.withheld), {}},
            {"", tax_office, "", {}, euro(c.withheld), {}}};
        stored.push_back(pay(order));
        // Worked out while parts are still open, so a wrong split of the withholding shows here.
        // Once the rest is paid, any split would end at 330.
        EXPECT_EQ(owed_for_march(), c.deducted);
        pay_alone("2612", c.rest_of_12, 25);
        pay_alone("2613", c.rest_of_13, 25);
        EXPECT_EQ(owed_for_march(), "-330.00");
        // Both fees must carry a payment day, also where the last money came after the
        // withholding.
        for (const int number : {1, 2})
            EXPECT_NE(find_record(DBPM::by_number(number))[DBPM::paid_on], 0) << "fee " << number;
        for (const std::int32_t entry : stored)
            remove(entry);
        EXPECT_EQ(owed_for_march(), "0.00");
    }
}

namespace {

// An invoice as a person sees it, who knows what he has paid of it to whom.
struct KnownInvoice {
    std::string item;
    rules::Dec vat;
    rules::Dec net;       // what she is to get
    rules::Dec withheld;  // from her
    rules::Dec got {};
    rules::Dec carried {};
    // The day in March on which she had the whole net, or 0 while something is open.
    int paid_on = 0;
};

}

TEST_F(WithheldVat, follows_what_she_really_gets_however_her_invoices_are_paid_together)
{
    // The seed is fixed and mt19937 is defined by the standard, so its numbers are the same in
    // every run. The story in the trace tells which payments led to a failure.
    std::mt19937 dice {13};
    const auto below = [&](std::size_t limit) { return dice() % limit; };
    for (int round = 0; round < 30 && !HasFailure(); ++round) {
        std::string story = "round " + std::to_string(round);
        std::vector<KnownInvoice> invoices;
        std::vector<std::int32_t> stored;
        // The limit is drawn anew at each turn, yet the first two turns always pass and a fourth
        // never does, so there are two or three invoices.
        for (std::size_t i = 0; i < 2 + below(2); ++i) {
            // Multiples of 5 from 20 up, so a fifth is a whole number. Half of the draws allow
            // only 20 to 35, which makes invoices with equal amounts likely and the split harder.
            const auto taxable = rules::Dec(static_cast<std::int64_t>(5 * (4 + below(below(2) ? 4 : 400))));
            const std::string document = std::to_string(12 + i);
            stored.push_back(with_fee(of_payee("FAC", document, taxable.text().c_str())).number());
            const rules::Dec vat = taxable.times(22, 2).over(100, 2);
            const rules::Dec withheld = taxable.over(5, 2);
            invoices.push_back({"26" + document, vat, taxable + vat - withheld, withheld});
            story += ", " + taxable.text();
        }
        for (int day = 16; day < 26 && !HasFailure(); ++day) {
            JournalEntry order = new_entry(DBPN::general, "PAGC", march(day));
            const bool is_named = below(3) == 0;
            const bool is_in_proportion = below(3) == 0;
            rules::Dec money;
            rules::Dec to_office;
            story += "; " + std::to_string(day) + (is_named ? " named" : "");
            for (KnownInvoice& invoice : invoices) {
                const rules::Dec open = invoice.net - invoice.got;
                const rules::Dec waits = invoice.withheld - invoice.carried;
                // She gets all, half or a third of what is open, or nothing in one case out of
                // three.
                const rules::Dec part(static_cast<std::int64_t>(1 + below(3)));
                const rules::Dec got = below(3) ? rules::share(open, 1, part) : rules::Dec();
                // In proportion, the withholding follows the same part as her money. Otherwise all
                // that waits of it is carried, or none, also on days when she gets nothing.
                const rules::Dec carried = is_in_proportion
                    ? (got.sign() ? rules::share(waits, 1, part) : rules::Dec())
                    : below(2) ? waits
                               : rules::Dec();
                if ((got + carried).sign() == 0)
                    continue;
                story += ' ' + invoice.item + ' ' + shown(got) + '+' + shown(carried);
                invoice.got = invoice.got + got;
                invoice.carried = invoice.carried + carried;
                // Set once, when her net is complete; withholding that is carried later doesn't
                // move it.
                if (invoice.paid_on == 0 && invoice.got == invoice.net)
                    invoice.paid_on = day;
                money = money + got;
                to_office = to_office + carried;
                // Unnamed, each invoice has one row with both amounts in a sum, and the program
                // must find the split. Named, every row tells its own account.
                if (!is_named)
                    order.rows.push_back({lawyer, "", invoice.item, got + carried, {}, {}});
                else
                    for (const auto& [account, amount] :
                        {std::pair(bank, got), std::pair(tax_office, carried)})
                        if (amount.sign() != 0)
                            order.rows.push_back({lawyer, account, invoice.item, amount, amount, {}});
            }
            if (order.rows.empty())
                continue;
            // The sides without an item are added once for the whole order, so that it balances.
            if (!is_named)
                for (const auto& [account, amount] :
                    {std::pair(bank, money), std::pair(tax_office, to_office)})
                    if (amount.sign() != 0)
                        order.rows.push_back({"", account, "", {}, amount, {}});
            order = written(order);
            make_or_pay_fees(order);
            stored.push_back(order.number());
            SCOPED_TRACE(story);
            for (const KnownInvoice& invoice : invoices) {
                SCOPED_TRACE(invoice.item);
                const auto key = database::item_key(lawyer, invoice.item);
                const auto document
                    = find_record(KeyValue<DBFD::Stored> {DBFD::by_document.number, key.value});
                // The VAT due is the share of the net that she has got. The program rounds at each
                // payment, so a small difference is allowed.
                const rules::Dec due = invoice.vat.times(invoice.got, 4).over(invoice.net.at(6), 2);
                const rules::Dec difference = invoice.vat - due - document[DBFD::outstanding].euro;
                EXPECT_LE(difference.absolute().compare(rules::Dec(2, 2)), 0)
                    << shown(document[DBFD::outstanding].euro) << " wait, not " << shown(invoice.vat - due);
                const auto item = find_record(key);
                const rules::Dec open = invoice.net - invoice.got;
                // While part of her net is open, that is what a payment offers; after that it is
                // the withholding still to be carried.
                EXPECT_EQ(shown(payable_to_payee(item, withheld_from_item(item))),
                    shown(open.sign() != 0 ? open : invoice.withheld - invoice.carried));
                // A fee that is paid in parts has several cards. Day 0 among them means that
                // something is open; otherwise the last day, at the end of the ordered set, is
                // when she was fully paid.
                std::set<DayNumber> days;  // of the parts that were paid, and of what is open
                for (const auto& fee : scan(DBPM::by_payee("P00010")))
                    if ("26" + fee[DBPM::document] == invoice.item)
                        days.insert(fee[DBPM::paid_on]);
                EXPECT_EQ(
                    days.contains(0) ? 0 : *days.rbegin(), invoice.paid_on != 0 ? march(invoice.paid_on) : 0);
            }
        }
        // Newest first, so payments go before their invoices and the next round starts without
        // either.
        for (std::size_t i = stored.size(); i-- > 0;)
            remove(stored[i]);
    }
}

TEST_F(WithheldVat, leaves_out_other_taxes_that_are_paid_with_her_invoice)
{
    with_fee(of_payee("FAC", "12", "1000"));
    JournalEntry order = new_entry(DBPN::general, "PAGC", march(20));
    // The 150 goes to another tax account and isn't her withholding, so she gets all 510 and half
    // of the VAT is due. Taken as hers, it would leave 360 and free only 77,65.
    order.rows = {{lawyer, "", "2612", euro("510"), {}, {}}, {"31.03.001", "", "", euro("100"), {}, {}},
        {"", bank, "", {}, euro("460"), {}}, {"", "24.01.005", "", {}, euro("150"), {}}};
    written(order);
    EXPECT_EQ(deducted_and_waiting(), "-110.00 110.00");
}

TEST_F(WithheldVat, falls_due_with_what_she_gets_once_no_entry_tells_the_earlier_withholding)
{
    // Two ways to lose the link between the payments and the withholding: the items are unlinked,
    // or the entries are removed as well.
    const std::vector<std::function<void(const JournalEntry&)>> closings {
        [](const JournalEntry&) {
            ASSERT_TRUE(unlink_open_items({march(1), march(31)}).ok());
        },
        [](const JournalEntry& invoice) {
            ASSERT_TRUE(unlink_open_items({march(1), march(31)}).ok());
            ASSERT_TRUE(outlive({{invoice.number()}, {march(1), march(31)}}, [] { return true; }).ok());
            remove_all_entries();
        },
    };
    // Four documents cover all combinations: even ones are only unlinked and odd ones lose their
    // entries, while 12 and 13 are paid by separate entries and 14 and 15 by one order.
    for (int document = 12; document < 16; ++document) {
        const auto& close = closings[document % 2];
        const std::string item = "26" + std::to_string(document);
        const auto enter = [&](const char* account, const char* amount, int day, int month) {
            written(dated(transfer("PAGC", lawyer, account, item, amount), day, month));
        };
        const JournalEntry invoice = with_fee(of_payee("FAC", std::to_string(document), "1000"));
        // VAT documents are numbered from 1 in the order of the invoices, so document 12 has
        // number 1.
        const int vat = document - 11;
        if (document < 14) {
            enter(bank, "340", 20, 3);
            enter(tax_office, "200", 21, 3);
        } else {
            JournalEntry order = new_entry(DBPN::general, "PAGC", march(20));
            order.rows = {{lawyer, "", item, euro("540"), {}, {}}, {"", bank, "", {}, euro("340"), {}},
                {"", tax_office, "", {}, euro("200"), {}}};
            written(order);
        }
        // 340 is a third of 1020 and frees 73,33. The 200 paid to the tax office frees nothing.
        EXPECT_EQ(waiting(vat), "146.67");
        close(invoice);
        enter(bank, "340", 10, 4);
        // The remaining two payments must free a third each. If the earlier 200 were now taken for
        // her money, more than that would fall due here.
        EXPECT_EQ(waiting(vat), "73.33") << item;
        enter(bank, "340", 12, 4);
        EXPECT_EQ(waiting(vat), "0.00") << item;
    }
}

// Earlier versions have freed a part of it, which is settled.
TEST_F(WithheldVat, falls_due_with_the_withholding_where_the_payment_left_some)
{
    const JournalEntry invoice = written(of_payee("FAC", "12", "1000"));
    written(payment("1020", 20));
    // Closes the days up to 21 March, and with them the payment of the 20th.
    company_status().set(SYST::settled_to, march(21));
    ASSERT_TRUE(ZRTWrite_Systatus(zrt_udp.status).ok());
    make_fees(invoice);
    // In an open month the new fee would free all 220 at once, but the payment's share is settled
    // and stays at 183,93.
    EXPECT_EQ(deducted_and_waiting(), "-183.93 36.07");
    // Here the withholding does free VAT: its day is open, and the 36,07 left by the payment has
    // no later money of hers to wait for.
    written(withholding("200", 28));
    EXPECT_EQ(deducted_and_waiting(), "-220.00 0.00");
}

}
}
