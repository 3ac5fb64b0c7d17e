// What was invoiced beforehand comes off a customer's invoices once, whatever becomes of them.
#include "common/advances.h"
#include "common/documents.h"
#include "common/errors-sales.h"
#include "common/errors.h"
#include "norvo/sales/advance_invoices.h"
#include "norvo/sales/prepayments_left.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/advances.h"
#include "records/TBVA.h"
#include "tests/sales/row_sheet.h"

#include <random>

using namespace norvo;

namespace {

// An advance of 225 and 49,50 VAT; grinders cost 190 and 41,80.
class Advances : public Sales {
protected:
    Advances()
    {
        // The tests run with nobody at the desk, so whatever is asked is answered with yes.
        desk.decides = [](std::string_view) { return true; };
    }

    static Document advance() { return confirmed(draft("FT", 12, hotel, {{"TAZ", 10}})); }

    // Starts an invoice with one row of grinders and names the advance last, when its goods are
    // already there to bear it. `answer` is what this naming should return, so a test can expect a
    // refusal; an advance of 0 names none.
    void begin(std::int32_t advance, const Dec& grinders, std::int32_t answer = 0)
    {
        sheet.card.start_new();
        EXPECT_EQ(sheet.choose(DBDF::date, march(12)), 0);
        EXPECT_EQ(sheet.type(DBDF::party, hotel), 0);
        sheet.add(DBRI::article, "MAC");
        sell(grinders);
        EXPECT_EQ(sheet.choose(DBDF::COST::DFN1, advance), answer);
    }
    bool begin_if_free(std::int32_t advance, const Dec& grinders)
    {
        // Starts without an advance, so that a refusal can be told from other failures: it is
        // accepted only if the advance is used up.
        begin(0, grinders);
        const std::int32_t answer = sheet.choose(DBDF::COST::DFN1, advance);
        EXPECT_TRUE(answer == 0 || answer == refusal::advance_used_up) << answer;
        return answer == 0;
    }
    void begin_note(std::int32_t invoice)
    {
        EXPECT_GE(sheet.card.show(invoice), 0);
        // A credit note is made as a user makes it, by copying the invoice and changing its type;
        // its rows and advance come along.
        sheet.card.start_copy();
        EXPECT_EQ(sheet.type(DBDF::type, "NC"), 0);
    }
    Dec sell(const Dec& grinders)
    {
        // Changes the row that begin() has added or the copy has brought, at place 1, and returns
        // the total that follows from it. It works on the card that is open and saves nothing.
        EXPECT_EQ(sheet.enter(sheet.fields().rows()[1], DBRI::quantity, rules::RowQuantity(grinders)), 0);
        return total();
    }
    template <class Field> void type_amount(const Field& field, const Dec& amount)
    {
        EXPECT_EQ(sheet.enter(field, euro(amount)), 0);
    }
    Dec total() { return sheet.fields()[DBDF::total].euro; }
    Dec deducted() { return sheet.fields()[DBDF::COST::DFM1].euro; }
    std::int32_t warned()
    {
        std::int32_t last = 0;
        // Returning true goes on after a warning, so the check runs to its end and the last
        // warning is the one that is returned; 0 means there was none.
        EXPECT_EQ(sheet.card.check([&](std::int32_t warning) { return last = warning, true; }), 0);
        return last;
    }
    std::int32_t confirm_card()
    {
        Document document;
        // What is confirmed is read back from the saved card. The number that is returned is the
        // key under which later steps show, name or delete the document.
        EXPECT_GE(read_card(sheet.save(), document), 0);
        EXPECT_EQ(confirm(document), newly_confirmed);
        return document.number();
    }

    // Declared before the sheet, so it exists when the card is made and is still there when the
    // card goes.
    Unattended desk;
    RowSheet sheet {DBDF::code};
};

}

