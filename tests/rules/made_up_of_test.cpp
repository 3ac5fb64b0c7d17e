/*
 * Checks how a sum paid is traced back to the amounts it was made up of. The first function looks
 * for amounts that give the sum exactly and otherwise fills them in order; the second takes only
 * whole amounts and lets the rest be costs.
 */
#include "rules/made_up_of.h"

#include <gtest/gtest.h>

#include <algorithm>

using rules::Dec;

TEST(MadeUpOf, takes_what_gives_the_sum_to_the_cent_before_what_comes_first)
{
    const struct {
        std::vector<Dec> amounts;
        // How many of the first amounts are the likely ones, tried before the others: with 2, the
        // 700 is taken alone, since 300 + 400 would need the third.
        std::size_t likely;
        Dec sum;
        std::vector<Dec> expected;
    } cases[] = {
        {{300, 400, 520}, 3, 920, {0, 400, 520}},
        {{300, 300, 300}, 3, 600, {300, 300, 0}},
        {{300, 300, 300}, 1, 600, {300, 300, 0}},
        {{300, 400, 700}, 3, 700, {300, 400, 0}},
        {{700, 300, 400}, 1, 700, {700, 0, 0}},
        {{300, 700, 400}, 2, 700, {0, 700, 0}},
        {{300, 400, 520}, 3, 350, {300, 50, 0}},
        {{300, 400, 520}, 3, 2000, {300, 400, 520}},
        {{300, 400}, 2, 0, {0, 0}},
        {{300, 400}, 2, -5, {0, 0}},
    };
    std::vector<Dec> bills_and_costs(24, 8);
    std::fill_n(bills_and_costs.begin(), 12, Dec(610));
    // 1854 can be made only of three times 610 and three times 8, so the counts are certain
    // whichever entries are chosen.
    const auto taken = rules::made_up_of(bills_and_costs, 24, 3 * 618);
    EXPECT_EQ(std::ranges::count(taken, Dec(610)), 3);
    EXPECT_EQ(std::ranges::count(taken, Dec(8)), 3) << "however many there are";
    for (const auto& c : cases)
        EXPECT_EQ(rules::made_up_of(c.amounts, c.likely, c.sum), c.expected) << &c - cases;
}

TEST(MadeUpOf, has_them_whole_where_the_rest_is_costs)
{
    const struct {
        std::vector<Dec> amounts;
        // Here too the likely ones win: 309 takes the 300, although 301 would leave less over. A
        // sum of 350 takes the 300 and never 50 of the next.
        std::size_t likely;
        Dec sum;
        std::vector<Dec> expected;
    } cases[] = {
        {{300, 400, 520}, 2, 520, {0, 0, 520}},
        {{300, 301, 301}, 1, 309, {300, 0, 0}},
        {{300, 400, 520}, 3, 825, {300, 0, 520}},
        {{300, 400, 520}, 3, 299, {0, 0, 0}},
        {{300, 400, 520}, 0, 525, {0, 0, 0}},
        {{300, 400, 520}, 1, 528, {0, 0, 520}},
        {{300, 400, 520}, 1, 350, {300, 0, 0}},
        {{40, 41, 41}, 1, 48, {40, 0, 0}},
        {{400, 401, 401}, 1, 809, {400, 401, 0}},
    };
    for (const auto& c : cases)
        EXPECT_EQ(rules::made_up_with_costs(c.amounts, c.likely, c.sum), c.expected) << &c - cases;
}
