// The fees and assets that an entry has made, when that entry is corrected, paid otherwise or deleted.
#include "tests/accounting/answered_questions.h"
#include "tests/accounting/ledger_fixture.h"

#include "common/assets.h"
#include "common/errors-accounting.h"
#include "common/fees.h"
#include "norvo/accounting/assets/entry_assets.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/accounting/fees/remittance.h"
#include "norvo/accounting/unlinking.h"
#include "records/DBPE.h"
#include "records/TBPG.h"
#include "records/TBQA.h"
#include "records/TBQC.h"

using namespace norvo;

namespace {

// A test stores an entry, lets with_fee or pn2ce_write make its cards, then writes the entry
// again, pays it or deletes it, and compares the short texts of fee and asset. Fees are numbered
// from 1 in the order they are made. What must be paid before a fee counts as paid is the amount
// plus VAT less the withholding: for 700 at 22% that is 700 + 154 - 140 = 714.
class MadeCards : public Ledger {
protected:
    static constexpr const char* lawyer = "F00010";
    static constexpr const char* vehicles = "02.01.006";

    MadeCards()
        : Ledger("professionals")
    {
    }

    // The flag payee_in_credit is set here because invoice leaves it out. The terms "BB30" give
    // one fee, and "RB3060" gives two, one for each instalment, unless a test changes those terms.
    static JournalEntry of_lawyer(const char* document, std::vector<VatRow> rows, const char* terms = "BB30")
    {
        JournalEntry entry = invoice("FA", lawyer, document, std::move(rows));
        entry.head.set(DBPN::terms, terms).set(DBPN::payee_in_credit);
        return entry;
    }
    // Answers how many fees the payment is said to cover, and marks them.
    static int mark_paid(const JournalEntry& payment)
    {
        FeePayment paid;
        EXPECT_TRUE(fees_paid_by(payment, paid).ok());
        int marked = 0;
        // Fees that the payment doesn't cover are passed over. A paid_on of 0 means that the list
        // brings no date for the fee, and the payment's own date is used. Each success adds 1, so
        // a refused mark lowers the count that tests compare.
        for (const OpenFee& open : paid.fees)
            if (open.covered)
                marked += mark_fee_paid(
                    open, open.paid_on != 0 ? open.paid_on : payment.head[DBPN::date], payment.number())
                              .ok();
        return marked;
    }
    // Puts gross, withholding and state into one text, such as "850.00 170.00 21/03/26", with
    // "open" while the payment date is blank and "none" once the fee is gone.
    static std::string fee(std::int32_t number)
    {
        const auto found = find_record(DBPM::by_number(number));
        return !found ? "none"
                      : shown(found[DBPM::gross].euro) + ' ' + shown(found[DBPM::withholding].euro) + ' '
                + (found.blank(DBPM::paid_on) ? "open"
                                              : date_text(found[DBPM::paid_on], date_form::separators));
    }
    // Puts cost, depreciable and updated value into one text, or "none" when the asset is gone.
    static std::string asset(std::int32_t number)
    {
        const auto found = find_record(DBCE::by_number(number));
        return found ? shown(found[DBCE::cost].euro) + ' ' + shown(found[DBCE::depreciable].euro) + ' '
                + shown(found[DBCE::updated].euro)
                     : "none";
    }
    // Stores the purchase, has its asset proposed and writes that, after filling in the category
    // that the proposal is given by hand. The first asset made this way has number 1260001, which
    // the tests then look up.
    static JournalEntry with_asset(const char* code, const char* amount)
    {
        const JournalEntry entry = written(invoice("FA", supplier, "7", {line(vehicles, amount, code)}));
        AssetProposal proposal;
        EXPECT_TRUE(propose_assets(entry, AssetWork::cards, proposal).ok());
        for (AssetLine& made : proposal.lines)
            made.category = "AV";
        EXPECT_TRUE(pn2ce_write(entry, AssetWork::cards, proposal.lines).failures.empty());
        return entry;
    }
};

}

