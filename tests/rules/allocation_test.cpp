/*
 * Checks how scarce stock is shared among order rows, and what is forecast from past periods. The
 * claims need not come sorted: the shares are returned in the order of the claims, though the
 * earliest day is served first.
 */
#include "rules/allocation.h"
#include "rules/purchase_need.h"
#include "rules/settings.h"

#include <gtest/gtest.h>

using namespace rules;

TEST(Allocation, serves_the_earliest_delivery_and_never_cuts_an_order_that_must_go_whole)
{
    const Dec stocks[] = {7, 2};
    const Claim a {1, 0, 10, 5};
    const Claim b {2, 0, 11, 5};
    // Order 2 must go whole here: once a has taken 5 of the 7, the 2 left are too few and it gets
    // 0.
    const Claim b_whole {2, 0, 11, 5, true};
    const Claim c {3, 1, 12, 2};
    const Claim d {4, 0, 13, 2};
    const struct {
        const char* name;
        std::vector<Claim> claims;
        // With boxes, {3, 6} is 3 boxes with 6 pieces, which leaves 1 of the 7 for d. A claim for
        // 4 boxes is cut to 3, as the seventh piece fills no box.
        std::vector<Dec> shares;
    } cases[] = {
        {"each deposit by itself", {b, a, c}, {2, 5, 2}},
        {"whole or nothing", {a, b_whole, c}, {5, 0, 2}},
        {"its share goes to the next", {a, b_whole, d}, {5, 0, 2}},
        {"its other rows wait too", {a, {2, 1, 9, 2, true}, b_whole, c}, {5, 0, 0, 2}},
        {"one that can never go takes nothing from another",
            {{1, 0, 9, 5, true}, {1, 1, 20, 3, true}, b_whole}, {0, 0, 5}},
        {"boxes of two", {{1, 0, 10, 3, false, {3, 6}}, d}, {3, 1}},
        {"and no half of one", {{1, 0, 10, 4, false, {4, 8}}, d}, {3, 1}},
    };
    for (const auto& test : cases) {
        std::vector<Dec> shares;
        for (const RowQuantity& share : allocate(test.claims, stocks))
            shares.push_back(share.typed());
        EXPECT_TRUE(shares == test.shares) << test.name;
    }
}

TEST(PurchaseNeed, the_forecast_keeps_the_decimals_of_quantities_at_each_step)
{
    const PastPeriod periods[] = {{50, 30, 60}, {20, 31, 40}};
    // 50 / 30 times 45 times 60% is 45, and 20 / 31 times 45 times 40% is 11,61. Comparing the
    // text checks the number of decimals too.
    EXPECT_EQ(forecast(periods, 45).text(), Dec(5661, 2).text());
    Settings whole_pieces;
    whole_pieces.quantity_decimals = 0;
    const UsedSettings used(whole_pieces);
    EXPECT_EQ(forecast(periods, 45).text(), "57");
}
