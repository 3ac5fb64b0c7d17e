/*
 * Tests how a payee's fee is worked out, proposed from invoices, paid, remitted and printed. Fee
 * and remittance cards are filled through one shared sheet, while journal entries are either
 * stored directly or typed on a journal card of their own, whose rows propose an item and amounts.
 * An invoice becomes a fee in steps: the written entry gives a proposal, the proposal is split by
 * instalment, and the parts are stored. A fee reaches a remittance only after it is paid, and
 * belongs to it only once the saved remittance is confirmed. Most expectations rest on 1000 plus
 * 22% VAT with 20% withheld: 1220 owed, 200 withheld, 1020 for the payee.
 */
#include "common/errors-accounting.h"
#include "common/errors.h"
#include "common/fees.h"
#include "common/journal.h"
#include "common/meanwhile.h"
#include "norvo/accounting/fees/entry_fees.h"
#include "norvo/accounting/fees/fee_prints.h"
#include "norvo/accounting/unlinking.h"
#include "norvo/cards/rows.h"
#include "records/DBPE.h"
#include "records/TBQA.h"
#include "records/TBQC.h"
#include "tests/accounting/answered_questions.h"
#include "tests/accounting/ledger_fixture.h"
#include "tests/prints/printed.h"

using namespace norvo;

namespace {

// Adds the card of fees and remittances to the ledger fixture. The helpers use EXPECT, so a
// refused entry marks the test as failed but lets it run on, and later failures may only be its
// consequence.
class Fees : public Ledger {
protected:
    // The supplier's account whose payee is P00010, the default payee of the helpers below.
    // Journal rows and open items take this code, fee cards take the payee's.
    static constexpr const char* lawyer = "F00010";

    Fees()
        : Ledger("professionals")
    {
    }

    CardLogic& card() { return sheet.fields(); }
    // Goes through the sheet's entry, which answers with a code, so that dependent fields are
    // worked out as for a user. Tests that must skip this call set on the card itself.
    template <class Field, class Value> void type(const Field& field, const Value& value)
    {
        EXPECT_EQ(sheet.enter(field, value), 0);
    }
    // Leaves the card unsaved, so that a test can add or correct fields before it calls save. The
    // amount is typed before the reason, so it is the reason that has to bring the withholding in.
    void begin_fee(std::string_view reason, int gross, std::string_view payee = "P00010")
    {
        sheet.card.start_new(lpmt::fee);
        type(DBPM::payee, payee);
        type(DBPM::gross, rules::in_both(gross));
        type(DBPM::reason, reason);
        type(DBPM::document_date, march(1));
    }
    // Expects a check without refusal or question, then returns the number under which the card
    // was stored. A test that expects a warning must call check itself.
    std::int32_t save()
    {
        EXPECT_EQ(sheet.card.check(), 0);
        return sheet.card.save().code;
    }
    // Stores a whole fee under the reason PROF, from which 20% is withheld. A paid date of 0
    // leaves it unpaid, and then no remittance may take it.
    std::int32_t fee(
        int gross, DayNumber paid, std::string_view tribute = "1040", std::string_view payee = "P00010")
    {
        begin_fee("PROF", gross, payee);
        type(DBPM::paid_on, paid);
        type(DBPM::tribute, tribute);
        return save();
    }
    // Month and year decide which fees are due, so they have to stand on the card before propose
    // is called.
    void begin_remittance()
    {
        sheet.card.start_new(lpmt::remittance);
        card().set(DBPM::month, 3);
        card().set(DBPM::year, 2026);
    }
    // Fills the rows with the fees due in the card's month. Rows that are there already are kept
    // while their fee is still due and brought up to date, so it can be repeated on a saved
    // remittance.
    void propose() { card().command(id("xbut"), 1); }
    // Saving only stores the rows; it is the confirmation that writes the remittance's number into
    // the fees. Fees of March must therefore be stored and paid before this is called.
    std::int32_t remit_march()
    {
        begin_remittance();
        propose();
        const std::int32_t number = save();
        EXPECT_GE(confirm_remittance(number), 0);
        return number;
    }
    // The certificate is the kind of form the payee gets, 1 to 3 in these tests. Whoever isn't a
    // person is also marked in PENR, which the return prints as foreign.
    static void add_payee(std::string_view code, int certificate, bool is_person)
    {
        Record<DBPE::Stored> payee;
        payee.set(DBPE::PECD, code)
            .set(DBPE::PECO, "Neri")
            .set(DBPE::PETC, certificate)
            .set(DBPE::PEPF, is_person);
        EXPECT_GT(add_card(payee.set(DBPE::PENR, !is_person)), 0);
    }
    static std::string payable()  // of her invoice 12
    {
        // What the item owes, less what is still withheld in it: an untouched invoice of 1220 with
        // 200 withheld gives 1020. The reference is the year's two digits followed by the
        // document's number.
        const auto item = find_record(database::item_key(lawyer, "2612"));
        return shown(payable_to_payee(item, withheld_from_item(item)));
    }
    // Gives 0 for a fee that no confirmed remittance holds.
    static std::int32_t remittance_of(std::int32_t fee)
    {
        return find_record(DBPM::by_number(fee))[DBPM::remittance];
    }

    Printed printed;
    // Fees and remittances share this one card and one series of numbers. Starting or showing
    // another one replaces what is on it, so a test must save before it begins the next.
    Sheet sheet {archive(DBPM::code)};
};

}

TEST_F(Fees, what_is_paid_follows_withholding_and_contributions)
{
    auto reason = find_record(TBQC::by_code("AUT"));
    // On a gross of 1000 these rates make 800 taxable and contributions of 4%, or 32, of which the
    // payee bears 25%, or 8, and the firm 24. The reason is stored before the card starts, so that
    // typing it finds them.
    reason.set(TBQC::QCim, 80).set(TBQC::QCGI, true).set(TBQC::QCPI, 4).set(TBQC::QCPP, 25);
    ASSERT_GE(store_record(reason), 0);
    // Folds the fields into one string with a space after each amount, hence the space at the end
    // of each expected text.
    const auto amounts = [this](auto... fields) { return (... + (shown(card()[fields].euro) + " ")); };

    begin_fee("AUT", 1000);
    // With 20% of 800 withheld, 1000 - 160 - 8 leaves 832 to pay. The firm's 24 is its own cost
    // and isn't taken from the payee.
    EXPECT_EQ(
        amounts(DBPM::taxable, DBPM::withholding, DBPM::inps_of_payee, DBPM::inps_of_firm, DBPM::to_pay),
        "800.00 160.00 8.00 24.00 832.00 ");
    // The rate is closed until has_inail is set, so the order of the next lines matters.
    EXPECT_FALSE(card().allowed(DBPM::inail_rate));
    type(DBPM::has_inail, true);
    type(DBPM::inail_base_rate, 50);
    type(DBPM::inail_rate, 3);
    type(DBPM::inail_share, 25);
    type(DBPM::enasarco, rules::in_both(10));
    // Half of 800 at 3% is 12, of which the payee bears a quarter, 3, and the firm 9. To pay are
    // then 832 - 3 - 10 = 819.
    EXPECT_EQ(amounts(DBPM::FEEC::PMCN, DBPM::inail_of_firm, DBPM::to_pay), "12.00 9.00 819.00 ");
    type(DBPM::has_inps, false);
    type(DBPM::has_inail, false);
    const std::int32_t number = save();
    sheet.edit(number);
    // Only the taxable part changes here and the 200 not taxable stay. The parts now make 1100, so
    // 1100 - 180 - 10 gives 910, and the check asks about parts that don't add up to the gross of
    // 1000.
    type(DBPM::taxable, rules::in_both(900));
    EXPECT_EQ(amounts(DBPM::inps_of_payee, DBPM::to_pay), "0.00 910.00 ");
    EXPECT_EQ(sheet.card.check(), warning::parts_against_fee);
    type(DBPM::withholding, rules::in_both(150));
    // Brings the parts back to 900 + 100 = 1000, which silences the warning. A withholding typed
    // by hand stays as it is: 1000 - 150 - 10 = 840.
    type(DBPM::not_taxable, rules::in_both(100));
    EXPECT_EQ(amounts(DBPM::taxable, DBPM::withholding, DBPM::to_pay), "900.00 150.00 840.00 ");
    EXPECT_EQ(sheet.card.check(), 0);
}