// These payments name no item, so they are added up against the fee on account. The note carries
// no VAT, so 850 with 170 withheld leaves 680 to pay. After each correction or deletion the fee is
// judged again by the payments that are then stored, and it takes the date of the one that
// completes the sum.
TEST_F(MadeCards, payments_on_account_pay_a_fee_as_if_typed_afresh)
{
    const auto pay = [](const char* amount, int day) {
        JournalEntry payment = transfer("PAG", lawyer, bank, "", amount);
        payment.head.set(DBPN::payee_in_debit).set(DBPN::date, march(day));
        return written(payment);
    };
    // Takes the entry by value, so the caller's copy keeps its number and first amount, and each
    // call corrects the same stored entry.
    const auto correct = [](JournalEntry entry, const char* amount) {
        entry.rows[0].debit = entry.rows[0].credit = euro(amount);
        written(entry);
    };
    JournalEntry note = transfer("GIRO", "31.03.001", lawyer, "", "850");
    note.head.set(DBPN::payee_in_credit);
    note = with_fee(note);
    const JournalEntry first = pay("300", 21);
    EXPECT_EQ(mark_paid(first), 0);
    // Now 680 covers the fee alone. Nobody calls mark_paid again: correcting the stored payment is
    // enough to mark the fee, and the next correction opens it.
    correct(first, "680");
    EXPECT_EQ(fee(1), "850.00 170.00 21/03/26") << "the whole of it";
    correct(first, "300");
    EXPECT_EQ(fee(1), "850.00 170.00 open");

    const JournalEntry second = pay("380", 27);
    EXPECT_EQ(mark_paid(second), 1) << "in two parts";
    EXPECT_EQ(fee(1), "850.00 170.00 27/03/26");
    // 290 + 380 = 670 is 10 short of the 680 needed, and 300 closes the gap again.
    correct(first, "290");
    EXPECT_EQ(fee(1), "850.00 170.00 open");
    correct(first, "300");
    EXPECT_EQ(fee(1), "850.00 170.00 27/03/26");
    // At 1000 there are 800 to pay, more than the 680 she has had. At 800 there are 640, which the
    // payment of the 27th reaches.
    correct(note, "1000");
    EXPECT_EQ(fee(1), "1000.00 200.00 open") << "it is more than she got";
    correct(note, "800");
    EXPECT_EQ(fee(1), "800.00 160.00 27/03/26");
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, first.number()).ok());
    EXPECT_EQ(fee(1), "800.00 160.00 open");

    // 380 + 260 = 640 pays the fee again. Once a remittance is set on it, a payment dated the 5th
    // must not move its date, although that payment alone would cover it.
    EXPECT_EQ(mark_paid(pay("260", 28)), 1);
    const std::string paid = fee(1);
    change(DBPM::by_number(1), [](auto& remitted) { remitted.set(DBPM::remittance, 9); });
    pay("640", 5);
    EXPECT_EQ(fee(1), paid) << "what was remitted stays, though money of an earlier day is typed late";
}

TEST_F(MadeCards, a_fee_follows_its_invoice)
{
    // The row under N1 stays out of the gross but counts in what is to be paid: 700 - 140 + 30 =
    // 590, with the VAT of 154 left out.
    JournalEntry entry
        = with_fee(of_lawyer("12", {line(purchases, "700", "22"), line(purchases, "30", "N1")}));
    EXPECT_EQ(fee(1), "700.00 140.00 open") << "what she advanced is no fee";
    EXPECT_EQ(shown(find_record(DBPM::by_number(1))[DBPM::to_pay].euro), "590.00");
    entry.vat_rows[0] = line(purchases, "650", "22");
    written(entry);
    EXPECT_EQ(fee(1), "650.00 130.00 open");

    auto typed = find_record(DBPM::by_number(1));
    // The typed withholding is 20% of 500. When the invoice goes to 600 the gross follows, but the
    // withholding stays at 100 and doesn't become 120.
    typed.set(DBPM::taxable, rules::in_both(500)).set(DBPM::withholding, rules::in_both(100));
    ASSERT_TRUE(store_record(typed).ok());
    entry.vat_rows[0] = line(purchases, "600", "22");
    written(entry);
    EXPECT_EQ(fee(1), "600.00 100.00 open") << "what was typed stays";
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, entry.number()).ok());
    EXPECT_EQ(fee(1), "none");
}

// The invoice needs 1000 + 220 - 200 = 1020 and the note takes off 100 + 22 - 20 = 102, so 918
// settles the item. That one payment must mark both fees, and a new date or its deletion must
// reach both.
TEST_F(MadeCards, a_credit_notes_fee_is_paid_with_the_invoice_that_it_lowers)
{
    with_fee(of_lawyer("12", {line(purchases, "1000", "22")}));
    JournalEntry note = invoice("NCAF", lawyer, "13", {line(purchases, "100", "22")});
    // Puts the note on the item of invoice 12, so that a payment of this item finds the two fees
    // together.
    note.open_item = "2612";
    with_fee(note);
    with_fee(of_lawyer("14", {line(purchases, "2000", "22")}));
    // Invoice 14 needs 2000 + 440 - 400 = 2040, so 500 marks nothing and its fee stays open to the
    // end.
    EXPECT_EQ(mark_paid(written(transfer("PAG", lawyer, bank, "2614", "500"))), 0);
    JournalEntry payment = written(transfer("PAG", lawyer, bank, "2612", "918"));
    EXPECT_EQ(mark_paid(payment), 2);
    const auto fees = [] { return fee(1) + ", " + fee(2) + ", " + fee(3); };
    EXPECT_EQ(fees(), "1000.00 200.00 20/03/26, -100.00 -20.00 20/03/26, 2000.00 400.00 open");
    payment.head.set(DBPN::date, march(25));
    payment = written(payment);
    EXPECT_EQ(fees(), "1000.00 200.00 25/03/26, -100.00 -20.00 25/03/26, 2000.00 400.00 open");
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, payment.number()).ok());
    EXPECT_EQ(fees(), "1000.00 200.00 open, -100.00 -20.00 open, 2000.00 400.00 open");
}

