/*
 * Checks that a purchase proposal orders the right articles in the right quantities, by running it
 * against a small stock whose figures are known. The fixture gives two articles a supplier and a
 * minimum and hands the panel's options to the tests. A test changes records or options first and
 * then calls ordered(), which runs gen_ord_acquisto and tells which purchase rows were added. What
 * one run has ordered stays in the archive, so a second call in the same test starts from goods
 * already on the way.
 */
#include "common/errors-sales.h"
#include "common/orders.h"
#include "norvo/orders/jobs/purchase_generation.h"
#include "norvo/orders/jobs/purchase_needs.h"
#include "norvo/session/program_options.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/TBMA.h"
#include "records/TBVA.h"
#include "tests/orders/orders_fixture.h"
#include "tests/prints/printed.h"

using namespace norvo;
using GENA::Basis;

namespace {

// In stock are 70 TAZ, of which 50 are committed, and 6 MAC.
class Purchases : public Orders {
protected:
    Purchases()
    {
        supplied("TAZ", 30, 0);
        supplied("MAC", 9, 10);
        panel.prepare();
        wanted.generates = true;
        wanted.date = march(20);
    }
    ~Purchases() override { init_confpgm(); }

    // With these figures a plain run gives MAC 10, TAZ 10: TAZ has 70 less 50 committed, 20
    // against a minimum of 30, so 10 are missing; MAC has 6 against 9, and the missing 3 are
    // raised to the minimum purchase of 10.
    static void supplied(std::string_view code, int minimum_stock, int minimum_purchase)
    {
        change(DBMG::by_code(code), [&](auto& article) {
            article[DBMG::supplier[0]]
                .set(DBMG::Supplier::party, wholesaler)
                .set(DBMG::Supplier::price, euro(10));
            article.set(DBMG::minimum_stock, minimum_stock).set(DBMG::minimum_purchase, minimum_purchase);
            article.set(DBMG::planned_reorder_days, 5);
        });
    }
    // What one run orders: "MAC 10, TAZ 10".
    std::string ordered()
    {
        // New rows are told apart by position, so the rows of the new orders have to sort behind
        // those already there.
        const std::size_t before = all(DBRA::by_head()).size();
        ignore(gen_ord_acquisto(wanted), "the rows tell");
        std::string words;
        const auto rows = all(DBRA::by_head());
        for (const auto& row : std::span(rows).subspan(before))
            words += (words.empty() ? "" : ", ") + row[DBRA::article] + " "
                + row[DBRA::quantity].typed().at(0).text();
        return words;
    }

    PurchaseGenerationPanel panel;
    // A reference into the panel, so that panel.refusal() judges the very options a test has set;
    // panel has to be declared before it.
    GENA::Options& wanted = panel.options;
    Printed printed;
};

}

TEST_F(Purchases, what_falls_below_the_minimum_stock_is_ordered_once)
{
    // ZUC has no supplier: 30 committed and 100 minimum less 70 in stock leave 60 missing, which
    // are printed and counted in the message but not ordered.
    change(DBMG::by_code("ZUC"), [](auto& article) { article.set(DBMG::minimum_stock, 100); });
    change(DBCF::by_code(wholesaler), [](auto& card) { card.set(DBCF::carriage, DBCF::franco); });
    EXPECT_EQ(ordered(), "MAC 10, TAZ 10");
    EXPECT_TRUE(printed.has_line({"ZUC", "70,00", "30,00", "130,00", "60,00"})) << printed.text();
    EXPECT_NE(printed.desk.said.back().find("manca il fornitore: 1"), std::string::npos);
    OrderOf<Buying> order;
    ASSERT_GE(read_card(1, order), 0);
    EXPECT_FALSE(order.head[DBAQ::confirmed]);
    EXPECT_EQ(order.head[DBAQ::carriage], "Franco");
    // Two rows of 10 at 10 euro make 200, and 244 with 22 % VAT.
    EXPECT_EQ(order.head[DBAQ::total].euro, 244);
    EXPECT_EQ(order.rows[0][DBRA::price_with_vat].euro, "12,20"_d);
    EXPECT_EQ(order.rows[0][DBRA::delivery_date], march(25));
    // The order of the first run is still unconfirmed and yet counts as goods to come.
    EXPECT_EQ(ordered(), "");
}

