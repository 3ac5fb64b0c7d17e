/*
 * Converts prices, fixed discounts and quantities between the two units of an article and checks
 * that the amount of a row stays the same. Units names the first unit, the second and how many of
 * the first make one of the second. The number of price decimals in the settings decides how a
 * converted price is rounded, so the tests run it with several values.
 */
#include "rules/row_values.h"

#include "tests/rules/company.h"

using namespace rules;

namespace {

class UnitPrices : public Company {
protected:
    // Runs before each test, so that decimals which one test has changed don't reach the next.
    void SetUp() override { keep_decimals(2); }
    static void keep_decimals(int decimals)
    {
        Settings company;
        company.euro_price_decimals = decimals;
        xx_do_local_set(company);
    }
};

Dec price_in(std::string_view unit, const Dec& price, const Units& article)
{
    // The price belongs to the other unit of the article, whichever of the two is asked for.
    const std::string_view from = unit == article.first ? article.second : article.first;
    return terms_in_unit({{{}, price}}, from, unit, article).price.euro;
}

}

TEST_F(UnitPrices, are_worth_the_same_in_the_other_unit)
{
    const struct {
        Units article;
        Dec of_first, of_second;
    } cases[] = {
        {{"PZ", "CF", 12}, "1,5"_d, 18},
        {{"PZ", "CF", 12}, "0,83333"_d, 10},
        {{"PZ", "CF", 100}, "0,045"_d, "4,5"_d},
        {{"PZ", "CF", 144}, "0,031736"_d, "4,57"_d},
        {{"KG", "GR", "0,001"_d}, "12,99"_d, "0,01299"_d},
        {{"KG", "PK", "0,375"_d}, 8, 3},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(price_in(c.article.first, c.of_second, c.article), c.of_first) << c.of_second.text();
        EXPECT_EQ(price_in(c.article.second, c.of_first, c.article), c.of_second) << c.of_first.text();
    }
    // 7,99 × 0,375 is 2,99625 and becomes 3,00. But 0,0245 × 12 is 0,294 and keeps its third
    // decimal, as its price had more than two.
    EXPECT_EQ(price_in("PK", "7,99"_d, {"KG", "PK", "0,375"_d}), 3) << "a packet's price is in cents";
    EXPECT_EQ(price_in("CF", "0,0245"_d, {"PZ", "CF", 12}), "0,294"_d) << "a price with more decimals";
    EXPECT_EQ(price_in("CF", "0,833"_d, {"PZ", "CF", 12}), 10) << "whose total was typed";
    keep_decimals(4);
    EXPECT_EQ(price_in("PZ", 10, {"PZ", "CF", 12}), "0,833333"_d);
    EXPECT_EQ(price_in("CF", "0,833333"_d, {"PZ", "CF", 12}), 10);
}

TEST_F(UnitPrices, of_boxes_give_the_same_amount_for_many_pieces)
{
    for (const int pieces : {4, 6, 8, 12, 24, 100}) {
        for (const Dec& box : {"9,99"_d, "10"_d, "12,9"_d, "34,7"_d}) {
            // The piece needs its further decimals here: at 0,83 for a twelfth of 10, the 1200
            // pieces of 100 boxes would come to 996 instead of 1000.
            const LireEuro piece {{}, price_in("PZ", box, {"PZ", "CF", pieces})};
            for (const int boxes : {2, 15, 100})
                EXPECT_EQ(row_amounts({boxes * pieces, piece, {}, {}}).net.euro, box.times(boxes, 2))
                    << boxes << " of " << pieces << " at " << box.text();
        }
    }
}

TEST_F(UnitPrices, of_bottles_give_back_what_their_crate_costs)
{
    for (const int decimals : {2, 4, 5, 6}) {
        keep_decimals(decimals);
        for (const int bottles : {6, 12, 15, 24})
            for (const Dec& crate : {"5,90"_d, "18,70"_d, "27,20"_d}) {
                const Units article {"BT", "CS", bottles};
                EXPECT_EQ(price_in("CS", price_in("BT", crate, article), article), crate)
                    << decimals << " decimals, " << bottles << " bottles at " << crate.text();
            }
    }
}

// A discount has no more than cents.
TEST_F(UnitPrices, less_their_fixed_discount_are_worth_the_same_by_the_piece)
{
    const struct {
        int pieces;
        Dec price;
        const char* discount;
        Dec net;
    } cases[] = {{100, "4,5"_d, "=0,50", 4}, {12, 10, "=1", 9}, {8, 100, "=4", 96}, {12, 18, "=1", 17}};
    for (const auto& c : cases) {
        // 18 less 1 for a box of 12 must leave 17. A discount of 0,08 a piece would take off just
        // 0,96, so price and discount have to be converted together.
        const UnitTerms piece
            = terms_in_unit({{{}, c.price}, c.discount}, "CF", "PZ", {"PZ", "CF", c.pieces});
        EXPECT_EQ(row_amounts({c.pieces, piece.price, piece.discount, {}}).net.euro, c.net) << c.discount;
    }
}

// A carton of tiles holds 1,215 square metres, where quantities have two decimals.
TEST_F(UnitPrices, belong_to_as_many_boxes_as_the_pieces_fill)
{
    // 97,2 / 1,215 is 80 cartons. Pieces that are asked for in pieces stay 60.
    EXPECT_EQ(quantity_in("SC", "97,2"_d, {"MQ", "SC", "1,215"_d}).typed(), Dec(80));
    EXPECT_EQ(quantity_in("GR", 5, {"KG", "GR", "0,001"_d}).typed(), Dec(5'000));
    EXPECT_EQ(quantity_in("PZ", 60, {"PZ", "CF", 12}).typed(), Dec(60));
}