TEST_F(MadeCards, fees_of_instalments_are_shared_anew)
{
    // Three cents can't be halved, so the first two fees are bound to differ. Shares carried over
    // from them would split 900 unevenly; two halves of 450.00 show that the split is worked out
    // again.
    JournalEntry entry = with_fee(of_lawyer("12", {line(purchases, "0.03", "22")}, "RB3060"));
    entry.vat_rows[0] = line(purchases, "900", "22");
    written(entry);
    EXPECT_EQ(fee(1) + ", " + fee(2), "450.00 90.00 open, 450.00 90.00 open");
}

// With the changed terms one instalment holds nothing but VAT. A single fee is then made for the
// whole 1000, and correcting the invoice must not add a second one.
TEST_F(MadeCards, an_instalment_of_vat_alone_makes_no_fee)
{
    change(TBPG::by_code("RB3060"), [](auto& terms) { terms.set(TBPG::CPca, 4); });  // and then the rest
    JournalEntry entry = with_fee(of_lawyer("12", {line(purchases, "1000", "22")}, "RB3060"));
    EXPECT_EQ(fee(1) + ", " + fee(2), "1000.00 200.00 open, none");
    entry.vat_rows[0] = line(purchases, "900", "22");
    written(entry);
    EXPECT_EQ(fee(1) + ", " + fee(2), "900.00 180.00 open, none");
}

TEST_F(MadeCards, a_fee_is_asked_for_again_once_another_party_was_typed_between)
{
    const JournalEntry of_her = with_fee(of_lawyer("12", {line(purchases, "700", "22")}));
    // The copy has the number of the stored entry, so writing it with another party replaces hers,
    // and the fee goes. For names_new_payee these two differ, while an entry compared with itself
    // doesn't.
    JournalEntry entry = of_her;
    entry.party = supplier;
    written(entry);
    EXPECT_EQ(fee(1), "none");
    EXPECT_TRUE(names_new_payee(entry, of_her));
    EXPECT_FALSE(names_new_payee(of_her, of_her));
}

TEST_F(MadeCards, a_fee_that_goes_to_another_payee_has_his_reason)
{
    ASSERT_TRUE(
        store_record(Record<DBPE::Stored>().set(DBPE::PECD, "P00020").set(DBPE::PECR, "AGMO"), 0).ok());
    // The supplier now points to payee P00020, whose reason is AGMO. The 115 withheld is 23% of
    // half of 1000; with the lawyer put back it is 20% of the whole, 200.
    change(
        DBCF::by_code(supplier), [](auto& agent) { agent.set(DBCF::CFPE, true).set(DBCF::CFPX, "P00020"); });
    // Goes through all stored fees, so one left behind by the earlier party would show as an
    // additional part of the text.
    const auto fees = [] {
        std::string all;
        for (const auto& made : scan(DBPM::by_number()))
            all += made[DBPM::payee] + ' ' + made[DBPM::reason] + ' ' + made[DBPM::rate_code] + ' '
                + fee(made[DBPM::number]) + "; ";
        return all;
    };
    JournalEntry entry = with_fee(of_lawyer("12", {line(purchases, "1000", "22")}));
    entry.party = supplier;
    entry = written(entry);
    EXPECT_EQ(fees(), "P00020 AGMO 23 1000.00 115.00 open; ");
    entry.party = lawyer;
    written(entry);
    EXPECT_EQ(fees(), "P00010 PROF 20 1000.00 200.00 open; ");
}

TEST_F(MadeCards, a_fee_is_proposed_anew_when_a_colleague_has_corrected_its_invoice)
{
    JournalEntry entry = written(of_lawyer("12", {line(purchases, "700", "22")}));
    // The proposal is held while the entry is written again behind it, which is what a colleague's
    // change amounts to. The answer of follow_entry is 0 while the entry is as it was, then
    // rows_changed with the proposal worked out anew (20% of 900 is 180.00), and key_not_found
    // once the entry is deleted.
    FeeProposal proposal = move_data_in_genpe(entry);
    EXPECT_EQ(follow_entry(proposal), 0);
    entry.vat_rows = {line(purchases, "900", "22")};
    written(entry);
    EXPECT_EQ(follow_entry(proposal), database::code::rows_changed);
    EXPECT_EQ(shown(proposal.fee[DBPM::withholding].euro), "180.00");
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, entry.number()).ok());
    EXPECT_EQ(follow_entry(proposal), database::code::key_not_found);
}