TEST_F(Purchases, what_is_there_in_plenty_is_printed_too_if_wanted_but_not_ordered)
{
    wanted.prints_all = true;
    EXPECT_EQ(ordered(), "MAC 10, TAZ 10");
    EXPECT_TRUE(printed.has_line({"ZUC", "70,00", "30,00", "0,00", "**"})) << printed.text();
}

TEST_F(Purchases, articles_without_a_price_are_named_before_their_order_is_confirmed)
{
    change(DBMG::by_code("MAC"),
        [](auto& article) { article[DBMG::supplier[0]].set(DBMG::Supplier::price, euro(0)); });
    EXPECT_EQ(ordered(), "MAC 10, TAZ 10");
    EXPECT_TRUE(printed.desk.said.back().ends_with("il prezzo di questi articoli:\nMAC"));
}

TEST_F(Purchases, a_supplier_whose_list_nobody_can_convert_gets_no_order_at_nothing)
{
    Record<DBLI::Stored> head;
    ASSERT_GT(store_record(head.set(DBLI::LINR, 7).set(DBLI::currency, "US"), 0), 0);
    Record<DBLP::Stored> listed;
    listed.set(DBLP::price_list, 7).set(DBLP::article, find_record(DBMG::by_code("MAC")).id);
    ASSERT_GT(store_record(listed.set(DBLP::price, euro(20)).set(DBLP::currency, "US"), 0), 0);
    // The list belongs to the supplier, so a missing rate stops the whole order, TAZ included,
    // though just MAC is listed.
    change(DBCF::by_code(wholesaler), [](auto& card) { card.set(DBCF::CFli, 7); });
    const auto rate = [](const Dec& rate) {
        change(TBVA::by_code("US"), [&](auto& currency) { currency.set(TBVA::VAEI, rate); });
    };
    rate(0);
    EXPECT_EQ(ordered(), "");
    EXPECT_NE(printed.desk.said.back().find("Ordini rifiutati: 1."), std::string::npos);
    const auto names_currency = [](const std::string& said) { return said.find("Dollaro USA") != said.npos; };
    EXPECT_TRUE(std::ranges::any_of(printed.desk.said, names_currency));
    rate("1,25"_d);
    EXPECT_EQ(ordered(), "MAC 10, TAZ 10");
    // 20 dollars at 1,25 to the euro are 16.
    EXPECT_EQ(all(DBRA::by_head()).at(0)[DBRA::price].euro, 16);
}

TEST_F(Purchases, nothing_is_written_without_a_yes_or_with_a_wrong_type)
{
    printed.desk.agrees = [](std::string_view) { return false; };
    EXPECT_EQ(ordered(), "");
    wanted.type = "FT";
    EXPECT_EQ(gen_ord_acquisto(wanted), refusal::not_an_order_type);
}

TEST_F(Purchases, chosen_orders_count_by_their_open_rows_up_to_the_horizon)
{
    confirmed_order<Selling>(hotel, {{"TAZ", 75}, {"TAZ", 40}}, [](auto& made) {
        made.head.set(DBOR::date, march(11));
        // The horizon of 20 March reaches 5 days further, by the article's planned reorder days: a
        // row due on the 25th counts, one due on the 26th does not. That leaves 75 against 70 in
        // stock, 5 to buy, and no minimum is added on this basis.
        made.rows[0].set(DBRO::delivery_date, march(25));
        made.rows[1].set(DBRO::delivery_date, march(26));
    });
    wanted.basis = Basis::orders;
    wanted.period.from = march(11);
    wanted.horizon = march(20);
    EXPECT_EQ(ordered(), "TAZ 5");
    EXPECT_NE(printed.text().find("Ordini clienti dal 11/03/"), std::string::npos) << printed.text();
    wanted.period = {};
    // Without a period the row of the 26th counts too: 50 of the seed, 75 and 40 make 165, less 70
    // in stock and the 5 already ordered.
    EXPECT_EQ(ordered(), "TAZ 90");
}

