/*
 * Values a stock by the first-in and by the last-in rule from its loads, unloads and returns. Each
 * test feeds a StockLayers in the order of the moves, which matters, and compares fifo() and
 * lifo(). A history can be cut: rest() hands what is left to begin() of another object, which has
 * to go on to the same values.
 */
#include "rules/stock_layers.h"

#include "rules/row_values.h"

#include <gtest/gtest.h>

using namespace rules;

static LireEuro cost(int euro)
{
    return {0, euro};
}

TEST(StockLayers, years_are_valued_like_rows)
{
    StockLayers years;
    // Loaded in the year, stock at its end, cost. Of the 60 that the second year leaves, lifo has
    // 40 at 2 and 20 at 3, and fifo has 50 at 3 and 10 at 2.
    years.add({100, 40, cost(2)});
    years.add({50, 60, cost(3)});
    EXPECT_EQ(years.lifo().euro, 140);
    EXPECT_EQ(years.fifo().euro, 170);
    years.add({10, 30, cost(4)});
    EXPECT_EQ(years.lifo().euro, 60);
    EXPECT_EQ(years.fifo().euro, 100);
}

TEST(StockLayers, a_negative_stock_is_worth_nothing_and_what_fills_the_hole_neither)
{
    StockLayers layers;
    layers.load(3, cost(1));
    layers.unload(8);
    EXPECT_EQ(layers.fifo().euro, 0);
    EXPECT_EQ(layers.lifo().euro, 0);
    // Five of the ten fill the hole that 3 - 8 has left; the other five are worth 2 each.
    layers.load(10, cost(2));
    EXPECT_EQ(layers.fifo().euro, 10);
    EXPECT_EQ(layers.lifo().euro, 10);
}

TEST(StockLayers, goods_that_come_back_are_those_that_had_left)
{
    StockLayers layers;
    layers.load(6, cost(10));
    layers.load(6, cost(30));
    layers.unload(6);
    layers.take_back(4);
    // An unload below zero is a return like take_back. With the four before it, all six are back
    // at the costs at which each rule had let them go.
    layers.unload(-2);
    EXPECT_EQ(layers.fifo().euro, 240);
    EXPECT_EQ(layers.lifo().euro, 240);
    // Nothing that left is still out, so the piece gets the cost of what would leave next: 10, the
    // oldest, for fifo and 30, the newest, for lifo.
    layers.take_back(1);  // sold before this history began
    EXPECT_EQ(layers.fifo().euro, 250);
    EXPECT_EQ(layers.lifo().euro, 270);
}

TEST(StockLayers, a_load_below_zero_takes_goods_of_its_own_cost_back)
{
    // What goes back is looked for at its own cost first: -15 at 9 takes the ten at 9, then five
    // at 20. If no load has that cost, 24 at 5 come from the 60 at 4, even when 3 at 20 came
    // later. 15 that fit into neither load take the newest first, ten at 20 and five at 9, and
    // leave 45.
    const struct {
        std::vector<std::pair<int, int>> loads;  // at these costs
        int sold;
        int fifo;
        int lifo;
    } cases[] = {
        {{{10, 100}, {-5, 0}}, 0, 500, 500},  // nobody has said what they cost
        {{{120, 9}, {30, 20}, {-12, 9}}, 114, 480, 216},
        {{{120, 9}, {30, 20}, {-30, 20}}, 0, 1080, 1080},  // a load that was a mistake
        {{{10, 9}, {10, 20}, {-15, 9}}, 0, 100, 100},
        {{{10, 9}, {-12, 9}, {5, 7}}, 0, 21, 21},
        // Their load has another price by now.
        {{{18, 9}, {60, 4}, {-24, 5}}, 0, 306, 306},
        {{{60, 4}, {3, 20}, {-24, 5}}, 0, 204, 204},
        {{{10, 9}, {10, 20}, {-15, 5}}, 0, 45, 45},
        {{{18, 9}, {60, 4}, {-24, 5}, {5, 7}}, 20, 171, 246},
    };
    for (const auto& c : cases) {
        StockLayers layers;
        for (const auto& [quantity, at] : c.loads)
            layers.load(quantity, cost(at));
        layers.unload(c.sold);
        EXPECT_EQ(layers.fifo().euro, c.fifo) << &c - cases;
        EXPECT_EQ(layers.lifo().euro, c.lifo) << &c - cases;
    }
}

TEST(StockLayers, what_no_load_has_at_its_cost_goes_back_to_its_own_supplier_first)
{
    const struct {
        const char* to;
        int quantity;
        int worth;
    } cases[] = {{"A", 4, 148}, {"A", 12, 90}, {"B", 4, 160}, {"", 4, 160}, {"C", 4, 160}};
    // Going back to A, 4 take 32 from 180. Twelve take the ten of A and two of B, which leaves 18
    // at 5. Without a known supplier the later load gives them.
    for (const auto& c : cases) {
        StockLayers whole;
        whole.load(10, cost(8), "A");
        whole.load(20, cost(5), "B");
        StockLayers going_on;
        // The rest has to be taken before the loop loads anything more, and must still say whose
        // goods they are.
        going_on.begin(whole.rest());
        for (StockLayers* layers : {&whole, &going_on}) {
            layers->load(-c.quantity, cost(9), c.to);
            EXPECT_EQ(layers->fifo().euro, c.worth) << c.to << c.quantity;
            EXPECT_EQ(layers->lifo().euro, c.worth) << c.to << c.quantity;
        }
    }
}