TEST_F(MadeCards, the_fees_of_a_payment_are_listed_anew_when_a_colleague_has_changed_them)
{
    with_fee(of_lawyer("12", {line(purchases, "700", "22")}));
    const JournalEntry payment = written(transfer("PAG", lawyer, bank, "2612", "714"));
    // This list stays as it was read while mark_paid reads and marks one of its own. After that
    // follow_entry reports the change and fills the list again; it is empty, because the only fee
    // has been paid.
    FeePayment listed;
    ASSERT_TRUE(fees_paid_by(payment, listed).ok());
    EXPECT_EQ(follow_entry(listed), 0);
    EXPECT_EQ(mark_paid(payment), 1);
    EXPECT_EQ(follow_entry(listed), database::code::rows_changed);
    EXPECT_TRUE(listed.fees.empty());
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, payment.number()).ok());
    EXPECT_EQ(follow_entry(listed), database::code::key_not_found);
}

TEST_F(MadeCards, a_payee_who_comes_into_a_stored_payment_is_asked_about_unless_that_has_paid_her_fee)
{
    with_fee(of_lawyer("12", {line(purchases, "700", "22")}));
    // The payment is first stored for the supplier alone, and the lawyer's row comes in by a
    // correction. Of the 714 needed, 300 leaves the fee open, while 714 pays it without a call of
    // mark_paid.
    for (const auto& [amount, has_paid] : {std::pair("300", false), std::pair("714", true)}) {
        JournalEntry payment = written(transfer("PAG", supplier, bank, "", "50"));
        payment.rows.push_back({lawyer, bank, "2612", euro(amount), euro(amount)});
        payment = written(payment);
        EXPECT_EQ(has_paid_its_fees(payment), has_paid) << fee(1);
        // Takes the money off item 2612 again, so that the next amount meets an unpaid fee.
        ASSERT_TRUE(ZRTDeleteArc(DBPN::code, payment.number()).ok());
    }
}

TEST_F(MadeCards, an_asset_bought_with_a_discount_follows_its_invoice)
{
    JournalEntry entry
        = written(invoice("FA", supplier, "7", {line(vehicles, "6200", "22"), line(vehicles, "-150", "22")}));
    // One asset stands for both rows, 6200 - 150 = 6050. When the discount grows to 200, the cost
    // must come from the two rows together, 6000, and not from the corrected row or the first one
    // alone.
    const AssetLine whole {.amount = rules::in_both(6050), .category = "AV"};
    ASSERT_TRUE(pn2ce_write(entry, AssetWork::cards, {whole}).failures.empty());
    ASSERT_TRUE(read_entry(entry.number(), entry).ok());
    entry.vat_rows[1] = line(vehicles, "-200", "22");
    written(entry);
    EXPECT_EQ(shown(find_record(DBCE::by_entry(entry.number()))[DBCE::cost].euro), "6000.00");
}

TEST_F(MadeCards, a_fee_knows_its_entry_and_the_payment_on_account)
{
    const auto note = [](const char* amount) {
        JournalEntry entry = transfer("GIRO", "31.03.001", lawyer, "", amount);
        entry.head.set(DBPN::payee_in_credit);
        return with_fee(entry);
    };
    // Neither note has a document or an item to tell it by. They need 400 and 240, and the payment
    // of 400 goes to the first. Deleting the second entry later must remove fee 2 and leave fee 1.
    const JournalEntry first = note("500");
    const JournalEntry second = note("300");
    JournalEntry payment = transfer("PAG", lawyer, bank, "", "400");
    payment.head.set(DBPN::payee_in_debit);
    payment = written(payment);
    EXPECT_EQ(mark_paid(payment), 1);
    EXPECT_EQ(fee(1) + ", " + fee(2), "500.00 100.00 20/03/26, 300.00 60.00 open");
    payment.head.set(DBPN::date, march(28));
    written(payment);
    EXPECT_EQ(fee(1), "500.00 100.00 28/03/26");
    // 4 covers nothing, so the fee opens. The restored 400 pays it on the 28th, the date that the
    // payment has by now.
    payment.rows[0].debit = payment.rows[0].credit = euro("4");
    written(payment);
    EXPECT_EQ(fee(1), "500.00 100.00 open");
    payment.rows[0].debit = payment.rows[0].credit = euro("400");
    written(payment);
    EXPECT_EQ(fee(1), "500.00 100.00 28/03/26");
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, payment.number()).ok());
    EXPECT_EQ(fee(1) + ", " + fee(2), "500.00 100.00 open, 300.00 60.00 open");
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, second.number()).ok());
    EXPECT_EQ(fee(1) + ", " + fee(2), "500.00 100.00 open, none");
    EXPECT_GT(first.number(), 0);
}

TEST_F(MadeCards, a_fee_follows_its_invoice_also_under_another_document_number)
{
    JournalEntry entry = of_lawyer("12", {line(purchases, "800", "22")});
    entry.head.set(DBPN::collection_reason, "CONT");
    entry = with_fee(entry);
    auto typed = find_record(DBPM::by_number(1));
    // The document number and date of the fee now differ from those of the invoice, so they can't
    // serve to match the two. The amounts must follow all the same, and the typed "12/A" must
    // stay. The -510.00 is 500 + 110 - 100, paid out at once.
    typed.set(DBPM::document, "12/A").set(DBPM::document_date, march(14));
    ASSERT_TRUE(store_record(typed).ok());
    entry.vat_rows = {line(purchases, "500", "22")};
    written(entry);
    EXPECT_EQ(balance("14.02.001") + ' ' + fee(1), "-510.00 500.00 100.00 15/03/26");
    EXPECT_EQ(find_record(DBPM::by_number(1))[DBPM::document], "12/A");
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, entry.number()).ok());
    EXPECT_EQ(fee(1), "none");
}

