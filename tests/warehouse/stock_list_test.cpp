/*
 * Posts stock movements through the fixture's helpers, prints the stock list and looks for rows of
 * cells in the result. The options of a list live in one member that a test changes step by step,
 * so what it sets stays in force for its later lists; only the method is set anew at each call.
 * GoogleTest builds a fresh fixture for each test, so no option passes from one to the next.
 */
#include "common/errors-warehouse.h"
#include "norvo/warehouse/jobs/consolidation.h"
#include "norvo/warehouse/prints/stock_list.h"
#include "tests/warehouse/print_fixture.h"

namespace norvo {

class StockList : public WarehousePrints {
protected:
    void list(LIMG::Method method = LIMG::Method::costs)
    {
        wanted.method = method;
        print<StockListPanel>(wanted);
    }

    LIMG::Options wanted;
};

TEST_F(StockList, a_month_is_valued_in_four_ways)
{
    post_a_month();
    list();
    // Four pieces at 84 make 336 and at 90 make 360; the totals add up the articles, as in 336 +
    // 412,80 + 888 = 1.636,80.
    EXPECT_TRUE(has({"MAC", "4,00", "84,00", "336,00", "90,00", "360,00"}));
    EXPECT_TRUE(has({"TAZ", "43,00", "9,60", "412,80"}));
    EXPECT_TRUE(has({"ZUC", "60,00", "14,80", "888,00"}));
    EXPECT_TRUE(has({"Totale", "1.636,80", "1.690,00"}));
    list(LIMG::Method::layers);
    EXPECT_TRUE(has({"MAC", "4,00", "360,00", "360,00"}));
    EXPECT_TRUE(has({"TAZ", "43,00", "430,00", "390,00"}));
    EXPECT_TRUE(has({"ZUC", "60,00", "900,00", "880,00"}));
    EXPECT_TRUE(has({"Totale", "1.690,00", "1.630,00"}));
}

TEST_F(StockList, at_a_date_a_return_is_worth_what_it_cost_and_the_value_goes_into_the_article)
{
    post_a_month();
    wanted.date = day(17);
    list();
    EXPECT_TRUE(has({"MAC", "3,00", "80,00", "240,00", "80,00", "240,00"}));
    wanted.with_layers = wanted.updates_articles = true;
    list(LIMG::Method::layers);
    EXPECT_TRUE(has({"Reso da cliente", "1,00", "80,00", "3,00", "240,00", "240,00"}));
    const auto written = article("TAZ");
    EXPECT_EQ(written[DBMG::fifo[0]][DBMG::Fifo::date], day(17));
    EXPECT_EQ(written[DBMG::fifo[0]][DBMG::Fifo::quantity], 58);
    EXPECT_EQ(written[DBMG::fifo[0]][DBMG::Fifo::value].euro, 580);
    EXPECT_EQ(verifica_giacenze({}), 0);
}

TEST_F(StockList, what_was_consolidated_is_the_first_layer_and_worth_the_same)
{
    add_article("A");
    post("ACQ", 1, {{"A", 10, 2}});
    post("ACQ", 2, {{"A", 10, 3}});
    post("VEN", 3, {{"A", 12, 9}});
    post("ACQ", 4, {{"A", 5, 4}});
    post("TRAS", 5, {{"A", 2, 1}}, "01/01", "02/01");
    list(LIMG::Method::layers);
    // Of 25 pieces bought 12 were sold; the transfer changes nothing. Oldest out first leaves 8 at
    // 3 and 5 at 4, which is 44; newest out first leaves 8 at 2 and 5 at 4, which is 36.
    EXPECT_TRUE(has({"A", "13,00", "44,00", "36,00"}));

    make_final(3);
    RIPG::Options early;
    early.cut_off = day(3);
    ASSERT_EQ(ConsolidationPanel().run(early), 0);
    list(LIMG::Method::layers);  // nothing has moved, and nothing is worth more or less
    EXPECT_TRUE(has({"A", "13,00", "44,00", "36,00"}));
    post("VEN", 6, {{"A", 8, 9}});
    list(LIMG::Method::layers);
    // The sale takes the 8 at 3 and leaves 5 at 4, or takes the 5 at 4 and 3 of those at 2 and
    // leaves 5 at 2.
    EXPECT_TRUE(has({"A", "5,00", "20,00", "10,00"}));

    rules::Settings settings = rules::settings();
    settings.this_year.start = day(1);
    xx_do_local_set(settings);
    StockListPanel panel;
    // The cut-off day itself is already refused, not just the days before it.
    panel.options.date = day(3);
    EXPECT_EQ(panel.refusal().code, refusal::stock_is_consolidated);
}

TEST_F(StockList, goods_that_two_corrections_move_keep_their_cost)
{
    add_article("A");
    post("ACQ", 1, {{"A", 10, 10}});
    post("ACQ", 2, {{"A", 10, 20}});
    post("RETS", 3, {{"A", 10, 15}}, "01/01", "01/01");
    post("RETC", 3, {{"A", 10, 15}}, "02/01", "02/01");
    list(LIMG::Method::layers);
    // The pair must not count as goods sold and bought again at 15, which would give 350 and 250
    // instead of 300 twice.
    EXPECT_TRUE(has({"A", "20,00", "300,00", "300,00"}));
    post("RETC", 4, {{"A", 2, 30}});  // found, and not moved
    list(LIMG::Method::layers);
    EXPECT_TRUE(has({"A", "22,00", "360,00", "360,00"}));
}

TEST_F(StockList, goods_without_a_purchase_and_those_that_went_back_dearer_have_a_cost)
{
    for (const char* code : {"A", "B"})
        add_article(code);
    post("RETC", 1, {{"A", 4, 12}});
    post("ACQ", 1, {{"B", 11, 10}});
    post("RESF", 2, {{"B", 10, 12}});
    list();
    EXPECT_TRUE(has({"A", "4,00", "12,00", "48,00"}));
    // Plain subtraction would give 110 - 120 = -10 for the one piece left, so the cost of the
    // purchase stands.
    EXPECT_TRUE(has({"B", "1,00", "10,00", "10,00"}));
}

TEST_F(StockList, categories_have_their_own_totals_and_so_have_the_articles_without_one)
{
    post_a_month();
    wanted.totals = LIMG::Totals::both;
    list();
    EXPECT_TRUE(has({"Senza categoria", "888,00", "900,00"}));
    EXPECT_TRUE(has({"AT", "748,80", "790,00"}));
    wanted.totals = LIMG::Totals::categories;
    wanted.order = LIMG::Order::category_and_description;
    wanted.category = "AT";
    list(LIMG::Method::layers);
    EXPECT_TRUE(has({"Totale", "790,00", "750,00"}));
    EXPECT_FALSE(has({"MAC"}));
}

TEST_F(StockList, limits_count_only_what_is_available)
{
    add(new_article("A").set(DBMG::minimum_stock, 8).set(DBMG::maximum_stock, 9));
    add(new_article("B").set(DBMG::minimum_stock, 8).set(DBMG::maximum_stock, 9));
    add(new_article("C").set(DBMG::minimum_stock, 8).set(DBMG::kept_in_stock, false));
    post("ACQ", 1, {{"A", 10, 2}, {"B", 12, 2}});
    post("VIS", 2, {{"A", 4, 2}}, "01/01", "01/05");
    wanted.kind = LIMG::Kind::below_minimum;
    list();
    // Ten are in stock, but the 4 moved to deposit 05 are not available: 6 against a minimum of 8
    // lacks 2. C has none and is still left out, as it is not kept in stock.
    EXPECT_TRUE(has({"A", "10,00", "6,00", "8,00", "2,00"}));
    EXPECT_FALSE(has({"B"}) || has({"C"}));
    wanted.kind = LIMG::Kind::above_maximum;
    list();
    EXPECT_TRUE(has({"B", "12,00", "12,00", "9,00", "3,00"}));
    EXPECT_FALSE(has({"A"}));
    wanted.kind = LIMG::Kind::inventory;
    wanted.articles.to = "A";
    list();
    EXPECT_TRUE(has({"A", "10,00", "10,00", "*"}));
    EXPECT_FALSE(has({"B"}));
}

}