TEST_F(Advances, in_part_have_their_part_of_the_vat)
{
    begin(advance().number(), 3);
    // Three grinders are 570 and 125,40 VAT. 100 of the advance bring 22 of its 49,50, so 122 come
    // off 695,40. With the VAT typed as 22,01 it is 122,01, also once there are four grinders.
    type_amount(DBDF::COST::DFM1, 100);
    EXPECT_EQ(sheet.fields()[DBDF::COST::DFX1].euro, 22);
    EXPECT_EQ(total(), "573,4"_d);
    type_amount(DBDF::COST::DFX1, "22,01"_d);
    EXPECT_EQ(total(), "573,39"_d) << "what is typed counts";
    EXPECT_EQ(sell(4), "805,19"_d) << "and stays";
}

TEST_F(Advances, take_off_no_more_than_the_goods_are_worth_also_in_a_draft_that_is_opened_again)
{
    const std::int32_t first = advance().number();
    // One grinder with VAT is 231,80, less than the 274,50 of the advance, so the total stops at
    // 0. The rest must not be lost: with three grinders the card goes back to the whole advance,
    // even after it was saved and opened again.
    begin(first, 1);
    EXPECT_EQ(total(), 0);
    EXPECT_EQ(sell(3), "420,9"_d) << "more goods bear all of it";
    EXPECT_EQ(sell(1), 0);
    sheet.edit(sheet.save());
    EXPECT_EQ(sell(3), "420,9"_d);
    EXPECT_EQ(sell(1), 0);
    confirm_card();

    // The first invoice was confirmed with one grinder and used 190 of 225. The 35 left are 42,70
    // with VAT, off 927,20.
    begin(first, 4);
    EXPECT_EQ(deducted(), 35) << "the next invoice is proposed what is left";
    EXPECT_EQ(total(), "884,5"_d);
    EXPECT_EQ(warned(), 0);
}

TEST_F(Advances, are_invoices_that_the_customer_has)
{
    const std::int32_t paid = advance().number();
    begin_note(paid);
    const std::int32_t refunded = confirm_card();
    // Another customer's invoice, a credit note, an invoice that is saved but not confirmed, and a
    // delivery note: none of them is an invoice that this customer has.
    const std::int32_t others[] = {confirmed(draft("FT", 12, bar, {{"TAZ", 10}})).number(), refunded,
        saved(draft("FT", 12, hotel, {{"TAZ", 10}})).number(),
        confirmed(draft("DT", 12, hotel, {{"TAZ", 10}})).number()};
    begin(0, 3);
    for (const std::int32_t other : others)
        EXPECT_EQ(sheet.choose(DBDF::COST::DFN1, other), refusal::no_invoice_of_customer);
    EXPECT_EQ(sheet.choose(DBDF::COST::DFN1, 99), refusal::not_in_archive);
}

TEST_F(Advances, are_worth_what_was_paid_whenever_the_currency_is_corrected)
{
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    const std::int32_t paid = advance().number();
    // With no grinders or one, the goods are worth less than the advance when the currency
    // changes. The conversion must start from what was paid, 225 × 1,25 = 281,25, and not from
    // what these goods could bear, or three grinders would get too little off.
    for (const int grinders : {0, 1, 3}) {
        begin(paid, grinders);
        ASSERT_EQ(sheet.type(DBDF::currency, "US"), 0);
        EXPECT_EQ(sell(3), "526,12"_d) << grinders;
        EXPECT_EQ(deducted(), "281,25"_d);
        ASSERT_EQ(sheet.type(DBDF::currency, ""), 0);
        EXPECT_EQ(total(), "420,9"_d) << grinders;
    }
    begin(paid, 3);
    type_amount(DBDF::COST::DFM1, 200);
    sell(1);
    ASSERT_EQ(sheet.type(DBDF::currency, "US"), 0);
    // 200 become 250 dollars, more than the 237,50 of the grinder. Left at 200, they would not
    // bring the total to 0.
    EXPECT_EQ(total(), 0) << "what is typed is converted, too";
}

