// The card of a movement, without its window.
#include "common/documents.h"
#include "common/errors-accounting.h"
#include "common/errors-sales.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "common/movements.h"
#include "common/stock.h"
#include "norvo/prints/job.h"
#include "norvo/trade/alternative_articles.h"
#include "norvo/warehouse/jobs/consolidation.h"
#include "norvo/warehouse/movement_card.h"
#include "norvo/warehouse/movement_from_orders.h"
#include "norvo/warehouse/movement_rows.h"
#include "records/DBCF.h"
#include "tests/warehouse/stock_fixture.h"

namespace norvo {

using namespace DBMV;
using namespace DBMV::ROWS;
using DBRM::RMCA;
using DBRM::RMQT;
using DBRM::RMVA;

class MovementCards : public Stockroom {
protected:
    MovementCards()
    {
        // The numbers of this article come back throughout the tests: it sells at 10 less 10 %, so
        // 9, and its supplier asks 4. A box CF holds 12 pieces, which makes 108 and 48.
        auto sold = new_article("A");
        sold.set(DBMG::sale_price, euro(10)).set(DBMG::discount, "10").set(DBMG::alternative_code, "ALT");
        sold.set(DBMG::second_unit, "CF").set(DBMG::conversion, 12);
        sold[DBMG::supplier[0]].set(DBMG::Supplier::price, euro(4));
        add(sold);
    }

    // Starts an unsaved card of the 9th and drops what was typed before. An ASSERT that fails here
    // leaves this function and not the test that called it.
    void begin(int of_kind, std::string_view reason)
    {
        sheet.card.start_new(of_kind);
        ASSERT_EQ(sheet.enter(MVDT, day(9)), 0);
        ASSERT_EQ(sheet.enter(MVCS, reason), 0);
    }
    Row& row(int n) { return sheet.fields().rows()[n]; }

    // An order in memory, which a test still has to write before the card can find it by its
    // number 77. A row that is taken over brings the net price of 8, not the 10 before discount.
    static auto sale_of(const Dec& quantity, bool in_part)
    {
        auto made = order<::rules::CustomerOrders>({{"A", quantity}});
        made.head.set(DBOR::causal, "VEN").set(DBOR::partial_evasion, in_part).set(DBOR::number, 77);
        made.rows[0].set(DBRO::unit, "PZ").set(DBRO::price, euro(10)).set(DBRO::net_price, euro(8));
        return made;
    }

