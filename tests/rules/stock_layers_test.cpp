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

TEST(StockLayers, a_negative_stock_is_worth_nothing_and_lifo_counts_the_next_load_whole)
{
    StockLayers layers;
    layers.load(3, cost(1));
    layers.unload(8);
    EXPECT_EQ(layers.fifo().euro, 0);
    EXPECT_EQ(layers.lifo().euro, 0);
    layers.load(10, cost(2));
    EXPECT_EQ(layers.fifo().euro, 10);
    EXPECT_EQ(layers.lifo().euro, 20);
}
