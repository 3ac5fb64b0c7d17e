/*
 * Checks the chain of prices of an article, from catalogue through purchase and sale to the price
 * with VAT, and the prices of a kit. The tests change a field of ArticlePrices, run
 * calc_all_prices from a given point and look at what followed. by_rule tells a sale price that
 * was worked out from one that was typed. The fixture resets the company settings around each
 * test.
 */
#include "rules/article_prices.h"

#include "common/stock.h"
#include "rules/discount.h"
#include "rules/kit_prices.h"
#include "rules/row_values.h"
#include "tests/rules/company.h"

using namespace rules;

using ArticlePricing = Company;

static LireEuro euro(const Dec& amount)
{
    return in_both(amount, Currency::euro);
}

TEST_F(ArticlePricing, each_price_follows_from_the_one_before)
{
    const struct {
        const char *catalogue, *supplier_discount, *typed_purchase, *markup;
        bool on_cost;
        // A markup of 32 makes 37,40 / 0,68 = 55 on the price and 37,40 times 1,32 = 49,368 on the
        // cost. 80 plus 20,1% is 96,08, which goes up to the next step, 96,50.
        const char *step, *purchase, *sale;
    } cases[] = {
        {"100", "10+5", "0", "", false, "0", "85,5", "100"},
        {"0", "10", "37,40", "32", false, "0", "37,40", "55"},
        {"0", "", "37,40", "32", true, "0", "37,40", "49,368"},
        {"0", "", "80", "20,1", true, "0,50", "80", "96,50"},
        {"0", "", "80", "", false, "0", "80", "190"},  // the price that was typed stays
    };
    for (const auto& c : cases) {
        const Dec step = Dec::typed(c.step);
        xx_do_local_set({.markup_on_cost = c.on_cost, .sale_prices_to_step = true, .price_step = {0, step}});
        // The sale price starts at 190 in each case, so one that nothing replaces can be seen.
        ArticlePrices prices {euro(Dec::typed(c.catalogue)), c.supplier_discount,
            euro(Dec::typed(c.typed_purchase)), c.markup, euro(190), 22, {}, "50", {}, euro(190)};
        ASSERT_TRUE(calc_all_prices(prices, PricesFrom::purchase).ok());
        EXPECT_EQ(prices.purchase.euro, Dec::typed(c.purchase));
        EXPECT_EQ(prices.sale.euro, Dec::typed(c.sale));
        EXPECT_EQ(prices.net.euro + prices.net.euro, prices.sale.euro);
    }
}

// Whoever types 18,00 by hand has another half in lire than the mark-up.
TEST_F(ArticlePricing, the_sale_price_follows_unless_another_was_typed)
{
    xx_do_local_set({.markup_on_cost = true});
    const struct {
        const char *sale, *becomes;
    } cases[] = {{"0", "18,20"}, {"18", "18,20"}, {"20", "20"}};
    for (const auto& c : cases) {
        ArticlePrices prices {{}, "", euro(9), "100", euro(Dec::typed(c.sale)), 22, {}, "", {}, {}};
        // This must come before the purchase price changes. The rule gives 18 for 9, so a sale
        // price of 18 counts as worked out and follows to 18,20, while 20 stays.
        prices.by_rule = sale_price_by_rule(prices);
        prices.purchase = euro("9,10"_d);
        ASSERT_TRUE(calc_all_prices(prices, PricesFrom::sale).ok());
        EXPECT_EQ(prices.sale.euro, Dec::typed(c.becomes)) << c.sale;
    }
}

TEST_F(ArticlePricing, the_sale_price_follows_also_once_the_company_rounds_it)
{
    xx_do_local_set({.markup_on_cost = true, .sale_prices_to_step = true, .price_step = {0, "0,50"_d}});
    // 18,20 is 9,10 doubled without a step. The rule now gives 18,50, but the old price must still
    // count as worked out: it follows to 20,20 and then up to 20,50.
    ArticlePrices prices {{}, "", euro("9,10"_d), "100", euro("18,20"_d), 22, {}, "", {}, {}};
    prices.by_rule = sale_price_by_rule(prices);
    prices.purchase = euro("10,10"_d);
    ASSERT_TRUE(calc_all_prices(prices, PricesFrom::sale).ok());
    EXPECT_EQ(prices.sale.euro, "20,50"_d);
}

// With two decimals it was made while the company had cents; with four somebody has typed it since.
TEST_F(ArticlePricing, the_sale_price_follows_also_once_the_company_has_more_decimals)
{
    xx_do_local_set({.euro_price_decimals = 4, .markup_on_cost = true});
    const struct {
        Dec sale, becomes;
    } cases[] = {{"13,77"_d, "14,63"_d}, {"13,77"_d.at(4), "13,77"_d}};
    for (const auto& c : cases) {
        // 10,35 plus 33% is 13,7655 with four decimals and 13,77 with two. The first sale price is
        // compared with its own two decimals, so it follows to 11 times 1,33 = 14,63.
        ArticlePrices prices {{}, "", euro("10,35"_d), "33", euro(c.sale), 22, {}, "", {}, {}};
        prices.by_rule = sale_price_by_rule(prices);
        prices.purchase = euro(11);
        ASSERT_TRUE(calc_all_prices(prices, PricesFrom::sale).ok());
        EXPECT_EQ(prices.sale.euro, c.becomes) << c.sale.decimals();
    }
}