    TypedSheet sheet {archive(DBMV::code)};
};

TEST_F(MovementCards, a_row_takes_the_price_that_its_causal_asks_for)
{
    // The kind alone doesn't settle the price: a load with RESC takes the sale price of 9, and an
    // unload with RESF the 4 of the supplier. The typed ALT must also turn into the code A.
    const struct {
        int kind;
        const char* causal;
        int price;
    } cases[] = {{load, "ACQ", 4}, {load, "RESC", 9}, {unload, "VEN", 9}, {unload, "RESF", 4},
        {between_deposits, "VIS", 4}};
    for (const auto& c : cases) {
        begin(c.kind, c.causal);
        ASSERT_EQ(sheet.enter(1, RMCA, "ALT"), 0);
        EXPECT_EQ(std::pair(row(1)[RMCA], row(1)[RMVA].euro), std::pair(std::string("A"), Dec(c.price)))
            << c.causal;
    }
}

TEST_F(MovementCards, what_a_load_below_zero_takes_back_is_valued_at_its_cost)
{
    // N has no price of its own, so the 100 can come from nowhere but the load of the 5th. A box
    // of 12 takes back 1200.
    add(new_article("N").set(DBMG::second_unit, "CF").set(DBMG::conversion, 12));
    written(movement("ACQ", 5, {{"N", 10, 100}}));
    begin(load, "RETC");
    ASSERT_EQ(sheet.enter(1, RMCA, "N"), 0);
    ASSERT_EQ(sheet.enter(1, RMQT, ::rules::RowQuantity(-5)), 0);
    EXPECT_EQ(row(1)[RMVA].euro, 100);
    ASSERT_EQ(sheet.enter(2, RMCA, "N"), 0);
    ASSERT_EQ(sheet.enter(2, DBRM::RMUM, "CF"), 0);
    ASSERT_EQ(sheet.enter(2, RMQT, ::rules::RowQuantity(-1)), 0);
    EXPECT_EQ(row(2)[RMVA].euro, 1200);
    ASSERT_EQ(sheet.enter(3, RMCA, "N"), 0);
    ASSERT_EQ(sheet.enter(3, RMQT, ::rules::RowQuantity(5)), 0);
    EXPECT_EQ(row(3)[RMVA].euro, 100);

    // F has no stored load at all. The 7 typed in the first row of this unsaved card is the one
    // cost that the second row can go back at; the condition below types it in row 1 alone.
    add(new_article("F"));
    begin(load, "ACQ");
    for (const auto& [n, quantity] : {std::pair(1, 10), {2, -1}}) {
        ASSERT_EQ(sheet.enter(n, RMCA, "F"), 0);
        ASSERT_EQ(sheet.enter(n, RMQT, ::rules::RowQuantity(quantity)), 0);
        EXPECT_EQ(n == 1 ? sheet.enter(n, RMVA, euro(7)) : 0, 0);
    }
    EXPECT_EQ(row(2)[RMVA].euro, 7) << "of the same delivery";
}

TEST_F(MovementCards, what_goes_back_is_proposed_at_the_cost_of_the_newest_load_that_is_still_there)
{
    add(new_article("N"));
    const auto from = [](StockMovement bought, const char* supplier) {
        bought.head.set(DBMV::party, supplier);
        return written(bought);
    };
    // Of these loads, the 4 at 150 went back in their own movement and the 30 at 130 on the 8th.
    // What is still there are the 10 at 100, although they are the oldest.
    from(movement("ACQ", 5, {{"N", 10, 100}}), "F00001");
    from(movement("ACQ", 6, {{"N", 30, 130}}), "F00002");
    from(movement("ACQ", 7, {{"N", 4, 150}, {"N", -4, 150}}), "F00002");
    const auto taken_back = from(movement("RETC", 8, {{"N", -30, 130}}), "F00002");
    // Party and date are set straight into the fields, without what typing them would start. The
    // value is emptied before the quantity is typed, since a value left from the call before could
    // pass for a typed one and stay.
    const auto proposed = [&](const char* supplier) {
        sheet.fields().set(DBMV::party, supplier);
        sheet.fields().set(DBMV::date, day(9));
        EXPECT_EQ(sheet.enter(1, RMCA, "N"), 0);
        EXPECT_EQ(sheet.enter(1, RMVA, {}), 0);
        EXPECT_EQ(sheet.enter(1, RMQT, ::rules::RowQuantity(-1)), 0);
        return Dec(row(1)[RMVA].euro);
    };
    begin(load, "RETC");
    for (const char* supplier : {"", "F00001", "F00002"})
        EXPECT_EQ(proposed(supplier), 100) << supplier;
    // While the return itself is open its own -30 doesn't count, so the 30 at 130 are there again
    // for their supplier. For F00001 his own load at 100 still decides.
    sheet.edit(taken_back.number());
    EXPECT_EQ(proposed("F00002"), 130) << "as if it were typed afresh";
    EXPECT_EQ(proposed("F00001"), 100);

    // A load at 0 has no price yet. Its supplier is proposed that 0 instead of his older 100,
    // while without a supplier the load is passed over and 100 is found.
    from(movement("ACQ", 8, {{"N", 5, 0}}), "F00001");
    begin(load, "RETC");
    EXPECT_EQ(proposed("F00001"), 0) << "his invoice will say it";
    EXPECT_EQ(proposed(""), 100);
    // The row now holds 100, proposed without a supplier. He is stored first because this time he
    // is really typed, and that must bring the proposal up to date.
    ASSERT_GT(store_record(Record<DBCF::Stored>().set(DBCF::CFCD, "F00001"), 0), 0);
    ASSERT_EQ(sheet.enter(MVCF, "F00001"), 0);
    EXPECT_EQ(row(1)[RMVA].euro, 0) << "also where he is typed last";
}

TEST_F(MovementCards, a_return_to_the_supplier_is_proposed_at_the_cost_of_its_load)
{
    add(new_article("N")
            .set(DBMG::sale_price, euro(190))
            .set(DBMG::second_unit, "CF")
            .set(DBMG::conversion, 12));
    const auto from = [](StockMovement made, const char* supplier) {
        made.head.set(DBMV::party, supplier);
        written(made);
    };
    from(movement("ACQ", 5, {{"N", 20, 100}}), "F00001");
    from(movement("ACQ", 6, {{"N", 30, 130}}), "F00002");
    // This leaves 4 of the 30 at 130 and all 20 at 100, which the three rows below will share out.
    from(movement("RESF", 7, {{"N", 26, 130}}), "F00002");
    begin(unload, "VEN");
    for (int n = 0; const auto& [unit, quantity] : {std::pair("PZ", 4), {"CF", 1}, {"PZ", 3}}) {
        ASSERT_EQ(sheet.enter(++n, RMCA, "N"), 0);
        ASSERT_EQ(sheet.enter(n, DBRM::RMUM, unit), 0);
        ASSERT_EQ(sheet.enter(n, RMQT, ::rules::RowQuantity(quantity)), 0);
    }
    const auto values = [&] { return std::tuple(row(1)[RMVA].euro, row(2)[RMVA].euro, row(3)[RMVA].euro); };
    // A box sells at 12 times 190, which is 2280.
    const auto sold = std::tuple(Dec(190), Dec(2280), Dec(190));
    EXPECT_EQ(values(), sold);
    ASSERT_EQ(sheet.enter(MVCS, "RESF"), 0);
    // The first row uses up the 4 at 130. The box needs 12 pieces and gets them at 100, so 1200,
    // and the third row finds its 3 among the 8 that remain.
    EXPECT_EQ(values(), std::tuple(Dec(130), Dec(1200), Dec(100))) << "as if it had been typed first";
    // On the 5th the goods at 130 had not come yet, so the 100 of that day is all there is.
    ASSERT_EQ(sheet.enter(MVDT, day(5)), 0);
    EXPECT_EQ(row(1)[RMVA].euro, 100) << "the others came later";
    ASSERT_EQ(sheet.enter(MVCS, "VEN"), 0);
    EXPECT_EQ(values(), sold);

    add(new_article("F").set(DBMG::sale_price, euro(9)));
    begin(unload, "RESF");
    ASSERT_EQ(sheet.enter(1, RMCA, "F"), 0);
    ASSERT_EQ(sheet.enter(1, RMQT, 1), 0);
    // The 7 is typed, not proposed, so the change of causal below must leave it alone, although
    // VEN would bring 9.
    ASSERT_EQ(sheet.enter(1, RMVA, euro(7)), 0);
    ASSERT_EQ(sheet.enter(MVCS, "VEN"), 0);
    EXPECT_EQ(row(1)[RMVA].euro, 7) << "somebody has typed it";
}

TEST_F(MovementCards, what_goes_back_costs_what_it_came_at_though_its_supplier_has_another_price_by_now)
{
    written(movement("ACQ", 5, {{"A", 10, Dec(72, 1)}}));
    // The supplier asks 4 by now, but the goods came at 7.2. RESF and ACQ propose 4 until the
    // quantity shows that goods go back: above zero for an unload, below zero for a load. RETC
    // proposes 7.2 from the start, whatever the sign.
    for (const auto& [kind, causal, quantity, proposed] :
        {std::tuple(unload, "RESF", 5, Dec(4)), {load, "ACQ", -5, Dec(4)}, {load, "RETC", -5, Dec(72, 1)}}) {
        SCOPED_TRACE(causal);
        begin(kind, causal);
        ASSERT_EQ(sheet.enter(1, RMCA, "A"), 0);
        EXPECT_EQ(row(1)[RMVA].euro, proposed);
        ASSERT_EQ(sheet.enter(1, RMQT, ::rules::RowQuantity(-quantity)), 0);
        EXPECT_EQ(row(1)[RMVA].euro, proposed) << "comes in";
        ASSERT_EQ(sheet.enter(1, RMQT, ::rules::RowQuantity(quantity)), 0);
        EXPECT_EQ(row(1)[RMVA].euro, Dec(72, 1));
        // The typed 4 is also the price that two of the cases proposed before. It must count as
        // typed nevertheless, or the next quantity would bring 7.2 back.
        ASSERT_EQ(sheet.enter(1, RMVA, euro(4)), 0);
        ASSERT_EQ(sheet.enter(1, RMQT, ::rules::RowQuantity(quantity + 1)), 0);
        EXPECT_EQ(row(1)[RMVA].euro, 4) << "somebody has typed it";
    }
}

TEST_F(MovementCards, goods_from_another_warehouse_are_proposed_at_their_average_cost)
{
    add(new_article("N"));
    // The average is (20 x 18 + 10 x 24) / 30 = 20, while the last load alone would give 24.
    written(movement("ACQ", 5, {{"N", 20, 18}, {"N", 10, 24}}));
    begin(load, "RETC");
    sheet.fields().set(DBMV::to_warehouse, "02");
    ASSERT_EQ(sheet.enter(1, RMCA, "N"), 0);
    ASSERT_EQ(sheet.enter(1, RMQT, 12), 0);
    EXPECT_EQ(row(1)[RMVA].euro, 20);
    // ACQ has no price to offer for N, so the 20 stays instead of becoming empty. The same holds
    // after the movement has been saved and opened again.
    ASSERT_EQ(sheet.enter(MVCS, "ACQ"), 0);
    EXPECT_EQ(row(1)[RMVA].euro, 20) << "it may have been typed, and nothing else is proposed";
    const Result number = sheet.save();
    ASSERT_GT(number.code, 0);
    sheet.edit(number.code);
    ASSERT_EQ(sheet.enter(MVCS, "RETC"), 0);
    EXPECT_EQ(row(1)[RMVA].euro, 20) << "corrected";
}

TEST_F(MovementCards, a_box_that_goes_back_follows_its_supplier_though_its_unit_was_typed_last)
{
    add(new_article("N").set(DBMG::second_unit, "CF").set(DBMG::conversion, 12));
    // Each supplier has brought 24 pieces, exactly the two boxes that go back below. A box from
    // F00002 costs 12 x 9.16667 = 110.00004, so 110.
    for (const auto& [supplier, cost] : {std::pair("F00001", "8,33333"), {"F00002", "9,16667"}}) {
        ASSERT_GT(store_record(Record<DBCF::Stored>().set(DBCF::CFCD, supplier), 0), 0);
        StockMovement bought = movement("ACQ", 5, {{"N", 24, Dec::typed(cost)}});
        bought.head.set(DBMV::party, supplier);
        written(bought);
    }
    begin(unload, "RESF");
    ASSERT_EQ(sheet.enter(MVCF, "F00001"), 0);
    ASSERT_EQ(sheet.enter(1, RMCA, "N"), 0);
    ASSERT_EQ(sheet.enter(1, RMQT, ::rules::RowQuantity(1)), 0);
    // The unit comes after the quantity here, so the value of a piece turns into that of a box. It
    // must still count as proposed, or the change of supplier at the end would leave the rows at
    // the cost of F00001.
    ASSERT_EQ(sheet.enter(1, DBRM::RMUM, "CF"), 0);
    ASSERT_EQ(sheet.enter(2, RMCA, "N"), 0);
    ASSERT_EQ(sheet.enter(2, RMQT, ::rules::RowQuantity(1)), 0);
    ASSERT_EQ(sheet.enter(2, DBRM::RMUM, "CF"), 0);
    ASSERT_EQ(sheet.enter(MVCF, "F00002"), 0);
    for (const int n : {1, 2})
        EXPECT_EQ(row(n)[RMVA].euro, 110) << n;
}

TEST_F(MovementCards, grams_go_back_at_what_their_kilogram_cost)
{
    // A gram is 0.001 KG and costs 0.01299. The 500 of them make 6.495, rounded to 6.50; rounding
    // the gram to cents first would give 5.
    add(new_article("N").set(DBMG::unit, "KG").set(DBMG::second_unit, "GR").set(DBMG::conversion, Dec(1, 3)));
    written(movement("ACQ", 5, {{"N", 2, Dec(1299, 2)}}));
    begin(unload, "RESF");
    ASSERT_EQ(sheet.enter(1, RMCA, "N"), 0);
    ASSERT_EQ(sheet.enter(1, DBRM::RMUM, "GR"), 0);
    ASSERT_EQ(sheet.enter(1, RMQT, ::rules::RowQuantity(500)), 0);
    EXPECT_EQ(row(1)[RMVT].euro, Dec(65, 1));
}

TEST_F(MovementCards, what_goes_back_in_a_second_row_isnt_what_the_first_one_takes)
{
    add(new_article("N"));
    written(movement("ACQ", 5, {{"N", 10, 100}}));
    begin(load, "ACQ");
    // Row 1 brings 4 at 150. Rows 2 and 3 take back 3 and 1 of them, so nothing of it is left for
    // row 4, which falls back on the stored load at 100.
    const std::tuple<int, int, int> lines[] = {{4, 150, 150}, {-3, 0, 150}, {-1, 0, 150}, {-1, 0, 100}};
    for (int n = 0; const auto& [quantity, typed, cost] : lines) {
        ASSERT_EQ(sheet.enter(++n, RMCA, "N"), 0);
        ASSERT_EQ(sheet.enter(n, RMQT, ::rules::RowQuantity(quantity)), 0);
        if (typed != 0) {
            ASSERT_EQ(sheet.enter(n, RMVA, euro(typed)), 0);
        }
        EXPECT_EQ(row(n)[RMVA].euro, cost) << n;
    }
    // A new value in row 1 passes on to row 2, which had its 150 from there. Row 3 keeps the 7
    // that has just been typed, and row 4 hangs on another load.
    ASSERT_EQ(sheet.enter(3, RMVA, euro(7)), 0);
    ASSERT_EQ(sheet.enter(1, RMVA, euro(140)), 0);
    for (const auto& [n, cost] : {std::pair(2, 140), {3, 7}, {4, 100}})
        EXPECT_EQ(row(n)[RMVA].euro, cost) << "corrected, " << n;
}

TEST_F(MovementCards, a_next_price_holds_from_its_day_on)
{
    add(new_article("N")
            .set(DBMG::sale_price, euro(10))
            .set(DBMG::next_price, euro(15))
            .set(DBMG::next_price_from, day(9)));
    // The 9th itself already has the new price; the day before still has the old one.
    for (const auto& [on, price] : {std::pair(8, 10), {9, 15}}) {
        begin(unload, "VEN");
        sheet.enter(MVDT, day(on));
        ASSERT_EQ(sheet.enter(1, RMCA, "N"), 0);
        EXPECT_EQ(row(1)[RMVA].euro, Dec(price));
    }
}

TEST_F(MovementCards, a_corrected_causal_or_date_brings_its_own_prices_but_for_typed_ones)
{
    begin(load, "RESC");
    // Row 1 stays in pieces, row 2 becomes a box and row 3 gets a typed value. The new causal must
    // recompute the first two, each in its own unit, and spare the third.
    for (const int n : {1, 2, 3})
        ASSERT_EQ(sheet.enter(n, RMCA, "A"), 0);
    ASSERT_EQ(sheet.enter(2, DBRM::RMUM, "CF"), 0);
    ASSERT_EQ(sheet.enter(3, RMVA, euro(7)), 0);
    const auto values = [&] { return std::tuple(row(1)[RMVA].euro, row(2)[RMVA].euro, row(3)[RMVA].euro); };
    EXPECT_EQ(values(), std::tuple(Dec(9), Dec(108), Dec(7)));
    ASSERT_EQ(sheet.enter(MVCS, "ACQ"), 0);
    EXPECT_EQ(values(), std::tuple(Dec(4), Dec(48), Dec(7)));

    add(new_article("N")
            .set(DBMG::sale_price, euro(10))
            .set(DBMG::next_price, euro(15))
            .set(DBMG::next_price_from, day(9)));
    begin(unload, "VEN");
    ASSERT_EQ(sheet.enter(1, RMCA, "N"), 0);
    // The card began on the 9th and proposed 15; a day earlier the next price doesn't hold yet, so
    // the row goes back to 10.
    ASSERT_EQ(sheet.enter(MVDT, day(8)), 0);
    EXPECT_EQ(row(1)[RMVA].euro, 10);
}

TEST_F(MovementCards, stock_counts_in_the_first_unit_and_the_panel_shows_it_after_the_card)
{
    begin(load, "ACQ");
    sheet.enter(1, RMCA, "A");
    EXPECT_EQ(sheet.enter(1, DBRM::RMUM, "KG"), refusal::unit_not_of_article);
    sheet.enter(1, DBRM::RMUM, "CF");
    // With no quantity there is nothing to divide the total by, so the unit value stays at the 48
    // of a box.
    sheet.enter(1, RMVT, euro(99));  // without a quantity
    EXPECT_EQ(row(1)[RMVA].euro, 48);
    sheet.enter(1, RMQT, 2);
    // 48 for 2 boxes is 24 a box. The stock counts pieces, so it gets 24 of them at a last cost of
    // 2.
    sheet.enter(1, RMVT, euro(48));
    const Result number = sheet.save();
    EXPECT_EQ(
        std::pair(giacenza(stock("A")), stock("A")[DBMG::Stock::last_cost].euro), std::pair(Dec(24), Dec(2)));

    sheet.edit(number.code);
    EXPECT_EQ(row(1)[MVGI], 24);
    // The stored 24 pieces of this very row are taken off before the new 36 are added; otherwise
    // the panel would show 60.
    sheet.enter(1, RMQT, 3);
    EXPECT_EQ(row(1)[MVGI], 36);

    begin(between_deposits, "VIS");
    sheet.enter(1, RMCA, "A");
    sheet.enter(1, RMQT, 5);
    // Goods moved between deposits stay in the total of 24: the 5 pieces are merely set apart from
    // the 19 others.
    EXPECT_EQ(std::tuple(row(1)[MVGI], row(1)[MVDI], row(1)[MVPT]), std::tuple(Dec(24), Dec(19), Dec(5)));
}

TEST_F(MovementCards, a_typed_total_stays_though_the_unit_value_has_more_decimals)
{
    begin(load, "ACQ");
    sheet.enter(1, RMCA, "A");
    sheet.enter(1, RMQT, 1000);
    // A piece costs 0.045. If the total were worked out again from a value rounded to 0.05 it
    // would become 50, so the typed 45 has to be kept, also through saving and opening.
    sheet.enter(1, RMVT, euro(45));
    EXPECT_EQ(row(1)[RMVT].euro, Dec(45));
    const Result number = sheet.save();
    ASSERT_GT(number.code, 0);
    sheet.edit(number.code);
    EXPECT_EQ(row(1)[RMVT].euro, Dec(45));
}

TEST_F(MovementCards, who_buys_boxes_reads_what_the_stock_makes_of_a_piece)
{
    // A box of 100 at 4.50 makes 0.045 a piece, which the stock rounds to 0.05. Ten for a box of
    // 12 is rounded too, from 0.83333 to 0.83, but that is too little to be told. Nothing is said
    // either where the piece comes out even, costs nothing or less, or leaves.
    const struct {
        Dec holds;
        int boxes;
        Dec price;
        const char* told;  // its beginning
    } cases[] = {
        {100, 100, Dec(450, 2), "Un PZ costa 0,045, e nelle rimanenze diventa 0,05."},
        {100, 500, Dec(40, 2), "Un PZ costa 0,004, e nelle rimanenze diventa 0."},
        {12, 100, 1, "Un PZ costa 0,08333, e nelle rimanenze diventa 0,08."}, {12, 100, 10, ""},
        {100, 100, 5, ""}, {100, 100, 0, ""}, {100, 100, -5, ""}, {100, -100, Dec(450, 2), ""},  // they leave
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.told);
        const std::string code = "V" + std::to_string(&c - cases);
        add(new_article(code).set(DBMG::second_unit, "CF").set(DBMG::conversion, c.holds));
        begin(load, "ACQ");
        sheet.enter(1, RMCA, code);
        sheet.enter(1, DBRM::RMUM, "CF");
        sheet.enter(1, RMQT, ::rules::RowQuantity(c.boxes));
        sheet.enter(1, RMVA, ::rules::LireEuro {{}, c.price});
        const std::string told = rounded_piece_in_words(row(1));
        // Only the text before " Più" is compared; where it doesn't occur, find gives npos and
        // substr returns the whole text, so an unexpected message still shows up.
        EXPECT_EQ(told.substr(0, told.find(" Più")), c.told);
    }
}