TEST_F(Advances, of_a_pro_forma_stay_on_its_invoice_as_far_as_they_are_free)
{
    const std::int32_t paid = advance().number();
    begin(paid, 3);
    ASSERT_EQ(sheet.type(DBDF::type, "PF"), 0);
    type_amount(DBDF::down_payment, 50);
    const std::int32_t announced = confirm_card();
    // The pro forma itself uses nothing up, so its first invoice still gets the advance off
    // 695,40. Once that is confirmed, the second copy has to pay the full sum, but the down
    // payment of 50 stays on both and isn't part of the total.
    for (const char* const asked : {"420,9", "695,4"}) {
        ASSERT_GE(sheet.card.show(announced), 0);
        sheet.card.start_copy();
        EXPECT_EQ(total(), Dec::typed(asked));
        ASSERT_EQ(sheet.type(DBDF::type, "FT"), 0);
        EXPECT_EQ(total(), Dec::typed(asked));
        EXPECT_EQ(sheet.fields()[DBDF::down_payment].euro, 50);
        EXPECT_EQ(warned(), 0);
        confirm_card();
    }
}

TEST_F(Advances, come_off_a_delivery_note_as_far_as_its_goods_are_worth)
{
    begin(advance().number(), 1);
    // The total is held at 0, while the 225 stay written in the note although its goods are worth
    // 190.
    ASSERT_EQ(sheet.type(DBDF::type, "DT"), 0);
    EXPECT_EQ(total(), 0);
    EXPECT_EQ(deducted(), 225) << "its invoice may have more goods";
    EXPECT_EQ(sell(3), "420,9"_d);
}

// One with two VAT rates, 225 and 130: what comes off the one is still there of the other.
TEST_F(Advances, with_two_vat_rates_are_taken_off_each_for_itself)
{
    const std::int32_t paid = confirmed(draft("FT", 12, hotel, {{"TAZ", 10}, {"ZUC", 5}})).number();
    const auto sold = [&](std::string_view article, int pieces) {
        // begin() puts grinders at 22 % on the card, and the article is exchanged afterwards. The
        // advance was therefore named for goods of another rate than those that are sold in the
        // end.
        begin(paid, 3);
        ASSERT_EQ(sheet.enter(sheet.fields().rows()[1], DBRI::article, std::string(article)), 0);
        sell(pieces);
    };
    sold("ZUC", 10);
    // Ten at 26 are 286 with 10 % VAT, less 130 and its 13.
    EXPECT_EQ(total(), 143);
    EXPECT_EQ(warned(), warning::advance_not_deducted) << "225 are left";
    // Emptying the second place and naming 10 in the first says that this rate alone is meant. The
    // total stays and the warning goes.
    ASSERT_EQ(sheet.choose(DBDF::COST::DFN2, 0), 0);
    ASSERT_EQ(sheet.type(DBDF::COST::first_code, "10"), 0);
    EXPECT_EQ(total(), 143);
    EXPECT_EQ(warned(), 0);
    confirm_card();

    begin(paid, 1);
    EXPECT_EQ(total(), 0) << "225 are free at this rate, of which the goods bear 190";
    EXPECT_EQ(warned(), 0);
    confirm_card();
    // The 190 of the last invoice came from the 225 at 22 %, untouched by the 130 that went
    // before. These 35 are the end of it, and the next attempt is refused.
    begin(paid, 3);
    EXPECT_EQ(deducted(), 35);
    EXPECT_EQ(warned(), 0);
    confirm_card();
    begin(paid, 3, refusal::advance_used_up);
    EXPECT_EQ(deducted(), 0);
}

