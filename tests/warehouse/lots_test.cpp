// A lot has on hand what its rows loaded, less what they unloaded.
#include "common/errors-warehouse.h"
#include "norvo/trade/lots.h"
#include "records/DBLO.h"
#include "records/DBRT.h"
#include "tests/warehouse/stock_fixture.h"

namespace norvo {

class LotPostings : public Stockroom {
protected:
    LotPostings() { add(new_article("A")); }

    // Gives row 1 exactly these lots: those of an earlier call that are not in the list are taken
    // off again, with what they had loaded.
    static Result give(const StockMovement& to, Lots lots)
    {
        const RowWithLots rows[] = {{1, "A", std::move(lots)}};
        return manage_mv2lotti(to.head, rows);
    }
    static Dec on_hand(std::string_view lot)
    {
        return find_record(DBLO::by_article("A", lot))[DBLO::on_hand];
    }
};

TEST_F(LotPostings, lots_come_and_go_with_the_rows_of_their_movement)
{
    const StockMovement load = written(movement("ACQ", 1, {{"A", 12}}));
    ASSERT_GE(give(load, {{0, "L5", 5, day(0), day(90)}, {0, "L7", 7}}), 0);
    std::map<int, Lots> rows;
    ASSERT_GE(lotti2dds(load.number(), rows), 0);
    EXPECT_EQ(check_qta_lotti(12, rows[1]), 0);
    EXPECT_EQ(rows[1][0].expires, day(90));

    // L5 goes back as it was read and L7 is left out, so L7 falls from 7 to 0. The empty list
    // after it removes the head of the lots too.
    ASSERT_GE(give(load, {rows[1][0]}), 0);
    EXPECT_EQ(std::pair(on_hand("L5"), on_hand("L7")), std::pair(Dec(5), Dec(0)));
    ASSERT_GE(give(load, {}), 0);
    EXPECT_EQ(on_hand("L5"), 0);
    EXPECT_EQ(get_mlnumint_from_mvnumint(load.number()), 0);

    // The lots add up to 150 though the row has 12: comparing the two is the work of
    // check_qta_lotti, and the posting accepts them.
    Lots serials;
    for (int n = 1; n <= 150; ++n)
        serials.push_back({0, "S" + std::to_string(n), 1});
    ASSERT_GE(give(load, serials), 0);
    EXPECT_EQ(on_hand("S150"), 1);
    ASSERT_EQ(ZRTDeleteArc(DBMV::code, load.number()), 0);
    EXPECT_EQ(on_hand("S150"), 0);
    EXPECT_FALSE(has_record(DBRT::by_head()));
}

TEST_F(LotPostings, the_last_pieces_of_a_lot_are_unloaded_only_once)
{
    change_settings([](auto status) { status.set(SYST::checks_lot_stock); });
    ASSERT_GE(give(written(movement("ACQ", 1, {{"A", 5}})), {{0, "L", 5}}), 0);
    const StockMovement first = written(movement("VEN", 2, {{"A", 4}}));
    ASSERT_GE(give(first, {{0, "L", 4}}), 0);
    // Posted again, the same row first gives back its own 4, so it finds 5 and not the 1 that is
    // left.
    ASSERT_GE(give(first, {{0, "L", 4}}), 0);

    // One piece is left and two are asked for. The refusal must undo the whole posting, also the
    // lot NEW that comes before the one at fault.
    EXPECT_EQ(
        give(written(movement("VEN", 2, {{"A", 2}})), {{0, "NEW", 0}, {0, "L", 2}}), refusal::lot_too_small);
    EXPECT_EQ(on_hand("L"), 1);
    EXPECT_FALSE(has_record(DBLO::by_lot("NEW")));
}

TEST_F(LotPostings, a_load_stays_while_goods_of_its_lot_are_sold)
{
    change_settings([](auto status) { status.set(SYST::checks_lot_stock); });
    const StockMovement load = written(movement("ACQ", 1, {{"A", 5}}));
    ASSERT_GE(give(load, {{0, "L", 5}}), 0);
    const StockMovement sale = written(movement("VEN", 2, {{"A", 3}}));
    ASSERT_GE(give(sale, {{0, "L", 3}}), 0);
    // Without the load the lot would stand at -3, so the sale has to go first.
    EXPECT_EQ(ZRTDeleteArc(DBMV::code, load.number()), refusal::lot_has_left);
    ASSERT_EQ(ZRTDeleteArc(DBMV::code, sale.number()), 0);
    EXPECT_EQ(ZRTDeleteArc(DBMV::code, load.number()), 0);
}

}