TEST_F(MovementCards, in_the_previous_year_both_cards_work_on_its_stock)
{
    // The flag is shared by the whole program, and the settings have to be worked out again after
    // it is set. The load then stays out of this year's stock, which remains 0, and the card of
    // the article shows the 2.
    zrt_udp.previous_year = true;
    set_calculation_settings();
    begin(load, "ACQ");
    sheet.enter(1, RMCA, "A");
    sheet.enter(1, RMQT, 2);
    ASSERT_GT(sheet.save(), 0);
    EXPECT_EQ(giacenza(stock("A")), 0);
    TypedSheet shown(archive(DBMG::code));
    ASSERT_GE(shown.card.show(1), 0);
    EXPECT_EQ(shown[DBMG::FM01::MGGI], 2);
}

TEST_F(MovementCards, a_bar_code_reader_adds_up_pieces)
{
    change_settings([](auto status) { status.set(SYST::uses_barcodes); });
    begin(unload, "VEN");
    // The second and third reading are typed in row 2, but add a piece to row 1 and leave row 2
    // free again. Three pieces at 9 make 27.
    for (const int typed_in : {1, 2, 2})
        ASSERT_EQ(sheet.enter(typed_in, RMCA, "A"), 0);
    EXPECT_EQ(sheet.fields().rows().count(), 1);
    EXPECT_EQ(sheet[SUMS::MVTV].euro, 27);

    // A row below zero is a return. Adding the next piece to it would make 0 and lose both, so
    // that piece gets a row of its own.
    ASSERT_EQ(sheet.enter(1, RMQT, -1), 0);
    ASSERT_EQ(sheet.enter(2, RMCA, "A"), 0);
    EXPECT_EQ(row(1)[RMQT].typed(), -1) << "what comes back stays";
    EXPECT_EQ(row(2)[RMQT].typed(), 1);
}

