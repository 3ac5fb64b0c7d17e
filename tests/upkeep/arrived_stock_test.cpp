/*
 * Stores an article that brings stock totals from elsewhere and checks how its later movements
 * count on top of them. note_stock_arrives is called first, begin_with_its_stock then works on the
 * filled record before it is stored. move() adds a movement of one row, and stock() runs the stock
 * verification before it reads the quantity, so the numbers are compared after a fresh check.
 * MovementsThatFollow objects bracket groups of movements and take out again those that the
 * brought totals already contain.
 */
#include "norvo/upkeep/arrived_stock.h"

#include "kt4/base/date.h"
#include "norvo/warehouse/stock_verification.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "tests/upkeep/by_hand.h"

namespace norvo {

namespace {

class ArrivedStock : public ByHand {
protected:
    static void move(DayNumber day, const char* causal, int pieces)
    {
        WholeCard<DBMV::Stored, DBRM::Stored> moved;
        const bool is_load = std::string_view(causal) == "ACQ";
        moved.head.set(DBMV::date, day).set(DBMV::causal, causal);
        moved.head.set(DBMV::kind, is_load ? DBMV::load : DBMV::unload);
        // A load names the warehouse and deposit that receive the goods, an unload those that give
        // them, so one helper serves both directions.
        moved.head.set(is_load ? DBMV::to_warehouse : DBMV::from_warehouse, "01");
        moved.head.set(is_load ? DBMV::to_deposit : DBMV::from_deposit, "01");
        moved.rows.emplace_back().set(DBRM::article, "LAM").set(DBRM::fiscal_quantity, pieces);
        moved.rows[0].set(DBRM::quantity, rules::RowQuantity(pieces)).set(DBRM::fiscal_value, euro(2));
        ASSERT_GT(add_card(moved), 0);
    }
    static Dec stock()
    {
        EXPECT_EQ(verifica_giacenze({}), 0);
        return giacenza(rules::stock_on_hand(find_record(DBMG::by_code("LAM"))));
    }
};

}

TEST_F(ArrivedStock, is_what_an_article_begins_with_until_its_own_movements_follow)
{
    using namespace DBMG::Stock;
    Record<DBMG::Stored> lamp;
    lamp.set(DBMG::MGCD, "LAM").set(DBMG::MGDE, "Lampada").set(DBMG::kept_in_stock, true);
    // Ten bought less three sold are the seven on hand and in the deposit; the figures agree with
    // one another.
    lamp[DBMG::stock[0]].set(purchased, 10).set(purchased_value, euro(20)).set(own_goods, 7);
    lamp[DBMG::stock[0]].set(sold, 3).set(sold_value, euro(6)).set(in_deposit[0], 7);
    lamp[DBMG::stock[0]].set(last_purchase, today() - 2).set(last_unload, today() - 1);
    ASSERT_EQ(note_stock_arrives(), 0);
    begin_with_its_stock(lamp, company_status());
    ASSERT_GT(store_record(lamp, 0), 0);
    EXPECT_EQ(stock(), Dec(7));
    move(today(), "VEN", 2);  // here
    EXPECT_EQ(stock(), Dec(5));

    // Made before the sales that it is to judge. The last unload was yesterday, so yesterday's 3
    // pieces are in the totals already and today's 1 is not: 5 becomes 4.
    const MovementsThatFollow sales;
    move(today() - 1, "VEN", 3);
    move(today(), "VEN", 1);  // there, after its articles had left
    ASSERT_GE(sales.take_out_of_stock(), 0);
    EXPECT_EQ(stock(), Dec(4));
    // The 10 loaded on the day of the last purchase are already counted, the 4 of tomorrow are
    // not: 4 becomes 8.
    const MovementsThatFollow others;
    move(today() - 2, "ACQ", 10);
    move(today() + 1, "ACQ", 4);  // the other installation went on
    ASSERT_GE(others.take_out_of_stock(), 0);
    EXPECT_EQ(stock(), Dec(8));
    EXPECT_EQ(find_record(DBMG::by_code("LAM"))[DBMG::stock[1]][purchased], Dec(0));
}

}