TEST_F(MadeCards, instalments_keep_what_was_typed_for_the_whole)
{
    FeeProposal proposal
        = move_data_in_genpe(written(of_lawyer("12", {line(purchases, "900", "22")}, "RB3060")));
    // The withholding is 20% of the typed 500 and not of 900. Two instalments then have 450 gross
    // and 50 withheld each.
    proposal.fee.set(DBPM::taxable, rules::in_both(500))
        .set(DBPM::not_taxable, rules::in_both(400))
        .set(DBPM::withholding, rules::in_both(100));
    ASSERT_TRUE(pn2pe_write(fees_by_instalment(proposal.fee, proposal.terms)).ok());
    EXPECT_EQ(fee(1) + ", " + fee(2), "450.00 50.00 open, 450.00 50.00 open");
}

TEST_F(MadeCards, what_was_typed_as_taxable_is_the_same_part_of_a_corrected_fee)
{
    JournalEntry entry = written(of_lawyer("12", {line(purchases, "1000", "22")}, "RB3060"));
    FeeProposal proposal = move_data_in_genpe(entry);
    // 60% of the fee is typed as taxable. When the invoice goes to 1500, each instalment has 750,
    // made of 450 taxable and 300 not, and 20% of 450 is 90.
    proposal.fee.set(DBPM::taxable, rules::in_both(600))
        .set(DBPM::not_taxable, rules::in_both(400))
        .set(DBPM::withholding, rules::in_both(120));
    ASSERT_TRUE(pn2pe_write(fees_by_instalment(proposal.fee, proposal.terms)).ok());
    const auto parts = [](std::int32_t number) {
        const auto found = find_record(DBPM::by_number(number));
        return fee(number) + ": " + shown(found[DBPM::taxable].euro) + " + "
            + shown(found[DBPM::not_taxable].euro);
    };
    entry.vat_rows = {line(purchases, "1500", "22")};
    entry = written(entry);
    EXPECT_EQ(parts(1), "750.00 90.00 open: 450.00 + 300.00");
    EXPECT_EQ(parts(2), parts(1));

    auto typed = find_record(DBPM::by_number(2));  // on the card of one instalment
    // Only the second instalment becomes taxable as a whole. Back at 1000, each fee keeps its own
    // proportion: 300 + 200 with 60 withheld on the first, 500 + 0 with 100 on the second.
    typed.set(DBPM::taxable, rules::in_both(750)).set(DBPM::not_taxable, {});
    typed.set(DBPM::withholding, rules::in_both(150));
    ASSERT_TRUE(store_record(typed).ok());
    entry.vat_rows = {line(purchases, "1000", "22")};
    written(entry);
    EXPECT_EQ(parts(1), "500.00 60.00 open: 300.00 + 200.00");
    EXPECT_EQ(parts(2), "500.00 100.00 open: 500.00 + 0.00");
}

TEST_F(MadeCards, a_payment_pays_the_fee_of_the_item_that_it_names)
{
    with_fee(of_lawyer("12", {line(purchases, "900", "22")}));
    with_fee(of_lawyer("13", {line(purchases, "200", "22")}));
    // Item 2612 needs 900 + 198 - 180 = 918. The 500 would be enough for invoice 13, which needs
    // 204, but it names the other item and so marks nothing.
    EXPECT_EQ(mark_paid(written(transfer("PAG", lawyer, bank, "2612", "500"))), 0);
    // 500 + 418 = 918 completes the item, so the fee takes the date of this second payment, and
    // follows it when that date is changed.
    JournalEntry rest = transfer("PAG", lawyer, bank, "2612", "418");
    rest.head.set(DBPN::date, march(28)).set(DBPN::document, "12").set(DBPN::document_date, march(15));
    rest = written(rest);
    EXPECT_EQ(mark_paid(rest), 1);
    EXPECT_EQ(fee(1) + ", " + fee(2), "900.00 180.00 28/03/26, 200.00 40.00 open");

    rest.head.set(DBPN::date, march(30));
    written(rest);
    EXPECT_EQ(fee(1), "900.00 180.00 30/03/26");

    // Once the 180 withheld is in a confirmed remittance, the payment that marked the fee can't be
    // deleted. The fees have to be released first, and then the deletion opens the fee again.
    Remittance remittance;
    remittance.head.set(DBPM::type, lpmt::remittance).set(DBPM::month, 3);
    remittance.rows.emplace_back()
        .set(DBRE::fee, 1)
        .set(DBRE::tribute, "1040")
        .set(DBRE::amount, rules::in_both(180));
    ASSERT_TRUE(add_card(remittance).ok() && confirm_remittance(remittance.number()).ok());
    EXPECT_EQ(ZRTDeleteArc(DBPN::code, rest.number()), refusal::fee_already_remitted);
    ASSERT_TRUE(release_fees(remittance, {}).ok());
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, rest.number()).ok());
    EXPECT_EQ(fee(1), "900.00 180.00 open");
}