// Two of them, 225 and 130 each, of which the head has the parts at 22 %.
TEST_F(Advances, of_a_rate_without_a_place_come_off_by_rows_below_zero_once)
{
    std::vector<Document> paid;
    for (int i = 0; i < 2; ++i)
        paid.push_back(confirmed(draft("FT", 12, hotel, {{"TAZ", 10}, {"ZUC", 5}})));
    // Makes an invoice whose head takes 100 and 22 VAT of both advances. A positive `in_row` adds
    // a row of quantity -1 at that price; it is copied from the row of ZUC and so has its rate of
    // 10 %.
    const auto part = [&](const Dec& in_row) {
        Document invoice = draft("FT", 12, hotel, {{"TAZ", 10}, {"ZUC", 10}});
        for (std::size_t i = 0; i < paid.size(); ++i) {
            auto advance = invoice.head[DBDF::advance[i]];
            advance.set(DBDF::Advance::document, paid[i].number());
            EXPECT_EQ(propose_advance({document_fields.head, invoice.head.bytes()}, advance), 0);
            // Overwrites the proposal with a part of it, so that 25 at 22 % remain for
            // money_left() after two invoices.
            advance.set(DBDF::Advance::taxable, euro(100)).set(DBDF::Advance::vat, euro(22));
        }
        if (in_row.sign() > 0) {
            Record<DBRI::Stored> row(invoice.rows[1]);
            row.set(DBRI::article, "#").set(DBRI::quantity, rules::RowQuantity(-1));
            invoice.rows.push_back(row.set(DBRI::price, euro(in_row)));
        }
        return invoice;
    };
    // What is still free of each advance at 10 %, in the order in which they were made.
    const auto left = [&] {
        std::vector<Dec> left;
        for (const Document& invoice : paid)
            left.push_back(
                AdvanceInvoice(invoice.number(), hotel, 0).left(money_of(invoice.head), "10").taxable.euro);
        return left;
    };
    EXPECT_EQ(advances_without_place(part(0)), "260,00 con IVA 10");
    EXPECT_EQ(advances_without_place(part(60)), "200,00 con IVA 10");
    const Document first = confirmed(part(60));
    // The 60 come from the first advance, which keeps 70 of its 130; the second is untouched. The
    // 200 of the next invoice take both remainders.
    EXPECT_EQ(left(), (std::vector<Dec> {70, 130}));
    EXPECT_EQ(advances_without_place(first), "200,00 con IVA 10") << "it may be corrected";
    EXPECT_EQ(advances_without_place(part(0)), "200,00 con IVA 10");
    const Document last = confirmed(part(200));
    EXPECT_EQ(left(), (std::vector<Dec> {0, 0}));
    EXPECT_EQ(advances_without_place(part(0)), "");
    // Of 225 at 22 %, two invoices took 100 each. The 25 left are 30,50 with VAT, for either
    // advance.
    EXPECT_EQ(money_left({}, last.head), "Da scalare o rimborsare: acconto 1, 30,50 · acconto 2, 30,50");

    begin_note(last.number());
    confirm_card();
    EXPECT_EQ(left(), (std::vector<Dec> {70, 130})) << "its credit note gives them back";
}

TEST_F(Advances, come_off_by_rows_as_far_as_the_discount_of_the_invoice_leaves_them)
{
    Document invoice = draft("FT", 12, hotel, {{"TAZ", 10}, {"ZUC", 20}});
    for (const auto& slot : DBDF::advance) {
        const Document paid = confirmed(draft("FT", 12, hotel, {{"TAZ", 1}, {"ZUC", 5}}));
        invoice.head[slot].set(DBDF::Advance::document, paid.number());
        EXPECT_EQ(propose_advance({document_fields.head, invoice.head.bytes()}, invoice.head[slot]), 0);
        // Both places in the head are given to 22 %, so the 130 at 10 % of each advance have none
        // and must come off by rows.
        invoice.head[slot].set(DBDF::Advance::vat_code, "22");
    }
    invoice.head.set(DBDF::discount, "10");
    // The discount of the invoice also lowers a row below zero, so the row has to be larger: 260 /
    // 0,9 is 288,89. A row of 260 takes off 234, and the 26 that are missing again need 28,89.
    EXPECT_EQ(advances_without_place(invoice), "288,89 con IVA 10 (260,00 con lo sconto)");
    Record<DBRI::Stored> row(invoice.rows[1]);
    row.set(DBRI::article, "#").set(DBRI::quantity, rules::RowQuantity(-1)).set(DBRI::price, euro(260));
    invoice.rows.push_back(row);
    EXPECT_EQ(advances_without_place(invoice), "28,89 con IVA 10 (26,00 con lo sconto)");
    invoice.rows.back().set(DBRI::price, euro(Dec(28889, 2)));
    EXPECT_EQ(advances_without_place(invoice), "");
}