TEST_F(Purchases, chosen_orders_leave_the_least_stock_where_it_is)
{
    confirmed_order<Selling>(hotel, {{"TAZ", 45}}, [](auto& made) { made.head.set(DBOR::date, march(11)); });
    wanted.period.from = march(11);
    // The seed's 50 are from before the period and drop out: 70 less 45 leaves 25, which is 5
    // below the minimum of 30.
    EXPECT_EQ(ordered(), "MAC 10, TAZ 5");
}

TEST_F(Purchases, goods_that_are_to_come_back_ask_for_none)
{
    saved(draft("DT", 10, town, {{"MAC", 8}}));  // two more than there are
    confirmed_order<Selling>(
        hotel, {{"TAZ", 75}, {"MAC", -1}}, [](auto& made) { made.head.set(DBOR::date, march(11)); });
    wanted.basis = Basis::orders;
    wanted.period.from = march(11);
    // MAC stands at -2 in stock with -1 ordered. Plain subtraction would find 1 missing and raise
    // it to the minimum purchase of 10, but a return is no demand.
    EXPECT_EQ(ordered(), "TAZ 5");
}

TEST_F(Purchases, boxes_that_were_ordered_are_bought_by_their_pieces)
{
    change(DBMG::by_code("TAZ"), [](auto& article) {
        article.set(DBMG::unit, "PZ").set(DBMG::second_unit, "SC").set(DBMG::conversion, 7);
    });
    confirmed_order<Selling>(hotel, {{"TAZ", 11}}, [](auto& made) {
        made.head.set(DBOR::date, march(11));
        made.rows[0].set(DBRO::unit, "SC");
    });
    wanted.basis = Basis::orders;
    wanted.period.from = march(11);
    EXPECT_EQ(ordered(), "TAZ 7");  // 77, and 70 are there
}

TEST_F(Purchases, what_was_sold_is_ordered_again_or_forecast_from_the_periods_that_count)
{
    saved(draft("DT", 10, hotel, {{"TAZ", 20}}));
    saved(draft("DT", 15, hotel, {{"TAZ", 12}}));
    wanted.basis = Basis::unloads;
    wanted.period.from = march(11);
    EXPECT_EQ(ordered(), "TAZ 12");

    wanted.basis = Basis::periods;
    wanted.uses_first = false;
    wanted.uses_second = wanted.uses_third = true;
    wanted.first = {march(1), march(6)};
    wanted.second = {march(5), march(14)};
    wanted.third = {march(15), march(18)};
    wanted.second_weight = wanted.third_weight = 50;
    wanted.days_to_cover = 10;
    // Periods may not overlap even where one is switched off: the first shares 5 and 6 March with
    // the second.
    EXPECT_EQ(panel.refusal().code, refusal::periods_overlap);
    wanted.first = {};
    EXPECT_EQ(panel.refusal().code, 0);
    // The second period sold 20 in 10 days, 2 a day, the third 12 in 4 days, 3 a day; both ends of
    // a period count. Weighted by half each that is 2,5 a day, and 25 for the 10 days to cover.
    EXPECT_EQ(ordered(), "TAZ 25");
}

