// Rows in the article's second unit: what they cost, weigh and take from the stock is that of their pieces.
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/meanwhile.h"
#include "norvo/cards/rows.h"
#include "norvo/prints/job.h"
#include "norvo/session/unattended.h"
#include "norvo/trade/trade_totals.h"
#include "records/DBCS.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBOF.h"
#include "records/DBRL.h"
#include "records/DBRY.h"
#include "records/TBVA.h"
#include "tests/sales/row_sheet.h"

using namespace norvo;

namespace {

// Cups come in sacks of eight.
class RowsInSacks : public Sales {
protected:
    // Sets the cups up for easy sums: eight to the sack, each weighing 0,25, bought at 9 and sold
    // at 22,50, so a sack sells at 180.
    RowsInSacks()
    {
        change_settings([](auto status) { status.set(SYST::works_out_weight); });
        change(DBMG::by_code("TAZ"), [](auto& cups) {
            cups.set(DBMG::unit, "PZ").set(DBMG::second_unit, "SC").set(DBMG::conversion, 8);
            cups.set(DBMG::weight, "0,25"_d).set(DBMG::parcels, 0);
            cups[DBMG::supplier[0]].set(DBMG::Supplier::price, euro(9));
        });
        begin();
    }

    // Opens a new invoice for the hotel. A test calls it again after it has changed the article or
    // needs a second document.
    void begin()
    {
        sheet.card.start_new();
        EXPECT_EQ(sheet.choose(DBDF::date, march(12)), 0);
        EXPECT_EQ(sheet.type(DBDF::party, hotel), 0);
    }
    // Enters the unit before the quantity, so that the quantity is understood in that unit: 5 with
    // SC means 40 cups.
    Row& cups(const rules::RowQuantity& quantity, const char* unit)
    {
        Row& row = fields.rows().add();
        EXPECT_EQ(sheet.enter(row, DBRI::article, "TAZ"), 0);
        EXPECT_EQ(sheet.enter(row, DBRI::unit, unit), 0);
        EXPECT_EQ(sheet.enter(row, DBRI::quantity, quantity), 0);
        return row;
    }
    // Gives back the document as read from the archive, so tests see what was stored and not what
    // the sheet still holds.
    Document save()
    {
        EXPECT_EQ(sheet.card.check(), 0);
        Document document;
        EXPECT_GE(read_card(sheet.card.save(), document), 0);
        return document;
    }

    Sheet sheet {archive(DBDF::code)};
    // Refers into the sheet and so has to be declared after it, since members are built in the
    // order of their declaration.
    CardLogic& fields = sheet.fields();
    const Unattended desk;
};

}

TEST_F(RowsInSacks, cost_and_weigh_what_their_pieces_do)
{
    // The same forty cups, once loose and once as five sacks, so both cases must give the same
    // figures: weight 40 x 0,25 = 10, sale 40 x 22,50 = 900 and cost 40 x 9 = 360. The stock side
    // is kept in pieces, at the price of a piece.
    const struct {
        rules::RowQuantity quantity;
        const char* unit;
    } cases[] = {{40, "PZ"}, {5, "SC"}};
    for (const auto& c : cases) {
        begin();
        cups(c.quantity, c.unit);
        fields.rows().settle();
        EXPECT_EQ(fields[DBDF::weight], "10") << c.unit;
        Document note = save();
        EXPECT_EQ(note.head[DBDF::taxable].euro, 900) << c.unit;
        rules::Totals totals;
        ASSERT_GE(totals_of(note, totals), 0);
        EXPECT_EQ(totals.summary.cost.euro, 360) << c.unit;
        EXPECT_EQ(note.rows[0][DBRI::fiscal_quantity], 40) << c.unit;
        EXPECT_EQ(note.rows[0][DBRI::fiscal_value].euro, "22,5"_d) << c.unit;
        // Removed so that the second case doesn't find the first one's document in the archive.
        ASSERT_EQ(ZRTDeleteArc(DBDF::code, note.number()), 0);
    }
}