TEST_F(Advances, with_two_vat_rates_come_off_whole_once_they_are_named)
{
    const auto both = [] { return confirmed(draft("FT", 12, hotel, {{"TAZ", 10}, {"ZUC", 5}})).number(); };
    const std::int32_t paid = both(), other = both(), with_one = advance().number();
    begin(other, 3);
    sheet.add(DBRI::article, "ZUC").set(DBRI::quantity, rules::RowQuantity(10));
    // Naming another advance in the first place settles the second as well. This one has no 10 %,
    // so the second is emptied; `paid` has both rates and fills it with 130.
    ASSERT_EQ(sheet.choose(DBDF::COST::DFN1, with_one), 0);
    EXPECT_EQ(sheet.fields()[DBDF::COST::DFN2], 0) << "the other was named by a slip";
    ASSERT_EQ(sheet.choose(DBDF::COST::DFN1, paid), 0);
    EXPECT_EQ(sheet.fields()[DBDF::COST::second_code], "10");
    EXPECT_EQ(sheet.fields()[DBDF::COST::DFM2].euro, 130);
    EXPECT_EQ(warned(), 0);
    confirm_card();

    begin(0, 1);
    ASSERT_EQ(sheet.enter(sheet.fields().rows()[1], DBRI::article, std::string("ZUC")), 0);
    sell(10);
    ASSERT_EQ(sheet.choose(DBDF::COST::DFN1, other), 0);
    EXPECT_EQ(sheet.fields()[DBDF::COST::first_code], "10") << "that of its goods comes first";
    // Changing the code fetches the part of the advance at that rate, 225 or 130, so a correction
    // can be taken back.
    ASSERT_EQ(sheet.type(DBDF::COST::first_code, "22"), 0);
    EXPECT_EQ(deducted(), 225);
    ASSERT_EQ(sheet.type(DBDF::COST::first_code, "10"), 0);
    EXPECT_EQ(deducted(), 130);
    begin_note(paid);
    // Its 225 and 130 have come off the invoice confirmed above. A credit note for it would give
    // the customer the same money again.
    EXPECT_EQ(warned(), warning::advance_deducted_twice);
}

// However many credit notes take the goods back, they come to what was invoiced.
TEST_F(Advances, are_free_again_once_all_goods_have_come_back)
{
    for (const std::vector<int>& returned :
        {std::vector {3}, std::vector {1, 1, 1}, std::vector {2, 1}, std::vector {1, 2}}) {
        // A new advance each time, so that what one way of returning leaves doesn't help the next.
        const std::int32_t paid = advance().number();
        begin(paid, 3);
        const std::int32_t invoice = confirm_card();
        Dec sum;
        for (const int grinders : returned) {
            begin_note(invoice);
            // The first of three single grinders is credited in full with 231,80, so the other two
            // may come to no more than 189,10 together. Otherwise the notes would pay out the
            // advance as well as free it.
            sum = sum + sell(grinders);
            confirm_card();
        }
        EXPECT_EQ(sum, "420,9"_d) << returned.size();
        begin(paid, 3);
        EXPECT_EQ(deducted(), 225) << returned.size();
        EXPECT_EQ(warned(), 0) << returned.size();
    }
}