TEST_F(Fees, instalments_share_the_fee_and_what_goes_with_it)
{
    // Neither a supplier without a payee, nor a customer, nor an empty code counts as a payee.
    EXPECT_FALSE(forn_is_perc(supplier) || forn_is_perc(customer) || forn_is_perc(""));
    JournalEntry entry
        = invoice("FA", lawyer, "12", {line(purchases, "600", "22"), line(purchases, "300", "22")});
    entry.head.set(DBPN::terms, "RB306090");
    FeeProposal proposal = move_data_in_genpe(written(entry));
    // Expenses are added after the withholding was worked out: 20% of 900 is 180, or 60 for each
    // of three instalments. To pay are 900 - 180 + 100 = 820, and the last instalment takes the
    // odd cent: 273.33 twice, then 273.34.
    proposal.fee.set(DBPM::expenses, rules::in_both(100));
    ASSERT_GE(pn2pe_write(fees_by_instalment(proposal.fee, proposal.terms)), 0);
    std::string all;
    // The expected text also fixes the order of the scan, by instalment within the payee.
    for (const auto& fee : scan(DBPM::by_payee("P00010")))
        all += std::to_string(fee[DBPM::instalment]) + " " + fee[DBPM::tribute] + " "
            + shown(fee[DBPM::withholding].euro) + " " + shown(fee[DBPM::to_pay].euro) + "; ";
    EXPECT_EQ(all, "1 1040 60.00 273.33; 2 1040 60.00 273.33; 3 1040 60.00 273.34; ");

    const JournalEntry credit = written(invoice("NCA", lawyer, "13", {line(purchases, "100", "22")}));
    // A credit note takes its withholding back, so the sign is turned: 20% of 100 gives -20.
    EXPECT_EQ(shown(move_data_in_genpe(credit).fee[DBPM::withholding].euro), "-20.00");
}