TEST_F(MovementCards, the_alternatives_of_an_article_share_one_of_its_codes)
{
    // Each of these is related to A in a different way: B has its code as bar code, C shares ALT
    // twice and must still be listed once, and ALT is that code itself. ALTRO merely begins with
    // it and stays out.
    add(new_article("B").set(DBMG::barcode, "A"));
    add(new_article("C").set(DBMG::alternative_code, "ALT").set(DBMG::barcode, "ALT"));
    add(new_article("ALT"));
    add(new_article("ALTRO"));
    std::string codes;
    for (const auto& related : crea_listaCOAL(find_record(DBMG::by_code("A"))))
        codes += related[DBMG::MGCD] + " ";
    EXPECT_EQ(codes, "A B C ALT ");
}

TEST_F(MovementCards, a_corrected_customer_takes_his_destination_and_his_agent_along)
{
    change_settings([](auto status) { status.set(SYST::agent_choice, SYST::agent_of_customer); });
    for (const auto& [code, agent] : {std::pair("C00001", "ANNA"), std::pair("C00002", "UGO")})
        ASSERT_GT(store_record(Record<DBCF::Stored>().set(DBCF::CFCD, code).set(DBCF::CFAG, agent), 0), 0);
    begin(unload, "VEN");
    ASSERT_EQ(sheet.enter(MVCF, "C00001"), 0);
    sheet.enter(1, RMCA, "A");
    sheet.enter(2, RMCA, "A");
    // Row 2 has an agent other than the one of the customer, so somebody has chosen her and the
    // new customer must not replace her. Row 1 still has ANNA from C00001 and follows to UGO.
    sheet.fields().rows()[2].set(DBRM::agent, "EVA");
    ASSERT_EQ(sheet.enter(MVCF, "C00002"), 0);
    EXPECT_EQ(sheet[MVKD], "C00002");
    EXPECT_EQ(sheet.fields().rows()[1][DBRM::agent], "UGO");
    EXPECT_EQ(sheet.fields().rows()[2][DBRM::agent], "EVA");
}

