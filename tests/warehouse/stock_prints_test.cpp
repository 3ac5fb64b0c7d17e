/*
 * Runs the stock verification and the movement print against a small stockroom and reads the
 * printed lines back. A Printed object catches the output and answers questions through
 * desk.agrees, so it has to exist before the run it watches. The expected figures follow from the
 * articles and movements that each test posts first.
 */
#include "norvo/warehouse/movement_prints.h"
#include "norvo/warehouse/stock_verification_print.h"
#include "tests/prints/printed.h"
#include "tests/warehouse/stock_fixture.h"

namespace norvo {

using StockPrints = Stockroom;

TEST_F(StockPrints, an_article_that_differs_is_printed_before_it_is_corrected_and_its_card_mends_it)
{
    add(new_article("A"));
    written(movement("ACQ", 1, {{"A", 10, 2}}));
    auto spoiled = find_record(DBMG::by_code("A"));
    // Total and deposit are both lowered to 7, while the movement still accounts for 10.
    spoiled[DBMG::stock[0]].set(DBMG::Stock::purchased, 7).set(DBMG::Stock::in_deposit[0], 7);
    ASSERT_GE(store_record(spoiled), 0);

    Printed printed;
    EXPECT_EQ(StockVerificationPanel().run({}), 0);
    EXPECT_TRUE(printed.has_line({"A", "01", "7,00", "10,00", "<DIFFGIAC>", "Differenze nei depositi"}))
        << printed.text();
    printed.desk.agrees = [](std::string_view) { return false; };
    EXPECT_EQ(StockVerificationPanel().run({.corrects = true}), 0);
    EXPECT_EQ(giacenza(stock("A")), 7);  // the person knows better
    printed.desk.agrees = {};
    EXPECT_EQ(StockVerificationPanel().run({.corrects = true}), 0);
    EXPECT_EQ(giacenza(stock("A")), 10);

    // The copy in memory still has the 7, so storing it again undoes the correction.
    ASSERT_GE(store_record(spoiled), 0);
    verif_giacenza_singolo("A");
    EXPECT_TRUE(printed.has_line({"Articoli con differenze: 1. Corretti: 1."})) << printed.text();
    EXPECT_EQ(giacenza(stock("A")), 10);
}

TEST_F(StockPrints, the_verification_can_be_stopped_at_every_movement_row_and_article)
{
    add(new_article("A"));
    written(movement("ACQ", 1, std::vector<Line>(5, {"A", 1, 2})));
    // goes_on is asked exactly 13 times: 12 permitted steps still end in cancelled, 13 in code 0.
    constexpr int steps = 1 + 2 * (5 + 1);
    for (int allowed = 0; allowed <= steps; ++allowed) {
        int left = allowed;
        EXPECT_EQ(verifica_giacenze({.goes_on = [&] { return left-- > 0; }}).code,
            allowed < steps ? database::code::cancelled : 0);
    }
}

TEST_F(StockPrints, a_long_movement_has_its_headings_on_every_page_and_its_vat_is_worked_out_once)
{
    add(new_article("A"));
    StockMovement made = movement("ACQ", 1, std::vector<Line>(130, {"A", 1, Dec(2, 2)}));
    for (auto& row : made.rows)
        row.set(DBRM::vat_code, "22").set(DBRM::vat_rate, 22);

    Printed printed;
    print_one_mv(written(made).number(), WithSummary::yes);
    EXPECT_EQ(printed.count({"A", "A", "PZ", "1,00", "0,02", "0,02"}), 130);
    EXPECT_GE(printed.count({"Articolo", "Descrizione", "Carico"}), 3) << printed.text();
    // 130 x 0,02 makes 2,60, and 22% of that is 0,572, printed as 0,57. Rounded row by row, 0,0044
    // would come to nothing 130 times.
    EXPECT_TRUE(printed.has_line({"22", "2,60", "0,57"})) << printed.text();
}

}