TEST_F(MadeCards, what_is_paid_at_once_is_paid_without_the_withholding)
{
    JournalEntry entry = of_lawyer("12", {line(purchases, "800", "22")});
    entry.head.set(DBPN::collection_reason, "CONT");
    entry = with_fee(entry);
    // Writing the unchanged entry once more must not pay a second time: the account stays at -(800
    // + 176 - 160) = -816.00.
    written(entry);
    EXPECT_EQ(balance("14.02.001"), "-816.00");
    EXPECT_EQ(fee(1), "800.00 160.00 15/03/26");
    entry.vat_rows = {line(purchases, "500", "22")};
    written(entry);
    EXPECT_EQ(balance("14.02.001") + ' ' + fee(1), "-510.00 500.00 100.00 15/03/26");
}

TEST_F(MadeCards, an_asset_follows_its_purchase)
{
    // Under 22D4, 660 of the 1100 VAT is added to the cost, which makes 5660, and the other two
    // figures are 20% of that. At 4000 the same steps give 528, 4528 and 905.60.
    JournalEntry entry = with_asset("22D4", "5000");
    EXPECT_EQ(asset(1260001), "5660.00 1132.00 1132.00") << "with the VAT that can't be deducted";
    entry.vat_rows = {line(vehicles, "4000", "22D4")};
    written(entry);
    EXPECT_EQ(asset(1260001), "4528.00 905.60 905.60");

    auto typed = find_record(DBCE::by_number(1260001));
    typed.set(DBCE::depreciable, rules::in_both(900)).set(DBCE::first_year, 2027);
    ASSERT_TRUE(store_record(typed).ok());
    entry.vat_rows[0].description = "Furgone";
    entry = written(entry);
    // Proposes and writes the cards a second time for an entry that already has its asset. The
    // typed 900 and the first year 2027 must survive this.
    AssetProposal proposal;
    ASSERT_TRUE(propose_assets(entry, AssetWork::cards, proposal).ok());
    pn2ce_write(entry, AssetWork::cards, proposal.lines);
    EXPECT_EQ(asset(1260001), "4528.00 900.00 900.00") << "what was typed stays";
    EXPECT_EQ(find_record(DBCE::by_number(1260001))[DBCE::first_year], 2027);

    // The movement lowers the updated value alone, 900 - 100 = 800. Its correction to 300 counts
    // from 900 again and gives 600, not 500.
    JournalEntry back = written(invoice("NCA", supplier, "8", {line(vehicles, "100", "22")}));
    pn2ce_write(back, AssetWork::movements,
        {{.amount = rules::in_both(100), .asset = 1260001, .kind = lcem::decrease}});
    EXPECT_EQ(asset(1260001), "4528.00 900.00 800.00");
    ASSERT_TRUE(read_entry(back.number(), back).ok());
    back.vat_rows = {line(vehicles, "300", "22")};
    written(back);
    EXPECT_EQ(asset(1260001), "4528.00 900.00 600.00");
    // The movement of another entry holds the purchase back. The credit note has to be deleted
    // first, which restores 900, and then the purchase takes the asset with it.
    EXPECT_EQ(ZRTDeleteArc(DBPN::code, entry.number()), refusal::asset_has_moved);
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, back.number()).ok());
    EXPECT_EQ(asset(1260001), "4528.00 900.00 900.00");
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, entry.number()).ok());
    EXPECT_EQ(asset(1260001), "none");
}

TEST_F(MadeCards, a_purchase_that_becomes_a_credit_note_has_bought_no_asset)
{
    JournalEntry entry = with_asset("22", "5000");
    JournalEntry rack = written(invoice("FA", supplier, "8", {line(vehicles, "300", "22")}));
    pn2ce_write(rack, AssetWork::movements,
        {{.amount = rules::in_both(300), .asset = 1260001, .kind = lcem::increase}});
    ASSERT_TRUE(read_entry(rack.number(), rack).ok());
    // The purchase that had increased the asset turns into a credit note. Its movement is taken
    // back and not turned round, so the updated value is 1000 and not 700. The same change on the
    // first purchase then removes the asset itself.
    rack.head.set(DBPN::reason, "NCA");
    written(rack);
    EXPECT_EQ(asset(1260001), "5000.00 1000.00 1000.00");
    ASSERT_TRUE(read_entry(entry.number(), entry).ok());
    entry.head.set(DBPN::reason, "NCA");
    written(entry);
    EXPECT_EQ(asset(1260001), "none");
}