TEST_F(MovementCards, wrong_values_are_refused)
{
    // X and Y name each other as leader, so following them leads to no main article; the search
    // has to end with a refusal and not go round for good.
    add(new_article("X").set(DBMG::kind, DBMG::associated).set(DBMG::leader, "Y"));
    add(new_article("Y").set(DBMG::kind, DBMG::associated).set(DBMG::leader, "X"));
    begin(load, "ACQ");
    EXPECT_EQ(sheet.enter(1, RMCA, "X"), refusal::no_main_article);
    EXPECT_EQ(sheet.enter(1, RMCA, "#nota"), refusal::no_description_rows);
    sheet.enter(1, RMCA, "");
    EXPECT_EQ(sheet.enter(MVDT, today() + 1), refusal::date_in_future);
    // The dates must run in order: delivery not after entry, invoice not before delivery. A date
    // of 0 means that there is none and passes.
    sheet.enter(MVDT, day(9));
    EXPECT_EQ(sheet.enter(MVDB, day(10)), refusal::delivery_after_entry);
    sheet.enter(MVDB, day(8));
    EXPECT_EQ(sheet.enter(MVDF, day(7)), refusal::invoice_before_delivery);
    EXPECT_EQ(sheet.enter(MVDF, 0), 0);
    EXPECT_EQ(sheet.enter(MVDE, "50"), refusal::unsuitable_deposit);
    EXPECT_EQ(sheet.enter(MVCS, "VEN"), refusal::reason_of_other_kind);
    sheet.enter(MVCS, "ACQ");
    // Moving the entry to the 7th leaves the delivery of the 8th behind it. The check of the whole
    // card has to find what depends on two fields, whichever was typed last.
    sheet.enter(MVDT, day(7));
    EXPECT_EQ(sheet.card.check(), refusal::delivery_after_entry) << "of the 8th";
    sheet.enter(MVDT, day(9));

    // The day itself is included: a movement of the 9th is final when the limit is the 9th.
    change_settings([](auto status) { status.set(SYST::movements_final_to, day(9)); });
    EXPECT_EQ(sheet.card.check(), refusal::movements_final);
    // The date is still within the final period, yet the kind of movement is refused first. Its
    // fields are set directly, without the checks of typing.
    sheet.card.start_new(between_warehouses);
    sheet.fields().set(MVDT, day(9));
    sheet.fields().set(MVCS, "VIS");
    EXPECT_EQ(sheet.card.check(), refusal::warehouses_not_here);
}

