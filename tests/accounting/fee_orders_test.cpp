// A payee's invoices, credit notes and payments, typed and corrected in any order: his fees are those that
// the same books give when they are typed at once.
#include "tests/accounting/answered_questions.h"
#include "tests/accounting/ledger_fixture.h"

#include "common/errors-accounting.h"
#include "common/fees.h"
#include "norvo/accounting/fees/remittance.h"
#include "norvo/accounting/journal/money_on_account.h"
#include "norvo/accounting/prints/item_dues.h"
#include "norvo/accounting/unlinking.h"
#include "records/TBQC.h"

#include <functional>
#include <map>

using namespace norvo;

namespace {

// Replays a payee's bookkeeping as named steps and compares the fee cards that result, as text,
// with fixed figures or with the same books typed again. do_step looks a name up and types,
// corrects or deletes an entry; type saves and then makes or pays fees, while correct just saves,
// so after a correction the fees must follow from the saving itself. fees lists the payee's cards;
// type_afresh reads the entries, deletes them, types them in a plain order, leaves the new list in
// afresh and empties the ledger. Steps find earlier entries by document number, so an entry has to
// be typed before a step that corrects it.
class FeeOrders : public Ledger {
protected:
    // The ledger account of the payee; his fee cards are looked up under the code P00010 instead.
    static constexpr const char* lawyer = "F00010";
    static constexpr const char* tax_office = "24.02.001";

    FeeOrders()
        : Ledger("professionals")
    {
    }

    // One VAT row at 22 %. An invoice of 1000 comes to 1220, of which 200 is withheld, so the
    // payee gets 1020; a note of 200 takes 204 off that (244 less 40). Most amounts paid below
    // come from these two.
    static std::vector<VatRow> work_worth(const char* amount) { return {line(purchases, amount, "22")}; }
    // Takes the entry by value, so the caller's copy has no number afterwards; whoever needs the
    // saved entry reads it again with entry_with.
    static void type(JournalEntry entry)
    {
        // Has to be set before the saving, and overwrites whatever the caller had put in this
        // field.
        entry.head.set(DBPN::payee_in_credit, is_of_payee(entry));
        entry = written(entry);
        make_or_pay_fees(entry);
    }
    static void type_note(bool with_fee, int day = 15)
    {
        JournalEntry note = invoice("NCAF", lawyer, "13", work_worth("200"));
        note.head.set(DBPN::date, march(day)).set(DBPN::document_date, march(day));
        // Ties the note to the item of invoice 12, so that it lowers what is due there; a note
        // without this gets an item of its own, 2613 in the steps below.
        note.open_item = "2612";
        // Needed for the branch without a fee, which skips type and so would save the note without
        // this flag.
        note.head.set(DBPN::payee_in_credit);
        with_fee ? type(note) : static_cast<void>(written(note));
    }
    // The card that a user would fill in by hand for note 13: the amounts are negative, -200 with
    // -40 withheld, and nothing in it names the journal entry. Payee, document, date and
    // instalment are what it has in common with the note.
    static void type_fee_of_note()
    {
        Record<DBPM::Stored> fee;
        fee.set(DBPM::type, lpmt::fee).set(DBPM::payee, "P00010").set(DBPM::reason, "PROF");
        fee.set(DBPM::document, "13").set(DBPM::document_date, march(15)).set(DBPM::instalment, 1);
        fee.set(DBPM::gross, rules::in_both(-200)).set(DBPM::taxable, rules::in_both(-200));
        fee.set(DBPM::withholding, rules::in_both(-40));
        rules::settle_fee(fee);
        EXPECT_TRUE(add_card(fee).ok());
    }
    // Money from the bank to the payee on the item of invoice 12. The amount is also the document
    // number, so "pay 816" is found later as "816", even when a correction has given it another
    // amount.
    static void pay(const char* amount, int day)
    {
        JournalEntry payment = transfer("PAG", lawyer, bank, "2612", amount);
        payment.head.set(DBPN::date, march(day)).set(DBPN::document, amount);
        type(payment);
    }
    // Money that the payee returns on the same item. It does not go through type, which would
    // replace the flag set here by what is_of_payee says; the two calls after it are the same as
    // there.
    static void pay_back(const char* amount, int day)
    {
        JournalEntry refund = transfer("RIMF", bank, lawyer, "2612", amount);
        refund.head.set(DBPN::date, march(day)).set(DBPN::document, "R");
        refund.head.set(DBPN::payee_in_credit);
        refund = written(refund);
        make_or_pay_fees(refund);
    }
    // Each account in a row of its own, as help tells to write it.
    static void pay_in_rows(const std::string& none, const std::vector<std::pair<std::string, int>>& items,
        const std::vector<int>& withheld, int money)
    {
        // Rows of one side each: the debits on the payee's items, then the credits of the tax
        // office, then that of the bank. The caller has to make them balance, as in 1020 = 200 +
        // 820. The parameter none is what stands in the empty side of a row, "#" or nothing, and
        // both ways must give the same fees.
        JournalEntry payment = new_entry(DBPN::general, "PAG", march(20));
        payment.head.set(DBPN::document, "ROWS");
        for (const auto& [item, amount] : items)
            payment.rows.push_back({lawyer, none, item, amount, {}});
        for (const int amount : withheld)
            payment.rows.push_back({none, tax_office, {}, {}, amount});
        payment.rows.push_back({none, bank, {}, {}, money});
        type(payment);
    }
    // Books 200 from the payee's account to the tax office on item 2612. It settles part of the
    // item, yet no money reaches the payee, which is what several tests below turn on.
    static void withhold(int day)
    {
        JournalEntry carried = transfer("PAG", lawyer, tax_office, "2612", "200");
        carried.head.set(DBPN::date, march(day)).set(DBPN::document, "W");
        type(carried);
    }
    // Remits the withholding of one fee, for the month in which it was paid; the fee must
    // therefore be paid already. The remittance is confirmed after it is added, as its number is
    // asked for then.
    static void remit(std::int32_t fee)
    {
        Remittance remittance;
        const auto paid = find_record(DBPM::by_number(fee));
        remittance.head.set(DBPM::type, lpmt::remittance)
            .set(DBPM::month, calendar_date(paid[DBPM::paid_on]).month);
        remittance.rows.emplace_back()
            .set(DBRE::fee, fee)
            .set(DBRE::tribute, "1040")
            .set(DBRE::amount, paid[DBPM::withholding]);
        ASSERT_TRUE(add_card(remittance).ok() && confirm_remittance(remittance.number()).ok());
    }
    static JournalEntry entry_with(std::string_view document)
    {
        JournalEntry entry;
        // The search goes through the whole journal and the last match stays, so two entries with
        // one document number would hide the earlier one. Automatic entries are passed over
        // because they may bear the number of the entry that made them.
        for (const auto& found : scan(DBPN::by_number()))
            if (found[DBPN::document] == document && !found[DBPN::automatic]) {
                EXPECT_TRUE(read_entry(found[DBPN::number], entry).ok());
            }
        // EXPECT and not ASSERT, since a function that returns a value cannot be left by a fatal
        // assertion. When nothing is found the caller gets an empty entry and goes on.
        EXPECT_GT(entry.number(), 0) << document;
        return entry;
    }
    static void correct(std::string_view document, const std::function<void(JournalEntry&)>& how)
    {
        JournalEntry entry = entry_with(document);
        // The instalments that were read belong to the old amounts and terms; without this they
        // would be saved again beside the changed rows.
        entry.instalments.clear();
        how(entry);
        // There is no call to make_or_pay_fees here, unlike in type: bringing the fees up to date
        // is left to the saving.
        written(entry);
    }
    static void correct_payment(const char* document, const char* amount, int day)
    {
        correct(document, [&](JournalEntry& entry) {
            // Both sides of the first row take the amount, so this suits payments made with
            // transfer, which have one row, and not those of pay_in_rows.
            entry.rows[0].debit = entry.rows[0].credit = euro(amount);
            entry.head.set(DBPN::date, march(day));
        });
    }
    static void remove(std::int32_t entry) { ASSERT_TRUE(ZRTDeleteArc(DBPN::code, entry).ok()) << entry; }