// What an entry has made follows it also once the tables wouldn't have it made any more.

TEST_F(MadeCards, a_fee_stays_and_is_paid_when_its_supplier_is_no_payee_any_more)
{
    JournalEntry entry = with_fee(of_lawyer("12", {line(purchases, "700", "22")}));
    const JournalEntry other = with_fee(of_lawyer("13", {line(purchases, "250", "22")}));
    // From here on the lawyer's record would make no fee. The one already made must still follow
    // its invoice to 600 with 120 withheld, and 600 + 132 - 120 = 612 pays it.
    change(DBCF::by_code(lawyer), [](auto& supplier) { supplier.set(DBCF::CFPE, false); });
    entry.vat_rows[0].description = "Parcella";
    entry = written(entry);
    EXPECT_EQ(fee(1), "700.00 140.00 open");
    entry.vat_rows = {line(purchases, "600", "22")};
    written(entry);
    EXPECT_EQ(fee(1), "600.00 120.00 open");
    EXPECT_TRUE(has_open_fees(lawyer));
    EXPECT_EQ(mark_paid(written(transfer("PAG", lawyer, bank, "2612", "612"))), 1);
    EXPECT_EQ(fee(1) + ", " + fee(2), "600.00 120.00 20/03/26, 250.00 50.00 open");
    // The copy has the number of invoice 13, so writing it corrects that entry, and its fee goes
    // with the change of party. As fee 1 is paid, the lawyer then has no open fee left.
    JournalEntry corrected = other;
    corrected.party = supplier;
    written(corrected);
    EXPECT_EQ(fee(2), "none") << "another supplier has none";
    EXPECT_FALSE(has_open_fees(lawyer));
}

TEST_F(MadeCards, a_fee_is_paid_by_its_item_when_the_invoice_has_gone_with_its_year)
{
    for (const bool is_of_earlier_version : {false, true}) {
        const std::string document = is_of_earlier_version ? "13" : "12";
        const JournalEntry entry = with_fee(of_lawyer(document.c_str(), {line(purchases, "700", "22")}));
        // The fee of the first round stays in the books, so the second round makes fee 2.
        const std::int32_t number = is_of_earlier_version ? 2 : 1;
        auto typed = find_record(DBPM::by_number(number));
        // The suffix keeps the document number from matching. In the first round the item still
        // leads from the payment to the fee; in the second that is blanked too, and the payment
        // must find the fee even so.
        typed.set(DBPM::document, document + "/A");
        if (is_of_earlier_version)
            typed.set(DBPM::open_item, "");
        ASSERT_TRUE(store_record(typed).ok());
        // This has to run while the entry is still stored. The head is then removed directly,
        // because ZRTDeleteArc would take the fee along with its invoice.
        ASSERT_TRUE(outlive({{entry.number()}, {march(1), march(31)}}, [] { return true; }).ok());
        ASSERT_TRUE(ZRTKillArchFromRecID(DBPN::code, entry.number()).ok());
        EXPECT_EQ(mark_paid(written(transfer("PAG", lawyer, bank, ("26" + document).c_str(), "714"))), 1);
        EXPECT_EQ(fee(number), "700.00 140.00 20/03/26");
    }
}

TEST_F(MadeCards, a_fee_keeps_the_rates_that_it_was_made_with)
{
    JournalEntry entry = with_fee(of_lawyer("12", {line(purchases, "700", "22")}));
    // From now on the rate is 23%, on 50% of the amount. The old fee keeps 20% of the whole, 160
    // of 800, while a new one gets 23% of 400, which is 92.
    change(TBQA::by_code(find_record(DBPM::by_number(1))[DBPM::rate_code]),
        [](auto& rate) { rate.set(TBQA::QAal, 23); });
    change(TBQC::by_code("PROF"), [](auto& kind) { kind.set(TBQC::QCim, 50); });
    entry.vat_rows = {line(purchases, "800", "22")};
    written(entry);
    EXPECT_EQ(fee(1), "800.00 160.00 open");
    with_fee(of_lawyer("13", {line(purchases, "800", "22")}));
    EXPECT_EQ(fee(2), "800.00 92.00 open") << "a new one has today's";
}

