/*
 * Checks how the prices of a list follow what the list is made of, and how a typed price stands
 * against that rule. A test stores lists with their rules, gives article A its prices, and reads
 * back either what a list has stored or the price in force on a given day. The order of storing
 * matters: an article stored after a list gets its price there, one stored before it doesn't.
 */
#include "norvo/trade/listed_prices.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/warehouse/former_prices.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "rules/price_lists.h"
#include "tests/warehouse/stock_fixture.h"

namespace norvo {

using rules::Dec;
using rules::ListMadeOf;

class PriceLists : public Stockroom {
protected:
    // Naming a currency also sets the rate to 2, so a sale price of 100 becomes 200 in such a
    // list.
    static void make(
        int list, ListMadeOf made_of, const char* variation, int other = 0, const char* currency = "")
    {
        Record<DBLI::Stored> made;
        made.set(DBLI::LINR, list).set(DBLI::LITR, made_of).set(DBLI::LILR, other).set(DBLI::LISC, variation);
        made.set(DBLI::currency, currency).set(DBLI::exchange_rate, *currency ? 2 : 0);
        ASSERT_GT(store_record(made, 0), 0);
    }
    static Filed<DBLP::Stored> listed(int list)
    {
        // A price that isn't stored comes back as a record with id 0, which type() then stores as
        // a new one.
        return find_record(DBLP::by_list(list, article("A")[any_card::number]));
    }
    // A price of 0 takes the typed one away, and the rule gives the price again.
    static void type(int list, int price)
    {
        auto typed = listed(list);
        typed.set(DBLP::price_list, list).set(DBLP::article, article("A")[any_card::number]);
        take_typed_price(typed, euro(price));
        ASSERT_GT(store_record(typed, typed.id), 0);
    }
    // Clears the next price too, so that the new sale price holds on every day that a test asks
    // for.
    static void costs(int sale, int purchase)
    {
        auto changed = find_record(DBMG::by_code("A"));
        changed[DBMG::supplier[0]].set(DBMG::Supplier::price, euro(purchase));
        changed.set(DBMG::sale_price, euro(sale)).set(DBMG::next_price, {}).set(DBMG::next_price_from, 0);
        ASSERT_GT(store_record(changed), 0);
    }
    static std::vector<Dec> prices()
    {
        std::vector<Dec> all;
        for (const int list : {1, 2, 3, 4, 5, 6})
            all.push_back(listed(list)[DBLP::price].euro);
        return all;
    }
};

TEST_F(PriceLists, follow_the_prices_that_they_are_made_of_and_keep_what_was_typed)
{
    make(1, ListMadeOf::another_list, "=1", 2);
    make(2, ListMadeOf::sale, "-10");
    make(3, ListMadeOf::purchase, "10");
    make(4, ListMadeOf::nothing, "");
    make(5, ListMadeOf::sale, "", 0, "US");
    make(6, ListMadeOf::another_list, "", 6);  // of itself
    add(new_article("A").set(DBMG::sale_price, euro(100)));
    // List 2 gives 100 less 10%, list 1 adds 1 to that, list 3 has no purchase price to start
    // from, and list 6 stays at 0 because it leads back to itself.
    EXPECT_EQ(prices(), (std::vector<Dec> {91, 90, 0, 0, 200, 0}));
    costs(200, 50);
    EXPECT_EQ(prices(), (std::vector<Dec> {181, 180, 55, 0, 400, 0}));

    type(2, 150);
    type(4, 70);
    EXPECT_EQ(prices(), (std::vector<Dec> {151, 150, 55, 70, 400, 0}));
    // Lists 3 and 5 move to 60 + 10% and 300 * 2, while the typed 150 holds list 2 and, through
    // it, list 1.
    costs(300, 60);
    EXPECT_EQ(prices(), (std::vector<Dec> {151, 150, 66, 70, 600, 0}));
    type(2, 0);
    EXPECT_EQ(prices(), (std::vector<Dec> {271, 270, 66, 70, 600, 0})) << "none typed any more";

    const auto list = find_record(DBLI::by_number(2));
    ASSERT_GT(store_record(Record<DBLI::Stored>(list).set(DBLI::LISC, "-20"), list.id), 0);
    // The list passed here was read before the change, so it still has the old rule while the
    // stored one has the new.
    ASSERT_TRUE(follow_new_rule(list, [] {}).ok());
    EXPECT_EQ(prices(), (std::vector<Dec> {241, 240, 66, 70, 600, 0}));
}

TEST_F(PriceLists, leave_the_articles_that_were_never_in_them_at_their_own_price)
{
    add(new_article("A").set(DBMG::sale_price, euro(100)));
    make(1, ListMadeOf::sale, "-10");  // varied for other goods only
    costs(200, 0);
    const auto list = find_record(DBLI::by_number(1));
    ASSERT_GT(store_record(Record<DBLI::Stored>(list).set(DBLI::LISC, "-20"), list.id), 0);
    ASSERT_TRUE(follow_new_rule(list, [] {}).ok());
    EXPECT_EQ(listed(1).id, 0);
    EXPECT_EQ(price_in_force(article("A"), 1, today()).euro, 200);
}

TEST_F(PriceLists, keep_a_typed_price_that_the_rule_has_given_meanwhile)
{
    make(1, ListMadeOf::sale, "-10");
    add(new_article("A").set(DBMG::sale_price, euro(100)));
    type(1, 180);
    // At 200 the rule itself gives the typed 180, at 300 it gives 270. Meeting the rule on the way
    // must not turn the typed price into one that follows.
    for (const int sale : {200, 300}) {
        costs(sale, 0);
        EXPECT_EQ(listed(1)[DBLP::price].euro, 180);
    }
    // 270 is what the rule gives at 300, so from here on the price follows again and falls to 180
    // at 200.
    type(1, 270);
    costs(200, 0);
    EXPECT_EQ(listed(1)[DBLP::price].euro, 180) << "who types what the list gives has that";
}

TEST_F(PriceLists, have_the_next_price_from_its_day_on)
{
    make(1, ListMadeOf::another_list, "=1", 2);
    make(2, ListMadeOf::sale, "-10");
    make(3, ListMadeOf::sale, "");
    const DayNumber from = today() - 5;
    add(new_article("A")
            .set(DBMG::sale_price, euro(100))
            .set(DBMG::next_price, euro(200))
            .set(DBMG::next_price_from, from));
    type(3, 70);
    const auto price = [](int list, DayNumber day) { return price_in_force(article("A"), list, day).euro; };
    // List 0 stands for the sale price itself. List 3 has a typed price, which the next price
    // doesn't touch.
    for (const auto& [list, before, then] :
        {std::tuple(0, 100, 200), {1, 91, 181}, {2, 90, 180}, {3, 70, 70}}) {
        EXPECT_EQ(price(list, from - 1), before) << list;
        EXPECT_EQ(price(list, from), then) << list;
    }
    costs(300, 0);
    EXPECT_EQ(price(1, from), 271);
}

TEST_F(PriceLists, keep_a_typed_price_that_the_rule_gives_on_another_day)
{
    make(1, ListMadeOf::sale, "-10");
    add(new_article("A")
            .set(DBMG::sale_price, euro(100))
            .set(DBMG::next_price, euro(200))
            .set(DBMG::next_price_from, today() + 5));
    const auto price = [] { return price_in_force(article("A"), 1, today()).euro; };
    // The rule gives 90 today and 180 only from the fifth day on, so 180 counts as typed and holds
    // at once.
    type(1, 180);
    EXPECT_EQ(price(), 180) << "before its day";

    type(1, 0);
    change(DBMG::by_code("A"), [](auto& goods) { goods.set(DBMG::next_price_from, today() - 5); });
    EXPECT_EQ(price(), 180);
    type(1, 90);
    EXPECT_EQ(price(), 90) << "the former one";
    type(1, 0);
    EXPECT_EQ(price(), 180);
}

TEST_F(PriceLists, are_named_where_a_typed_price_stays_behind)
{
    make(1, ListMadeOf::sale, "-10");
    make(2, ListMadeOf::purchase, "");
    make(3, ListMadeOf::sale, "");
    make(4, ListMadeOf::another_list, "", 9);  // which is gone
    make(5, ListMadeOf::nothing, "");
    add(new_article("A").set(DBMG::sale_price, euro(100)));
    for (const int list : {1, 2, 4, 5})
        type(list, 70);
    const auto before = article("A");
    costs(200, 0);
    FormerPrices former;
    former.add(before, article("A"));
    // List 2 is made of the purchase price, which hasn't changed, list 3 has nothing typed and
    // list 5 has no rule. List 4 is named even though the list it is made of doesn't exist.
    EXPECT_EQ(former.left_behind(), " Restano i prezzi scritti a mano nei listini: 1, 4.");
}

}