    static void do_step(std::string_view step)
    {
        // Built once, at the first call. The names are used as words in the tables of the tests,
        // and an amount in them is mostly the document number too: "800 is 816" finds payment 800,
        // gives it 816 and leaves its number as it was.
        static const std::map<std::string_view, std::function<void()>> steps = {
            {"invoice", [] { type(invoice("FA", lawyer, "12", work_worth("1000"))); }},
            {"in two parts",
                [] {
                    JournalEntry entry = invoice("FA", lawyer, "12", work_worth("1000"));
                    // These terms split the invoice into two equal instalments: fees of 500 each,
                    // with 510 to pay on each.
                    entry.head.set(DBPN::terms, "RB3060");
                    type(entry);
                }},
            {"paid at once",
                [] {
                    JournalEntry entry = invoice("FA", lawyer, "12", work_worth("1000"));
                    entry.head.set(DBPN::collection_reason, "CONT");
                    type(entry);
                }},
            {"other invoice", [] { type(invoice("FA", lawyer, "14", work_worth("500"))); }},
            {"note", [] { type_note(true); }},
            {"withhold 200", [] { withhold(18); }},
            {"withhold 200 on 28", [] { withhold(28); }},
            {"pay in rows",
                [] {
                    // The item is debited with 1020 and 200 of that goes to the tax office, so 820
                    // is left for the payee.
                    pay_in_rows("#", {{"2612", 1020}}, {200}, 820);
                }},
            {"pay in rows without #",
                [] {
                    pay_in_rows("", {{"2612", 1020}}, {200}, 820);
                }},
            {"pay both in rows",
                [] {
                    // Both invoices whole, VAT and withholding included: 1220 + 610 = 1830, less
                    // 200 + 100 withheld, leaves 1530, which is the 1020 and 510 that the payee
                    // has to get.
                    pay_in_rows("", {{"2612", 1220}, {"2614", 610}}, {200, 100}, 1530);
                }},
            {"pay 820", [] { pay("820", 20); }},
            {"pay 200", [] { pay("200", 25); }},
            {"note on 25", [] { type_note(true, 25); }},
            {"refund on 24", [] { pay_back("204", 24); }},
            {"refund on 25", [] { pay_back("204", 25); }},
            {"refund on 28", [] { pay_back("204", 28); }},
            {"all back", [] { pay_back("1020", 24); }},
            {"all back is 204", [] { correct_payment("R", "204", 24); }},
            {"refund deleted", [] { remove(entry_with("R").number()); }},
            {"note without fee", [] { type_note(false); }},
            {"its fee",
                [] {
                    JournalEntry note = entry_with("13");
                    // The second half of type by itself, so that a payment can be typed between
                    // the note and its fee.
                    make_or_pay_fees(note);
                }},
            {"note, but no fee",
                [] {
                    type_note(false);
                    EXPECT_TRUE(set_percipienti_pnflags(entry_with("13").number()).ok());
                }},
            {"its fee by hand", type_fee_of_note},
            {"fee deleted",
                [] {
                    for (const auto& fee : scan(DBPM::by_payee("P00010")))
                        if (fee[DBPM::document] == "13") {
                            EXPECT_TRUE(ZRTDeleteArc(DBPM::code, fee[DBPM::number]).ok());
                        }
                }},
            {"note to the other", [] { correct("13", [](auto& note) { note.open_item = "2614"; }); }},
            {"note back", [] { correct("13", [](auto& note) { note.open_item = "2612"; }); }},
            {"note alone", [] { type(invoice("NCA", lawyer, "13", work_worth("200"))); }},
            {"note alone in two parts",
                [] {
                    JournalEntry note = invoice("NCA", lawyer, "13", work_worth("200"));
                    note.head.set(DBPN::terms, "RB3060");
                    type(note);
                }},
            {"pay back 102",
                [] {
                    // A note in two instalments gives back 204, so 102 is the whole of the first
                    // one.
                    JournalEntry refund = transfer("INC", bank, lawyer, "2613", "102");
                    refund.head.set(DBPN::document, "102");
                    type(refund);
                }},
            {"first card changed",
                [] {
                    std::int32_t first = 0;
                    for (const auto& fee : scan(DBPM::by_payee("P00010")))
                        if (fee[DBPM::instalment] == 1)
                            first = fee[DBPM::number];
                    EXPECT_TRUE(change_card<DBPM::Stored>(first, [](auto& fee) {
                        return fee.set(DBPM::slip, "1"), 0;
                    }).ok());
                }},
            {"pay back 204",
                [] {
                    JournalEntry refund = transfer("INC", bank, lawyer, "2613", "204");
                    refund.head.set(DBPN::document, "204");
                    type(refund);
                }},
            {"204 is 100", [] { correct_payment("204", "100", 20); }},
            {"note of 300", [] { correct("13", [](auto& note) { note.vat_rows = work_worth("300"); }); }},
            {"note deleted", [] { remove(entry_with("13").number()); }},
            {"invoice deleted", [] { remove(entry_with("12").number()); }},
            {"invoice of 900", [] { correct("12", [](auto& paid) { paid.vat_rows = work_worth("900"); }); }},
            {"invoice of 1100",
                [] { correct("12", [](auto& paid) { paid.vat_rows = work_worth("1100"); }); }},
            {"invoice of 300", [] { correct("12", [](auto& paid) { paid.vat_rows = work_worth("300"); }); }},
            {"in one part", [] { correct("12", [](auto& paid) { paid.head.set(DBPN::terms, ""); }); }},
            {"in two", [] { correct("12", [](auto& paid) { paid.head.set(DBPN::terms, "RB3060"); }); }},
            {"400 is 100", [] { correct_payment("400", "100", 20); }},
            {"400 is 700", [] { correct_payment("400", "700", 20); }},
            {"invoice on 17",
                [] { correct("12", [](auto& paid) { paid.head.set(DBPN::date, march(17)); }); }},
            {"pay 1020", [] { pay("1020", 20); }},
            {"pay 1020 on 28", [] { pay("1020", 28); }},
            {"1020 is 620", [] { correct_payment("1020", "620", 28); }},
            {"pay 816", [] { pay("816", 20); }},
            {"pay 800", [] { pay("800", 20); }},
            {"pay 400", [] { pay("400", 20); }},
            {"pay 416", [] { pay("416", 25); }},
            {"pay 620", [] { pay("620", 25); }},
            {"pay 816 on 28", [] { pay("816", 28); }},
            {"816 on 28", [] { correct_payment("816", "816", 28); }},
            {"816 is 500", [] { correct_payment("816", "500", 20); }},
            {"800 is 816", [] { correct_payment("800", "816", 20); }},
            {"816 deleted", [] { remove(entry_with("816").number()); }},
            {"400 deleted", [] { remove(entry_with("400").number()); }},
        };
        // A misspelt step stops do_step alone, not the test that called it, which is why the
        // longer loop below asks HasFatalFailure.
        ASSERT_TRUE(steps.contains(step)) << step;
        steps.at(step)();
    }