TEST_F(Purchases, what_is_obsolete_is_bought_for_customers_alone)
{
    for (const char* code : {"TAZ", "MAC"})
        change(DBMG::by_code(code), [](auto& article) {
            article.set(DBMG::obsolete, true)[DBMG::stock[0]].set(DBMG::Stock::counted[0], 99);
        });
    saved(draft("DT", 10, hotel, {{"MAC", 2}}));
    wanted.basis = Basis::unloads;
    EXPECT_EQ(ordered(), "");
    wanted.basis = Basis::stock;
    EXPECT_EQ(ordered(), "");
    turn(program_option::reorders_by_deposit, true);
    EXPECT_EQ(ordered(), "");
    confirmed_order<Selling>(hotel, {{"TAZ", 25}});
    EXPECT_EQ(ordered(), "TAZ 5");
    turn(program_option::reorders_by_deposit, false);
    confirmed_order<Selling>(hotel, {{"MAC", 7}});
    // 4 are left after the sale of 2, so 3 are missing for the customer, raised to the minimum
    // purchase of 10.
    EXPECT_EQ(ordered(), "MAC 10");
}

TEST_F(Purchases, what_is_deleted_is_not_bought_to_have_it_in_stock)
{
    change(DBMG::by_code("MAC"), any_card::deleted, true);
    EXPECT_EQ(ordered(), "TAZ 10");
}

TEST_F(Purchases, the_stock_of_all_warehouses_counts_and_what_came_back_is_not_bought_again)
{
    ASSERT_GT(store_record(Record<TBMA::Stored>().set(TBMA::MACD, "02"), 0), 0);
    const auto load = [](std::string_view causal, std::string_view warehouse, int cups) {
        WholeCard<DBMV::Stored, DBRM::Stored> made;
        made.head.set(DBMV::causal, causal).set(DBMV::date, march(13));
        made.head.set(DBMV::to_warehouse, warehouse).set(DBMV::to_deposit, "01");
        made.rows.emplace_back()
            .set(DBRM::article, "TAZ")
            .set(DBRM::quantity, rules::RowQuantity(cups))
            .set(DBRM::fiscal_quantity, cups);
        EXPECT_GT(put_card(made), 0);
    };
    load("ACQ", "02", 45);
    EXPECT_EQ(ordered(), "MAC 10");

    saved(draft("DT", 12, hotel, {{"TAZ", 20}}));
    load("RESC", "01", 6);
    wanted.basis = Basis::unloads;
    wanted.period.from = march(11);
    EXPECT_EQ(ordered(), "TAZ 14");
}

TEST_F(Purchases, by_deposit_each_has_its_own_minimum_and_its_own_order)
{
    turn(program_option::reorders_by_deposit, true);
    change(DBMG::by_code("TAZ"), [](auto& article) {
        // The minimum of each deposit replaces the article's own: the first has 70 less 50 against
        // 25, so 5 are missing, the second has nothing against 8. MAC has no minimum by deposit
        // and drops out.
        article[DBMG::stock[0]].set(DBMG::Stock::counted[0], 25).set(DBMG::Stock::counted[1], 8);
    });
    // The period has no effect by deposit: if it left out the seed's 50, the first deposit would
    // have 70 and need nothing.
    wanted.period.from = march(11);
    EXPECT_EQ(ordered(), "TAZ 5, TAZ 8");
    EXPECT_EQ(printed.text().find("Ordini clienti dal"), std::string::npos) << "all of them count";
    EXPECT_EQ(find_record(DBAQ::by_internal_number(2))[DBAQ::to_deposit], "02");
    EXPECT_EQ(ordered(), "");
}

TEST_F(Purchases, by_deposit_orders_that_name_none_count_where_their_reason_has_the_goods)
{
    turn(program_option::reorders_by_deposit, true);
    confirmed_order<Selling>(hotel, {{"TAZ", 25}}, [](auto& made) { made.head.set(DBOR::from_deposit, ""); });
    EXPECT_EQ(ordered(), "TAZ 5");
    change(DBAQ::by_internal_number(1), [](auto& order) { order.set(DBAQ::to_deposit, ""); });
    EXPECT_EQ(ordered(), "");
}

