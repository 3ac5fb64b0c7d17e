#include "rules/stock_layers.h"

#include <gtest/gtest.h>

using namespace rules;

static LireEuro cost(int euro)
{
    return {0, euro};
}

TEST(StockLayers, years_are_valued_like_rows)
{
    StockLayers years;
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
    layers.unload(-2);
    EXPECT_EQ(layers.fifo().euro, 240);
    EXPECT_EQ(layers.lifo().euro, 240);
    layers.take_back(1);  // sold before this history began
    EXPECT_EQ(layers.fifo().euro, 250);
    EXPECT_EQ(layers.lifo().euro, 270);
}

TEST(StockLayers, a_load_below_zero_takes_goods_of_its_own_cost_back)
{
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

TEST(StockLayers, what_a_history_leaves_goes_on_as_if_it_were_all_there)
{
    // Loads at these costs, and unloads, which have none; the history is cut at every place.
    static constexpr std::pair<int, int> moves[]
        = {{6, 10}, {7, 30}, {-9, 0}, {5, 20}, {-3, 0}, {8, 7}, {-12, 0}};
    const auto move = [](StockLayers& layers, std::pair<int, int> by) {
        by.first > 0 ? layers.load(by.first, cost(by.second)) : layers.unload(-by.first);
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
    layers.unload(5);
    layers.take_back(5);
    EXPECT_EQ(layers.lifo().euro, Dec(333, 2));
}