    // One text per card: document, instalment, gross amount and day of payment or "open". A fee
    // paid in parts shows the same document and instalment several times.
    static std::string fees()
    {
        std::vector<std::string> all;
        for (const auto& fee : scan(DBPM::by_payee("P00010")))
            all.push_back(fee[DBPM::document] + '/' + std::to_string(fee[DBPM::instalment]) + ' '
                + shown(fee[DBPM::gross].euro) + ' '
                + (fee.blank(DBPM::paid_on) ? "open" : date_text(fee[DBPM::paid_on], date_form::separators)));
        // The order is that of the texts, not of the amounts, so "12/1 784.31" stands before "12/1
        // 96.08". Expected lists must be written in this order; in return the order in which the
        // cards were made does not matter.
        std::ranges::sort(all);
        return testing::PrintToString(all);
    }
    // Uses the books as they stand after the steps, corrections included, and so needs no list of
    // what was typed. Documents must be unique among the entries, as they are read back by that
    // number.
    static void type_afresh()
    {
        std::vector<JournalEntry> all;
        for (const auto& found : scan(DBPN::by_number()))
            if (!found[DBPN::automatic]) {
                // The entries are kept in memory before anything is deleted; from here on they are
                // the sole copy of the books.
                ASSERT_TRUE(read_entry(found[DBPN::number], all.emplace_back()).ok());
            }
        // Invoices and notes come before general entries, those without an item before those that
        // refer to one, and then the earlier day first. A note thus follows the invoice it is set
        // against, and payments follow both. The sort is stable, so entries that are equal in this
        // keep their journal order.
        std::ranges::stable_sort(all, {}, [](const JournalEntry& entry) {
            return std::tuple(
                entry.head[DBPN::type] == DBPN::general, !entry.open_item.empty(), entry.head[DBPN::date]);
        });
        clear(all);
        for (JournalEntry& entry : all) {
            // With the old numbers the entry would refer to records that were just deleted; zero
            // makes it a new one.
            entry.head.set(DBPN::number, 0).set(DBPN::protocol, 0).set(DBPN::collection, 0);
            type(entry);
            // The copy in the list takes the new number, which the second clear needs to delete
            // it.
            ASSERT_TRUE(read_entry(entry_with(entry.head[DBPN::document]).number(), entry).ok());
        }
        afresh = fees();
        clear(all);
    }
    static void clear(const std::vector<JournalEntry>& all)
    {
        // Backwards, so that payments go before the invoices they settle. The index is compared
        // before it is lowered, which ends the loop at zero although it is unsigned.
        for (std::size_t i = all.size(); i-- > 0;)
            remove(all[i].number());
        // Fees have to go with their entries; a card left over would also spoil the next round.
        EXPECT_EQ(fees(), "{}");
    }

    // type_afresh has ASSERTs and must therefore return void, so it hands over its result here. It
    // holds the list of the latest call.
    static inline std::string afresh;
};

}

