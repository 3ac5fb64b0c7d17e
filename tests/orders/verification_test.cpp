/*
 * Spoils movements, order rows and article totals behind the program's back and checks that the
 * verification of orders tells each difference and mends what it can. A first run without corrects
 * only reports, through the panel's print; a second one corrects; a third must find nothing but
 * what can't be mended. The return value is the number of differences in that run, corrected or
 * not.
 */
#include "common/stock.h"
#include "norvo/orders/order_verification.h"
#include "norvo/orders/order_verification_print.h"
#include "records/DBRM.h"
#include "tests/orders/orders_fixture.h"
#include "tests/prints/printed.h"

using namespace norvo;

TEST_F(Orders, the_verification_finds_and_corrects_what_the_movements_do_not_bear_out)
{
    deliver(30);
    ASSERT_EQ(verifica_ordini({}), 0);
    // The delivery of 30 now names a row it wasn't made for.
    change(DBRM::by_order(1), [](auto& row) { row.set(DBRM::order_row, 2); });
    // The row should have 30 delivered and 20 carried over, 50 in all, but says 4. By that wrong
    // figure 46 would be committed, against the 20 that the article has.
    change(DBRO::by_head(1, 1), [](auto& row) { row.set(DBRO::evaded, 4).set(DBRO::carried_over, 20); });
    change(DBMG::by_code("MAC"), [](auto& article) { article.set(DBMG::on_order, 5); });
    {
        Printed printed;
        EXPECT_EQ(OrderVerificationPanel().run({}), 0);
        EXPECT_TRUE(printed.has_line({"RMRO", "1", "1", "TAZ"}));
        EXPECT_TRUE(printed.has_line({"CLI", "1", "1", "TAZ", "4,00", "50,00"}))
            << testing::PrintToString(printed.lines());
        EXPECT_TRUE(printed.has_line({"CLI", "TAZ", "20,00", "46,00"}));
        EXPECT_TRUE(printed.has_line({"MG F", "MAC", "5,00", "0,00"}));
    }
    EXPECT_EQ(verifica_ordini({.corrects = true}), 4);
    EXPECT_EQ(verifica_ordini({}), 0);
    EXPECT_TRUE(find_record(DBRO::by_head(1, 1))[DBRO::fully_evaded]);
    EXPECT_EQ(find_record(DBOR::by_internal_number(1))[DBOR::state], lors::partly_evaded);
    EXPECT_EQ(find_record(DBMG::by_code("TAZ"))[DBMG::committed], 0);
}

TEST_F(Orders, a_delivery_that_named_another_row_stays_corrected_when_its_note_is_saved_again)
{
    Document note = draft("DT", 10, bar, {{"TAZ", 30}});
    note.rows[0].set(DBRI::order, 1).set(DBRI::order_row, 1);
    note = saved(note);
    // Note and movement agree on the wrong row. Both have to be corrected, or saving the note
    // would bring row 2 back.
    change(DBRI::by_head(note.number(), 1), [](auto& row) { row.set(DBRI::order_row, 2); });
    change(DBRM::by_order(1), [](auto& row) { row.set(DBRM::order_row, 2); });
    EXPECT_EQ(verifica_ordini({.corrects = true}), 1);
    ASSERT_GE(read_card(note.number(), note), 0);
    ASSERT_GT(put_card(note), 0);
    EXPECT_EQ(verifica_ordini({}), 0);
}

TEST_F(Orders, a_movement_of_an_article_that_was_not_ordered_is_told_and_stays)
{
    deliver(30);
    change(DBRM::by_order(1), [](auto& row) { row.set(DBRM::article, "MAC"); });
    change(DBRO::by_head(1, 1), [](auto& row) { row.set(DBRO::evaded_difference, euro(18)); });
    {
        Printed printed;
        EXPECT_EQ(OrderVerificationPanel().run({}), 0);
        EXPECT_TRUE(printed.has_line({"TAZ", "30,00", "0,00", "L'evaso non è quello dei movimenti"}))
            << printed.text();
        EXPECT_TRUE(printed.has_line({"MAC  30,00  2  1  L'ordine non ha l'articolo del movimento"}))
            << printed.text();
    }
    // Three differences are met, yet the movement of MAC can't be given to a row of TAZ and is met
    // again below. Since it evades nothing, the order is merely confirmed again.
    EXPECT_EQ(verifica_ordini({.corrects = true}), 3);
    EXPECT_EQ(find_record(DBOR::by_internal_number(1))[DBOR::state], lors::confirmed);
    EXPECT_EQ(find_record(DBRO::by_head(1, 1))[DBRO::evaded_difference].euro, Dec());
    OrderDifference left;
    EXPECT_EQ(verifica_ordini({.differs = [&](const OrderDifference& difference) { left = difference; }}), 1);
    EXPECT_EQ(left.kind, OrderDifference::Kind::article_not_ordered);
    EXPECT_EQ(left.found, 30);
}