// Nobody writes down which deposits are free: the documents tell.
TEST_F(Advances, and_deposits_of_credited_invoices_come_off_their_copies_once)
{
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    // Deposits are typed on an invoice without an advance. The currency is set first, so the
    // deposit of 80 is one of 80 dollars.
    const auto invoice = [&](const Dec& deposit, const char* currency = "") {
        begin(0, 2);
        EXPECT_EQ(sheet.type(DBDF::currency, currency), 0);
        type_amount(DBDF::down_payment, deposit);
        return confirm_card();
    };
    const auto written_again = [&](std::int32_t credited) {
        EXPECT_GE(sheet.card.show(credited), 0);
        sheet.card.start_copy();
        // The proposed deposit is read before the copy is confirmed, as confirming uses it up.
        // Each call therefore changes what the next one finds.
        const Dec deposit = sheet.fields()[DBDF::down_payment].euro;
        EXPECT_EQ(sheet.choose(DBDF::date, march(12)), 0);
        confirm_card();
        return deposit;
    };
    const std::int32_t first = invoice(100), second = invoice(50), in_dollars = invoice(80, "US");
    // Its deposit of 100 is still on an invoice that no note has credited, so the copy gets none.
    EXPECT_EQ(written_again(first), 0) << "it stands";
    for (const std::int32_t wrong : {second, first, in_dollars}) {
        begin_note(wrong);
        confirm_card();
    }
    EXPECT_EQ(written_again(in_dollars), 80);
    // Credited by now, the 100 are free for one copy. The second copy gets 0, though the 50 of the
    // other invoice are still free.
    EXPECT_EQ(written_again(first), 100);
    EXPECT_EQ(written_again(first), 0);
    invoice(30);  // it may have been this one
    // The new invoice with a deposit of 30 has no link to an older one, so it is counted against
    // the 50 that were free, and 20 remain.
    EXPECT_EQ(written_again(second), 20);
    EXPECT_EQ(written_again(second), 0);
}

TEST_F(Advances, are_taken_back_by_a_corrected_note_as_by_one_that_is_typed_afresh)
{
    const std::int32_t paid = advance().number();
    begin(paid, 3);
    const std::int32_t invoice = confirm_card();
    for (const bool type_first : {true, false}) {
        ASSERT_GE(sheet.card.show(invoice), 0);
        sheet.card.start_copy();
        // The other way round, the quantity is corrected while the copy is still an invoice. The
        // order of the two steps must not change what the note credits.
        if (!type_first)
            sell(1);
        ASSERT_EQ(sheet.type(DBDF::type, "NC"), 0);
        // One grinder is credited in full, since the two that stay still bear the advance. All
        // three give back 695,40 less the 274,50, and going down to one again must not keep that
        // deduction.
        EXPECT_EQ(sell(1), "231,8"_d);
        EXPECT_EQ(sell(3), "420,9"_d);
        EXPECT_EQ(sell(1), "231,8"_d);
    }
    sheet.edit(sheet.save());
    EXPECT_EQ(sell(3), "420,9"_d);
    type_amount(DBDF::COST::DFM1, 100);
    EXPECT_EQ(total(), "573,4"_d) << "what is typed counts";
    // Two are 463,60 less the typed 100 and its 22 VAT, which stay when the quantity changes.
    EXPECT_EQ(sell(2), "341,6"_d);
    begin(paid, 1, refusal::advance_used_up);  // a draft gives nothing back yet
}

TEST_F(Advances, that_a_note_has_given_back_and_another_invoice_took_need_the_note)
{
    const std::int32_t paid = advance().number();
    begin(paid, 3);
    const std::int32_t invoice = confirm_card();
    begin_note(invoice);
    const std::int32_t note = confirm_card();
    // Asks whether the note may be deleted, and deletes nothing.
    const auto asked = [&] { return get_extra_proc(DBDF::code)->may_delete(note); };
    EXPECT_EQ(asked(), warning::document_in_the_books);
    begin_note(note);
    EXPECT_EQ(total(), "695,4"_d) << "a copy of it takes back goods, and no advance again";
    begin(paid, 3);
    EXPECT_EQ(warned(), 0);
    confirm_card();
    // The note is what freed the advance. Without it two invoices would have taken off the same
    // 225.
    EXPECT_EQ(asked(), warning::advance_taken_again);
}