TEST_F(MovementCards, a_day_of_another_year_hides_no_quantity_without_its_article)
{
    begin(load, "ACQ");
    sheet.enter(1, RMCA, "A");
    sheet.enter(1, RMQT, 2);
    sheet.enter(2, RMQT, 3);
    std::vector<std::int32_t> asked;
    // The comma notes the warning and then answers true, which means to go on. After the first
    // answer the check must continue and ask about the second row too.
    EXPECT_EQ(sheet.card.check([&](std::int32_t warning) { return asked.push_back(warning), true; }), 0);
    EXPECT_EQ(asked, (std::vector {warning::date_outside_year, warning::quantity_without_article}));
}

TEST_F(MovementCards, a_movement_of_a_document_or_of_the_other_year_is_only_looked_at)
{
    for (const auto& [mark, reason] : {std::pair(automatic, refusal::automatic_movement),
             std::pair(previous_year, refusal::of_other_year)}) {
        StockMovement made = movement("VEN", 1, {{"A", 1}});
        made.head.set(mark);
        sheet.edit(written(made).number());
        EXPECT_EQ(sheet.card.check(), reason);
        EXPECT_EQ(sheet.fields().may_delete(sheet.card.id()), reason);
        // The mark belongs to the original. A copy drops it, or it could not be saved either.
        sheet.card.start_copy();
        EXPECT_EQ(record_by_id<DBMV::Stored>(sheet.save().code)[flags], 0u);
    }
}