TEST_F(Fees, an_invoice_proposes_the_contributions_that_the_reason_of_its_payee_manages)
{
    change(TBQC::by_code("PROF"), [](auto& reason) {
        // Contributions are 24% of 80% of 1000, which is 192, and the payee bears a quarter of
        // them, 48. With 200 withheld she gets 752.
        reason.set(TBQC::QCGI, true).set(TBQC::QCii, 80).set(TBQC::QCPI, 24).set(TBQC::QCPP, 25);
    });
    // The card stays open unsaved as the model: the fee made from the invoice must agree with it
    // field by field, so that both ways of entering a fee keep the same rules.
    begin_fee("PROF", 1000);
    const JournalEntry entry = written(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")}));
    // Empty terms give a single fee that holds the whole amount.
    const Fee made = fees_by_instalment(move_data_in_genpe(entry).fee, "").at(0);
    EXPECT_EQ(shown(made[DBPM::to_pay].euro), "752.00");
    for (const auto& field : {DBPM::inps_taxable, DBPM::inps_of_payee, DBPM::inps_of_firm, DBPM::to_pay})
        EXPECT_EQ(made[field], card()[field]) << "as typed on its card";
}

TEST_F(Fees, what_was_paid_at_once_follows_a_withholding_that_is_corrected)
{
    JournalEntry entry = invoice("FA", lawyer, "12", {line(purchases, "1000", "22")});
    // These two make the invoice count as paid at once, so its own entry also credits 14.02.001
    // and has to change along with the fee.
    entry.head.set(DBPN::collection_reason, "CONT").set(DBPN::payee_in_credit);
    with_fee(entry);
    // What left the account is the invoice's 1220 less the withholding, so 100 gives 1120 and 150
    // gives 1070. The second round corrects the same fee again, which shows that the first
    // correction is replaced and not added to.
    for (const auto& [withheld, paid] : {std::pair(100, "-1120.00"), std::pair(150, "-1070.00")}) {
        ASSERT_TRUE(sheet.card.show(1).ok() && sheet.card.edit().ok());
        type(DBPM::withholding, rules::in_both(withheld));
        EXPECT_EQ(save(), 1);
        EXPECT_EQ(balance("14.02.001"), paid);
        EXPECT_EQ(
            shown(find_record(DBPM::by_number(1))[DBPM::withholding].euro), std::to_string(withheld) + ".00");
    }
    // The deletion needs both calls around it, in this order and on this same card. Once the fee
    // is gone nothing is withheld any more, and the account shows the whole 1220 as paid.
    card().before_delete(1);
    ASSERT_TRUE(ZRTDeleteArc(DBPM::code, 1).ok());
    card().after_delete();
    EXPECT_EQ(balance("14.02.001"), "-1220.00");
}

TEST_F(Fees, a_payment_proposes_what_its_other_rows_have_left)
{
    with_fee(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")}));
    // An amount that ends in .00 is expected as a proposal, any other is typed by the test. In the
    // third payment 500 is typed to the bank, so the next row must propose 1020 - 500 = 520; in
    // the fourth the first row takes all of hers and leaves 0.
    const std::pair<const char*, const char*> payments[][2]
        = {{{bank, "1020.00"}, {"24.02.001", "200.00"}}, {{"24.02.001", "200"}, {bank, "1020.00"}},
            {{bank, "500"}, {bank, "520.00"}}, {{bank, "1020.00"}, {bank, "0.00"}}};
    for (const auto& rows : payments) {
        Sheet journal {archive(DBPN::code)};
        journal.card.start_new(DBPN::general);
        journal.fields().set(DBPN::date, march(20));
        journal.fields().set(DBPN::reason, "PAG");
        for (const auto& [account, amount] : rows) {
            // The names are bound to the members of the array itself, so equal addresses mean the
            // first pair. That one uses the row a new card already has; the others add a row.
            Row& row
                = &rows[0].first == &account ? journal.fields().rows()[1] : journal.fields().rows().add();
            // The credited account has to be there before the payee is typed, because it decides
            // whether her part or the withholding is proposed.
            row.set(DBRN::credit_account, account);
            EXPECT_EQ(Sheet::enter(row, DBRN::debit_account, lawyer), 0);
            if (std::string_view(amount).ends_with(".00")) {
                EXPECT_EQ(shown(row[DBRN::debit]), amount) << account;
            } else {
                row.set(DBRN::debit, euro(amount));
                // Both sides are set, so that the next row sees a whole payment above it.
                row.set(DBRN::credit, euro(amount));
            }
        }
    }
}

TEST_F(Fees, a_payment_proposes_what_the_payee_gets)
{
    const FeeProposal proposal
        = move_data_in_genpe(written(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")})));
    // Each call starts a fresh journal card and leaves it unsaved, so asking for a proposal never
    // changes the item. Only the payee is typed, and no credited account tells where the money
    // goes.
    const auto proposed = [this] {
        Sheet journal {archive(DBPN::code)};
        journal.card.start_new(DBPN::general);
        journal.fields().set(DBPN::date, march(20));
        journal.fields().set(DBPN::reason, "PAG");
        Row& row = journal.fields().rows()[1];
        EXPECT_EQ(Sheet::enter(row, DBRN::debit_account, lawyer), 0);
        return shown(row[DBRN::debit]);
    };
    // No fee is stored yet, so nothing is known to be withheld and the whole 1220 is offered.
    EXPECT_EQ(proposed(), "1220.00");
    ASSERT_GE(pn2pe_write(fees_by_instalment(proposal.fee, proposal.terms)), 0);
    EXPECT_EQ(proposed(), "1020.00");
    const JournalEntry part = written(transfer("PAG", lawyer, bank, "2612", "500"));
    EXPECT_EQ(proposed(), "520.00");
    // The item falls from 720 to 520, but nothing is withheld in it any more. Taking the 200 off
    // once again would propose 320.
    written(transfer("PAG", lawyer, "24.02.001", "2612", "200"));
    EXPECT_EQ(proposed(), "520.00") << "the withholding has left the item";
    // With the 500 deleted the item owes 1220 - 200 = 1020, all of it hers.
    ASSERT_EQ(ZRTDeleteArc(DBPN::code, part.number()), 0);
    EXPECT_EQ(proposed(), "1020.00");
    written(transfer("PAG", lawyer, bank, "2612", "1020"));

    ASSERT_GE(
        pn2pe_write(fees_by_instalment(
            move_data_in_genpe(written(invoice("FA", lawyer, "13", {line(purchases, "1000", "22")}))).fee,
            proposal.terms)),
        0);
    // The amount equals the withholding on purpose: a payment through the bank must not pass for
    // one to the tax office. So 1220 - 200 - 200 leaves 820.
    written(transfer("PAG", lawyer, bank, "2613", "200"));
    EXPECT_EQ(proposed(), "820.00") << "money, though as much as is withheld";
    written(transfer("PAG", lawyer, "24.02.001", "2613", "150"));
    // Only the sum of the two, 200, matches what is withheld, so the parts must be added up and
    // not compared one by one.
    written(transfer("PAG", lawyer, "24.02.001", "2613", "50"));
    EXPECT_EQ(proposed(), "820.00") << "carried in two parts";
}

TEST_F(Fees, a_payee_who_was_paid_before_her_invoice_is_proposed_the_rest_without_the_withholding)
{
    // Names no item, as there is no invoice yet. It still has to lower what is proposed later:
    // 1220 - 300 - 200 = 720.
    written(transfer("PAG", lawyer, bank, "", "300"));
    with_fee(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")}));
    Sheet journal {archive(DBPN::code)};
    journal.card.start_new(DBPN::general);
    journal.fields().set(DBPN::date, march(20));
    journal.fields().set(DBPN::reason, "PAG");
    for (const auto& [account, amount] : {std::pair(bank, "720.00"), std::pair("24.02.001", "200.00")}) {
        Row& row = account == bank ? journal.fields().rows()[1] : journal.fields().rows().add();
        row.set(DBRN::debit_account, lawyer);
        row.set(DBRN::credit_account, account);
        // Both accounts are set first and typed is called once, so the proposal has to come from
        // the complete row. The same call must fill debit and credit alike.
        EXPECT_EQ(row.typed(DBRN::debit_account), 0);
        EXPECT_EQ(
            shown(row[DBRN::debit]) + ' ' + shown(row[DBRN::credit]), amount + (" " + std::string(amount)));
    }
}

TEST_F(Fees, a_payee_who_has_had_hers_isnt_offered_the_withholding)
{
    with_fee(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")}));
    written(transfer("PAG", lawyer, bank, "2612", "1020"));
    Sheet journal {archive(DBPN::code)};
    journal.card.start_new(DBPN::general);
    journal.fields().set(DBPN::date, march(20));
    journal.fields().set(DBPN::reason, "PAG");
    Row& row = journal.fields().rows()[1];
    // The item still owes 200, all of it withheld. For the bank the amounts must stay blank, and
    // not become a proposal of 200 to her.
    row.set(DBRN::credit_account, bank);
    EXPECT_EQ(Sheet::enter(row, DBRN::debit_account, lawyer), 0);
    EXPECT_TRUE(row.blank(DBRN::debit) && row.blank(DBRN::credit)) << shown(row[DBRN::debit]);
    // Correcting only the credited account is enough to have the amounts proposed anew.
    EXPECT_EQ(Sheet::enter(row, DBRN::credit_account, "24.02.001"), 0);
    EXPECT_EQ(shown(row[DBRN::debit]) + ' ' + shown(row[DBRN::credit]), "200.00 200.00");
}

TEST_F(Fees, withholding_leaves_the_item_under_any_reason_and_hinders_no_next_payment)
{
    constexpr const char* tax_office = "24.02.001";
    Sheet journal {archive(DBPN::code)};
    // Returns the item and both amounts as one text. Where no item is chosen it starts with a
    // space, so " 0.00 0.00" means that nothing was proposed.
    const auto type = [&](std::string_view reason, const char* credited) {
        journal.card.start_new(DBPN::general);
        journal.fields().set(DBPN::date, march(20));
        EXPECT_EQ(journal.type(DBPN::reason, reason), 0);
        Row& row = journal.fields().rows()[1];
        for (const auto& [side, account] :
            {std::pair(DBRN::debit_account, lawyer), std::pair(DBRN::credit_account, credited)}) {
            EXPECT_EQ(Sheet::enter(row, side, account), 0);
        }
        return row[DBRN::open_item] + ' ' + shown(row[DBRN::debit]) + ' ' + shown(row[DBRN::credit]);
    };
    const auto save = [&] {
        EXPECT_EQ(journal.card.check(), 0);
        return journal.card.save().code;
    };
    for (const char* document : {"12", "13", "14"})
        with_fee(invoice("FA", lawyer, document, {line(purchases, "1000", "22")}));
    EXPECT_EQ(type("PAG", bank), " 0.00 0.00") << "three are open";
    written(transfer("PAG", lawyer, bank, "2612", "1020"));
    written(transfer("PAG", lawyer, bank, "2613", "1020"));
    // Items 2612 and 2613 owe only their withholding now, which leaves 2614 as the one item with
    // something for her, so it can be chosen without asking.
    EXPECT_EQ(type("PAG", bank), "2614 1020.00 1020.00");
    // All three items still hold 200 withheld. The first of them is taken rather than none, unlike
    // payments to her, where several open items leave the choice to the user.
    EXPECT_EQ(type("GIRO", tax_office), "2612 200.00 200.00");
    const std::int32_t carried = save();
    ASSERT_GT(carried, 0);
    EXPECT_EQ(item_balance(lawyer, "2612"), "0.00");
    // Since 2612 has been emptied, the next one follows, and the usual payment reason serves as
    // well as GIRO.
    EXPECT_EQ(type("PAG", tax_office), "2613 200.00 200.00");
    ASSERT_GT(save(), 0);
    EXPECT_EQ(type("GIRO", bank), " 0.00 0.00") << "only what is withheld leaves it under this reason";
    EXPECT_EQ(type("PAG", bank), "2614 1020.00 1020.00");

    written(transfer("PAG", lawyer, bank, "2614", "1020"));
    with_fee(invoice("FA", lawyer, "15", {line(purchases, "500", "22")}));
    with_fee(invoice("FA", lawyer, "16", {line(purchases, "250", "22")}));
    EXPECT_EQ(type("PAG", bank), " 0.00 0.00");
    Row& paid = journal.fields().rows()[1];
    // Of the 500 invoice she gets 510, of the 250 one 305 - 50 = 255. The typed amount therefore
    // points to 2616, though the item itself owes 305.
    EXPECT_EQ(Sheet::enter(paid, DBRN::debit, 255), 0);
    EXPECT_EQ(paid[DBRN::open_item], "2616") << "what she gets of it";
    type("GIRO", tax_office);
    for (const auto& side : {DBRN::debit, DBRN::credit})
        journal.fields().rows()[1].set(side, 300);
    ASSERT_GT(save(), 0);
    EXPECT_EQ(item_balance(lawyer, "2614") + ' ' + item_balance(lawyer, "2615"), "0.00 510.00")
        << "one amount for both";

    ASSERT_TRUE(journal.card.show(carried).ok() && journal.card.edit().ok());
    Row& row = journal.fields().rows()[1];
    // Under GIRO only a transfer to the tax office or an institute leaves the item. With another
    // account credited, the stored entry must give its 200 back to 2612.
    EXPECT_EQ(Sheet::enter(row, DBRN::credit_account, purchases), 0);
    ASSERT_GT(save(), 0);
    EXPECT_EQ(item_balance(lawyer, "2612"), "200.00") << "it was carried elsewhere";
}

TEST_F(Fees, contributions_that_are_withheld_go_to_their_institute)
{
    for (const char* document : {"12", "13"}) {
        FeeProposal proposal
            = move_data_in_genpe(written(invoice("FA", lawyer, document, {line(purchases, "1000", "22")})));
        // With 80 for the institute as well, she gets 1220 - 200 - 80 = 940 of each invoice.
        proposal.fee.set(DBPM::enasarco, rules::in_both(80));
        ASSERT_GE(pn2pe_write(fees_by_instalment(proposal.fee, proposal.terms)), 0);
    }
    // Only the first item is paid, which shows that what is withheld can be carried whether she
    // has had hers or not.
    written(transfer("PAG", lawyer, bank, "2612", "940"));
    Sheet journal {archive(DBPN::code)};
    // Each step is saved before the next, so the proposals move on by account: the institute's 80
    // and the tax office's 200 are counted apart in each item. The last step finds no more
    // contributions and proposes no item.
    const std::pair<const char*, const char*> steps[]
        = {{"25.01.001", "2612 80.00"}, {"24.02.001", "2612 200.00"}, {"24.02.001", "2613 200.00"},
            {"25.01.001", "2613 80.00"}, {"25.01.001", " 0.00"}};
    for (const auto& [account, proposed] : steps) {
        journal.card.start_new(DBPN::general);
        journal.fields().set(DBPN::date, march(20));
        EXPECT_EQ(journal.type(DBPN::reason, "GIRO"), 0);
        Row& row = journal.fields().rows()[1];
        for (const auto& [side, code] :
            {std::pair(DBRN::debit_account, lawyer), std::pair(DBRN::credit_account, account)}) {
            EXPECT_EQ(Sheet::enter(row, side, code), 0);
        }
        EXPECT_EQ(row[DBRN::open_item] + ' ' + shown(row[DBRN::debit]), proposed) << account;
        // The last step has no item, and its row without amounts isn't saved.
        if (!row.blank(DBRN::open_item)) {
            EXPECT_EQ(journal.card.check(), 0);
            EXPECT_GT(journal.card.save().code, 0);
        }
    }
    EXPECT_EQ(item_balance(lawyer, "2612") + ' ' + item_balance(lawyer, "2613"), "0.00 940.00");
}

TEST_F(Fees, a_payment_isnt_proposed_the_withholding_whichever_account_is_typed_first)
{
    with_fee(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")}));
    Sheet journal {archive(DBPN::code)};
    journal.card.start_new(DBPN::general);
    journal.fields().set(DBPN::date, march(20));
    journal.fields().set(DBPN::reason, "PAG");
    // Enters one account and returns the amounts as they then stand, so a test can follow a row
    // through each change of account.
    const auto type = [](Row& row, const auto& side, const char* account) {
        EXPECT_EQ(Sheet::enter(row, side, account), 0);
        return shown(row[DBRN::debit]) + ' ' + shown(row[DBRN::credit]);
    };
    Row& hers = journal.fields().rows()[1];
    type(hers, DBRN::debit_account, lawyer);
    EXPECT_EQ(type(hers, DBRN::credit_account, bank), "1020.00 1020.00");
    Row& row = journal.fields().rows().add();
    type(row, DBRN::debit_account, lawyer);
    // The row above has all that is hers, so a second one to the bank gets nothing, even though
    // 200 are still owed.
    EXPECT_EQ(type(row, DBRN::credit_account, bank), "0.00 0.00");
    EXPECT_EQ(type(row, DBRN::credit_account, "24.02.001"), "200.00 200.00");
    // Going back to the bank must also withdraw the 200 that the tax office's account had brought
    // in.
    EXPECT_EQ(type(row, DBRN::credit_account, bank), "0.00 0.00");
}

TEST_F(Fees, a_payee_who_gets_more_than_is_hers_is_asked_about_once)
{
    with_fee(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")}));
    constexpr const char* tax_office = "24.02.001";
    using Rows = std::vector<GeneralRow>;
    // A side marked # has no account of its own: its amount is 0, and a row whose debit is # names
    // no item. This way one payment can be spread over several rows.
    const auto row = [](const char* debited, const char* credited, int amount) {
        return GeneralRow {debited, credited, *debited == '#' ? "" : "2612", *debited == '#' ? 0 : amount,
            *credited == '#' ? 0 : amount};
    };
    const struct {
        Rows rows;
        int questions;
    } cases[] = {
        {{row(lawyer, bank, 1020)}, 0},
        {{row(lawyer, bank, 1220)}, 1},
        {{row(lawyer, bank, 1021)}, 1},
        {{row(lawyer, bank, 1300)}, 1},
        {{row(lawyer, bank, 1020), row(lawyer, bank, 200)}, 1},
        {{row(lawyer, bank, 1020), row(lawyer, tax_office, 200)}, 0},
        {{row(lawyer, "#", 1220), row("#", bank, 1020), row("#", tax_office, 200)}, 0},
        {{row(lawyer, "#", 1220), row("#", bank, 1220)}, 1},
    };
    Sheet journal {archive(DBPN::code)};
    const auto questions = [&] {
        int asked = 0;
        const auto agree = [&](std::int32_t warning) {
            EXPECT_TRUE(warning == warning::item_overpaid || warning == warning::withholding_paid_out);
            // Answers yes to each question, so that check goes on to its end and returns 0 while
            // the questions are counted.
            return ++asked, true;
        };
        EXPECT_EQ(journal.card.check(agree), 0);
        return asked;
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(&c - cases);
        // A payment of 500 that the second pass stores and then corrects. Its own 500 must not
        // count as already paid, or 1020 would be asked about; hence the same number of questions
        // in both passes.
        JournalEntry stored = transfer("PAG", lawyer, bank, "2612", "500");
        for (const bool corrects : {false, true}) {
            if (corrects) {
                stored = written(stored);
                ASSERT_TRUE(journal.card.show(stored.number()).ok() && journal.card.edit().ok());
            } else {
                journal.card.start_new(DBPN::general);
                journal.fields().set(DBPN::date, march(20));
                EXPECT_EQ(journal.enter(DBPN::reason, "PAG"), 0);
            }
            // The rows are replaced whole and set without being typed, so that no proposal alters
            // the amounts of the case.
            journal.fields().rows().clear();
            for (const GeneralRow& typed : c.rows) {
                Row& added = journal.fields().rows().add();
                added.set(DBRN::debit_account, typed.debit_account);
                added.set(DBRN::credit_account, typed.credit_account);
                added.set(DBRN::open_item, typed.open_item);
                added.set(DBRN::debit, typed.debit);
                added.set(DBRN::credit, typed.credit);
            }
            EXPECT_EQ(questions(), c.questions) << corrects;
            const std::int32_t saved = journal.card.save().code;
            ASSERT_GT(saved, 0);
            ASSERT_TRUE(journal.card.show(saved).ok() && journal.card.edit().ok());
            // A change that leaves accounts and amounts alone must not bring the agreed question
            // back.
            journal.fields().rows()[1].set(DBRN::description, "Bonifico");
            EXPECT_EQ(questions(), 0) << "it was agreed to";
            journal.card.leave();
            // Deleting the entry gives the item back what it paid, so the next pass starts from
            // the same debt.
            ASSERT_EQ(ZRTDeleteArc(DBPN::code, saved), 0);
        }
    }
}

TEST_F(Fees, a_refund_of_what_the_payee_had_isnt_too_much)
{
    with_fee(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")}));
    written(transfer("PAG", lawyer, bank, "2612", "1020"));
    JournalEntry note = invoice("NCAF", lawyer, "13", {line(purchases, "200", "22")});
    // Ties the note to the invoice's item, which then stands at 1220 - 1020 - 244 = -44. With 160
    // still withheld, she owes back 204, the note's 244 less its own 40 of withholding.
    note.open_item = "2612";
    with_fee(note);
    Sheet journal {archive(DBPN::code)};
    journal.card.start_new(DBPN::general);
    journal.fields().set(DBPN::date, march(20));
    journal.fields().set(DBPN::reason, "RIMF");
    Row& row = journal.fields().rows()[1];
    row.set(DBRN::debit_account, bank);
    EXPECT_EQ(Sheet::enter(row, DBRN::credit_account, lawyer), 0);
    EXPECT_EQ(row[DBRN::open_item] + ' ' + shown(row[DBRN::credit]), "2612 204.00");
    EXPECT_EQ(journal.card.check(), 0);
    // One euro more than she owes back is enough for the question.
    row.set(DBRN::debit, euro("205"));
    row.set(DBRN::credit, euro("205"));
    EXPECT_EQ(journal.card.check(), warning::item_overpaid);
}

TEST_F(Fees, the_tax_office_is_proposed_what_is_withheld_however_much_the_payee_has_got)
{
    with_fee(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")}));
    // The first pass has no payment stored, the second has half of hers. In both the tax office's
    // 200 must stay the same.
    for (const char* paid : {"", "510"}) {
        if (*paid != '\0')
            written(transfer("PAG", lawyer, bank, "2612", paid));
        Sheet journal {archive(DBPN::code)};
        journal.card.start_new(DBPN::general);
        journal.fields().set(DBPN::reason, "PAG");
        for (const char* money : {"100", ""}) {  // the row stands alone, and then below one to her
            Row& row = *money != '\0' ? journal.fields().rows()[1] : journal.fields().rows().add();
            // The bank is typed before the tax office, so the amount first proposed for her has to
            // give way to the withholding.
            for (const auto& [side, account] : {std::pair(DBRN::debit_account, lawyer),
                     std::pair(DBRN::credit_account, bank), std::pair(DBRN::credit_account, "24.02.001")}) {
                EXPECT_EQ(Sheet::enter(row, side, account), 0);
            }
            EXPECT_EQ(shown(row[DBRN::debit]) + ' ' + shown(row[DBRN::credit]), "200.00 200.00")
                << paid << ' ' << money;
            // Turns the row into a payment of 100 to her, so that the next one is typed below it.
            // The card is never saved, so the blank amounts of the last round do no harm.
            row.set(DBRN::credit_account, bank);
            row.set(DBRN::debit, euro(money));
            row.set(DBRN::credit, euro(money));
        }
    }
}

// The credit note is less than what was withheld: her item still owes something, but nothing of it to her.
TEST_F(Fees, a_small_credit_note_is_paid_back_without_its_withholding)
{
    with_fee(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")}));
    written(transfer("PAG", lawyer, bank, "2612", "1020"));
    JournalEntry note = invoice("NCAF", lawyer, "13", {line(purchases, "100", "22")});
    note.open_item = "2612";
    with_fee(note);
    // That is 1220 - 1020 - 122, while 180 are still withheld. She therefore owes back 78 - 180 =
    // -102: the item is open on one side and she on the other.
    EXPECT_EQ(item_balance(lawyer, "2612"), "78.00");
    const struct {
        const char* reason;
        const char* debited;
        const char* credited;
        const char* proposed;
    } cases[] = {{"RIMF", bank, lawyer, "102.00"}, {"PAG", lawyer, bank, "0.00"},
        {"PAG", lawyer, "24.02.001", "180.00"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.credited);
        Sheet journal {archive(DBPN::code)};
        journal.card.start_new(DBPN::general);
        journal.fields().set(DBPN::date, march(20));
        journal.fields().set(DBPN::reason, c.reason);
        Row& row = journal.fields().rows()[1];
        for (const auto& [side, account] :
            {std::pair(DBRN::debit_account, c.debited), std::pair(DBRN::credit_account, c.credited)}) {
            EXPECT_EQ(Sheet::enter(row, side, account), 0);
        }
        EXPECT_EQ(row[DBRN::open_item] + ' ' + shown(row[DBRN::debit]), std::string("2612 ") + c.proposed);
        // Where nothing was proposed there is no payment to check.
        if (!row.blank(DBRN::debit)) {
            EXPECT_EQ(journal.card.check(), 0);
        }
    }
}

// The tax office has 200 already, though less is withheld in the end.
TEST_F(Fees, a_payee_gives_back_what_she_had_also_once_the_withholding_was_carried)
{
    // What she owes back and what the tax office has too much of are apart. An invoice lowered to
    // 900 with a note of 200 is worth 854 against 1220 paid, so 366 come back; withheld are now
    // 140 of the 200 carried, so 60 are the tax office's and 306 hers.
    const struct {
        int invoiced;
        const char* noted;
        const char* refund;
        const char* too_much;
    } cases[] = {{1000, "100", "102", "20"}, {1000, "1000", "1020", "200"}, {900, "", "102", "20"},
        {900, "200", "306", "60"}};
    const auto owed_back = [](const std::string& amount) { return "-" + amount + ".00"; };
    // Each case has its own invoice, 12 to 15, and its note gets a number 50 higher, so that
    // neither items nor documents meet.
    int number = 11;
    for (const auto& c : cases) {
        const std::string document = std::to_string(++number);
        const std::string reference = "26" + document;
        SCOPED_TRACE(reference);
        const auto to_pay = [&] {
            const auto item = find_record(database::item_key(lawyer, reference));
            return shown(payable_to_payee(item, withheld_from_item(item)));
        };
        JournalEntry invoiced = invoice("FA", lawyer, document, {line(purchases, "1000", "22")});
        invoiced.head.set(DBPN::payee_in_credit, true);
        invoiced = with_fee(invoiced);
        written(transfer("PAG", lawyer, bank, reference, "1020"));
        written(transfer("PAG", lawyer, "24.02.001", reference, "200"));
        if (c.invoiced != 1000) {
            const auto correct = [](JournalEntry& entry) { entry.vat_rows = {line(purchases, "900", "22")}; };
            // The correction comes after both payments, so the excess has to arise from the
            // changed invoice and not from a new document.
            ASSERT_TRUE(change_entry(invoiced.number(), correct).ok());
        }
        if (*c.noted) {
            JournalEntry note
                = invoice("NCAF", lawyer, std::to_string(number + 50), {line(purchases, c.noted, "22")});
            note.open_item = reference;
            with_fee(note);
        }
        EXPECT_EQ(to_pay(), owed_back(c.refund));
        // Money back from the tax office must not lower what she owes. The entry is then deleted,
        // so that her own refund can be tried first as well.
        const JournalEntry back = written(transfer("RIMF", "24.02.001", lawyer, reference, c.too_much));
        EXPECT_EQ(to_pay(), owed_back(c.refund)) << "the tax office's part came back first";
        ASSERT_EQ(ZRTDeleteArc(DBPN::code, back.number()), 0);
        written(transfer("RIMF", bank, lawyer, reference, c.refund));
        // Once her part is back, the item is left with just the tax office's excess, which shows
        // here as a negative amount.
        EXPECT_EQ(to_pay(), owed_back(c.too_much)) << "only that part is left";
    }
}

TEST_F(Fees, only_what_went_to_the_tax_office_is_withheld_no_more)
{
    with_fee(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")}));
    // Neither the bank nor the tax office is credited here, so the 150 count as hers: 1220 - 150 -
    // 200 = 870.
    written(transfer("PAG", lawyer, "22.01.003", "2612", "150"));
    EXPECT_EQ(payable(), "870.00") << "paid by credit card";
    JournalEntry note = invoice("NCAF", lawyer, "13", {line(purchases, "100", "22")});
    note.open_item = "2612";
    with_fee(note);
    // The note takes 122 off the item and 20 off the withholding: 1220 - 150 - 122 - 180 = 768.
    EXPECT_EQ(payable(), "768.00") << "less is withheld";
    written(transfer("PAG", lawyer, "24.02.001", "2612", "100"));
    // Together with the 100 before it this makes the 180 now withheld. The item falls by as much
    // as the withholding, so her 768 stand.
    written(transfer("PAG", lawyer, "24.02.001", "2612", "80"));
    EXPECT_EQ(payable(), "768.00");
    // From here on the amount can't rest on the links between entries and item, and after the
    // removal below not on the entries either. What was carried has to be known from what is kept
    // with the item.
    ASSERT_GT(unlink_open_items({march(1), march(31)}), 0);
    EXPECT_EQ(payable(), "768.00") << "after the journal's definitive print";
    remove_all_entries();
    EXPECT_EQ(payable(), "768.00") << "after the year's closing";
}

TEST_F(Fees, an_invoice_that_falls_below_what_its_payee_has_got_is_asked_about)
{
    const std::int32_t number
        = with_fee(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")})).number();
    written(transfer("PAG", lawyer, bank, "2612", "918"));
    Sheet journal {archive(DBPN::code)};
    // She has had 918, exactly what 900 leaves her: 1098 - 180. From 899 she would get 916.98,
    // less than she has, though the invoice still covers it; 752 makes the whole invoice 917.44,
    // below what was paid.
    for (const auto& [taxable, asked] :
        {std::pair("900", 0), {"899", warning::payee_has_more}, {"752", warning::invoice_below_paid}}) {
        // The card is shown afresh each time and never saved, so each amount is tried against the
        // stored invoice.
        ASSERT_TRUE(journal.card.show(number).ok() && journal.card.edit().ok());
        Row& row = journal.fields().rows()[1];
        EXPECT_EQ(Sheet::enter(row, DBRN::taxable, euro(taxable)), 0);
        EXPECT_EQ(journal.card.check(), asked) << taxable;
    }
}

// Also where that is as much as the taxes, or the contributions, that are withheld from her.
TEST_F(Fees, what_is_paid_by_credit_card_is_the_payees_own)
{
    change(TBQC::by_code("PROF"), [](auto& reason) {
        reason.set(TBQC::QCGI, true).set(TBQC::QCii, 80).set(TBQC::QCPI, 24).set(TBQC::QCPP, 25);
    });
    // An account without its line in the layout can't be told by its place there. Payments through
    // it are tried below as well.
    change(DBSK::by_code("22.01.002"), [](auto& added) { added.set(DBSK::layout_line, ""); });
    with_fee(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")}));
    JournalEntry whole = transfer("PAG", lawyer, bank, "2612", "972");
    whole.rows.push_back({lawyer, "24.02.001", "2612", 200, 200});
    whole.rows.push_back({lawyer, "25.01.001", "2612", 48, 48});
    FeePayment told;
    // The entry is only examined, not written, so the item is still whole for the payments below.
    // Of its 1220 the fee is paid with 972; the other rows carry 200 of tax and 48 of
    // contributions.
    ASSERT_GE(fees_paid_by(whole, told), 0);
    EXPECT_EQ(shown(told.total.euro), "972.00");
    // The first amounts equal the tax, the contributions and both together, yet each lowers what
    // is hers. Only the last two, to the institute and to the tax office, leave her 456 as it is.
    const struct {
        const char* account;
        const char* amount;
        const char* payable;
    } payments[] = {
        {"22.01.003", "200", "772.00"},
        {"22.01.003", "48", "724.00"},
        {"22.01.002", "248", "476.00"},
        {"22.01.002", "20", "456.00"},
        {"25.01.001", "48", "456.00"},
        {"24.02.001", "200", "456.00"},
    };
    for (const auto& [account, amount, left] : payments) {
        written(transfer("PAG", lawyer, account, "2612", amount));
        EXPECT_EQ(payable(), left) << account << ' ' << amount;
    }
}

TEST_F(Fees, a_payment_by_credit_card_that_is_undone_below_0_is_owed_again)
{
    with_fee(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")}));
    const auto pay_by_card = [](const char* amount) {
        written(transfer("PAG", lawyer, "22.01.003", "2612", amount));
        return payable();
    };
    EXPECT_EQ(pay_by_card("500"), "520.00");
    // The negative payment takes the first one back, so the item must owe her the full 1020 again.
    EXPECT_EQ(pay_by_card("-500"), "1020.00");
}

TEST_F(Fees, the_second_half_of_an_invoice_is_proposed_without_its_withholding)
{
    with_fee(invoice("FA", lawyer, "12", {line(purchases, "2000", "22")}));
    JournalEntry half = transfer("PAG", lawyer, bank, "2612", "1020");
    // Half of everything: the invoice is 2440 with 400 withheld, and this entry pays her 1020 and
    // the tax office 200. What is left is 1220, of which 200 are withheld, so she gets 1020 once
    // more.
    half.rows.push_back({lawyer, "24.02.001", "2612", 200, 200});
    written(half);
    EXPECT_EQ(payable(), "1020.00");
    ASSERT_GT(unlink_open_items({march(1), march(31)}), 0);
    EXPECT_EQ(payable(), "1020.00") << "after the journal's definitive print";
    remove_all_entries();
    EXPECT_EQ(payable(), "1020.00") << "after the year's closing";
}

TEST_F(Fees, a_row_of_a_stored_payment_that_is_typed_again_is_proposed_the_same)
{
    with_fee(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")}));
    const JournalEntry paid = written(transfer("PAG", lawyer, bank, "2612", "1020"));
    Sheet journal {archive(DBPN::code)};
    ASSERT_TRUE(journal.card.show(paid.number()).ok() && journal.card.edit().ok());
    // The stored entry still counts 1020 as paid while its row is gone from the card. The proposal
    // has to leave the entry's stored amounts out, or it would offer nothing.
    journal.fields().rows().remove(journal.fields().rows()[1]);
    Row& row = journal.fields().rows().add();
    row.set(DBRN::credit_account, bank);
    EXPECT_EQ(Sheet::enter(row, DBRN::debit_account, lawyer), 0);
    EXPECT_EQ(shown(row[DBRN::debit]), "1020.00");
}

TEST_F(Fees, another_row_of_a_stored_payment_is_proposed_what_the_others_leave)
{
    with_fee(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")}));
    JournalEntry paid = transfer("PAG", lawyer, bank, "2612", "1020");
    paid.rows.push_back({lawyer, "24.02.001", "2612", 200, 200});
    paid = written(paid);
    Sheet journal {archive(DBPN::code)};
    ASSERT_TRUE(journal.card.show(paid.number()).ok() && journal.card.edit().ok());
    // The card is corrected but not saved, so the amounts on it must count and not the stored
    // ones: 1220 - 500 - 200 leaves 520.
    journal.fields().rows()[1].set(DBRN::debit, 500);
    journal.fields().rows()[1].set(DBRN::credit, 500);
    Row& row = journal.fields().rows().add();
    EXPECT_EQ(Sheet::enter(row, DBRN::debit_account, lawyer), 0);
    EXPECT_EQ(row[DBRN::open_item] + ' ' + shown(row[DBRN::debit]), "2612 520.00");
}

TEST_F(Fees, withholding_is_known_by_its_amount_where_it_stands_apart_from_the_vat)
{
    // Moves the account to another line of the layout, so that its place no longer tells it apart.
    // The amount, equal to what is withheld, has to do.
    change(DBSK::by_code("24.02.001"), [](auto& account) { account.set(DBSK::layout_line, "20.20.60.10"); });
    with_fee(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")}));
    // The second round undoes the first: the item goes back to 1220 with 200 withheld. Both ways
    // she is owed 1020.
    for (const char* carried : {"200", "-200"}) {
        written(transfer("PAG", lawyer, "24.02.001", "2612", carried));
        EXPECT_EQ(payable(), "1020.00") << carried;
    }
}

TEST_F(Fees, withholding_that_its_invoice_still_owes_is_told_also_after_the_journal_was_printed)
{
    with_fee(invoice("FA", lawyer, "12", {line(purchases, "1000", "22")}));
    // While she is still to be paid, the item isn't told; it is once the withholding is all that
    // it owes.
    EXPECT_EQ(items_with_withholding({1}), std::vector<std::string>());
    written(transfer("PAG", lawyer, bank, "2612", "1020"));
    const std::vector<std::string> owed = {std::string(lawyer) + "-26-12"};
    EXPECT_EQ(items_with_withholding({1}), owed);
    ASSERT_GT(unlink_open_items({march(1), march(31)}), 0);
    EXPECT_EQ(items_with_withholding({1}), owed);
}

TEST_F(Fees, expenses_without_a_fee_are_not_lost_among_instalments)
{
    Fee whole;
    // No gross is set, so the shares can't be taken from the fee's own amount.
    whole.set(DBPM::document_date, march(1)).set(DBPM::expenses, rules::in_both(100));
    rules::Dec expenses;
    for (const Fee& part : fees_by_instalment(whole, "RB306090")) {
        // The sum alone could hide a negative part that makes up for the others, so the sign of
        // each is tested too.
        EXPECT_GE(part[DBPM::expenses].euro.sign(), 0);
        expenses = expenses + part[DBPM::expenses].euro;
    }
    EXPECT_EQ(shown(expenses), "100.00");
}

TEST_F(Fees, a_payment_covers_the_fees_that_it_reaches_and_lists_each_once)
{
    // No VAT here: 1250 less 20% is 1000 to pay, and 1000 leaves 800. A payment of 1300 covers the
    // first and reaches the second with only 300; the third is paid already and isn't listed.
    fee(1250, 0);
    fee(1000, 0);
    fee(500, march(2));
    JournalEntry entry = transfer("PAG", lawyer, bank, "", "1300");
    entry.rows.push_back({lawyer, "24.02.001", "", 200, 200});
    FeePayment payment;
    ASSERT_GE(fees_paid_by(entry, payment), 0);
    ASSERT_EQ(payment.fees.size(), 2u);
    EXPECT_TRUE(payment.fees[0].covered && !payment.fees[1].covered);
    EXPECT_EQ(shown(payment.total.euro), "1300.00") << "the rest goes to the tax office";
    ASSERT_GE(mark_fee_paid(payment.fees[0], march(20), 0), 0);
    // Marking the fee as paid also gives it the year of the payment.
    EXPECT_EQ(find_record(DBPM::by_number(1))[DBPM::year], 2026);
    EXPECT_TRUE(has_payees_on_both_sides(transfer("PAG", lawyer, lawyer, "", "1")));
    // The same 204 stand on both sides of the payee, so no money has moved and no fee may count as
    // paid.
    entry.rows = {{lawyer, "#", "", 204, 0}, {"#", lawyer, "", 0, 204}};
    ASSERT_GE(fees_paid_by(entry, payment), 0);
    EXPECT_EQ(shown(payment.total.euro), "0.00") << "his invoice and his credit note, set against each other";
}

TEST_F(Fees, a_remittance_takes_only_fees_that_are_due)
{
    // This one is remitted before the others exist, because remit_march would take up whatever is
    // due by then.
    const std::int32_t remitted = fee(100, march(1));
    const std::int32_t remittance = remit_march();
    const std::int32_t unpaid = fee(100, 0);
    const std::int32_t of_april = fee(100, Kt2ToDate(2026, 4, 1));
    const std::int32_t of_last_year = fee(100, Kt2ToDate(2025, 3, 1));
    const std::int32_t due = fee(200, march(31));
    begin_fee("FORF", 1000);  // nothing is withheld from it
    type(DBPM::paid_on, march(31));
    save();
    begin_remittance();
    // Typed by hand, one of an earlier March is taken; the others are refused, each for its own
    // reason. The same number comes twice, because the second time it must be refused as repeated.
    const std::pair<std::int32_t, std::int32_t> cases[]
        = {{of_last_year, 0}, {of_last_year, refusal::fee_repeated}, {99, refusal::not_in_archive},
            {unpaid, refusal::fee_unpaid}, {remittance, refusal::not_a_fee},
            {of_april, refusal::fee_of_other_month}, {remitted, refusal::fee_already_remitted}};
    for (const auto& [number, answer] : cases) {
        Row& row = card().rows().add();
        EXPECT_EQ(Sheet::enter(row, DBRE::fee, number), answer) << number;
        // A refused row is taken away again, so that it can't disturb the next entry or the
        // proposal.
        if (answer)
            card().rows().remove(row);
    }
    propose();
    sheet.card.settle();
    // The proposal adds to the row typed by hand and doesn't replace it. Withheld are 20 and 40,
    // which makes the total of 60.
    ASSERT_EQ(card().rows().count(), 2);
    EXPECT_EQ(card().rows()[2][DBRE::fee], due);
    EXPECT_EQ(shown(card()[DBPM::PMIM].euro), "60.00");
}

TEST_F(Fees, a_seventh_tribute_waits_and_lire_go_to_the_thousand)
{
    // One fee for each of seven tributes, while a remittance has room for six rows. The seventh is
    // left out with a message and remains due.
    for (int tribute = 1001; tribute <= 1007; ++tribute)
        fee(100, march(1), std::to_string(tribute));
    begin_remittance();
    propose();
    EXPECT_EQ(card().rows().count(), 6);
    EXPECT_EQ(printed.desk.said, std::vector {MGetString(text_id::ONL6)});

    const auto row = [](int lire) {
        return RemittanceRow().set(DBRE::tribute, "1040").set(DBRE::amount, {lire, 1});
    };
    // Rows of one tribute become one: 1499 and 1 lire make 1500, which goes down to 1000, while
    // the euros, 1 and 1, are added unrounded.
    EXPECT_EQ(ricalcola(std::vector {row(1499), row(1)}).at(0).amount, rules::LireEuro(1000, 2));
}

TEST_F(Fees, a_confirmation_is_whole_and_fees_are_freed_with_their_rows)
{
    const std::int32_t first = fee(100, march(1));
    begin_remittance();
    propose();
    const std::int32_t earlier = save();
    const std::int32_t second = fee(100, Kt2ToDate(2026, 3, 1) + 1);
    begin_remittance();
    // The free fee is put in the first row and the contested one comes after it by proposal. If
    // the confirmation marked fees as it went along, the first would be marked before the refusal.
    card().rows().add().set(DBRE::fee, second);
    card().rows()[1].typed(DBRE::fee);
    propose();
    const std::int32_t later = save();
    // Both remittances hold the first fee, which is allowed while neither is confirmed. Whichever
    // is confirmed first gets it.
    ASSERT_GE(confirm_remittance(earlier), 0);
    EXPECT_EQ(confirm_remittance(later), refusal::fee_already_remitted);
    // The refusal must leave no trace: the second fee is still free.
    EXPECT_EQ(remittance_of(second), 0);
    EXPECT_EQ(card().may_delete(first), refusal::fee_already_remitted);

    // Saving a confirmed remittance without its rows frees their fees, so the other one can now be
    // confirmed.
    sheet.edit(earlier);
    card().rows().clear();
    save();
    ASSERT_GE(confirm_remittance(later), 0);
    EXPECT_EQ(remittance_of(first), later);
    card().before_delete(later);
    ASSERT_GE(ZRTDeleteArc(DBPM::code, later), 0);
    // The fees are freed around the deletion, so before_delete and after_delete have to enclose it
    // on the same card.
    card().after_delete();
    EXPECT_EQ(remittance_of(first) + remittance_of(second), 0);
}

TEST_F(Fees, a_saved_remittance_pays_only_what_is_still_withheld)
{
    const std::int32_t corrected = fee(1000, march(11));
    const std::int32_t unpaid = fee(300, march(12));
    const std::int32_t moved = fee(400, march(13));
    begin_remittance();
    propose();
    const std::int32_t remittance = save();

    // Writes straight to the stored fee and not through the card, so the saved remittance hears
    // nothing of it and must find the difference itself.
    const auto correct = [&](std::int32_t number, auto field, const auto& value) {
        auto fee = find_record(DBPM::by_number(number));
        ASSERT_GE(store_record(fee.set(field, value), fee.id), 0);
    };
    correct(corrected, DBPM::withholding, rules::in_both(160));
    // The row still says 200 while the fee now says 160. The confirmation compares them and
    // refuses, rather than remit an amount that no longer holds.
    EXPECT_EQ(confirm_remittance(remittance), refusal::withholding_changed);
    correct(unpaid, DBPM::paid_on, DayNumber {0});
    correct(moved, DBPM::paid_on, Kt2ToDate(2026, 4, 2));

    sheet.edit(remittance);
    propose();
    sheet.card.settle();
    // Proposing again drops the fee that is unpaid and the one moved to April, and takes the first
    // with its new 160.
    ASSERT_EQ(card().rows().count(), 1);
    EXPECT_EQ(shown(card()[DBPM::PMIM].euro), "160.00");
    save();
    ASSERT_GE(confirm_remittance(remittance), 0);
    EXPECT_EQ(remittance_of(corrected), remittance);
    EXPECT_EQ(remittance_of(unpaid) + remittance_of(moved), 0);
}

TEST_F(Fees, a_corrected_remittance_corrects_its_fees)
{
    const std::int32_t remitted = fee(100, march(1));
    sheet.edit(remit_march());
    // Slip and date are typed on the remittance alone; saving it has to copy them into the fees it
    // holds.
    type(DBPM::slip, "77");
    type(DBPM::remitted_on, march(31));
    save();
    const auto corrected = find_record(DBPM::by_number(remitted));
    EXPECT_EQ(corrected[DBPM::slip], "77");
    EXPECT_EQ(corrected[DBPM::remitted_on], march(31));
}

TEST_F(Fees, a_remitted_one_is_only_looked_at)
{
    const std::int32_t remitted = fee(100, march(1));
    const std::int32_t open = fee(200, march(31));
    // Shown before the remittance is made, since remit_march takes this one too.
    ASSERT_GE(sheet.card.show(open), 0);
    EXPECT_EQ(card().lock_reason, 0);
    remit_march();
    ASSERT_GE(sheet.card.show(remitted), 0);
    EXPECT_EQ(card().lock_reason, refusal::fee_already_remitted);
}

TEST_F(Fees, the_copy_of_a_paid_one_is_still_to_be_paid)
{
    ASSERT_GE(sheet.card.show(fee(100, march(1))), 0);
    sheet.card.start_copy();
    // The year comes with the payment, so it must go together with the date, or the copy would
    // count among the fees of that year.
    EXPECT_TRUE(card().blank(DBPM::paid_on) && card().blank(DBPM::year));
}

TEST_F(Fees, a_confirmed_remittance_that_takes_one_more_is_to_be_confirmed_again)
{
    fee(100, march(1));
    const std::int32_t remittance = remit_march();
    fee(200, march(2));
    sheet.edit(remittance);
    propose();
    save();
    // The confirmation holds only for the rows it was given for. An added fee puts the whole
    // remittance back to unconfirmed, and confirming again has to pass over the fee it already
    // holds.
    EXPECT_FALSE(find_record(DBPM::by_number(remittance))[DBPM::confirmed]);
    ASSERT_GE(confirm_remittance(remittance), 0);
    EXPECT_TRUE(find_record(DBPM::by_number(remittance))[DBPM::confirmed]);
}

TEST_F(Fees, the_copy_of_a_confirmed_remittance_is_still_to_be_paid)
{
    fee(100, march(1));
    auto paid = find_record(DBPM::by_number(remit_march()));
    // Stored directly, so that the copy has a slip and a date to leave behind.
    ASSERT_GE(store_record(paid.set(DBPM::slip, "77").set(DBPM::remitted_on, march(31)), paid.id), 0);
    fee(200, march(2));
    ASSERT_GE(sheet.card.show(paid.id), 0);
    sheet.card.start_copy();
    // The copied rows name fees that the original has remitted. They have to be cleared before a
    // proposal can fill the copy with what is still due.
    EXPECT_EQ(sheet.card.check(), refusal::fee_already_remitted);
    card().rows().clear();
    propose();
    const auto copy = find_record(DBPM::by_number(save()));
    ASSERT_TRUE(copy);
    EXPECT_FALSE(copy[DBPM::confirmed]);
    EXPECT_TRUE(copy.blank(DBPM::slip) && copy.blank(DBPM::remitted_on));
}

TEST_F(Fees, a_saved_remittance_follows_a_corrected_tribute_or_payee)
{
    add_payee("P00020", 2, true);
    const std::int32_t corrected = fee(1000, march(11));
    begin_remittance();
    propose();
    const std::int32_t remittance = save();
    // Changes the stored fee, sees the old row refused, and proposes again so that the row
    // follows. It saves at the end, so the next call starts from a remittance that agrees with its
    // fee.
    const auto follows = [&](const auto& row_field, const auto& field, const char* value) {
        change(DBPM::by_number(corrected), [&](auto& paid) { paid.set(field, value); });
        EXPECT_EQ(confirm_remittance(remittance), refusal::withholding_changed);
        sheet.edit(remittance);
        propose();
        EXPECT_EQ(card().rows()[1][row_field], value);
        save();
    };
    follows(DBRE::tribute, DBPM::tribute, "1038");
    follows(DBRE::payee, DBPM::payee, "P00020");
    EXPECT_GE(confirm_remittance(remittance), 0);
}

TEST_F(Fees, each_payee_has_the_certificate_of_his_kind)
{
    add_payee("P00020", 2, true);
    add_payee("P00030", 3, true);
    for (const char* payee : {"P00010", "P00020", "P00030"}) {
        begin_fee("PROF", 1000, payee);
        type(DBPM::paid_on, march(5));
        // Each payee has both contributions, so that the printed column shows which one the
        // certificate picks: none for kind 1, 790 left after the 10 for kind 2, and 770 after the
        // 30 for kind 3.
        type(DBPM::enasarco, rules::in_both(10));
        type(DBPM::inps_of_payee, rules::in_both(30));
        save();
    }
    // An unpaid fee of the first payee, which must not enter his total of 1.000,00.
    fee(5000, 0);
    PECE::Options wanted;
    wanted.year = 2026;
    list_certific(wanted);
    ASSERT_EQ(printed.pages.size(), 3u);
    EXPECT_TRUE(printed.has_line({"Totale", "1.000,00", "200,00", "800,00"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"Totale", "200,00", "10,00", "790,00"}));
    EXPECT_TRUE(printed.has_line({"Totale", "200,00", "30,00", "770,00"}));
    wanted.reasons = PECE::Reasons::second_kind;
    list_certific(wanted);
    // The pages add up from one print to the next, so an unchanged count means that this second
    // run printed nothing.
    EXPECT_EQ(printed.pages.size(), 3u);
}

TEST_F(Fees, a_certificate_has_the_rate_that_was_withheld)
{
    const std::int32_t number = fee(1000, march(5));
    const std::int32_t of_earlier_version = fee(500, march(6));
    // Makes the fee look like one stored without its rate. The certificate must still show 20,
    // which its amounts give: 100 of 500.
    change(DBPM::by_number(of_earlier_version),
        [](auto& older) { older.set(DBPM::keeps_rates, false).set(DBPM::withholding_rate, {}); });
    // The table's rate changes only after both fees are stored. If 23 were printed, it would have
    // been read from the table and not from the fee.
    change(TBQA::by_code(find_record(DBPM::by_number(number))[DBPM::rate_code]), TBQA::QAal, 23);
    PECE::Options wanted;
    wanted.year = 2026;
    list_certific(wanted);
    EXPECT_TRUE(printed.has_line({"1.000,00", "20,00", "200,00", "800,00"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"500,00", "20,00", "100,00", "400,00"})) << printed.text();
}

TEST_F(Fees, lists_and_the_return_tell_remitted_fees_from_the_others)
{
    add_payee("P00020", 1, false);
    fee(1000, march(5));
    fee(300, march(6), "1040", "P00020");
    fee(500, march(7));
    // The three paid fees have numbers 1 to 3 in the same archive, so this remittance is number 4,
    // as the list prints it.
    remit_march();
    fee(70, 0);

    LIPM::Options listed;
    listed.kind = LIPM::Kind::remittances;
    listed.order = LIPM::Order::payee;
    listed.remitted = LIPM::Remitted::done;
    list_compaterzi(listed);
    EXPECT_TRUE(printed.has_line({"Totale P00010 Bianchi Laura", "1.500,00"})) << printed.text();
    EXPECT_NE(printed.text().find("Versamento n. 4"), std::string::npos);
    listed.remitted = LIPM::Remitted::due;
    list_compaterzi(listed);
    // The total is that of the one fee outside the remittance, although it isn't even paid.
    EXPECT_TRUE(printed.has_line({"Totale generale", "70,00"}));
    begin_fee("FORF", 430);  // nothing is withheld from it
    type(DBPM::paid_on, march(8));
    save();

    // Empties the pages of the lists, so that the count below is that of the return alone.
    printed.pages.clear();
    PEQD::Options wanted;
    wanted.year = 2026;
    list_quadri(wanted);
    ASSERT_EQ(printed.pages.size(), 2u);
    // The two fees of 1000 and 500 are added into one line, as they share payee and rate.
    EXPECT_TRUE(printed.has_line({"20,00", "1.500,00", "300,00", "1.200,00"})) << printed.text();
    EXPECT_TRUE(printed.has_line({"P00020 · Neri", "Estero X"}));
    EXPECT_TRUE(printed.has_line({"430,00"})) << printed.text();
}

TEST_F(Fees, the_supplier_whom_a_payee_names_is_that_payee)
{
    const auto payee_of = [](const char* party) {
        const auto card = find_record(DBCF::by_code(party));
        return card[DBCF::CFPE] ? card[DBCF::CFPX] : "none";
    };
    const auto name = [](const char* party) {
        const std::int32_t number = find_record(DBPE::by_code("P1")).id;
        // Changes the payee through its card's rules and not just its record, since it is these
        // that pass the link on to the supplier.
        EXPECT_TRUE(change_card<DBPE::Stored>(number, [&](auto& payee) {
            return payee.set(DBPE::PECX, party), 0;
        }).ok());
    };
    add_payee("P1", 1, true);
    name(supplier);
    EXPECT_EQ(payee_of(supplier), "P1");
    name(lawyer);
    EXPECT_EQ(payee_of(supplier), "none") << "it was the wrong one";
    EXPECT_EQ(payee_of(lawyer), "P00010") << "who has a payee keeps him";

    name(supplier);
    JournalEntry entry = invoice("FA", supplier, "12", {line(purchases, "1000", "22")});
    // This gives the supplier a fee under his payee, so that taking his name off the payee's card
    // must no longer break the link.
    entry.head.set(DBPN::payee_in_credit);
    with_fee(entry);
    name("");
    EXPECT_EQ(payee_of(supplier), "P1") << "he has a fee of his";
}

TEST_F(Fees, a_supplier_marked_as_payee_finds_the_card_that_names_him)
{
    add_payee("P1", 1, true);
    change(DBPE::by_code("P1"), [](auto& payee) { payee.set(DBPE::PECX, supplier); });
    // The payee names the supplier, but the supplier knows nothing of it: both records are written
    // directly to get this one-sided state. The check of his card has to find the payee and fill
    // in the code.
    change(DBCF::by_code(supplier), [](auto& party) { party.set(DBCF::CFPE, false).set(DBCF::CFPX, ""); });
    Sheet party(archive(DBCF::code));
    party.edit(find_record(DBCF::by_code(supplier)).id);
    party.fields().set(DBCF::CFPE, true);
    EXPECT_EQ(party.card.check(), 0);
    EXPECT_EQ(party.text(DBCF::CFPX), "P1");
}

TEST_F(Fees, a_payees_certificate_follows_a_reason_that_is_corrected)
{
    change(TBQC::by_code("AGMO"), [](auto& kind) { kind.set(TBQC::QCGI, true); });
    Sheet payee(archive(DBPE::code));
    payee.card.start_new();
    // The calls run on one open card, so each result also depends on the reasons and kinds that
    // came before.
    const auto certificate_with = [&](const char* reason) {
        EXPECT_EQ(payee.type(DBPE::PECR, reason), 0);
        return payee.number(DBPE::PETC);
    };
    EXPECT_EQ(certificate_with("AGMO"), 3);
    EXPECT_EQ(certificate_with("PROF"), 1);
    // Another kind than PROF gave before. AGMO must put 3 in its place, and going back to PROF
    // must bring this 2 again and not the earlier 1.
    payee.fields().set(DBPE::PETC, 2);
    EXPECT_EQ(certificate_with("AGMO"), 3);
    EXPECT_EQ(certificate_with("PROF"), 2) << "an agent's";
    // Set on the card and not brought by a reason, so taking the reason away must leave it.
    payee.fields().set(DBPE::PETC, 3);
    EXPECT_EQ(certificate_with(""), 3) << "typed";
}

TEST_F(Fees, one_has_the_reason_of_the_payee_who_is_typed_last)
{
    add_payee("P00020", 2, true);
    change(DBPE::by_code("P00020"), [](auto& agent) { agent.set(DBPE::PECR, "AGMO"); });
    sheet.card.start_new(lpmt::fee);
    type(DBPM::payee, "P00010");
    // The amount is there before the payee changes, so the new payee's reason has to work it out
    // again: from 200 to 115.
    type(DBPM::gross, rules::in_both(1000));
    EXPECT_EQ(shown(card()[DBPM::withholding].euro), "200.00");
    type(DBPM::payee, "P00020");
    EXPECT_EQ(shown(card()[DBPM::withholding].euro), "115.00");
    // A reason that the user typed isn't the payee's, and the next payee must not replace it.
    type(DBPM::reason, "AUT");
    type(DBPM::payee, "P00010");
    EXPECT_EQ(sheet.text(DBPM::reason), "AUT") << "typed";
}

TEST_F(Fees, one_without_a_reason_asks_whether_nothing_is_withheld)
{
    add_payee("P1", 1, true);
    begin_fee("", 1000, "P1");
    EXPECT_EQ(sheet.card.check(), warning::fee_without_reason);
    type(DBPM::taxable, rules::in_both(900));
    // Agrees only to the question about the parts, which 900 against a gross of 1000 raises. The
    // other one must still be asked, so agreeing to one question doesn't skip the rest.
    const auto accepts_parts = [](std::int32_t asked) { return asked == warning::parts_against_fee; };
    EXPECT_EQ(sheet.card.check(accepts_parts), warning::fee_without_reason);
    type(DBPM::taxable, rules::in_both(1000));
    type(DBPM::reason, "PROF");
    EXPECT_EQ(sheet.card.check(), 0);
}