TEST_F(Advances, are_free_once_when_an_invoice_is_deleted_and_its_credit_note_stays)
{
    const std::int32_t paid = advance().number();
    begin(paid, 3);
    const std::int32_t invoice = confirm_card();
    begin_note(invoice);
    confirm_card();
    // The note has already given the advance back, and now the invoice that took it is gone, too.
    // Counting both would free it twice, so one further invoice gets it and the next is refused.
    ASSERT_GE(ZRTDeleteArc(DBDF::code, invoice), 0);
    begin(paid, 3);
    EXPECT_EQ(warned(), 0);
    confirm_card();
    begin(paid, 3, refusal::advance_used_up);
}

TEST_F(Advances, are_refunded_or_deducted_but_not_both)
{
    const std::int32_t paid = advance().number();
    // Nothing has been deducted yet, so this refund would be in order. The card isn't saved, and
    // the advance stays free for the invoice that follows.
    begin_note(paid);
    EXPECT_EQ(warned(), 0);
    begin(paid, 3);
    confirm_card();
    begin_note(paid);
    EXPECT_EQ(warned(), warning::advance_deducted_twice);

    const std::int32_t other = advance().number();
    begin_note(other);
    confirm_card();
    // The other way round: once the refund is confirmed, the advance can't be named any more.
    begin(other, 3, refusal::advance_used_up);
}

// Whatever is sold, returned and corrected: what he has paid is worth the goods that he keeps and the advance
// that his next invoice takes off.
TEST_F(Advances, leave_no_customer_with_more_or_less_than_he_paid)
{
    // A fixed seed repeats the same run, so a failing step can be found again. Another standard
    // library may draw other numbers from it.
    std::mt19937 any(36);
    const auto up_to = [&](int most) { return std::uniform_int_distribution(1, most)(any); };
    // Makes up to two detours over other quantities, some of them saved and opened again, before
    // the wanted one is typed. None of them may leave a trace in the total.
    const auto corrected = [&](int grinders) {
        for (int times = up_to(3); times > 1; --times) {
            sell(up_to(6));
            if (up_to(2) == 1)
                sheet.edit(sheet.save());
        }
        sell(grinders);
    };
    std::int32_t paid = 0;
    Dec balance;
    std::map<std::int32_t, int> kept;  // of each invoice
    for (int step = 0; step < 32; ++step) {
        // Every eight steps start afresh with a new advance. The invoices of the old one are
        // forgotten, since returns on them would change a balance that is no longer followed.
        if (step % 8 == 0) {
            paid = advance().number();
            balance = "274,5"_d;
            kept.clear();
        }
        const auto invoice = std::ranges::find_if(kept, [](const auto& sold) { return sold.second > 0; });
        // Sells if there is nothing to return, otherwise in about half of the steps.
        if (invoice == kept.end() || up_to(2) == 1) {
            const int grinders = up_to(4);
            if (!begin_if_free(paid, grinders)) {
                ASSERT_EQ(sheet.choose(DBDF::COST::DFN1, 0), 0);
            }
            corrected(grinders);
            // What he pays is added and the goods are taken off at 231,80 each. If the first
            // invoice has one grinder, he pays 0, and 274,50 - 231,80 leaves 42,70: the 35 and
            // 7,70 still free.
            balance = balance + total() - Dec(grinders).times("231,8"_d, 2);
            kept[confirm_card()] = grinders;
        } else {
            // No more than the invoice has left, or the notes would credit goods that he doesn't
            // keep.
            const int grinders = up_to(invoice->second);
            begin_note(invoice->first);
            corrected(grinders);
            balance = balance - total() + Dec(grinders).times("231,8"_d, 2);
            confirm_card();
            invoice->second -= grinders;
        }
        // A trial invoice that isn't saved. Nine grinders are worth more than the whole advance,
        // so it takes off whatever is free, and that must be the balance; if the advance is used
        // up, the balance has to be 0.
        const bool is_free = begin_if_free(paid, 9);
        EXPECT_EQ(warned(), 0);
        const Dec left
            = is_free ? sum(sheet.fields()[DBDF::COST::DFM1], sheet.fields()[DBDF::COST::DFX1]).euro : Dec();
        ASSERT_EQ(balance, left) << "after step " << step;
    }
}