TEST_F(RowsInSacks, reach_the_least_quantity_by_their_pieces)
{
    change(DBMG::by_code("TAZ"), [](auto& cups) { cups.set(DBMG::minimum_sale, 20); });
    Unattended desk;
    desk.decides = [](std::string_view) { return true; };  // "Porta al minimo"
    begin();
    // Two sacks are 16 cups, short of 20. The quantity goes up to the next whole sack, so it
    // becomes 3 sacks with 24 cups and not two and a half.
    EXPECT_EQ(cups(2, "SC")[DBRI::quantity].typed(), 3);
    ASSERT_EQ(desk.said.size(), 1u);
    EXPECT_NE(desk.said[0].find(" è 20 PZ."), std::string::npos) << desk.said[0];
    // Already above the minimum with 24 cups, so nothing is asked. Of the three rows only the
    // first and the third add to what the desk was told, which the count of two below confirms.
    EXPECT_EQ(cups(3, "SC")[DBRI::quantity].typed(), 3);
    EXPECT_EQ(cups(8, "PZ")[DBRI::quantity].typed(), 20);
    EXPECT_EQ(desk.said.size(), 2u);
    change(DBMG::by_code("TAZ"), [](auto& cups) { cups.set(DBMG::minimum_sale, 1); });  // as cards begin
    // With a minimum of 1, half a piece is left as typed and not raised to one.
    EXPECT_EQ(cups(rules::RowQuantity("0,5"_d), "PZ")[DBRI::quantity].typed(), "0,5"_d);
}

TEST_F(RowsInSacks, whose_amount_has_no_room_are_refused_at_the_save_too)
{
    Row& row = cups(1, "SC");
    sheet.enter(row, DBRI::price, euro(99'999'999));
    // Price times quantity is near ten to the sixteenth. The answers to these two entries aren't
    // looked at; what matters is that the check before the save refuses the row as well, and
    // accepts it once the quantity is back to 2.
    sheet.enter(row, DBRI::quantity, 99'999'999);
    fields.rows().settle();
    EXPECT_EQ(sheet.card.check(), refusal::number_too_large);
    EXPECT_EQ(sheet.enter(row, DBRI::quantity, 2), 0);
    EXPECT_EQ(sheet.card.check(), 0);
}

TEST_F(RowsInSacks, take_their_price_from_one_unit_into_the_other_and_back)
{
    Row& row = cups(3, "SC");
    EXPECT_EQ(row[DBRI::price].euro, 180);
    EXPECT_EQ(sheet.enter(row, DBRI::price, euro(100)), 0);
    EXPECT_EQ(sheet.enter(row, DBRI::discount, "=4"), 0);
    EXPECT_EQ(sheet.enter(row, DBRI::unit, "PZ"), 0);
    // Price and fixed discount are both divided by eight: 100 / 8 = 12,50 and 4 / 8 = 0,50.
    EXPECT_EQ(
        std::pair(row[DBRI::price].euro, row[DBRI::discount]), std::pair("12,5"_d, std::string("=0,50")));
    // A refused unit leaves the row in pieces, as the way back to 100 and "=4" shows.
    EXPECT_EQ(sheet.enter(row, DBRI::unit, "KG"), refusal::unit_not_of_article);
    EXPECT_EQ(sheet.enter(row, DBRI::unit, "SC"), 0);
    EXPECT_EQ(std::pair(row[DBRI::price].euro, row[DBRI::discount]), std::pair(Dec(100), std::string("=4")));
    EXPECT_EQ(row[DBRI::fiscal_quantity], 24);
}