TEST_F(FeeOrders, corrected_is_as_good_as_typed_at_once)
{
    // What the amounts stand for: 816 is 1020 less the note's 204, and 400 + 416 make the same 816
    // in two payments. 800 falls short of it by 16, until the note becomes 300 (306 to give back,
    // 714 due) or the invoice 900 (918 less 204, 714 due).
    const std::vector<std::string_view> orders[] = {
        {"invoice", "note", "pay 816"},
        {"invoice", "pay 816", "note"},
        {"invoice", "pay 1020", "note"},
        {"invoice", "note without fee", "pay 816", "its fee"},
        {"invoice", "note without fee", "pay 800", "its fee"},
        {"invoice", "pay 400", "note", "pay 416"},
        {"invoice", "pay 400", "pay 416", "note"},
        {"invoice", "pay 400", "pay 416", "note", "400 deleted"},
        {"invoice", "other invoice", "note", "pay 816", "note to the other"},
        {"invoice", "other invoice", "pay 1020", "note", "note to the other"},
        {"invoice", "other invoice", "note", "note to the other", "pay 816", "note back"},
        {"invoice", "note", "pay 816", "816 on 28"},
        {"invoice", "note", "pay 816", "816 is 500"},
        {"invoice", "note", "pay 816", "816 deleted"},
        {"invoice", "note", "pay 800", "800 is 816"},
        {"invoice", "note", "pay 816", "note deleted"},
        {"invoice", "note", "pay 800", "note of 300"},
        {"invoice", "note", "pay 816", "invoice of 1100"},
        {"invoice", "note", "pay 800", "invoice of 900"},
        {"invoice", "note", "pay 816", "fee deleted", "its fee"},
        {"in two parts", "pay 400", "note", "pay 416"},
        {"in two parts", "note", "pay 816", "note of 300"},
        {"paid at once", "note", "invoice on 17"},
        {"invoice", "pay 1020", "refund on 24", "refund deleted"},
        {"invoice", "pay 1020", "note on 25", "refund on 24", "note deleted"},
        {"invoice", "pay 1020", "note on 25", "all back", "all back is 204"},
        {"invoice", "pay 1020", "all back", "pay 816 on 28", "note on 25"},
        {"in two parts", "pay 1020", "refund on 24", "note on 25"},
        {"invoice", "withhold 200", "pay 820"},
        {"invoice", "pay 820", "pay 200", "withhold 200"},
        {"invoice", "pay 400", "invoice of 1100"},
        {"invoice", "pay 400", "invoice of 300"},
        {"invoice", "pay 400", "pay 416", "invoice of 1100"},
        {"invoice", "pay 1020", "invoice of 1100"},
        {"invoice", "pay 400", "400 is 100"},
        {"invoice", "pay 400", "400 is 700"},
        {"invoice", "pay 400", "note", "400 is 100"},
        {"invoice", "pay 400", "pay 416", "400 deleted"},
        {"invoice", "pay 416", "pay 400", "invoice of 900"},
        {"invoice", "pay 1020 on 28", "pay 400"},
        {"invoice", "pay 1020 on 28", "pay 400", "1020 is 620"},
        {"in two parts", "pay 620", "invoice of 1100", "in one part"},
        {"invoice", "pay 400", "in two", "invoice of 900"},
        {"note alone", "pay back 204"},
        {"note alone", "pay back 204", "204 is 100"},
        {"note alone", "pay back 204", "note of 300"},
    };
    for (const auto& order : orders) {
        SCOPED_TRACE(testing::PrintToString(order));
        for (const std::string_view step : order)
            do_step(step);
        // Has to be kept before type_afresh, which deletes the entries it was taken from.
        const std::string corrected = fees();
        type_afresh();
        EXPECT_EQ(corrected, afresh);
        // After a fatal failure entries may be left in the ledger, and the orders that follow
        // would fail because of them.
        if (HasFatalFailure())
            return;
    }
}

TEST_F(FeeOrders, a_fee_that_is_paid_in_parts_has_one_for_each)
{
    const struct {
        std::vector<std::string_view> then;
        std::string_view fees;
    } cases[] = {
        {{}, R"({ "12/1 392.16 20/03/26", "12/1 607.84 open" })"},
        {{"pay 620"}, R"({ "12/1 392.16 20/03/26", "12/1 607.84 25/03/26" })"},
        {{"pay 620", "400 deleted"}, R"({ "12/1 392.16 open", "12/1 607.84 25/03/26" })"},
        {{"400 deleted"}, R"({ "12/1 1000.00 open" })"},
        {{"400 deleted", "pay 1020"}, R"({ "12/1 1000.00 20/03/26" })"},
        {{"pay 620", "invoice of 900"}, R"({ "12/1 392.16 20/03/26", "12/1 507.84 25/03/26" })"},
    };
    for (const auto& [then, expected] : cases) {
        SCOPED_TRACE(testing::PrintToString(then));
        do_step("invoice");
        do_step("pay 400");
        for (const std::string_view step : then)
            do_step(step);
        EXPECT_EQ(fees(), expected);
        std::vector<JournalEntry> all;
        for (const auto& found : scan(DBPN::by_number()))
            ASSERT_TRUE(read_entry(found[DBPN::number], all.emplace_back()).ok());
        clear(all);
    }
}

// What the note takes off is the last that counts, as with a fee that is paid whole.
TEST_F(FeeOrders, a_part_is_paid_also_of_a_fee_with_a_credit_note)
{
    const struct {
        std::vector<std::string_view> steps;
        std::string_view fees;
    } cases[] = {
        {{"invoice", "note", "pay 400"},
            R"({ "12/1 392.16 20/03/26", "12/1 607.84 open", "13/1 -200.00 open" })"},
        {{"invoice", "note on 25", "pay 400"},
            R"({ "12/1 392.16 20/03/26", "12/1 607.84 open", "13/1 -200.00 open" })"},
        {{"invoice", "note", "pay 400", "pay 416"},
            R"({ "12/1 392.16 20/03/26", "12/1 607.84 25/03/26", "13/1 -200.00 25/03/26" })"},
        {{"invoice", "pay 400", "note", "pay 416"},
            R"({ "12/1 392.16 20/03/26", "12/1 607.84 25/03/26", "13/1 -200.00 25/03/26" })"},
        {{"in two parts", "note", "pay 620"},
            R"({ "12/1 500.00 25/03/26", "12/2 107.84 25/03/26", "12/2 392.16 open", "13/1 -200.00 open" })"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::PrintToString(c.steps));
        for (const std::string_view step : c.steps)
            do_step(step);
        EXPECT_EQ(fees(), c.fees);
        std::vector<JournalEntry> all;
        for (const auto& found : scan(DBPN::by_number()))
            ASSERT_TRUE(read_entry(found[DBPN::number], all.emplace_back()).ok());
        clear(all);
    }
}