// Those of earlier versions don't tell their rates.
TEST_F(MadeCards, an_older_fee_keeps_the_rates_that_its_figures_show)
{
    std::vector<JournalEntry> entries;
    for (const char* document : {"12", "13"})
        entries.push_back(with_fee(of_lawyer(document, {line(purchases, "1000", "22")})));
    change(TBQA::by_code(find_record(DBPM::by_number(1))[DBPM::rate_code]),
        [](auto& rate) { rate.set(TBQA::QAal, 23); });
    // Blanks the rates stored with both fees, so that they can be told only from the figures, 200
    // on 1000. At the new 23% the correction to 1100 would withhold 253 and not 220.
    for (const std::int32_t number : {1, 2}) {
        auto older = find_record(DBPM::by_number(number));
        older.set(DBPM::keeps_rates, false).set(DBPM::withholding_rate, {}).set(DBPM::taxable_part, {});
        ASSERT_TRUE(store_record(older).ok());
    }
    entries[0].vat_rows = {line(purchases, "1100", "22")};
    written(entries[0]);
    EXPECT_EQ(fee(1), "1100.00 220.00 open");
    // 1000 + 220 - 200 = 1020 pays the second fee, which is thereby saved once before its invoice
    // is corrected. The 20% must still be found after that, and the payment date must stay.
    mark_paid(written(transfer("PAG", lawyer, bank, "2613", "1020")));
    entries[1].vat_rows = {line(purchases, "900", "22")};
    written(entries[1]);
    EXPECT_EQ(fee(2), "900.00 180.00 20/03/26") << "also when something else was saved first";
}

TEST_F(MadeCards, an_asset_stays_when_its_account_is_none_of_assets_any_more)
{
    JournalEntry entry = with_asset("22", "5000");
    // The account would bring no new asset now, yet the one already made must follow its purchase
    // to 4000 and still be proposed. Moving the row to an account for purchases is what takes it
    // away.
    change(DBSK::by_code(vehicles), [](auto& account) { account.set(DBSK::of_assets, false); });
    ASSERT_TRUE(read_entry(entry.number(), entry).ok());
    entry.vat_rows[0].description = "Furgone";
    entry = written(entry);
    EXPECT_EQ(asset(1260001), "5000.00 1000.00 1000.00");
    entry.vat_rows = {line(vehicles, "4000", "22")};
    entry = written(entry);
    EXPECT_EQ(asset(1260001), "4000.00 800.00 800.00");
    AssetProposal proposal;
    ASSERT_TRUE(propose_assets(entry, AssetWork::cards, proposal).ok());
    EXPECT_EQ(shown(proposal.total.euro), "4000.00");
    entry.vat_rows = {line(purchases, "4000", "22")};
    written(entry);
    EXPECT_EQ(asset(1260001), "none") << "it was no asset after all";
}

TEST_F(MadeCards, a_depreciation_that_an_entry_has_booked_is_what_that_entry_says)
{
    JournalEntry entry = with_asset("22", "5000");
    // The 200 booked is 20% of the updated 1000. The corrected price lifts that value to 1200, but
    // the depreciation stays at 200 and isn't reckoned again as 240.
    const JournalEntry booked = written(transfer("AMM", "31.03.001", vehicles, "", "200"));
    const rules::DepreciationRates rates {20, {}, {}};
    pn2ce_write(booked, AssetWork::movements,
        {{.amount = rules::in_both(200), .asset = 1260001, .kind = lcem::depreciation, .rates = rates}});
    ASSERT_TRUE(read_entry(entry.number(), entry).ok());
    entry.vat_rows = {line(vehicles, "6000", "22")};
    written(entry);
    const auto van = find_record(DBCE::by_number(1260001));
    EXPECT_EQ(shown(van[DBCE::updated].euro) + ' ' + shown(van[DBCE::depreciated].euro), "1200.00 200.00");
}

TEST_F(MadeCards, an_entry_is_deleted_with_its_depreciation_but_not_under_one_that_counted_with_it)
{
    with_asset("22", "5000");
    const auto move = [](const JournalEntry& entry, int kind, int amount, int rate) {
        const rules::DepreciationRates rates {rate, {}, {}};
        pn2ce_write(entry, AssetWork::movements,
            {{.amount = rules::in_both(amount), .asset = 1260001, .kind = kind, .rates = rates}});
        return entry.number();
    };
    const auto depreciated
        = [] { return shown(find_record(DBCE::by_number(1260001))[DBCE::depreciated].euro); };
    // The increase lifts the updated value from 1000 to 1500, on which the two depreciations below
    // are reckoned: 20% is 300 and 10% is 150.
    const std::int32_t raised
        = move(written(transfer("GIRO", vehicles, bank, "", "500")), lcem::increase, 500, 0);
    const std::int32_t first
        = move(written(transfer("AMM", "31.03.001", vehicles, "", "300")), lcem::depreciation, 300, 20);
    const std::int32_t second
        = move(written(transfer("AMM", "31.03.001", vehicles, "", "150")), lcem::depreciation, 150, 10);
    EXPECT_EQ(depreciated(), "450.00");
    // The increase can't go while depreciations that counted with it stand. These may go in either
    // order as far as their sums matter: each deletion takes off its own amount, 450 to 150 to 0,
    // and after the last one the increase can be deleted.
    EXPECT_EQ(ZRTDeleteArc(DBPN::code, raised), refusal::asset_depreciated_since);
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, first).ok());
    EXPECT_EQ(depreciated(), "150.00");
    ASSERT_TRUE(ZRTDeleteArc(DBPN::code, second).ok());
    EXPECT_EQ(depreciated(), "0.00");
    EXPECT_TRUE(ZRTDeleteArc(DBPN::code, raised).ok());
}