// A cup of 22,50 euro is 28,125 dollars.
TEST_F(RowsInSacks, cost_what_their_pieces_do_before_another_currency_rounds_them)
{
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    Unattended person;
    person.decides = [](std::string_view) { return true; };  // "Ricalcola"
    EXPECT_EQ(sheet.type(DBDF::currency, "US"), 0);
    Row& row = cups(3, "SC");
    // Eight cups at 28,125 dollars make exactly 225. Multiplying the rounded 28,13 would give
    // 225,04, so the sack's price has to be worked out before the rounding.
    EXPECT_EQ(row[DBRI::price].euro, 225);
    EXPECT_EQ(sheet.enter(row, DBRI::unit, "PZ"), 0);
    EXPECT_EQ(row[DBRI::price].euro, "28,13"_d);
    EXPECT_EQ(sheet.enter(row, DBRI::unit, "SC"), 0);
    // Going back starts from the unrounded price again, not from the 28,13 on show.
    EXPECT_EQ(row[DBRI::price].euro, 225);
    EXPECT_EQ(sheet.type(DBDF::currency, ""), 0);
    EXPECT_EQ(row[DBRI::price].euro, 180);
    EXPECT_EQ(sheet.enter(row, DBRI::unit, "PZ"), 0);
    // The same round once more with the price of a cup typed by hand, since a typed price mustn't
    // be rounded on its way to the sack either.
    EXPECT_EQ(sheet.enter(row, DBRI::price, euro("22,5"_d)), 0);
    EXPECT_EQ(sheet.enter(row, DBRI::unit, "SC"), 0);
    EXPECT_EQ(sheet.type(DBDF::currency, "US"), 0);
    EXPECT_EQ(row[DBRI::price].euro, 225) << "typed";
}

// A kilogram of 12,99 euro is 16,24 dollars, and two thousand grams aren't 40.
TEST_F(RowsInSacks, cost_by_the_gram_what_the_kilogram_does_in_another_currency)
{
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    change(DBMG::by_code("TAZ"), [](auto& coffee) {
        // Here the second unit is the smaller one: a gram is 0,001 of a kilogram.
        coffee.set(DBMG::unit, "KG").set(DBMG::second_unit, "GR").set(DBMG::conversion, "0,001"_d);
        coffee.set(DBMG::sale_price, euro("12,99"_d));
    });
    begin();
    EXPECT_EQ(sheet.type(DBDF::currency, "US"), 0);
    // The kilogram is rounded first, 12,99 x 1,25 = 16,24, and then divided by a thousand.
    // Rounding the gram to the cent would make it 0,02, and 2000 of them 40 dollars instead of
    // 32,48.
    EXPECT_EQ(cups(2000, "GR")[DBRI::price].euro, "0,01624"_d);
}

// A cup of 22,50 dollars is 20,03 euro.
TEST_F(RowsInSacks, cost_what_a_list_in_another_currency_says_of_their_pieces)
{
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,1234"_d); });
    Record<DBLI::Stored> list;
    ASSERT_GT(store_record(list.set(DBLI::LINR, 1).set(DBLI::currency, "US"), 0), 0);
    Record<DBLP::Stored> listed;
    // The price on the list points to the article by the id of its record, not by its code.
    listed.set(DBLP::price_list, 1).set(DBLP::article, find_record(DBMG::by_code("TAZ")).id);
    ASSERT_GT(store_record(listed.set(DBLP::price, euro("22,5"_d)).set(DBLP::currency, "US"), 0), 0);
    EXPECT_EQ(sheet.choose(DBDF::price_list, 1), 0);
    Row& row = cups(3, "SC");
    // A sack is 180 / 1,1234 = 160,23 euro. Eight times the rounded 20,03 would be 160,24.
    EXPECT_EQ(row[DBRI::price].euro, "160,23"_d);
    EXPECT_EQ(sheet.enter(row, DBRI::unit, "PZ"), 0);
    EXPECT_EQ(row[DBRI::price].euro, "20,03"_d);
    EXPECT_EQ(sheet.enter(row, DBRI::unit, "SC"), 0);
    EXPECT_EQ(row[DBRI::price].euro, "160,23"_d);
}

