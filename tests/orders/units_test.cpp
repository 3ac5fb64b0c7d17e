// Orders in boxes: what they commit, what evades them, and what is still open are the article's pieces.
#include "norvo/orders/delivery_dates.h"
#include "norvo/orders/order_verification.h"
#include "norvo/sales/from_order.h"
#include "tests/orders/orders_fixture.h"

using namespace norvo;

namespace {

// A box (SC) of TAZ holds seven pieces (PZ), so 3 boxes are 21 pieces. Orders here are typed in
// boxes, while what the article has committed or on order is checked in pieces, and what a row has
// evaded in the row's own unit.
class OrdersInBoxes : public Orders {
protected:
    OrdersInBoxes()
    {
        change(DBMG::by_code("TAZ"), [](auto& article) {
            article.set(DBMG::unit, "PZ").set(DBMG::second_unit, "SC").set(DBMG::conversion, 7);
        });
    }

    // Into the seed's order of 50 come `boxes` of seven.
    template <class Side> static OrderOf<Side> ordered(std::string_view party, const Dec& boxes)
    {
        // The lambda makes the typed quantity one of boxes. Side names the fields of the row, so
        // one template serves sales and purchases.
        return confirmed_order<Side>(party, {{"TAZ", boxes}},
            [](auto& typed) { TradeRow(Side::fields.row, typed.rows[0].bytes()).set(&OfRow::unit, "SC"); });
    }
    static Document delivered(const OrderOf<Selling>& order, const Dec& quantity, std::string_view unit)
    {
        Document note = draft("DT", 10, hotel, {{"TAZ", quantity}});
        note.rows[0].set(DBRI::unit, unit).set(DBRI::order, order.number()).set(DBRI::order_row, 1);
        DocumentTrade trade(note);
        aggiorna_sip_dopo_dfsc(trade);
        return saved(note);
    }
    static Record<DBRO::Stored> row_of(const OrderOf<Selling>& order)
    {
        return find_record(DBRO::by_head(order.number(), 1));
    }
    static Dec committed() { return find_record(DBMG::by_code("TAZ"))[DBMG::committed]; }
};

}

TEST_F(OrdersInBoxes, commit_their_pieces_and_are_evaded_by_them)
{
    // The seed's order commits pieces of the same article, so only the difference belongs to this
    // order.
    const Dec before = committed();
    const auto order = ordered<Selling>(hotel, 3);
    // Of 21 pieces the first 7 evade one box and leave 14; a whole box leaves 7; 3 pieces are 3/7
    // of a box, which makes 2,428571 and leaves 4; the last 4 must bring the row to exactly 3,
    // whatever was rounded before.
    const struct {
        Dec quantity;
        const char* unit;
        Dec evaded, open;
    } deliveries[] = {
        {7, "PZ", 1, 14},
        {1, "SC", 2, 7},
        {3, "PZ", "2,428571"_d, 4},
        {4, "PZ", 3, 0},
    };
    std::vector<Document> notes;
    for (const auto& delivery : deliveries) {
        notes.push_back(delivered(order, delivery.quantity, delivery.unit));
        EXPECT_EQ(row_of(order)[DBRO::evaded].typed(), delivery.evaded);
        EXPECT_EQ(committed() - before, delivery.open);
        EXPECT_EQ(verifica_ordini({}), 0);
    }
    EXPECT_TRUE(row_of(order)[DBRO::fully_evaded]);
    // Without the note of one box its seven pieces are committed again, and the row is open.
    ASSERT_EQ(ZRTDeleteArc(DBDF::code, notes[1].number()), 0);
    EXPECT_EQ(committed() - before, 7);
    EXPECT_FALSE(row_of(order)[DBRO::fully_evaded]);
}

TEST_F(OrdersInBoxes, what_is_evaded_follows_a_row_into_another_unit)
{
    const Dec before = committed();
    auto order = ordered<Selling>(hotel, 4);
    delivered(order, 1, "SC");
    // One box delivered and one carried over are 2 of 4. Once the row is typed as 28 pieces, it
    // must say 14 evaded and leave 14 committed.
    change(DBRO::by_head(order.number(), 1), [](auto& row) { row.set(DBRO::carried_over, 1); });
    ASSERT_GE(read_card(order.number(), order), 0);
    order.rows[0].set(DBRO::unit, "PZ").set(DBRO::quantity, 28);
    OrderTrade<Selling> trade(order);
    aggiorna_sip_dopo_dfsc(trade);
    ASSERT_GT(put_card(order), 0);
    EXPECT_EQ(row_of(order)[DBRO::evaded].typed(), 14);
    EXPECT_EQ(committed() - before, 14);
    EXPECT_EQ(verifica_ordini({}), 0);
}

