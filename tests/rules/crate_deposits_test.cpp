#include "rules/crate_deposits.h"

#include <gtest/gtest.h>

using rules::Dec;

TEST(CrateDeposits, follow_the_goods_that_leave)
{
    struct Goods {
        int open;
        int leaving;
    };
    const struct {
        std::vector<Goods> goods;
        int deposit;
        int charged;
    } cases[] = {
        {{{10, 6}}, 10, 6},
        {{{10, 0}}, 10, 0},
        {{{10, 10}}, 12, 12},         // two more crates than goods
        {{{8, 8}, {10, 6}}, 10, 6},   // the wine has none
        {{{8, 8}, {10, 6}}, 18, 14},  // both have the same
        {{{240, 144}}, 10, 6},        // bottles
        {{{240, 150}}, 10, 7},        // and some in a crate that isn't full
        {{}, 10, 10},
    };
    for (const auto& c : cases) {
        rules::GoodsInCrates goods;
        for (const auto& [open, leaving] : c.goods)
            goods.add(open, leaving);
        EXPECT_EQ(goods.charged(c.deposit), Dec(c.charged)) << &c - cases;
    }
}

TEST(CrateDeposits, goods_below_a_deposit_have_another_one)
{
    rules::GoodsInCrates goods;
    goods.add(10, 6);
    EXPECT_EQ(goods.charged(10), Dec(6)) << "crates";
    EXPECT_EQ(goods.charged(240), Dec(144)) << "and their bottles";
    goods.add(5, 5);
    EXPECT_EQ(goods.charged(6), Dec(6));
}