TEST_F(RowsInSacks, keep_a_typed_price_to_the_cent_through_another_unit_and_currency)
{
    change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
    Unattended person;
    person.decides = [](std::string_view) { return true; };  // "Ricalcola"
    Row& row = cups(3, "SC");
    EXPECT_EQ(sheet.enter(row, DBRI::price, euro("99,9"_d)), 0);
    // Each step changes either the currency or the unit, in both directions. The 12,4875 is the
    // telling value: from the rounded 15,61 dollars the way back would give 12,488.
    const std::tuple<const char*, const char*, const char*> steps[]
        = {{"US", "SC", "124,88"}, {"US", "PZ", "15,61"}, {"", "PZ", "12,4875"}, {"", "SC", "99,9"},
            {"", "PZ", "12,4875"}, {"US", "PZ", "15,61"}, {"US", "SC", "124,88"}, {"", "SC", "99,9"}};
    for (const auto& [currency, unit, price] : steps) {
        // Only what differs is entered, so that each step tests one change and no recalculation is
        // set off by entering the same value again.
        if (sheet.text(DBDF::currency) != currency) {
            EXPECT_EQ(sheet.type(DBDF::currency, currency), 0);
        }
        if (row[DBRI::unit] != unit) {
            EXPECT_EQ(sheet.enter(row, DBRI::unit, unit), 0);
        }
        EXPECT_EQ(row[DBRI::price].euro, rules::Dec::typed(price)) << currency << " " << unit;
    }
    // With the answer no, 99,90 stays as it is and becomes an amount in dollars. The later changes
    // are answered yes, so the return to euro converts it: 99,90 / 1,25 = 79,92.
    person.decides = [](std::string_view) { return false; };  // "Lascia così"
    EXPECT_EQ(sheet.type(DBDF::currency, "US"), 0);
    person.decides = [](std::string_view) { return true; };
    EXPECT_EQ(sheet.enter(row, DBRI::unit, "PZ"), 0);
    EXPECT_EQ(sheet.type(DBDF::currency, ""), 0);
    EXPECT_EQ(sheet.enter(row, DBRI::unit, "SC"), 0);
    EXPECT_EQ(row[DBRI::price].euro, "79,92"_d) << "99,90 dollars";
}

TEST_F(RowsInSacks, keep_their_price_without_a_quantity_when_the_sack_gets_another_name)
{
    RowSheet quote(DBOF::code);
    ASSERT_EQ(quote.type(DBOF::party, hotel), 0);
    ASSERT_EQ(quote.enter(quote.add(DBRY::article, "TAZ"), DBRY::unit, "SC"), 0);
    // Any notice that the check raises is accepted, which lets a row without a quantity be saved.
    EXPECT_EQ(quote.card.check([](std::int32_t) { return true; }), 0);
    const std::int32_t number = quote.card.save();
    change(DBMG::by_code("TAZ"), [](auto& cups) { cups.set(DBMG::second_unit, "CT"); });
    quote.edit(number);
    // Rows on the sheet count from 1, unlike those of a document, which count from 0.
    Row& row = quote.fields().rows()[1];
    // The row still says SC, which the article no longer has. Entering the new name must not be
    // taken for a change of unit, which would multiply or divide the 180 by eight.
    EXPECT_EQ(quote.enter(row, DBRY::unit, "CT"), 0);
    EXPECT_EQ(row[DBRY::price].euro, 180);
}

