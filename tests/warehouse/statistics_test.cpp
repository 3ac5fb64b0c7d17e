/*
 * Prints the movement statistics for small sets of movements and compares the lines with sums that
 * can be worked out by hand. Each test fills the options that the fixture keeps, prints, and often
 * changes some of them and prints again, so later prints in a test also have the earlier choices.
 * The lines show which filters narrow the selected total and which the general total as well. The
 * last test goes past the panel and asks a grouping directly for the fields of a card.
 */
#include "norvo/warehouse/statistics/groupings.h"
#include "norvo/warehouse/statistics/movement_statistics.h"
#include "tests/warehouse/print_fixture.h"

namespace norvo {

namespace {

// As the panel offers them; in the second choice each is one further down.
enum By {
    // Starts at 1, and the order must stay that of the panel, since the number itself is stored in
    // the options.
    category = 1,
    article,
    typology,
    party,
    zone,
    agent,
    party_group,
    agreement,
    producer,
    category_group
};

class MovementStatistics : public WarehousePrints {
protected:
    // Hides the template of the base class, which therefore has to be named in full.
    void print() { WarehousePrints::print<MovementStatisticsPanel>(wanted); }

    STMG::Options wanted;
};

}

TEST_F(MovementStatistics, sums_the_sales_and_sets_them_against_all_rows)
{
    post_a_month();
    wanted.first = By::article;
    print();
    // MAC was sold 4 at 162 and 3 at 190, which makes 1.218 out of 3.366, or 36,18%.
    EXPECT_TRUE(has({"MAC", "4,00", "7,00", "1.218,00", "36,18"}));
    EXPECT_TRUE(has({"Totale generale", "104,00", "3.366,00", "100,00"}));

    wanted.codes = {"TAZ", "TAZ"};
    wanted.period.to = day(12);
    print();
    EXPECT_FALSE(has({"MAC"}));
    EXPECT_TRUE(has({"Totale selezionato", "42,00", "828,00", "33,17"}));
    // The codes narrow only the selected total, while the period narrows both: up to day 12 the
    // sales are 648 of MAC, 828 of TAZ and 1.020 of ZUC.
    EXPECT_TRUE(has({"Totale generale", "86,00", "2.496,00"}));
}

TEST_F(MovementStatistics, a_return_adds_unless_loads_reduce)
{
    post_a_month();
    wanted.first = By::article;
    wanted.types[STMG::Types::customer_return] = true;
    print();
    // The one piece that came back at 162,45 is added to 7 pieces and 1.218; with loads_reduce it
    // is taken off them.
    EXPECT_TRUE(has({"MAC", "8,00", "1.380,45"}));
    wanted.loads_reduce = true;
    print();
    EXPECT_TRUE(has({"MAC", "6,00", "1.055,55"}));
}

TEST_F(MovementStatistics, a_box_is_worth_what_it_was_sold_for)
{
    add_article("VITE");
    StockMovement sale = movement("VEN", 3, {{"VITE", 3, 45}});
    sale.rows[0].set(DBRM::fiscal_quantity, Dec(3000));  // 1,000 pieces in a box
    written(sale);
    wanted.first = By::article;
    print();
    // The value is 3 boxes at 45. Multiplying the 3.000 pieces by the unit value would give
    // 135.000.
    EXPECT_TRUE(has({"VITE", "3.000,00", "135,00"}));
}

TEST_F(MovementStatistics, with_stock_gives_costs_and_the_mean_of_the_margins)
{
    for (const char* code : {"BOTH", "KEPT", "SOLD"})
        add_article(code);
    post("ACQ", 1, {{"BOTH", 10, 2}, {"KEPT", 5, 4}});
    post("ACQ", 2, {{"BOTH", 10, 3}});
    post("VEN", 3, {{"BOTH", 8, 4}, {"SOLD", 2, 7}});
    // Moves goods between two deposits of the same warehouse, so it must change neither the stock
    // nor the costs.
    post("VIS", 4, {{"BOTH", 3, 9}}, "01/01", "01/02");
    wanted.first = By::article;
    wanted.with_stock = true;
    wanted.types.checked.fill(true);
    print();
    // The loads cost 20 + 30 for 20 pieces, so 2,50 each; sold at 4 that is a margin of 60%, and
    // the 12 pieces left are worth 30.
    EXPECT_TRUE(
        has({"BOTH", "20,00", "2,50", "50,00", "8,00", "4,00", "32,00", "60,00", "12,00", "30,00", "18,00"}));
    EXPECT_TRUE(has({"SOLD", "2,00", "7,00", "14,00", "999,00", "-2,00"}));
    // The margin is the plain mean of 60 and 999, the figure for goods without a cost. The 2
    // pieces of SOLD below zero lower the quantity to 15 but not the value.
    EXPECT_TRUE(has({"Totale selezionato", "25,00", "2,80", "70,00", "10,00", "4,60", "46,00", "529,50",
        "15,00", "50,00"}));  // 30 of BOTH and 20 of KEPT
    EXPECT_TRUE(has({"Totale generale", "15,00", "50,00"}));

    wanted.first = By::party;  // has no stock, and no quantities
    print();
    EXPECT_TRUE(has({"Senza nominativo", "143,00", "100,00"}));
    EXPECT_FALSE(has({"Quantità"}));
}

TEST_F(MovementStatistics, a_ranking_has_the_best_48_and_their_sum)
{
    std::vector<Line> lines;
    for (int n = 10; n < 60; ++n) {
        add_article("A" + std::to_string(n));
        // The three lowest articles all come to 12, so the cut after 48 falls between equal ones.
        lines.push_back({"A" + std::to_string(n), 1, std::max(n, 12)});
    }
    post("VEN", 1, lines);
    wanted.first = By::article;
    wanted.ranks = true;
    print();
    EXPECT_LT(printed->text().find("A59"), printed->text().find("A58"));
    EXPECT_TRUE(has({"A10", "12,00"}));  // the first of three equal ones
    EXPECT_FALSE(has({"A11"}));
    // The two left out have 12 each: 1.728 - 24 = 1.704.
    EXPECT_TRUE(has({"Totale selezionato", "48,00", "1.704,00"}));
    EXPECT_TRUE(has({"Totale generale", "50,00", "1.728,00"}));
}

TEST_F(MovementStatistics, two_levels_have_a_line_for_each_group_or_each_row)
{
    add(new_article("TAZ").set(DBMG::category, "AT01"));
    // The later day is posted first, so that the order by date differs from that of the movement
    // numbers.
    for (const int on : {9, 3}) {
        StockMovement sale = movement("VEN", on, {{"TAZ", on, 10}});
        sale.head.set(DBMV::note_number, "N" + std::to_string(on));
        sale.rows[0].set(DBRM::category, "AT01");
        written(sale);
    }
    wanted.first = By::category_group;
    wanted.second = By::article + 1;
    wanted.codes = {"AT99", "AT99"};  // only a key's length counts
    print();
    EXPECT_TRUE(has({"TAZ", "12,00", "120,00"}));
    EXPECT_TRUE(has({"Totale", "120,00", "100,00"}));

    wanted.details = true;
    print();
    EXPECT_TRUE(has({"Mov. 2 · DdT N3", "3,00", "30,00"}));
    EXPECT_LT(printed->text().find("N3"), printed->text().find("N9"));
}

TEST_F(MovementStatistics, filters_by_warehouse_and_by_article)
{
    add_article("MAC", "AT");
    add_article("ZUC");
    post("VEN", 1, {{"MAC", 1, 100}, {"ZUC", 1, 5}});
    post("VEN", 2, {{"MAC", 1, 20}}, "02/01", "01/01");
    post("TRAS", 3, {{"MAC", 1, 3}, {"ZUC", 1, 1}}, "01/01", "02/01");
    wanted.first = By::article;
    wanted.types.checked.fill(true);
    wanted.warehouses = STMG::Warehouses::one;
    wanted.warehouse = "02";
    wanted.category = "AT";
    print();
    // The warehouse counts for both totals and the category only for the selected one: 20 + 3 of
    // MAC, and 1 more of ZUC.
    EXPECT_TRUE(has({"Totale selezionato", "23,00"}));
    EXPECT_TRUE(has({"Totale generale", "24,00"}));

    wanted.goods = STMG::Goods::of_others;
    print();
    EXPECT_TRUE(has({"Nessuna riga corrisponde alla selezione."}));
}

TEST_F(MovementStatistics, a_band_takes_whatever_fields_it_has_of_the_groups_card)
{
    add(new_article("A").set(DBMG::barcode, "8001234567897"));
    Kt2DataItem items[] = {{DBMG::barcode.id, item_type::text, DBMG::barcode.length, 0}};
    std::vector<std::byte> values(DBMG::barcode.length);
    EXPECT_EQ(grouping::article.describe("A", {items, values}), "A");
    EXPECT_EQ(stored::text(values), "8001234567897");
    // The buffer still has the barcode of A, so an unknown code has to blank the fields as well.
    grouping::article.describe("GONE", {items, values});
    EXPECT_EQ(stored::text(values), "");
}

}