TEST_F(OrdersInBoxes, what_has_left_or_come_back_keeps_its_value_when_the_price_changes)
{
    // With -1 the quantities ordered and delivered are negative: goods that come back, whose value
    // has to bear the same sign.
    for (const int way : {1, -1}) {
        SCOPED_TRACE(way);
        const auto order = ordered<Selling>(hotel, 4 * way);
        delivered(order, 2 * way, "SC");
        OrderSheet<Selling> sheet(hotel);
        const auto value = [&] { return sheet.fields()[DBOR::EVAS::evaded_value].euro; };
        ASSERT_GE(sheet.card.show(order.number()), 0);
        const Dec at_first = value();
        ASSERT_EQ(at_first.sign(), way);
        ASSERT_GE(sheet.card.edit(), 0);
        EXPECT_EQ(sheet.enter(sheet.fields().rows()[1], DBRO::discount, "10"), 0);
        EXPECT_EQ(value(), at_first) << "before it is saved";
        ASSERT_EQ(sheet.card.check(), 0);
        ASSERT_GT(sheet.card.save(), 0);
        const Document later = delivered(order, way, "SC");
        ASSERT_GE(sheet.card.show(order.number()), 0);
        // Two boxes at the old price count as 1; the third is half of that less 10%, or 0,45. What
        // had left before the discount isn't valued anew.
        EXPECT_EQ(value(), at_first.times("1,45"_d, 2));
        ASSERT_EQ(ZRTDeleteArc(DBDF::code, later.number()), 0);
        ASSERT_GE(sheet.card.show(order.number()), 0);
        EXPECT_EQ(value(), at_first);
    }
}

TEST_F(OrdersInBoxes, a_piece_that_is_given_up_closes_the_row_beside_the_others)
{
    const auto order = ordered<Selling>(hotel, 1);
    delivered(order, 6, "PZ");
    Sheet sheet(archive(DBOR::code));
    sheet.edit(order.number());
    Row& row = sheet.fields().rows()[1];
    // Six of seven pieces are 0,857143 of a box; with 0,14 given up that makes 0,997143. The rest
    // is less than a piece, so the row must count as fully evaded.
    ASSERT_EQ(Sheet::enter(row, DBRO::not_evadable, rules::RowQuantity("0,14"_d)), 0);
    ASSERT_EQ(sheet.card.check(), 0);
    ASSERT_GT(sheet.card.save(), 0);
    EXPECT_TRUE(row_of(order)[DBRO::fully_evaded]);
}

TEST_F(OrdersInBoxes, the_next_delivery_takes_what_pieces_have_left)
{
    change_settings([](auto status) { status.set(SYST::delivers_within_stock); });
    // Each order is of 70 pieces. After 7 the other 63 go as 9 boxes; after 10 there are 60, or
    // 8,571429 boxes. Where the shelf is the limit only whole boxes go: 30 pieces give 4, and 6
    // give none.
    const struct {
        Dec on_shelf, delivered;  // pieces
        Dec taken;                // boxes
    } cases[] = {{70, 7, 9}, {70, 10, "8,571429"_d}, {30, 0, 4}, {6, 0, 0}};
    for (const auto& c : cases) {
        change(DBMG::by_code("TAZ"), [&](auto& article) {
            // The delivery below takes its pieces from the shelf, so they are added to it
            // beforehand.
            article[rules::live_stock(rules::StockYear::current)].set(
                DBMG::Stock::in_deposit[0], c.on_shelf + c.delivered);
        });
        auto order = ordered<Selling>(hotel, 10);
        if (c.delivered.sign() != 0)
            delivered(order, c.delivered, "PZ");
        Document note = draft("DT", 10, hotel, {});
        DocumentTrade trade(note);
        const auto head = find_record(DBOR::by_internal_number(order.number()));
        const Result result = dbro2fmdf(trade, head, {}, {});
        EXPECT_EQ(result.ok(), c.taken.sign() != 0);
        Dec taken;
        for (const auto& row : note.rows)
            taken = row[DBRI::article] == "TAZ" ? row[DBRI::quantity].typed() : taken;
        EXPECT_EQ(taken, c.taken) << c.on_shelf.text();
    }
}

TEST_F(OrdersInBoxes, suppliers_bring_pieces_too)
{
    const auto order = ordered<Buying>(wholesaler, 6);
    EXPECT_EQ(find_record(DBMG::by_code("TAZ"))[DBMG::on_order], 42);
    const auto expected = get_list_aq_consegne("TAZ");
    ASSERT_EQ(expected.size(), 1u);
    EXPECT_EQ(expected[0].quantity, 42);
}