// A quote doesn't hold the article's units back.
TEST_F(RowsInSacks, ask_what_their_price_was_for_when_a_unit_without_a_quantity_has_gone)
{
    const struct {
        const char* made_in;
        const char* typed;
        bool converts;
        rules::Dec price;
        const char* question;
    } cases[] = {
        {"PZ", "SC", true, "57,6"_d, "da NR a SC"},
        {"PZ", "NR", false, "7,2"_d, "da SC a NR"},
        {"SC", "CT", false, "7,2"_d, "da PZ a CT"},
        {"SC", "PZ", true, "0,9"_d, "da CT a PZ"},
    };
    // The unit in which the row was made is renamed before the row is opened again, so its price
    // of 7,20 can't be placed by name. The person is asked whether to convert it from the
    // article's other unit into the typed one. With yes it becomes 7,20 x 8 = 57,60 for a sack or
    // 7,20 / 8 = 0,90 for a piece; with no it stays 7,20.
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.made_in) + " " + c.typed);
        const auto call = [](const char* first, const char* second) {
            change(DBMG::by_code("TAZ"),
                [&](auto& cups) { cups.set(DBMG::unit, first).set(DBMG::second_unit, second); });
        };
        // Puts the names back, because the case before has left one of them changed.
        call("PZ", "SC");
        RowSheet quote(DBOF::code);
        ASSERT_EQ(quote.type(DBOF::party, hotel), 0);
        Row& made = quote.add(DBRY::article, "TAZ");
        ASSERT_EQ(quote.enter(made, DBRY::unit, c.made_in), 0);
        ASSERT_EQ(quote.enter(made, DBRY::price, euro("7,2"_d)), 0);
        EXPECT_EQ(quote.card.check([](std::int32_t) { return true; }), 0);
        const std::int32_t number = quote.card.save();
        // Renames just the unit that the row was made in and keeps the other, so that the article
        // has one known and one new name.
        const bool first_has_gone = std::string_view(c.made_in) == "PZ";
        call(first_has_gone ? "NR" : "PZ", first_has_gone ? "SC" : "CT");
        quote.edit(number);
        Unattended person;
        person.decides = [&](std::string_view) { return c.converts; };
        Row& row = quote.fields().rows()[1];
        EXPECT_EQ(quote.enter(row, DBRY::unit, c.typed), 0);
        EXPECT_EQ(row[DBRY::price].euro, c.price);
        // Asked exactly once, and with the two units in the right direction.
        ASSERT_EQ(person.said.size(), 1u);
        EXPECT_NE(person.said[0].find(c.question), std::string::npos) << person.said[0];
    }
}

TEST_F(RowsInSacks, keep_the_conversion_that_they_were_made_with)
{
    cups(4, "SC");
    Document note = save();
    // Four sacks of eight have taken 32 of the 70 cups.
    EXPECT_EQ(on_hand("TAZ"), 38);
    // Neither another name nor none at all for the sack changes what the stored row amounts to: 32
    // cups at 22,50.
    for (const char* renamed : {"CT", ""}) {
        change(DBMG::by_code("TAZ"), [&](auto& cups) { cups.set(DBMG::second_unit, renamed); });
        EXPECT_EQ(total_document(note), 0);
        EXPECT_EQ(note.rows[0][DBRI::fiscal_quantity], 32) << renamed;
        EXPECT_EQ(note.rows[0][DBRI::fiscal_value].euro, "22,5"_d) << renamed;
    }
    change(
        DBMG::by_code("TAZ"), [](auto& cups) { cups.set(DBMG::second_unit, "CT").set(DBMG::conversion, 4); });
    sheet.edit(note.number());
    // Choosing a unit anew on the open sheet does use the article's present conversion: 22,50 for
    // a cup, 22,50 x 4 = 90 for a carton. This edit isn't saved; the sheet is opened again below.
    for (const auto& [unit, price] : {std::pair("PZ", "22,5"_d), std::pair("CT", Dec(90))}) {
        EXPECT_EQ(sheet.enter(fields.rows()[1], DBRI::unit, unit), 0);
        EXPECT_EQ(fields.rows()[1][DBRI::price].euro, price) << unit;
    }
    change(
        DBMG::by_code("TAZ"), [](auto& cups) { cups.set(DBMG::second_unit, "SC").set(DBMG::conversion, 5); });
    sheet.edit(note.number());
    // The article now has five to the sack, but only the discount is touched, so the row still
    // stands for 32 cups and the stock doesn't move.
    EXPECT_EQ(sheet.enter(fields.rows()[1], DBRI::discount, "10"), 0);
    note = save();
    EXPECT_EQ(on_hand("TAZ"), 38);
    sheet.edit(note.number());
    EXPECT_EQ(sheet.enter(fields.rows()[1], DBRI::quantity, 5), 0);
    cups(2, "SC");
    save();
    // In the old row five sacks are still of eight, 40 cups. The new row is made with today's five
    // to the sack, 10 cups.
    EXPECT_EQ(on_hand("TAZ"), 70 - 40 - 10);
}