TEST_F(FeeOrders, an_instalment_that_is_paid_stays_so_when_a_part_of_the_next_one_is)
{
    do_step("in two parts");
    // The first instalment to the cent: 500 plus 110 VAT less 100 withheld.
    pay("510", 20);
    FeePayment paid;
    ASSERT_TRUE(fees_paid_by(entry_with("510"), paid).ok());
    ASSERT_EQ(paid.fees.size(), 1U);
    // No part of the second instalment may count as begun, or it would be split over a rounding
    // difference.
    EXPECT_EQ(paid.fees[0].begun.sign(), 0) << "its rounding";
    pay("102", 25);
    // 102 of the 510 due on the second instalment is a fifth, so 100 of its 500.
    EXPECT_EQ(fees(), R"({ "12/1 500.00 20/03/26", "12/2 100.00 25/03/26", "12/2 400.00 open" })");
}

TEST_F(FeeOrders, schedules_have_what_the_payee_gets_or_gives_back)
{
    const struct {
        std::vector<std::string_view> steps;
        std::string_view dues;
    } cases[] = {
        {{"in two parts", "pay 400"}, R"({ "110.00", "510.00" })"},
        {{"invoice", "pay 1020", "note"}, R"({ "-204.00" })"},
        {{"invoice", "pay 1020", "withhold 200", "invoice of 1100"}, R"({ "102.00" })"},
        {{"note alone in two parts"}, R"({ "-102.00", "-102.00" })"},
        {{"note alone", "pay back 204"}, "{}"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(testing::PrintToString(c.steps));
        for (const std::string_view step : c.steps)
            do_step(step);
        std::vector<std::string> dues;
        // Shared by all the items of one case, and new for the next, whose entries are different.
        PartyBills bills;
        for (const auto& item : scan(DBPA::by_document(lawyer)))
            for (const ItemDue& due : dues_to_party(item, bills))
                dues.push_back(shown(due.still_due.euro));
        EXPECT_EQ(testing::PrintToString(dues), c.dues);
        std::vector<JournalEntry> all;
        for (const auto& found : scan(DBPN::by_number()))
            ASSERT_TRUE(read_entry(found[DBPN::number], all.emplace_back()).ok());
        clear(all);
    }
}

TEST_F(FeeOrders, what_was_withheld_without_an_item_is_no_money_of_hers)
{
    // Asked with an empty entry, so nothing typed at the moment is left out of the count or added
    // to it.
    const auto set_off = [] { return shown(money_to_set_off(lawyer, JournalEntry())); };
    const auto on_account = [](const char* reason, const char* account, const char* amount) {
        written(transfer(reason, lawyer, account, "", amount));
    };
    do_step("invoice");
    on_account("GIRO", tax_office, "200");
    // The 200 is just what the fee of 1000 withholds, so it is not money the payee holds in
    // advance.
    EXPECT_EQ(set_off(), "0.00");
    on_account("PAG", bank, "300");
    EXPECT_EQ(set_off(), "300.00");
    do_step("pay 1020");
    on_account("GIRO", tax_office, "50");
    // The tax office now has 250 for a withholding of 200. The 50 beyond it counts as the payee's,
    // on top of the 300 from the bank.
    EXPECT_EQ(set_off(), "350.00") << "more than is withheld";
}

TEST_F(FeeOrders, what_a_credit_note_takes_may_come_back_at_any_time)
{
    // The refund comes before, on and after the day of the note, and is typed both before and
    // after it. The six rounds expect one result: the invoice paid on the 20th, the note on the
    // 25th, whatever the day of the refund.
    for (const std::string_view refund : {"refund on 24", "refund on 25", "refund on 28"})
        for (const bool note_first : {true, false}) {
            SCOPED_TRACE(testing::Message() << refund << ' ' << note_first);
            do_step("invoice");
            do_step("pay 1020");
            do_step(note_first ? "note on 25" : refund);
            do_step(note_first ? refund : "note on 25");
            EXPECT_EQ(fees(), R"({ "12/1 1000.00 20/03/26", "13/1 -200.00 25/03/26" })");
            // Also leaves the ledger empty for the next round.
            type_afresh();
        }
}

TEST_F(FeeOrders, a_credit_notes_fee_that_was_typed_by_hand_is_paid_with_the_invoice)
{
    // The note, its card and the payment in four orders. 816 must pay both cards, although 816 /
    // 1020 × 1000 = 800 is all it covers of the invoice as long as the note is not there.
    const std::vector<std::string_view> orders[] = {
        {"note, but no fee", "its fee by hand", "pay 816"},
        {"note, but no fee", "pay 816", "its fee by hand"},
        {"its fee by hand", "note, but no fee", "pay 816"},
        {"pay 816", "its fee by hand", "note, but no fee"},
    };
    for (const auto& order : orders) {
        SCOPED_TRACE(testing::PrintToString(order));
        do_step("invoice");
        for (const std::string_view step : order)
            do_step(step);
        EXPECT_EQ(fees(), R"({ "12/1 1000.00 20/03/26", "13/1 -200.00 20/03/26" })");
        do_step("note deleted");
        // Without the note the payment covers 800 and 200 opens again. The card typed by hand
        // outlives its note and merely becomes open, so the steps below have to delete it
        // separately.
        EXPECT_EQ(fees(), R"({ "12/1 200.00 open", "12/1 800.00 20/03/26", "13/1 -200.00 open" })");
        for (const std::string_view step : {"fee deleted", "816 deleted", "invoice deleted"})
            do_step(step);
    }
}

TEST_F(FeeOrders, what_went_to_the_tax_office_pays_no_payee)
{
    for (const bool is_printed : {false, true}) {
        do_step("invoice");
        do_step("withhold 200");
        do_step("pay 820");
        // 820 of 1020 is 803.92 of the fee. The item is settled by 200 + 820 = 1020, yet 200 of
        // that never reached the payee, so 196.08 stays open.
        EXPECT_EQ(fees(), R"({ "12/1 196.08 open", "12/1 803.92 20/03/26" })");
        if (is_printed) {
            ASSERT_GT(unlink_open_items({march(1), march(31)}), 0);
        }
        do_step("pay 200");
        EXPECT_EQ(fees(), R"({ "12/1 196.08 25/03/26", "12/1 803.92 20/03/26" })");
        // The round with the journal printed is the last, so nothing needs an empty ledger after
        // it.
        if (!is_printed)
            type_afresh();
    }
}

TEST_F(FeeOrders, what_went_to_the_tax_office_beyond_a_corrected_invoice_pays_no_more_than_that)
{
    do_step("invoice");
    do_step("withhold 200");
    do_step("pay 800");
    do_step("invoice of 900");
    // An invoice of 900 withholds 180 and gives the payee 918. Of the 200 sent to the tax office
    // 20 is beyond that 180 and counts as paid on its own day: 20 / 918 × 900 = 19.61. The 800
    // pays 784.31, and 98 is still due, 96.08 of the fee.
    EXPECT_EQ(fees(), R"({ "12/1 19.61 18/03/26", "12/1 784.31 20/03/26", "12/1 96.08 open" })")
        << "820 of 918";
}

TEST_F(FeeOrders, a_fee_that_withholds_less_is_paid_once_the_payee_has_the_rest)
{
    do_step("invoice");
    do_step("pay 1020");
    // Changes the first card as a user would; settle_fee has to follow, so that the other amounts
    // agree with the new withholding.
    const auto withhold_of_it = [](int amount) {
        ASSERT_TRUE(change_card<DBPM::Stored>(1, [&](auto& fee) {
            fee.set(DBPM::withholding, rules::in_both(amount));
            return rules::settle_fee(fee), 0;
        }).ok());
    };
    withhold_of_it(0);
    // With nothing withheld she should get 1220 and has 1020. The card becomes open as a whole
    // here, not split into parts; 200 more completes it on the 25th, and with 200 withheld again
    // the 1020 of the 20th is enough.
    EXPECT_EQ(fees(), R"({ "12/1 1000.00 open" })");
    do_step("pay 200");
    EXPECT_EQ(fees(), R"({ "12/1 1000.00 25/03/26" })");
    withhold_of_it(200);
    EXPECT_EQ(fees(), R"({ "12/1 1000.00 20/03/26" })");
}

TEST_F(FeeOrders, an_entry_of_several_rows_pays_what_it_leaves_to_the_payee)
{
    const struct {
        std::vector<std::string_view> steps;
        std::string_view fees;
    } cases[] = {
        {{"invoice", "pay in rows"}, R"({ "12/1 196.08 open", "12/1 803.92 20/03/26" })"},
        {{"invoice", "pay in rows without #"}, R"({ "12/1 196.08 open", "12/1 803.92 20/03/26" })"},
        {{"invoice", "other invoice", "pay both in rows"},
            R"({ "12/1 1000.00 20/03/26", "14/1 500.00 20/03/26" })"},
    };
    for (const auto& c : cases) {
        for (const std::string_view step : c.steps)
            do_step(step);
        EXPECT_EQ(fees(), c.fees) << c.steps.back();
        type_afresh();
    }
}

// A fee of 1.000 without an invoice, of which she gets 800.
TEST_F(FeeOrders, what_was_paid_on_account_pays_a_fee_whatever_was_typed_first)
{
    const struct {
        std::vector<std::pair<const char*, int>>
            typed;  // 1000 is the fee; an amount again corrects that payment
        std::string_view fees;
    } cases[] = {
        {{{"800", 10}, {"1000", 12}}, R"({ "15/1 1000.00 10/03/26" })"},
        {{{"900", 10}, {"1000", 5}}, R"({ "15/1 1000.00 10/03/26" })"},
        {{{"1000", 5}, {"500", 20}, {"300", 10}}, R"({ "15/1 1000.00 20/03/26" })"},
        {{{"300", 10}, {"500", 20}, {"1000", 5}}, R"({ "15/1 1000.00 20/03/26" })"},
        {{{"700", 10}, {"1000", 5}}, R"({ "15/1 1000.00 open" })"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        std::vector<JournalEntry> all;
        for (const auto& [amount, day] : c.typed) {
            const bool is_fee = std::string_view(amount) == "1000";
            // An expense account against the payee, without an invoice, VAT or item, so the fee is
            // the plain amount of the row.
            JournalEntry entry = is_fee ? transfer("GIRO", "31.03.001", lawyer, "", amount)
                                        : transfer("PAG", lawyer, bank, "", amount);
            entry.head.set(DBPN::date, march(day)).set(DBPN::document_date, march(day));
            entry.head.set(DBPN::document, is_fee ? "15" : amount);
            type(entry);
            all.push_back(entry_with(is_fee ? "15" : amount));
        }
        EXPECT_EQ(fees(), c.fees);
        clear(all);
    }
}

TEST_F(FeeOrders, a_fee_without_an_invoice_follows_all_rows_of_its_payee)
{
    JournalEntry receipt = transfer("GIRO", "31.03.001", lawyer, "", "900");
    receipt.head.set(DBPN::document, "15");
    type(receipt);
    // The same 900 for the payee, written in four ways: over two expense accounts, with one side
    // per row, after a row that does not concern her, and before one that pays her 720, which is
    // 900 less 20 %. In the last case too the fee is expected to stay open.
    const std::vector<GeneralRow> corrections[] = {
        {{"31.03.001", lawyer, "", 600, 600}, {"31.03.002", lawyer, "", 300, 300}},
        {{"31.03.001", "", "", 900, {}}, {"", lawyer, "", {}, 900}},
        {{"31.03.002", bank, "", 10, 10}, {"31.03.001", lawyer, "", 900, 900}},
        {{"31.03.001", lawyer, "", 900, 900}, {lawyer, bank, "", 720, 720}},
    };
    for (const auto& rows : corrections) {
        correct("15", [&](JournalEntry& entry) { entry.rows = rows; });
        EXPECT_EQ(fees(), R"({ "15/1 900.00 open" })") << &rows - corrections;
    }
}

TEST_F(FeeOrders, an_invoice_that_comes_to_a_payee_without_a_card_keeps_no_fee)
{
    do_step("invoice");
    // Makes the supplier a payee whose card code is empty.
    change(DBCF::by_code(supplier), [](auto& party) { party.set(DBCF::CFPE, true).set(DBCF::CFPX, ""); });
    correct("12", [](JournalEntry& entry) { entry.party = supplier; });
    // Looks through the cards of all payees, so the old payee's fee must be gone as well as none
    // made for the new one.
    EXPECT_FALSE(has_record(DBPM::by_number()));
}

TEST_F(FeeOrders, what_was_typed_on_a_fee_is_withheld_once_in_however_many_instalments)
{
    do_step("invoice");
    ASSERT_TRUE(change_card<DBPM::Stored>(1, [&](auto& fee) {
        // Figures that no rate would give again: 150 instead of 200, and 85. If the split worked
        // them out afresh they would be lost.
        fee.set(DBPM::withholding, rules::in_both(150)).set(DBPM::enasarco, rules::in_both(85));
        return rules::settle_fee(fee), 0;
    }).ok());
    const auto figures = [] {
        std::string all;
        for (const auto& fee : scan(DBPM::by_payee("P00010")))
            all += shown(fee[DBPM::gross].euro) + ' ' + shown(fee[DBPM::withholding].euro) + ' '
                + shown(fee[DBPM::enasarco].euro) + ' ' + shown(fee[DBPM::to_pay].euro) + '\n';
        return all;
    };
    const auto take_terms = [](const char* terms) {
        correct("12", [&](JournalEntry& entry) { entry.head.set(DBPN::terms, terms); });
    };
    take_terms("RB3060");
    // Half of each figure per instalment, 500 - 75 - 42.50 = 382.50, and back to 765 in one. The
    // typed amounts are shared out, not repeated on each card.
    EXPECT_EQ(figures(), "500.00 75.00 42.50 382.50\n500.00 75.00 42.50 382.50\n");
    take_terms("BB30");
    EXPECT_EQ(figures(), "1000.00 150.00 85.00 765.00\n");
}

// Two receipts of one payee: what she gets of the first is to cover that one alone.
TEST_F(FeeOrders, money_on_account_counts_without_what_others_get_of_it)
{
    const char* const institute = "25.01.001";
    const struct {
        const char* what;
        bool has_inps;
        std::vector<GeneralRow> payment;
        std::string_view fees;
        // The default for the rows that leave it out; 4000 makes the first receipt far too large
        // for the payment, so that the second is the one it can cover.
        const char* first_receipt = "1000";
    } cases[] = {
        {"bank's order", false,
            {{lawyer, "", "", 1000, {}}, {"", bank, "", {}, 800}, {"", tax_office, "", {}, 200}},
            R"({ "15/1 1000.00 20/03/26", "16/1 200.00 open" })"},
        {"all to her", false, {{lawyer, bank, "", 960, 960}},
            R"({ "15/1 1000.00 20/03/26", "16/1 200.00 20/03/26" })"},
        {"without contributions", true, {{lawyer, bank, "", 752, 752}},
            R"({ "15/1 1000.00 20/03/26", "16/1 200.00 open" })"},
        {"contributions beside it", true, {{lawyer, bank, "", 710, 710}, {lawyer, institute, "", 48, 48}},
            R"({ "15/1 1000.00 open", "16/1 200.00 20/03/26" })"},
        {"by credit card", true, {{lawyer, "22.01.003", "", euro("150,40"), euro("150,40")}},
            R"({ "15/1 4000.00 open", "16/1 200.00 20/03/26" })", "4000"},
        {"from an account without a line of the balance sheet", false, {{lawyer, "22.01.002", "", 160, 160}},
            R"({ "15/1 4000.00 open", "16/1 200.00 20/03/26" })", "4000"},
    };
    // For the last case: money from this account must count although the account has no such line.
    change(DBSK::by_code("22.01.002"), [](auto& added) { added.set(DBSK::layout_line, ""); });
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        change(TBQC::by_code("PROF"), [&](auto& kind) {
            // These make 1000 × 0.80 × 0.24 × 0.25 = 48 to hold back besides the 200, so 752 is
            // left; on the receipt of 200 it is 9.60, which leaves 150.40. Set in each round, as
            // the cases share one record.
            kind.set(TBQC::QCGI, c.has_inps).set(TBQC::QCii, 80).set(TBQC::QCPI, 24).set(TBQC::QCPP, 25);
        });
        std::vector<JournalEntry> all;
        const auto add = [&](JournalEntry entry, const char* document, int day) {
            entry.head.set(DBPN::document, document);
            entry.head.set(DBPN::date, march(day)).set(DBPN::document_date, march(day));
            type(entry);
            all.push_back(entry_with(document));
        };
        add(transfer("GIRO", "31.03.001", lawyer, "", c.first_receipt), "15", 5);
        add(transfer("GIRO", "31.03.001", lawyer, "", "200"), "16", 6);
        JournalEntry payment = new_entry(DBPN::general, "PAG", march(20));
        payment.rows = c.payment;
        add(payment, "P", 20);
        EXPECT_EQ(fees(), c.fees);
        // A change of words alone: the payment is worked out again at saving and must not count
        // its own earlier effect.
        correct("P", [](JournalEntry& entry) { entry.rows[0].description = "Corretto"; });
        EXPECT_EQ(fees(), c.fees) << "corrected";
        clear(all);
    }
}

TEST_F(FeeOrders, a_payment_on_account_that_is_lowered_still_pays_what_another_one_completes)
{
    // Hides the fixture's pay: this one names no item, so the money is on account.
    const auto pay = [](const char* amount, int day) {
        JournalEntry payment = transfer("PAG", lawyer, bank, "", amount);
        payment.head.set(DBPN::date, march(day)).set(DBPN::document, amount);
        type(payment);
    };
    JournalEntry note = transfer("GIRO", "31.03.001", lawyer, "", "1000");
    note.head.set(DBPN::document, "15").set(DBPN::date, march(5)).set(DBPN::document_date, march(5));
    type(note);
    pay("900", 20);
    pay("200", 10);
    correct_payment("900", "650", 20);
    // She needs 800. By the 20th she has 200 + 650 = 850, so the fee stays paid that day; with 550
    // it is 750, and the fee opens.
    EXPECT_EQ(fees(), R"({ "15/1 1000.00 20/03/26" })");
    correct_payment("900", "550", 20);
    EXPECT_EQ(fees(), R"({ "15/1 1000.00 open" })");
}

TEST_F(FeeOrders, a_credit_notes_first_instalment_stays_paid_when_its_card_is_changed)
{
    do_step("note alone in two parts");
    do_step("pay back 102");
    do_step("first card changed");
    // The 102 belongs to the first instalment. Saving its card for the sake of another field must
    // neither open it nor move the payment to the second.
    EXPECT_EQ(fees(), R"({ "13/1 -100.00 20/03/26", "13/2 -100.00 open" })");
}

TEST_F(FeeOrders, the_journals_print_changes_no_day_of_payment)
{
    do_step("invoice");
    do_step("pay 200");
    do_step("withhold 200 on 28");
    ASSERT_GT(unlink_open_items({march(1), march(31)}), 0);
    // Dated before the two entries above but typed after the print. Each part keeps the day of its
    // own money, the 20th and the 25th, and the day of the withholding, the 28th, appears nowhere.
    do_step("pay 820");
    EXPECT_EQ(fees(), R"({ "12/1 196.08 25/03/26", "12/1 803.92 20/03/26" })");
}

TEST_F(FeeOrders, what_went_to_the_tax_office_in_a_closed_year_pays_no_payee)
{
    do_step("invoice");
    do_step("withhold 200");
    do_step("pay 820");
    ASSERT_GT(unlink_open_items({march(1), march(31)}), 0);
    // From here the entry that carried the 200 to the tax office can no longer be read, yet the
    // next payment must still be taken as the missing 200 and not as too much.
    remove_all_entries();
    do_step("pay 200");
    EXPECT_EQ(fees(), R"({ "12/1 196.08 25/03/26", "12/1 803.92 20/03/26" })");
}

TEST_F(FeeOrders, money_comes_back_also_after_its_withholding_was_remitted)
{
    do_step("invoice");
    do_step("pay 1020");
    remit(1);
    do_step("all back");
    // The whole 1020 comes back with no note to explain it; the remitted fee stays paid all the
    // same.
    EXPECT_EQ(fees(), R"({ "12/1 1000.00 20/03/26" })");
    do_step("all back is 204");
    do_step("note on 25");
    EXPECT_EQ(fees(), R"({ "12/1 1000.00 20/03/26", "13/1 -200.00 25/03/26" })");
    do_step("refund deleted");
    // The payment is what made the fee paid, so it cannot be deleted once the withholding has been
    // remitted.
    EXPECT_EQ(ZRTDeleteArc(DBPN::code, entry_with("1020").number()), refusal::fee_already_remitted);
}

TEST_F(FeeOrders, a_part_stays_as_it_was_typed_or_remitted)
{
    do_step("invoice");
    do_step("pay 400");
    remit(1);
    do_step("invoice of 1100");
    // The remitted part keeps its amount and the open one takes the whole increase: 1100 - 392.16
    // = 707.84.
    EXPECT_EQ(fees(), R"({ "12/1 392.16 20/03/26", "12/1 707.84 open" })");
    EXPECT_EQ(ZRTDeleteArc(DBPN::code, entry_with("400").number()), refusal::fee_already_remitted);

    do_step("other invoice");
    JournalEntry payment = transfer("PAG", lawyer, bank, "2614", "255");
    type(payment);
    // The card of the part that the 255 paid: 255 / 510 × 500 = 250. The number depends on the
    // cards made by the steps before, so a step added above may change it.
    constexpr std::int32_t paid_part = 4;
    ASSERT_TRUE(change_card<DBPM::Stored>(paid_part, [&](auto& part) {
        // A day and a slip other than those the payment gave, to show that saving the invoice
        // again leaves them.
        return part.set(DBPM::paid_on, march(30)).set(DBPM::slip, "7"), 0;
    }).ok());
    correct("14", [](auto& entry) { entry.vat_rows = work_worth("600"); });
    const auto part = find_record(DBPM::by_number(paid_part));
    // The invoice has grown from 500 to 600, but the paid part is still 250.
    EXPECT_EQ(shown(part[DBPM::gross].euro) + ' ' + std::string(part[DBPM::slip]), "250.00 7");
    EXPECT_EQ(part[DBPM::paid_on], march(30));
}

TEST_F(FeeOrders, what_was_typed_on_a_part_stays_when_its_invoice_is_saved_again)
{
    do_step("invoice");
    do_step("pay 400");
    // Writes one field on a card, saves the invoice again with "invoice on 17" and reads the card
    // by the same number; the card must thus survive the saving, not be replaced by a new one.
    const auto type_on = [](std::int32_t fee, const auto& field, const auto& value) {
        EXPECT_TRUE(change_card<DBPM::Stored>(fee, [&](auto& card) {
            return rules::settle_fee(card.set(field, value)), 0;
        }).ok());
        do_step("invoice on 17");
        return find_record(DBPM::by_number(fee))[field] == value;
    };
    EXPECT_TRUE(type_on(1, DBPM::year, 2025));
    // The second call saves an invoice that already has that date, so nothing but the saving
    // itself could touch the card.
    EXPECT_TRUE(type_on(2, DBPM::expenses, rules::in_both(30)));
}