TEST_F(Purchases, by_deposit_what_another_warehouse_lacks_is_ordered_once_and_goes_there)
{
    ASSERT_GT(store_record(Record<TBMA::Stored>().set(TBMA::MACD, "02"), 0), 0);
    // The current warehouse is switched before MAC is changed, so the minimum of 12 is that of
    // warehouse 02. The 6 pieces elsewhere do not help it: 12 are ordered, not 6 raised to 10.
    zrt_udp.warehouse = get_magaref_from_code("02");
    ASSERT_GE(ZRTClientSetREF(zrt_udp.warehouse), 0);
    turn(program_option::reorders_by_deposit, true);
    change(DBMG::by_code("MAC"),
        [](auto& article) { article[DBMG::stock[0]].set(DBMG::Stock::counted[0], 12); });
    wanted.articles = {"MAC", "MAC"};
    EXPECT_EQ(ordered(), "MAC 12");
    EXPECT_EQ(find_record(DBAQ::by_internal_number(1))[DBAQ::to_warehouse], "02");
    EXPECT_EQ(ordered(), "");
}

TEST_F(Purchases, what_is_paid_and_still_to_be_fetched_is_bought_as_what_is_ordered)
{
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::minimum_stock, 0); });
    Document invoice = draft("FT", 10, hotel, {{"TAZ", 45}});
    invoice.head.set(DBDF::causal, "RIT").set(DBDF::from_deposit, "");
    saved(invoice);
    wanted.generates = false;
    for (const bool by_deposit : {false, true}) {
        turn(program_option::reorders_by_deposit, by_deposit);
        // Each pass has a page of its own, or the second could be satisfied by the line of the
        // first. 95 is the 50 on order and the 45 invoiced but not yet fetched.
        const Printed page;
        ignore(gen_ord_acquisto(wanted), "the page tells");
        EXPECT_TRUE(page.has_line({"TAZ", "70,00", "95,00"})) << page.text();
    }
}

TEST_F(Purchases, a_long_proposal_is_split_and_a_forced_supplier_gets_all_of_it)
{
    Record<DBMG::Stored> article;
    article.set(DBMG::kind, DBMG::normal).set(DBMG::kept_in_stock, true).set(DBMG::vat_code, "22");
    for (int i = 1; i <= 301; ++i) {
        Record<DBMG::Stored> next
            = article.set(DBMG::MGCD, "X" + std::to_string(i)).set(DBMG::minimum_stock, i);
        ASSERT_GT(add_card(next), 0);
    }
    wanted.articles = {"X", "Y"};
    wanted.order = GENA::Order::quantity;
    wanted.forces_supplier = true;
    wanted.supplier = wholesaler;
    EXPECT_TRUE(ordered().starts_with("X301 301, X300 300"));
    // An order holds up to 300 rows. Sorted by falling quantity, X1 with 1 piece is the 301st and
    // begins the second order.
    EXPECT_EQ(all(DBRA::by_head(1)).size(), 300);
    EXPECT_EQ(find_record(DBRA::by_head(2))[DBRA::article], "X1");
}

TEST_F(Purchases, a_reseller_sees_the_chosen_orders_and_buys_for_all)
{
    turn(program_option::reseller, true);
    change(DBMG::by_code("TAZ"), [](auto& article) { article.set(DBMG::committed, 200); });
    change(DBRO::by_head(1, 1), [](auto& row) { row.set(DBRO::quantity, 80); });
    wanted.basis = Basis::orders;
    wanted.period.from = march(9);
    // The quantity comes from the article's 200 committed less 70 in stock, not from the chosen
    // order, whose 80 would ask for 10; that order is just listed on the page.
    EXPECT_EQ(ordered(), "TAZ 130");
    EXPECT_TRUE(printed.has_line({"Ordine 1 (interno 1) di C00001", "80,00"})) << printed.text();
}