TEST_F(RowsInSacks, that_came_back_by_one_credit_note_are_not_proposed_to_another)
{
    std::vector<Document> invoices;
    for (int i = 0; i < 2; ++i) {
        invoices.push_back(draft("FT", 12, hotel, {{"TAZ", 16}, {"MAC", 2}}));
        DocumentTrade trade(invoices.back());
        // The same 16 cups as drafted, now written as two sacks at 180.
        trade.row(0).set(&OfRow::unit, "SC");
        trade.row(0).set(&OfRow::quantity, 2);
        trade.row(0).set(&OfRow::price, euro(180));
        scrivo_rigastato(trade, trade.row(0));
        invoices.back() = confirmed(std::move(invoices.back()));
    }
    // Starts a credit note as a copy of the invoice and lists what it proposes, in pieces, so that
    // sacks and loose cups can be compared.
    const auto proposed = [&](const Document& invoice) {
        EXPECT_GE(sheet.card.show(invoice.number()), 0);
        sheet.card.start_copy();
        EXPECT_EQ(sheet.type(DBDF::type, "NC"), 0);
        std::string pieces;
        for (const Row& row : fields.rows())
            pieces += row[DBRI::article] + " " + row[DBRI::fiscal_quantity].at(0).text() + " ";
        return pieces;
    };
    ASSERT_EQ(proposed(invoices[0]), "TAZ 16 MAC 2 ");
    // The return is made in pieces although the invoice was in sacks: 3 of 16 cups and 1 of 2
    // grinders, which leaves 13 and 1.
    EXPECT_EQ(sheet.enter(fields.rows()[1], DBRI::unit, "PZ"), 0);
    EXPECT_EQ(sheet.enter(fields.rows()[1], DBRI::quantity, 3), 0);
    EXPECT_EQ(sheet.enter(fields.rows()[2], DBRI::quantity, 1), 0);
    const Document returned = save();
    EXPECT_EQ(proposed(invoices[0]), "TAZ 13 MAC 1 ");
    // 13 x 22,50 + 190 = 482,50, and with VAT at 22 % 588,65.
    EXPECT_EQ(fields[DBDF::total].euro, "588,65"_d);
    EXPECT_EQ(proposed(invoices[1]), "TAZ 16 MAC 2 ") << "of the same goods";

    // Nothing comes back where only the price is lower.
    ASSERT_EQ(proposed(invoices[0]), "TAZ 13 MAC 1 ");
    EXPECT_EQ(sheet.type(DBDF::causal, ""), 0);
    // The second row is changed while it still has that number, before the first one is removed.
    EXPECT_EQ(sheet.enter(fields.rows()[2], DBRI::price, euro(5)), 0);
    fields.rows().remove(fields.rows()[1]);
    save();
    EXPECT_EQ(proposed(invoices[0]), "TAZ 13 MAC 1 ");
    ASSERT_EQ(ZRTDeleteArc(DBDF::code, returned.number()), 0);
    // Deleting the note that brought goods back makes them available to be credited again. The one
    // that only lowered the price is still there and takes nothing off.
    EXPECT_EQ(proposed(invoices[0]), "TAZ 16 MAC 2 ");

    // A colleague was quicker.
    EXPECT_EQ(sheet.card.check(), 0);
    Document other = draft("NC", 12, hotel, {{"MAC", 1}});
    // The contact copied from the open card is all that ties this draft to the invoice being
    // credited; type, customer and goods alone don't name it.
    other.head.set(DBDF::contact, std::string(fields[DBDF::contact]));
    saved(other);
    // The card itself hasn't changed since the check that passed, so the check has to look at the
    // archive afresh each time.
    EXPECT_EQ(sheet.card.check(), warning::goods_credited_meanwhile);
}