TEST_F(MovementCards, rows_of_an_order_keep_their_link_through_a_change_and_lose_it_in_a_copy)
{
    auto sale = sale_of(10, true);
    // Of the 10 ordered, 4 were carried over as delivered and 1 will not be delivered, so 5 remain
    // for the movement. With them the order stands at 9.
    sale.rows[0].set(DBRO::carried_over, 4).set(DBRO::not_evadable, 1);
    sale = written(sale);
    begin(unload, "VEN");
    ASSERT_EQ(sheet.enter(LOAD::MVNO, 77), 0);
    EXPECT_EQ(std::pair(row(1)[RMQT].typed(), row(1)[RMVA].euro), std::pair(Dec(5), Dec(8)));
    EXPECT_EQ(sheet.enter(LOAD::MVNO, 77), refusal::nothing_to_deliver);
    const Result number = sheet.save();

    // Saving again must take back the old 5 before it counts the new ones; otherwise the order
    // would show 14. The copy further down has no link to the order and leaves the 9 as it is.
    sheet.edit(number.code);
    sheet.enter(1, RMVA, euro(7));
    ASSERT_GT(sheet.save(), 0);
    EXPECT_EQ(as_stored(sale).rows[0][DBRO::evaded].typed(), 9);
    EXPECT_EQ(find_record(DBRM::by_head(number.code))[DBRM::order_number], 77);

    ASSERT_GE(sheet.card.show(number.code), 0);
    sheet.card.start_copy();
    ASSERT_GT(sheet.save(), 0);
    EXPECT_EQ(as_stored(sale).rows[0][DBRO::evaded].typed(), 9);

    const Unattended desk;
    change_settings([](auto status) { status.set(SYST::movements_final_to, day(9)); });
    // Consolidation removes the movements up to the 9th, so there are no rows left to add up.
    // Writing the order afresh must still arrive at 9.
    ASSERT_EQ(ConsolidationPanel().run({.cut_off = day(9)}), 0);
    EXPECT_FALSE(has_record(DBMV::by_number()));
    EXPECT_EQ(written(as_stored(sale)).rows[0][DBRO::evaded].typed(), 9);
}

TEST_F(MovementCards, a_copied_delivery_has_a_paper_of_its_own)
{
    // Number and date of the delivery note belong to the goods that have left, and those of the
    // invoice below to the goods that have come. A copy must start with both empty.
    StockMovement sold = movement("VEN", 1, {{"A", 1}});
    sold.head.set(MVNB, "12").set(MVDB, day(1));
    ASSERT_GE(sheet.card.show(written(sold).number()), 0);
    sheet.card.start_copy();
    EXPECT_EQ(sheet[MVNB], "");
    EXPECT_EQ(sheet[MVDB], 0);

    StockMovement bought = movement("ACQ", 1, {{"A", 1}});
    bought.head.set(MVNF, "812").set(MVDF, day(1));
    ASSERT_GE(sheet.card.show(written(bought).number()), 0);
    sheet.card.start_copy();
    EXPECT_EQ(sheet[MVNF], "");
    EXPECT_EQ(sheet[MVDF], 0);
}

TEST_F(MovementCards, boxes_of_an_order_leave_only_as_far_as_their_pieces_are_in_stock)
{
    change_settings([](auto status) { status.set(SYST::delivers_within_stock); });
    written(movement("ACQ", 1, {{"A", 45}}));
    auto boxes = sale_of(5, true);
    // The order counts 60 pieces for 5 boxes, so 12 a box, and keeps to that although the article
    // says 10 from now on. Row 1 takes 12 of the 45 in stock; the other 33 fill 2 boxes of 12,
    // where boxes of 10 would make 3.
    boxes.rows[0].set(DBRO::unit, "CF").set(DBRO::fiscal_quantity, 60);
    written(boxes);
    begin(unload, "VEN");
    sheet.enter(1, RMCA, "A");
    sheet.enter(1, DBRM::RMUM, "CF");
    sheet.enter(1, RMQT, 1);
    auto changed = find_record(DBMG::by_code("A"));
    changed.set(DBMG::conversion, 10);
    ASSERT_GE(store_record(changed), 0);
    ASSERT_EQ(sheet.enter(LOAD::MVNO, 77), 0);
    EXPECT_EQ(row(2)[RMQT].typed(), 2);
    EXPECT_EQ(row(2)[DBRM::fiscal_quantity], 24) << "as they were ordered";
}

TEST_F(MovementCards, goods_of_an_order_are_looked_for_where_the_movement_takes_them)
{
    change_settings([](auto status) { status.set(SYST::delivers_within_stock); });
    written(movement("ACQ", 1, {{"A", 5}}));
    auto sale = sale_of(5, false);
    // The order names deposit 05, but the 5 pieces lie in 01. What counts is the deposit on the
    // movement: from 01 the row is taken, and from 05 there is nothing to take.
    sale.head.set(DBOR::party, "C1").set(DBOR::from_warehouse, "01").set(DBOR::from_deposit, "05");
    written(sale);
    for (const auto& [deposit, rows] : {std::pair("01", 1), {"05", 0}}) {
        begin(unload, "VEN");
        sheet.fields().set(DBMV::party, "C1");
        sheet.fields().set(DBMV::from_deposit, deposit);
        sheet.enter(LOAD::MVNO, 77);
        EXPECT_EQ(sheet.fields().rows().count(), rows) << deposit;
    }
}

TEST_F(MovementCards, chosen_rows_go_where_the_first_order_sends_them)
{
    // No causal is typed, unlike in begin(). Both orders have the number 77, so they are passed by
    // their internal number; the second adds its row but must not redirect the goods to C3.
    sheet.card.start_new(unload);
    sheet.fields().set(MVDT, day(9));
    for (const char* const site : {"C2", "C3"}) {
        auto sale = sale_of(5, true);
        sale.head.set(DBOR::party, "C1").set(DBOR::destination, site);
        WantedRow chosen[] = {{1, 5}};
        ASSERT_EQ(list_2_mov(static_cast<MovementCard&>(sheet.fields()), written(sale).number(), chosen), 0);
    }
    EXPECT_EQ(sheet.fields().rows().count(), 2);
    EXPECT_EQ(sheet[MVKD], "C2");
}

