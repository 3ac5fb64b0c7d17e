/*
 * Posts goods in two warehouses, some of them out with others and some belonging to others, and
 * checks what the stock situation, the list of movements and the stock journal make of them. The
 * fixture posts four movements on days 1 to 4, and some tests add their own before they print.
 * Options go to a panel through print; has and printed then look at the latest print, so its
 * checks must come before the next one.
 */
#include "norvo/warehouse/prints/movement_list.h"
#include "norvo/warehouse/prints/stock_journal.h"
#include "norvo/warehouse/prints/stock_situation.h"
#include "tests/warehouse/print_fixture.h"

namespace norvo {

// The first warehouse has 10 at 2,00, 4 of them with others; the second 5 at 3,00.
class ScatteredGoods : public WarehousePrints {
protected:
    ScatteredGoods()
    {
        add_article("A");
        add_article("OTHERS");
        post("ACQ", 1, {{"A", 10, 2}});
        post("VIS", 2, {{"A", 4, 2}}, "01/01", "01/05");
        post("ACQ", 3, {{"A", 5, 3}}, "02/01", "02/01");
        post("TERE", 4, {{"OTHERS", 7}}, "01/50", "01/50");
    }
};

TEST_F(ScatteredGoods, each_warehouse_values_them_at_its_own_cost)
{
    SITD::Options wanted;
    wanted.with_values = true;
    print<StockSituationPanel>(wanted);
    EXPECT_TRUE(has({"Magazzino 01", "6,00", "4,00", "10,00"}));
    EXPECT_TRUE(has({"Magazzino 02", "5,00", "5,00"}));
    // 6 x 2,00 and 5 x 3,00 make 27,00, and the 4 out with others 8,00. One cost for both
    // warehouses, 35 / 15, would give about 25,67 instead of 27,00.
    EXPECT_TRUE(has({"Valore totale", "27,00", "8,00", "35,00"}));
    EXPECT_FALSE(has({"7,00"}));

    wanted.kind = SITD::Kind::availability;
    print<StockSituationPanel>(wanted);
    EXPECT_TRUE(has({"Quantità", "11,00", "4,00", "15,00"}));
    EXPECT_TRUE(has({"Valore", "27,00", "8,00", "35,00"}));

    wanted.kind = SITD::Kind::deposits;
    print<StockSituationPanel>(wanted);
    EXPECT_TRUE(has({"A", "01 Sede", "11,00", "27,00"}));
    EXPECT_TRUE(has({"OTHERS", "7,00"}));
    EXPECT_TRUE(has({"Totale", "35,00"}));
}

TEST_F(ScatteredGoods, what_others_have_left_here_is_no_part_of_what_ours_are_worth)
{
    post("TERE", 5, {{"A", 3}}, "01/50", "01/50");
    SITD::Options wanted;
    wanted.kind = SITD::Kind::deposits;
    wanted.with_values = true;
    print<StockSituationPanel>(wanted);
    EXPECT_TRUE(has({"A", "3,00", "6,00"}));
    // The 3 pieces left here are valued at 2,00 in their own line, but the total of our goods
    // stays at the 35,00 it had without them.
    EXPECT_TRUE(has({"Totale della merce propria", "35,00"}));

    wanted.deposits = SITD::Deposits::one;
    wanted.deposit = "50";
    print<StockSituationPanel>(wanted);
    // Deposit 50 also has the 7 of OTHERS, which add nothing to the 6,00.
    EXPECT_TRUE(has({"Totale", "6,00"}));
}

TEST_F(ScatteredGoods, the_situation_keeps_to_its_places_and_its_day)
{
    SITD::Options wanted;
    wanted.warehouses = SITD::Warehouses::one;
    wanted.warehouse = "01";
    wanted.deposits = SITD::Deposits::one;
    wanted.deposit = "01";
    print<StockSituationPanel>(wanted);
    EXPECT_TRUE(has({"Magazzino 01", "6,00", "6,00"}));
    EXPECT_FALSE(has({"Magazzino 02"}) || has({"4,00"}));

    wanted.kind = SITD::Kind::deposits;
    wanted.warehouses = SITD::Warehouses::all;
    // On day 1 the 4 have not gone out and the 5 have not reached the second warehouse.
    wanted.date = day(1);
    print<StockSituationPanel>(wanted);
    EXPECT_TRUE(has({"A", "01 Sede", "10,00"}));
}

TEST_F(ScatteredGoods, the_list_of_movements_takes_the_places_goods_and_types_selected)
{
    auto ordered = order<rules::CustomerOrders>({{"A", 5}});
    ordered.head.set(DBOR::number, 12);
    post("VEN", 5, {{"A", 1, 9, {written(ordered).number()}, 1}});
    // Each count is what the selection leaves of five movements: without the two purchases, for
    // instance, 3.
    const struct {
        void (*select)(LIMV::Options&);
        std::ptrdiff_t movements;
    } cases[] = {
        {[](LIMV::Options& wanted) {
             wanted.numbers = {2, 3};
         },
            2},
        {[](LIMV::Options& wanted) { wanted.order = LIMV::Order::date, wanted.period.to = day(3); }, 3},
        {[](LIMV::Options& wanted) { wanted.warehouses = LIMV::Warehouses::one, wanted.warehouse = "02"; },
            1},
        {[](LIMV::Options& wanted) { wanted.deposits = LIMV::Deposits::one, wanted.deposit = "05"; }, 1},
        {[](LIMV::Options& wanted) { wanted.goods = LIMV::Goods::of_others; }, 1},
        {[](LIMV::Options& wanted) { wanted.types[LIMV::Types::purchase] = false; }, 3},
        {[](LIMV::Options&) {}, 5},
    };
    for (const auto& c : cases) {
        LIMV::Options wanted;
        c.select(wanted);
        print<MovementListPanel>(wanted);
        EXPECT_EQ(printed->count({"Totale"}), c.movements) << printed->text();
        EXPECT_EQ(printed->text().find("Numero da 2 a 3") != std::string::npos, !wanted.numbers.is_open());
    }
    // The last case selects nothing, so these rows are looked for in the full list.
    EXPECT_TRUE(has({"A", "PZ", "4,00", "4,00", "2,00", "8,00"}));
    EXPECT_TRUE(has({"A", "OC 12", "1,00", "9,00"}));
}

TEST_F(ScatteredGoods, the_journal_has_the_rows_of_its_period_whose_articles_are_kept_in_stock)
{
    add(new_article("WORK").set(DBMG::kept_in_stock, false));
    post("VEN", 2, {{"WORK", 1, 50}, {"A", 3, 9}});
    GIOM::Options wanted;
    wanted.period = {day(2), day(3)};
    print<StockJournalPanel>(wanted);
    EXPECT_TRUE(has({"VIS", "A", "4,00", "4,00"}));
    // VIS and VEN on day 2 and ACQ on day 3 make the three rows; OTHERS came in on day 4, after
    // the period.
    EXPECT_EQ(printed->count({"A"}), 3);
    EXPECT_FALSE(has({"WORK"}) || has({"OTHERS"}));
}

}
