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

TEST(StockLayers, an_earlier_history_goes_on_at_what_it_was_worth)
{
    StockLayers layers;
    layers.begin(7, {0, Dec(33333, 2)}, {0, 200});
    EXPECT_EQ(layers.fifo().euro, Dec(33333, 2));
    EXPECT_EQ(layers.lifo().euro, 200);
    layers.load(1, cost(50));
    layers.unload(1);
    EXPECT_EQ(layers.fifo().euro, Dec(33571, 2));
    EXPECT_EQ(layers.lifo().euro, 200);
}
