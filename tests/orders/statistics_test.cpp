/*
 * Runs the statistics of customer orders and of purchase orders and looks for the expected lines
 * on the printed page. Each test shapes the seed's order or makes purchases first, then runs the
 * panel with a grouping number and a basis. The page is caught by a Printed that has to exist
 * before the run, with a fresh one for each run so that older lines cannot match.
 */
#include "norvo/orders/statistics/order_statistics.h"
#include "norvo/warehouse/movement_from_orders.h"
#include "records/DBCF.h"
#include "records/TBCT.h"
#include "records/TBZO.h"
#include "tests/orders/orders_fixture.h"
#include "tests/prints/printed.h"

namespace norvo {

// The seed's order is of 50 cups at 20,25 and 30 packs of sugar at 26.
TEST_F(Orders, statistics_count_what_is_evaded_open_or_ordered)
{
    change(DBRO::by_head(1, 1), [](auto& row) { row.set(DBRO::net_price, euro("20,25"_d)); });
    change(DBRO::by_head(1, 2),
        [](auto& row) { row.set(DBRO::net_price, euro(26)).set(DBRO::not_evadable, 5); });
    deliver(30);
    // Open are 20 cups at 20,25, 405, and 25 packs at 26, 650, since the 5 not evadable are taken
    // off: 1.055 in all. Ordered still counts them: 1.012,50 and 30 times 26, 780, make 1.792,50.
    const struct {
        STOR::Basis basis;
        std::vector<std::string> cups, total;
    } cases[] = {
        {STOR::Basis::evaded, {"TAZ", "30,00", "607,50", "100,00"}, {"Totale generale", "30,00", "607,50"}},
        {STOR::Basis::open, {"TAZ", "20,00", "405,00"}, {"Totale generale", "45,00", "1.055,00"}},
        {STOR::Basis::ordered, {"TAZ", "50,00", "1.012,50"}, {"Totale generale", "80,00", "1.792,50"}},
    };
    for (const auto& c : cases) {
        const Printed printed;
        STOR::Options wanted;
        wanted.first = 2;  // articles
        wanted.basis = c.basis;
        EXPECT_EQ(CustomerOrderStatisticsPanel().run(wanted), 0);
        EXPECT_TRUE(printed.has_line(c.cups) && printed.has_line(c.total)) << printed.text();
    }
}

TEST_F(Orders, statistics_count_what_has_left_at_the_price_at_which_it_left)
{
    change(DBRO::by_head(1, 1), [](auto& row) { row.set(DBRO::net_price, euro(6)); });
    deliver(30);
    OrderSheet<Selling> sheet(hotel);
    sheet.edit(1);
    EXPECT_EQ(sheet.enter(sheet.fields().rows()[1], DBRO::price, euro(5)), 0);  // less 10 %
    ASSERT_EQ(sheet.card.check([](std::int32_t) { return true; }), 0);
    ASSERT_GT(sheet.card.save(), 0);
    STOR::Options wanted;
    wanted.first = 2;  // articles
    // 30 left at 6, 180, and are not valued anew; the 20 still open follow the new price, 5 less
    // 10 %, 4,50 each, 90.
    for (const auto& [basis, value] :
        {std::pair(STOR::Basis::evaded, "180,00"), std::pair(STOR::Basis::open, "90,00")}) {
        wanted.basis = basis;
        const Printed printed;
        EXPECT_EQ(CustomerOrderStatisticsPanel().run(wanted), 0);
        EXPECT_TRUE(printed.has_line({"TAZ", value})) << printed.text();
    }
}

TEST_F(Orders, statistics_find_each_groups_code_in_the_row_the_head_or_a_card)
{
    ASSERT_GT(store_record(Record<TBZO::Stored>().set(TBZO::ZOCD, "N").set(TBZO::ZODE, "Nord"), 0), 0);
    ASSERT_GT(store_record(Record<TBCT::Stored>().set(TBCT::CTCD, "AT").set(TBCT::CTDE, "Attrezzi"), 0), 0);
    change(DBCF::by_code(bar), [](auto& customer) { customer.set(DBCF::CFZN, "N").set(DBCF::CFgr, "BAR"); });
    change(DBMG::by_code("TAZ"), [](auto& article) { article.set(DBMG::producer, wholesaler); });
    change(DBOR::by_internal_number(1), [](auto& order) { order.set(DBOR::destination, hotel); });
    change(DBRO::by_head(1, 1), [](auto& row) {
        row.set(DBRO::category, "AT01").set(DBRO::typology, "T").set(DBRO::agent, "A1");
        row.set(DBRO::agreement, "Q1").set(DBRO::net_price, euro(2));
    });
    // The groups stand in the order of their numbers, for the loop counts wanted.first up by one
    // from its default. AT01 is not in TBCT and reads Senza categoria, while AT is. 50 cups at 2
    // make the 100,00 added to each line, followed by the share of 100 %.
    const std::vector<std::string> groups[] = {{"AT01", "Senza categoria", "50,00"},
        {"TAZ", "Tazzine", "50,00"}, {"T"}, {"C00001", "Bar Aurora"}, {"A1"}, {"Q1"}, {"BAR"}, {"N", "Nord"},
        {"F00004", "Ingrosso Padano"}, {"AT", "Attrezzi"}, {"C00002", "Hotel Gabbiano"}};
    STOR::Options wanted;
    wanted.basis = STOR::Basis::ordered;
    for (std::vector<std::string> line : groups) {
        const Printed printed;
        EXPECT_EQ(CustomerOrderStatisticsPanel().run(wanted), 0);
        line.insert(line.end(), {"100,00", "100,00"});
        EXPECT_TRUE(printed.has_line(line)) << printed.text();
        ++wanted.first;
    }
}

TEST_F(Orders, statistics_of_purchases_know_the_destination_and_count_in_the_own_currency)
{
    const auto in_dollars = [](auto& made) {
        made.head.set(DBAQ::destination, hotel).set(DBAQ::currency, "US").set(DBAQ::exchange_rate, "1,25"_d);
    };
    confirmed_order<Buying>(wholesaler, {{"MAC", 4}}, in_dollars);
    const auto screws = confirmed_order<Buying>(wholesaler, {{"MAC", 1000}}, [&](auto& made) {
        in_dollars(made);
        made.rows[0].set(DBRA::price, euro("0,07"_d));
    });
    const auto load = movement_row_of(screws.head, screws.rows[0]);
    // 1000 at 0,07 dollars are 70, and 56 euro at 1,25. The unit value of 0,056 must not be
    // rounded to cents, or 0,06 would make it 60.
    EXPECT_EQ(load[DBRM::quantity].at(load[DBRM::unit_value]).euro, 56);
    STAQ::Options wanted;
    wanted.first = 10;  // destinations
    wanted.basis = STAQ::Basis::ordered;
    const Printed printed;
    EXPECT_EQ(PurchaseOrderStatisticsPanel().run(wanted), 0);
    // The 56 and the other order's 4 at 90 dollars, 360, which are 288 euro.
    EXPECT_TRUE(printed.has_line({"C00002", "Hotel Gabbiano", "344,00"})) << printed.text();
}

TEST_F(Orders, statistics_of_purchases_take_the_category_from_the_article_and_drafts_on_request)
{
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::category, "AT"); });
    OrderSheet<Buying> sheet(wholesaler);
    sheet.order("MAC", 4, 90);
    sheet.save();
    change(DBAQ::by_internal_number(1), [](auto& order) { order.set(DBAQ::confirmed, false); });
    STAQ::Options wanted;
    // Captures the options by reference, so each call prints with what was set last, and hands
    // back the page to explain a failure.
    const auto prints = [&](const std::vector<std::string>& line) {
        const Printed printed;
        EXPECT_EQ(PurchaseOrderStatisticsPanel().run(wanted), 0);
        return testing::AssertionResult(printed.has_line(line)) << printed.text();
    };
    wanted.first = 4;  // categories
    wanted.basis = STAQ::Basis::ordered;
    // The order was put back to a draft, so it has no line until unconfirmed asks for it: 4 at 90,
    // 360.
    EXPECT_FALSE(prints({"AT"}));
    wanted.unconfirmed = true;
    EXPECT_TRUE(prints({"AT", "360,00", "100,00"}));

    wanted.unconfirmed = false;
    wanted.second = 3;  // suppliers
    EXPECT_TRUE(prints({"F00004", "Ingrosso Padano", "4,00", "360,00"}));
    change(DBAQ::by_internal_number(1), [](auto& order) { order.set(DBAQ::causal, ""); });
    EXPECT_TRUE(prints({"F00004", "Ingrosso Padano", "4,00", "360,00"}));
}

}
