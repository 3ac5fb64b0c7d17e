/*
 * Prints stock cards and a party card and checks their opening stock, rows and totals. Most tests
 * run the panel with the options of the fixture; the two cards opened from a form get a print of
 * their own first, since those calls don't go through print(). The definitive prints are followed
 * into the company status, where the day up to which movements are final is kept.
 */
#include "norvo/warehouse/prints/party_card.h"
#include "norvo/warehouse/prints/stock_card.h"
#include "tests/warehouse/print_fixture.h"

namespace norvo {

class StockCard : public WarehousePrints {
protected:
    SCHE::Options wanted;
};

TEST_F(StockCard, each_article_with_rows_has_its_page_that_opens_with_the_stock_of_the_day_before)
{
    post_a_month();
    wanted.period = {day(17), day(23)};
    print<StockCardPanel>(wanted);
    // ZUC has no movement from day 17 to 23 and so no page. TAZ opens with 40 + 60 - 30 - 12 = 58.
    EXPECT_EQ(printed->pages.size(), 2);
    EXPECT_TRUE(has({"TAZ", "PZ", "58,00"}));
    EXPECT_TRUE(has({"Reso da cliente", "1,00", "3,00", "162,45", "162,45"}));
    // MAC opens with 2, gets 1 back and sells 3, which leaves 0.
    EXPECT_TRUE(has({"Totale", "1,00", "3,00", "0,00", "162,45", "570,00"}));
}

TEST_F(StockCard, the_stock_is_that_of_the_places_and_goods_selected)
{
    add_article("A");
    post("ACQ", 1, {{"A", 10, 2}});
    post("TRAS", 2, {{"A", 3, 2}}, "01/01", "02/01");
    post("TERE", 3, {{"A", 100, 0}}, "01/50", "01/50");
    post("TRAS", 4, {{"A", 1, 2}}, "01/01", "02/02");
    wanted.period.from = day(4);
    print<StockCardPanel>(wanted);
    // Over all places a transfer is both a load and an unload, so the 110 of the opening stay.
    EXPECT_TRUE(has({"Totale", "1,00", "1,00", "110,00"}));
    wanted.warehouses = SCHE::Warehouses::one;
    wanted.warehouse = "02";
    print<StockCardPanel>(wanted);
    EXPECT_TRUE(has({"A", "PZ", "3,00"}));
    // Seen from warehouse 02, the 3 of day 2 are the opening and the piece of day 4 is only a
    // load.
    EXPECT_TRUE(has({"Totale", "1,00", "0,00", "4,00"}));
    wanted.deposits = SCHE::Deposits::one;
    wanted.deposit = "02";
    print<StockCardPanel>(wanted);
    EXPECT_TRUE(has({"Totale", "1,00", "0,00", "1,00"}));
    wanted.warehouse = "01";
    print<StockCardPanel>(wanted);
    EXPECT_EQ(printed->text().find("Totale"), std::string::npos) << "from 01/01 to 02/02 isn't by 01/02";

    printed.emplace();
    mgscheda_from_form("A");
    // The form's card covers all days, and the 100 pieces in deposit 50 aren't in it: 10 loaded, 3
    // + 1 sent away.
    EXPECT_TRUE(has({"Totale", "10,00", "4,00", "6,00"}));
}

TEST_F(StockCard, a_limited_print_is_never_definitive)
{
    post_a_month();
    wanted.kind = SCHE::Kind::definitive;
    wanted.articles.to = "TAZ";
    print<StockCardPanel>(wanted, destination::printer);
    EXPECT_EQ(printed->desk.said, std::vector {MGetString(id("WSSC"))});
    EXPECT_EQ(company_status()[SYST::movements_final_to], 0);
}

TEST_F(StockCard, only_a_whole_print_on_paper_that_is_agreed_to_makes_movements_final)
{
    post_a_month();
    wanted.kind = SCHE::Kind::definitive;
    // The status is fetched again before it is read, as the local copy may be older than what the
    // print has stored.
    const auto final_to = [] {
        EXPECT_GE(ZRTUpdate_Local_Systatus(zrt_udp.status), 0);
        return company_status()[SYST::movements_final_to];
    };
    print<StockCardPanel>(wanted);
    EXPECT_EQ(final_to(), 0);
    printed.emplace(destination::printer);
    printed->desk.agrees = [](std::string_view) { return false; };
    // Run directly, because print() would replace the desk that has just been told to refuse.
    EXPECT_EQ(StockCardPanel().run(wanted), 0);
    EXPECT_EQ(final_to(), 0);
    print<StockCardPanel>(wanted, destination::printer);
    // Day 24 is that of the last movement, as the period has no end.
    EXPECT_EQ(final_to(), day(24));
    make_final(30);
    print<StockCardPanel>(wanted, destination::printer);
    // A later final day stays: the print doesn't bring it back to 24.
    EXPECT_EQ(final_to(), day(30));
}

TEST_F(StockCard, a_party_has_only_its_own_rows)
{
    post_a_month();
    StockMovement sale = movement("VEN", 25, {{"MAC", 2, 190}});
    sale.head.set(DBMV::party, "C00001");
    written(sale);
    printed.emplace();
    cfscheda_from_form("C00001");
    EXPECT_TRUE(has({"VEN", "MAC", "2,00", "190,00", "380,00"}));
    // The sales of the month have no party and stay out, though they are of the same article.
    EXPECT_TRUE(has({"Totale", "0,00", "380,00"}));
}

}