// 8,20 and its VAT are 10,00.
TEST_F(ArticlePricing, a_price_typed_with_vat_stays_with_the_sale_price)
{
    for (const int decimals : {2, 4}) {  // also once the company has more of them
        xx_do_local_set({.euro_price_decimals = decimals});
        // 10,01 without 22% is 8,2049, which also rounds to 8,20, so the typed price still fits
        // and is kept. At 10% it no longer fits, and 8,20 plus VAT gives 9,02.
        ArticlePrices prices {{}, "", euro(9), "", euro("8,20"_d), 22, euro("10,01"_d), "", {}, {}};
        ASSERT_TRUE(calc_all_prices(prices, PricesFrom::sale).ok());
        EXPECT_EQ(prices.with_vat.euro, "10,01"_d) << decimals;
        prices.vat_rate = 10;
        ASSERT_TRUE(calc_all_prices(prices, PricesFrom::sale).ok());
        EXPECT_EQ(prices.with_vat.euro, "9,02"_d) << decimals;
    }
}

TEST_F(ArticlePricing, a_margin_that_eats_the_price_is_refused)
{
    for (const char* markup : {"100", "=12"}) {
        // A margin of 100% of the price would divide the cost by zero. A refusal must leave the
        // sale price at 15.
        ArticlePrices prices {{}, "", euro(10), markup, euro(15), 22, {}, "", {}, {}};
        EXPECT_EQ(calc_all_prices(prices, PricesFrom::sale), refusal::margin_too_large) << markup;
        EXPECT_EQ(prices.sale.euro, 15);
    }
}

TEST_F(ArticlePricing, vat_comes_out_and_size_scales)
{
    EXPECT_EQ(price_without_vat(euro(122), 22).euro, 100);
    // The third measure drops out when the second size has none, so 7 is ignored and 30 times 1 /
    // 2 is 15. With three measures it is 30 times 3 / 12 = 7,50.
    EXPECT_EQ(price_by_size({1, 1, 7}, {2, 1, 0}, euro(30))->euro, 15);
    EXPECT_EQ(price_by_size({1, 1, 3}, {2, 1, 6}, euro(30))->euro, "7,50"_d);
    EXPECT_FALSE(price_by_size({1, 1, 0}, {0, 1, 0}, euro(30)));
    EXPECT_FALSE(price_by_size({1, 0, 0}, {2, 1, 0}, euro(30))) << "it would cost nothing";
    EXPECT_FALSE(price_by_size({1, 1, 0}, {2, 1, 0}, {}));
}

TEST_F(ArticlePricing, a_kit_is_brought_to_its_total)
{
    const struct {
        // The kit is worth 30 + 2 times 10 = 50, so a total of 100 doubles each price. A negative
        // total is shared evenly instead: 40 for each component, which is 20 apiece for the
        // second.
        const char *total, *variation, *first, *second;
    } cases[] = {
        {"100", "", "60", "20"}, {"-80", "", "40", "20"}, {"0", "10", "33", "11"}, {"0", "=5", "35", "15"}};
    for (const auto& c : cases) {
        Component kit[] = {{1, euro(30), ""}, {2, euro(10), ""}};
        if (*c.variation)
            ASSERT_TRUE(vary_kit(kit, c.variation, Currency::euro).ok());
        else
            reprice_kit(kit, euro(Dec::typed(c.total)));
        EXPECT_EQ(kit[0].price.euro, Dec::typed(c.first));
        EXPECT_EQ(kit[1].price.euro, Dec::typed(c.second));
    }
}

TEST_F(ArticlePricing, the_last_cent_of_a_kit_goes_to_a_component_that_can_take_it)
{
    // Three pieces can't share one cent, so the single piece takes it.
    Component kit[] = {{3, euro(10), ""}, {1, euro(10), ""}};
    reprice_kit(kit, euro("40,01"_d));
    EXPECT_EQ(kit[0].price.euro, 10);
    EXPECT_EQ(kit[1].price.euro, "10,01"_d);

    // Without prices there is no proportion to keep: the first component takes the whole 50, at 25
    // apiece.
    Component unpriced[] = {{2, {}, ""}, {1, {}, ""}};
    reprice_kit(unpriced, euro(50));
    EXPECT_EQ(unpriced[0].price.euro, 25);
    EXPECT_EQ(kit_calctot(unpriced).euro, 50);
}