// Loads as rows count them: so many of a unit that holds some pieces, at the price of that unit.
TEST(StockLayers, goods_go_back_at_their_own_cost_in_any_unit)
{
    struct Load {
        int quantity;
        int pieces;
        int cents;
    };
    const struct {
        std::vector<Load> loads;
        int cents;  // that the rest is worth
    } cases[] = {
        {{{24, 1, 700}, {4, 12, 4500}, {-1, 12, 4500}}, 30300},
        {{{24, 1, 700}, {4, 12, 11400}, {-1, 12, 11400}}, 51000},
        {{{24, 1, 700}, {4, 12, 2700}, {-1, 12, 2700}}, 24900},
        {{{24, 1, 700}, {4, 12, 9990}, {-1, 12, 9990}}, 46770},
        {{{24, 1, 700}, {4, 12, 10000}, {-1, 12, 10000}}, 46800},
        {{{24, 1, 700}, {4, 12, 8460}, {-1, 12, 8460}}, 42180},
        {{{10, 12, 10800}, {3, 12, 24000}, {-36, 1, 2000}}, 108000},
        {{{10, 12, 10800}, {1, 12, 10000}, {-12, 1, 833}}, 108000},  // typed by the piece
        {{{10, 1, 834}, {10, 1, 833}, {-10, 1, 834}}, 8330},         // a cent is a difference
        {{{1000, 1, 1}, {5, 1, 1000}, {-1000, 1, 1}}, 5000},
    };
    const Units boxes {"PZ", "CF", 12};
    for (const Currency currency : {Currency::euro, Currency::lire}) {
        Settings company;
        company.this_year.currency = currency;
        company.euro_price_decimals = 2;
        company.lire_price_decimals = currency == Currency::euro ? 2 : 0;
        const UsedSettings used(company);
        for (const auto& c : cases) {
            StockLayers layers;
            for (const Load& load : c.loads) {
                // The same figures serve as cents and as whole lire, which have no decimals.
                const Dec price = currency == Currency::euro ? Dec(load.cents, 2) : Dec(load.cents);
                const FiscalValues counted = fiscal_values(load.pieces == 1 ? "PZ" : "CF",
                    RowQuantity(load.quantity), in_both(price, currency), boxes);
                layers.load(counted.quantity, counted.unit_value);
            }
            const Dec worth = currency == Currency::euro ? Dec(c.cents, 2) : Dec(c.cents);
            EXPECT_EQ(in_account_currency(layers.fifo()), worth) << &c - cases;
            EXPECT_EQ(in_account_currency(layers.lifo()), worth) << &c - cases;
        }
    }
}

TEST(StockLayers, what_a_history_leaves_goes_on_as_if_it_were_all_there)
{
    // Loads at these costs, what goes back at them, and unloads, which have none; the history is cut at every
    // place.
    static constexpr std::pair<int, int> moves[]
        = {{6, 10}, {7, 30}, {-9, 0}, {5, 20}, {6, 40}, {-2, 10}, {-3, 20}, {-3, 0}, {8, 7}, {-12, 0}};
    // A cost of 0 marks an unload, whose quantity is written below zero and turned round here.
    const auto move = [](StockLayers& layers, std::pair<int, int> by) {
        by.second != 0 ? layers.load(by.first, cost(by.second)) : layers.unload(-by.first);
    };
    for (std::size_t cut = 1; cut < std::size(moves); ++cut) {
        StockLayers whole;
        StockLayers going_on;
        for (std::size_t i = 0; i < std::size(moves); ++i) {
            move(whole, moves[i]);
            if (i >= cut)
                move(going_on, moves[i]);
            else if (i + 1 == cut)
                going_on.begin(whole.rest());
        }
        EXPECT_EQ(going_on.last().stock, whole.last().stock) << cut;
        EXPECT_EQ(going_on.fifo().euro, whole.fifo().euro) << cut;
        EXPECT_EQ(going_on.lifo().euro, whole.lifo().euro) << cut;
    }
}

TEST(StockLayers, parts_of_a_cent_do_not_add_up)
{
    StockLayers layers;
    layers.load(10, {0, Dec(333, 3)});
    // Half of it is 1,665. Rounded once on leaving and once on coming back, the two halves would
    // make 3,34.
    layers.unload(5);
    layers.take_back(5);
    EXPECT_EQ(layers.lifo().euro, Dec(333, 2));
}
