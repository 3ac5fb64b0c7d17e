/*
 * Fills in, checks, saves, copies and deletes the cards of open items, the DBPA records, on top of
 * the books that MarchBooks writes. A test puts values into the card's logic or a Sheet, lets
 * field_changed and settle work out what follows, asks check for a refusal or a question, saves,
 * and reads the stored records back. Journal entries, bills in DBEF and waiting VAT in DBFD come
 * in where they limit a change to the item or follow from it. A stored card is shown before it is
 * edited, and checked before it is saved.
 */
#include "common/bills.h"
#include "common/errors-accounting.h"
#include "common/ledger.h"
#include "common/lists.h"
#include "database/records.h"
#include "norvo/cards/makers.h"
#include "norvo/cards/rows.h"
#include "records/DBEF.h"
#include "records/DBFD.h"
#include "records/DBRP.h"
#include "records/TBPG.h"
#include "tests/accounting/month_fixture.h"

namespace norvo {

using DBPA::FM02::RPI1;
using DBPA::FM02::RPSC;
using rules::in_both;
using OpenItemCards = MarchBooks;

TEST_F(OpenItemCards, dated_instalments_close_up_and_go_with_a_copy)
{
    OpenCard card(archive(DBPA::code));
    card.start_new(DBPA::preset);
    CardLogic& item = *card.logic;
    item.set(DBPA::party, "C00001");
    item.set(DBPA::reason, "FV");
    item.set(DBPA::taxable, in_both(1220));
    for (const auto& [due, amount] : {std::pair<DayNumber, int> {on(1), 600}, {0, 7}, {on(2), 500}}) {
        Row& row = item.rows_of(RPSC).add();
        row.set(RPSC, due);
        row.set(RPI1, in_both(amount));
    }
    // The row of 7 has no day, so settling drops it: 1220 less 600 and 500 leaves 120, not 113.
    card.settle();
    EXPECT_EQ(item[DBPA::FM06::PASB].euro, 120);
    // With the two dated rows on the card BB30 is refused. It is cleared again so that the check
    // below finds nothing to refuse.
    item.set(DBPA::terms, "BB30");
    EXPECT_EQ(item.typed(DBPA::terms), refusal::unsuitable_terms);
    item.clear(DBPA::terms);
    // The first pass saves the new card, the second the copy that start_copy made at the end of
    // the first.
    for (const char* document : {"90", "91"}) {
        item.set(DBPA::document, document);
        std::int32_t question = 0;
        // The comma notes the question and then answers yes, so that check can return 0.
        ASSERT_EQ(card.check([&](std::int32_t asked) { return question = asked, true; }), 0);
        EXPECT_EQ(question, warning::instalments_without_total) << "no reminder would ask for 120";
        ASSERT_TRUE(card.save().ok());
        const auto stored = find_record(DBPA::by_document("C00001", "", document));
        // The dropped row left no gap: 500 is the second instalment and not the third.
        EXPECT_EQ(stored[DBPA::instalments[1]][DBPA::Instalment::amount].euro, 500) << document;
        EXPECT_EQ(stored[DBPA::whole_document].euro, 0) << document;
        // Puts 5000 straight on the stored record; the copy that the next pass saves must have 0
        // there again.
        change(DBPA::by_document("C00001", "", document), DBPA::whole_document, in_both(5000));
        ASSERT_TRUE(card.show(stored.id).ok());
        card.start_copy();
    }
}

// Old invoices that came with the day on which they are due, and whose amount was wrong.
TEST_F(OpenItemCards, a_corrected_amount_is_asked_for_on_the_agreed_day)
{
    // A correction from 3500 to 300 reaches the instalments if one of them is the whole, or if the
    // terms divide it: 3325 and 175 are 95 and 5 parts in a hundred, which gives 285 and 15. With
    // 3000 of 3500, or two of 1750 without terms, the old amounts stay and check asks about them.
    const struct {
        const char* about;
        const char* terms;
        int type;
        std::vector<int> instalments;
        std::vector<int> corrected;
        std::int32_t question;
    } cases[] = {
        {"the whole", "", DBPA::preset, {3500}, {300}, 0},
        {"a part", "", DBPA::preset, {3000}, {3000}, warning::instalments_without_total},
        {"two", "", DBPA::preset, {1750, 1750}, {1750, 1750}, warning::instalments_without_total},
        {"with terms", "BB30", DBPA::by_terms, {3500}, {300}, 0},
        {"with a retention", "RB3060", DBPA::preset, {3325, 175}, {285, 15}, 0},
    };
    // The last case needs RB3060 with its instalments set to one_by_one.
    auto chosen_days = find_record(TBPG::by_code("RB3060"));
    ASSERT_TRUE(store_record(chosen_days.set(TBPG::CPTI, lcpt::one_by_one), chosen_days.id).ok());
    for (const auto& c : cases) {
        Record<DBPA::Stored> old;
        old.set(DBPA::number, 900)
            .set(DBPA::party, "C00001")
            .set(DBPA::reason, "FV")
            .set(DBPA::document, "88")
            .set(DBPA::year, "25");
        old.set(DBPA::document_date, Kt2ToDate(2025, 12, 15)).set(DBPA::terms, c.terms);
        old.set(DBPA::type, c.type).set(DBPA::taxable, in_both(3500));
        for (std::size_t i = 0; i < c.instalments.size(); ++i)
            old[DBPA::instalments[i]]
                .set(DBPA::Instalment::due, on(7 + static_cast<int>(i)))
                .set(DBPA::Instalment::amount, in_both(c.instalments[i]));
        // Goes straight to the archive and not through a card, as a record that was brought in
        // would.
        ASSERT_TRUE(store_record(old, 0).ok());
        const auto stored = find_record(DBPA::by_document("C00001", "25", "88"));

        OpenCard card(archive(DBPA::code));
        ASSERT_TRUE(card.show(stored.id).ok());
        ASSERT_TRUE(card.edit().ok());
        card.logic->set(DBPA::taxable, in_both(300));
        // The test fills the field and then reports the change itself, as happens with a typed
        // value.
        EXPECT_EQ(card.field_changed(FieldId(DBPA::taxable)), 0);
        std::int32_t question = 0;
        EXPECT_EQ(card.check([&](std::int32_t asked) { return question = asked, true; }), 0) << c.about;
        EXPECT_EQ(question, c.question) << c.about;
        ASSERT_TRUE(card.save().ok());
        const auto corrected = record_by_id<DBPA::Stored>(stored.id);
        for (std::size_t i = 0; i < c.corrected.size(); ++i) {
            const auto one = corrected[DBPA::instalments[i]];
            EXPECT_EQ(one[DBPA::Instalment::due], on(7 + static_cast<int>(i))) << c.about;
            EXPECT_EQ(one[DBPA::Instalment::amount].euro, c.corrected[i]) << c.about;
        }
        // The next case stores the same document 88 of the year 25, and by_document must not meet
        // this one.
        ASSERT_GE(ZRTDeleteArc(DBPA::code, stored.id), 0);
    }
}

TEST_F(OpenItemCards, typed_instalments_keep_their_shares_before_the_first_save_too)
{
    change(TBPG::by_code("RB3060"), TBPG::CPTI, lcpt::one_by_one);
    Sheet sheet(archive(DBPA::code));
    sheet.card.start_new(DBPA::preset);
    EXPECT_EQ(sheet.enter(DBPA::document_date, on(15)), 0);
    EXPECT_EQ(sheet.enter(DBPA::terms, "RB3060"), 0);
    EXPECT_EQ(sheet.enter(DBPA::taxable, in_both(1000)), 0);
    Rows& due = sheet.fields().rows_of(RPSC);
    // Rows count from 1 here, while the stored instalments count from 0.
    ASSERT_EQ(due.count(), 2);
    EXPECT_EQ(Sheet::enter(due[1], RPI1, in_both(950)), 0);
    EXPECT_EQ(Sheet::enter(due[2], RPI1, in_both(50)), 0);
    EXPECT_EQ(Sheet::enter(due[2], RPSC, on(15, 12)), 0);
    // The new document date must not move the December day that was typed by hand.
    EXPECT_EQ(sheet.enter(DBPA::document_date, on(16)), 0);
    // The 0 in between is the hard part: shares taken from the amounts of that moment would be
    // lost. The 950 and 50 of 1000 must come back as 2850 and 150 of 3000.
    for (const int taxable : {2000, 0, 3000})
        EXPECT_EQ(sheet.enter(DBPA::taxable, in_both(taxable)), 0);
    EXPECT_EQ(due[1][RPI1].euro, 2850);
    EXPECT_EQ(due[2][RPI1].euro, 150);
    EXPECT_EQ(due[2][RPSC], on(15, 12));
}

TEST_F(OpenItemCards, what_the_journal_made_stays_and_a_copy_is_free_of_it)
{
    const auto posted = find_record(database::item_key("F00004", "26214"));
    OpenCard card(archive(DBPA::code));
    ASSERT_TRUE(card.show(posted.id).ok());
    // The journal entry of 25 March made this item, so its card may not delete it.
    EXPECT_EQ(card.logic->may_delete(posted.id), refusal::linked_to_entry);
    card.start_copy();
    card.logic->set(DBPA::document, "215");
    ASSERT_EQ(card.check(), 0);
    ASSERT_TRUE(card.save().ok());
    const auto copy = find_record(database::item_key("F00004", "26215"));
    // Both stand at 1.491,20, that is 2.491,20 less the payment of 1.000,00.
    EXPECT_EQ(copy[DBPA::balance], posted[DBPA::balance]);
    EXPECT_EQ(card.logic->may_delete(copy.id), 0);
}

// A customer's invoice from before the books, with no journal entry behind it. The code of the
// result is the id by which the tests open the card or ask to delete it.
static Result add_old_invoice()
{
    WholeCard<DBPA::Stored, DBRP::Stored> old;
    old.head.set(DBPA::party, "C00001").set(DBPA::reason, "FV").set(DBPA::year, "25");
    old.head.set(DBPA::document, "88").set(DBPA::document_date, Kt2ToDate(2025, 12, 15));
    old.head.set(DBPA::type, DBPA::by_terms).set(DBPA::taxable, in_both(500));
    return add_card(old);
}

TEST_F(OpenItemCards, who_deletes_one_hears_of_its_bills)
{
    using namespace DBEF::Document;
    const Result item = add_old_invoice();
    ASSERT_TRUE(item.ok());
    Record<DBEF::Stored> bill;
    bill.set(DBEF::party, "C00001").set(DBEF::due, on(31));
    // The bill has no id of the item: document, date and amount tie the two together and have to
    // match add_old_invoice.
    bill[DBEF::document[0]]
        .set(reference, "88")
        .set(date, Kt2ToDate(2025, 12, 15))
        .set(instalment, in_both(500));
    const Result drawn = add_card(bill);
    ASSERT_TRUE(drawn.ok());
    const auto card = get_extra_proc(DBPA::code);
    EXPECT_EQ(card->may_delete(item.code), warning::bills_of_entry_stay);
    // The warning lasts while the bill is open; once it is marked as paid, the item may go without
    // a word.
    ASSERT_TRUE(change_card<DBEF::Stored>(drawn.code, [](auto& own) { return own.set(DBEF::paid), 0; }).ok());
    EXPECT_EQ(card->may_delete(item.code), 0);
}

TEST_F(OpenItemCards, one_that_an_entry_has_paid_keeps_its_party)
{
    const Result item = add_old_invoice();
    ASSERT_TRUE(item.ok());
    // Pays half of the 500; 2588 is document 88 of the year 25.
    transfer(20, "INC", bank, "C00001", "2588", "250");
    Sheet sheet(archive(DBPA::code));
    sheet.edit(item.code);
    // The payment alone does not block the card, a change of the party does.
    EXPECT_EQ(sheet.card.check(), 0);
    sheet.fields().set(DBPA::party, "C00002");
    EXPECT_EQ(sheet.card.check(), refusal::already_paid);
}

// An invoice on a cash basis that is older than the books, of which half has been paid before them.
TEST_F(OpenItemCards, an_old_invoice_brings_the_vat_that_waits_for_its_payment)
{
    // Gives the VAT that still waits for the document as text, or none where DBFD has no record of
    // it.
    const auto waiting = [](const char* document) {
        const auto card = find_record(DBFD::by_document("C00002", "25", document));
        return card ? card[DBFD::outstanding].euro.at(2).text() : "none";
    };
    OpenCard card(archive(DBPA::code));
    const auto type = [&](const auto& field, const auto& value) {
        card.logic->set(field, value);
        return card.field_changed(FieldId(field));
    };
    card.start_new(DBPA::by_terms);
    type(DBPA::party, "C00002");
    type(DBPA::reason, "FVC");
    type(DBPA::document, "88");
    type(DBPA::document_date, Kt2ToDate(2025, 11, 15));
    type(DBPA::taxable, in_both(1000));
    type(DBPA::vat, in_both(220));
    // The half paid before the books is a row of the card and no journal entry: 610 of 1220 leaves
    // 110 of the 220 VAT waiting.
    Row& deposit = card.logic->rows().add();
    deposit.set(DBRP::date, Kt2ToDate(2025, 12, 10));
    deposit.set(DBRP::reason, "INC");
    deposit.set(DBRP::amount, in_both(610));
    ASSERT_EQ(deposit.typed(DBRP::reason), 0);
    card.settle();
    ASSERT_EQ(card.check(), 0);
    const Result item = card.save();
    ASSERT_TRUE(item.ok());
    EXPECT_EQ(waiting("88"), "110,00");

    // Another quarter of the 1220 takes a quarter of the 220 with it, 55.
    transfer(20, "INCC", bank, "C00002", "2588", "305");
    EXPECT_EQ(waiting("88"), "55,00");
    // Makes one correction on a card that is shown afresh, because the journal changes the item in
    // between. Returns what check refused, or the negative code of a failed save, and 0 if both
    // went well.
    const auto correct = [&](const auto& field, const auto& value) {
        EXPECT_TRUE(card.show(item.code).ok());
        EXPECT_TRUE(card.edit().ok());
        EXPECT_EQ(type(field, value), 0);
        card.settle();
        const std::int32_t refused = card.check();
        return refused ? refused : std::min(card.save().code, 0);
    };
    EXPECT_EQ(correct(DBPA::document, "89"), refusal::already_paid);
    EXPECT_EQ(correct(DBPA::reason, "FV"), refusal::already_paid);
    EXPECT_EQ(correct(DBPA::taxable, in_both(2000)), 0);
    EXPECT_EQ(correct(DBPA::vat, in_both(440)), 0);
    // The total is now 2440, of which 610 and 305 are paid: 440 times 1525 / 2440 is 275.
    EXPECT_EQ(waiting("88"), "275,00");

    // The payment was written last and so has the highest number.
    std::int32_t payment = 0;
    for (const auto& entry : scan(DBPN::by_number()))
        payment = std::max<std::int32_t>(payment, entry[DBPN::number]);
    ASSERT_GE(ZRTDeleteArc(DBPN::code, payment), 0);
    // With the payment gone the document may change, and the waiting VAT moves along to 89. The
    // deposit of 610 still counts: 440 times 1830 / 2440 is 330.
    EXPECT_EQ(correct(DBPA::document, "89"), 0);
    EXPECT_EQ(waiting("88") + ' ' + waiting("89"), "none 330,00");
    // The VAT of an FV does not wait for the payment, so the record goes; FVC brings it back with
    // the same 330.
    EXPECT_EQ(correct(DBPA::reason, "FV"), 0);
    EXPECT_EQ(waiting("89"), "none");
    EXPECT_EQ(correct(DBPA::reason, "FVC"), 0);
    EXPECT_EQ(waiting("89"), "330,00");
    ASSERT_GE(ZRTDeleteArc(DBPA::code, item.code), 0);
    EXPECT_EQ(waiting("89"), "none");
}

TEST_F(OpenItemCards, vat_that_is_paid_to_the_state_is_no_part_of_what_is_owed)
{
    OpenCard card(archive(DBPA::code));
    card.start_new(DBPA::by_terms);
    CardLogic& item = *card.logic;
    item.set(DBPA::taxable, in_both(3000));
    item.set(DBPA::vat, in_both(660));
    card.field_changed(FieldId(DBPA::vat));
    // FV owes 3000 and 660. FVSP and FARC leave the 660 out, and the VAT field is closed to them.
    for (const auto& [reason, total] : {std::pair("FV", "3660"), {"FVSP", "3000"}, {"FARC", "3000"}}) {
        item.set(DBPA::reason, reason);
        card.field_changed(FieldId(DBPA::reason));
        card.settle();
        EXPECT_EQ(item[DBPA::total].euro, rules::Dec::typed(total)) << reason;
        // reason is a pointer to characters; the std::string makes this compare the letters and
        // not the addresses.
        EXPECT_EQ(item.allowed(DBPA::vat), reason == std::string("FV")) << reason;
    }
}

}