TEST_F(MovementCards, goods_of_an_order_enter_at_its_rate_and_not_without_one)
{
    auto sale = sale_of(5, true);
    sale.head.set(DBOR::currency, "US");
    sale = written(sale);
    begin(unload, "VEN");
    // A refused order leaves no row behind. With a rate of 2 the net price of 8 becomes 4 euro.
    EXPECT_EQ(sheet.enter(LOAD::MVNO, 77), refusal::currency_without_rate);
    EXPECT_EQ(sheet.fields().rows().count(), 0);
    sale.head.set(DBOR::exchange_rate, 2);
    written(sale);
    ASSERT_EQ(sheet.enter(LOAD::MVNO, 77), 0);
    EXPECT_EQ(row(1)[RMVA].euro, 4);
}

TEST_F(MovementCards, what_an_order_without_prices_takes_back_costs_what_its_load_did)
{
    written(movement("ACQ", 1, {{"A", 30, 10}}));
    // Neither row has a price. The 20 that go back take the 10 of their load, while the 5 that
    // come in stay at 0: the 4 of the supplier isn't put in their place.
    auto purchase = order<::rules::PurchaseOrders>({{"A", -20}, {"A", 5}});
    purchase.head.set(DBAQ::causal, "ACQ").set(DBAQ::number, 78);
    written(purchase);
    begin(load, "ACQ");
    ASSERT_EQ(sheet.enter(LOAD::MVNO, 78), 0);
    EXPECT_EQ(std::pair(row(1)[RMVA].euro, row(2)[RMVA].euro), std::pair(Dec(10), Dec(0)));
}

TEST_F(MovementCards, goods_that_were_ordered_on_trial_are_with_who_has_ordered_them)
{
    auto trial = sale_of(5, true);
    trial.head.set(DBOR::party, "C1").set(DBOR::causal, "VIS");
    written(trial);
    // The card starts without a party, and the order has to fill in its own.
    begin(between_deposits, "VIS");
    ASSERT_EQ(sheet.enter(LOAD::MVNO, 77), 0);
    EXPECT_EQ(sheet[MVCF], "C1");
}

TEST_F(MovementCards, the_accounting_date_is_that_of_the_movement_and_not_of_the_one_before)
{
    begin(load, "ACQ");
    ASSERT_GT(sheet.save(), 0);
    sheet.card.start_new(load);
    // No date is typed, so the card proposes the 9th of the movement before. The accounting date
    // must be set all the same, and it must follow when the 11th is typed below.
    sheet.enter(MVCS, "ACQ");
    EXPECT_EQ(record_by_id<DBMV::Stored>(sheet.save().code)[MVDC], day(9));
    sheet.card.start_new(load);
    sheet.enter(MVDT, day(11));
    EXPECT_EQ(sheet[MVDC], day(11));
}

TEST_F(MovementCards, a_copy_has_the_day_of_a_new_movement)
{
    begin(load, "ACQ");
    ASSERT_GT(sheet.save(), 0);
    // The original is of the 1st, but its copy gets the 9th, the day last worked on, for both
    // dates.
    ASSERT_GE(sheet.card.show(written(movement("ACQ", 1, {{"A", 1, 4}})).number()), 0);
    sheet.card.start_copy();
    EXPECT_EQ(sheet[MVDT], day(9));
    EXPECT_EQ(record_by_id<DBMV::Stored>(sheet.save().code)[MVDC], day(9));

    add(new_article("N")
            .set(DBMG::sale_price, euro(10))
            .set(DBMG::next_price, euro(15))
            .set(DBMG::next_price_from, day(9)));
    // The original was made at 10 before the next price held. The copy falls on the 9th, so its
    // price is proposed again and becomes 15.
    ASSERT_GE(sheet.card.show(written(movement("RESC", 1, {{"N", 1, 10}})).number()), 0);
    sheet.card.start_copy();
    EXPECT_EQ(row(1)[RMVA].euro, 15);
}

TEST_F(MovementCards, of_two_orders_with_one_number_the_open_one_is_taken_as_far_as_the_stock_goes)
{
    change_settings([](auto status) {
        status.set(SYST::delivers_within_stock).set(SYST::customer_order_recall, SYST::by_order_number);
    });
    written(movement("ACQ", 1, {{"A", 3}}));
    // The draft stays in the archive under the same number 77. Alone it is refused as not
    // confirmed; once an open order stands beside it, it must no longer be in the way.
    auto draft = sale_of(9, true);
    draft.head.set(DBOR::confirmed, false);
    written(draft);
    begin(unload, "VEN");
    EXPECT_EQ(sheet.enter(LOAD::MVNO, 77), refusal::order_not_confirmed);

    auto whole = written(sale_of(5, false));
    // Row 1 claims 2 of the 3 pieces before anything is saved, so 1 is left. The order of 5 must
    // leave whole and is refused; allowed in parts, it gives that 1 piece, linked to the open
    // order and not to the draft.
    sheet.enter(1, RMCA, "A");
    sheet.enter(1, RMQT, 2);
    EXPECT_EQ(sheet.enter(LOAD::MVNO, 77), refusal::order_not_in_stock);
    whole.head.set(DBOR::partial_evasion, true);
    written(whole);
    ASSERT_EQ(sheet.enter(LOAD::MVNO, 77), 0);
    EXPECT_EQ(std::pair(row(2)[RMQT].typed(), row(2)[DBRM::order]), std::pair(Dec(1), whole.number()));
}

}
