// The stock of an article is the sum of its movements, whatever was changed or deleted since.
#include "common/errors-warehouse.h"
#include "database/transaction.h"
#include "tests/warehouse/stock_fixture.h"

#include <random>

namespace norvo {

using namespace DBMG::Stock;
using StockPostings = Stockroom;

// Movements are saved out of date order on purpose: the load of day 5 comes after that of day 10
// and must not become the last purchase.
TEST_F(StockPostings, counters_and_last_costs_go_by_the_dates_and_not_by_the_order_of_saving)
{
    add(new_article("A"));
    written(movement("INIZ", 1, {{"A", 10, 5}}));
    const StockMovement twenty = written(movement("ACQ", 10, {{"A", 20, 6}}));
    written(movement("ACQ", 5, {{"A", 5, 7}}));
    written(movement("VEN", 11, {{"A", 8, 12}}));
    written(movement("RESC", 12, {{"A", 2, 12}}));
    StockMovement transfer = movement("VIS", 13, {{"A", 4}});
    transfer.head.set(DBMV::to_deposit, "02");
    written(transfer);
    written(movement("RESF", 14, {{"A", 3, 6}}));

    rules::Stock now = stock("A");
    // 10 + 20 + 5 - 8 + 2 - 3 = 26; the transfer between deposits only splits this into 22 and 4.
    EXPECT_EQ(giacenza(now), 26);
    EXPECT_EQ(std::pair(now[in_deposit[0]], now[in_deposit[1]]), std::pair(Dec(22), Dec(4)));
    // The opening stock is no purchase, and what goes back to the supplier is taken off: 20 + 5 -
    // 3 = 22 pieces, worth 120 + 35 - 18 = 137. Sales are reduced by customer returns in the same
    // way.
    EXPECT_EQ(std::pair(now[purchased], now[purchased_value].euro), std::pair(Dec(22), Dec(137)));
    EXPECT_EQ(std::pair(now[sold], now[sold_value].euro), std::pair(Dec(6), Dec(72)));
    EXPECT_EQ(std::pair(now[last_cost].euro, now[last_purchase]), std::pair(Dec(6), day(10)));
    EXPECT_EQ(std::pair(now[previous_cost].euro, now[previous_purchase]), std::pair(Dec(7), day(5)));
    EXPECT_EQ(now[last_unload], day(14));

    // Rebuilds the counters from the movements up to day 10 alone, that day included: 10 + 5 + 20
    // = 35. The result replaces what was in the variable.
    ASSERT_GE(
        StockRebuilder().agg_mg(article("A"), zrt_udp.warehouse, rules::StockYear::current, now, day(10)), 0);
    EXPECT_EQ(giacenza(now), 35);

    ASSERT_EQ(ZRTDeleteArc(DBMV::code, twenty.number()), 0);
    now = stock("A");
    EXPECT_EQ(giacenza(now), 6);
    EXPECT_EQ(std::pair(now[purchased], now[purchased_value].euro), std::pair(Dec(2), Dec(17)));
    // With the load of day 10 gone, the previous purchase has to move up to last. Nothing takes
    // its place, since the opening stock at 5 sets no purchase cost.
    EXPECT_EQ(std::pair(now[last_cost].euro, now[last_purchase]), std::pair(Dec(7), day(5)));
    EXPECT_EQ(now[previous_purchase], 0);

    // A load with a negative quantity is a return, so its later date and its cost of 9 must leave
    // the last purchase alone.
    written(movement("ACQ", 15, {{"A", -1, 9}}));  // sent back with the next delivery
    now = stock("A");
    EXPECT_EQ(std::pair(now[last_cost].euro, now[last_purchase]), std::pair(Dec(7), day(5)));
    EXPECT_EQ(verifica_giacenze({}), 0);
}

// The supplier's invoice names another price than his delivery note.
TEST_F(StockPostings, what_went_back_follows_the_corrected_cost_of_its_load)
{
    // A return follows the correction to 49 only if it bears the old cost of the load, zero
    // included. At 55 it matches no load and keeps its cost; in the last case the load between
    // also cost 61, so the return belongs to that one and stays.
    const struct {
        Dec loaded, back;
        Dec newer = {};  // the cost of a load between the two
        Dec follows;
    } cases[] = {{61, 61, 9, 49}, {61, 61, 0, 49}, {0, 0, 9, 49}, {61, 55, 9, 55}, {61, 61, 61, 61}};
    const auto check = [&](const auto& c, const std::string& code, const char* causal, const Dec& quantity) {
        add(new_article(code));
        StockMovement load = written(movement("ACQ", 5, {{code, 10, c.loaded}}));
        written(movement("ACQ", 6, {{code, 5, c.newer}}));
        const StockMovement back = written(movement(causal, 7, {{code, quantity, c.back}}));
        load = as_stored(load);
        load.rows[0].set(DBRM::unit_value, euro(49)).set(DBRM::fiscal_value, euro(49));
        written(load);
        // The return is read again because saving the load changes its stored row, while the copy
        // held here keeps the old cost.
        EXPECT_EQ(as_stored(back).rows[0][DBRM::unit_value].euro, c.follows) << code;
        // In the first case 10 at 49, 5 at 9 and 4 back at 49 make 490 + 45 - 196 = 339.
        EXPECT_EQ(stock(code)[purchased_value].euro,
            Dec(490) + Dec(5).times(c.newer, 2) - Dec(4).times(c.follows, 2))
            << code;
    };
    // Each case runs twice, as a negative purchase and as a return to the supplier. Both need
    // articles of their own, or the loads of one case would be taken for those of another.
    for (int n = 0; const auto& c : cases) {
        check(c, "N" + std::to_string(++n), "ACQ", -4);
        check(c, "R" + std::to_string(n), "RESF", 4);
    }
    EXPECT_EQ(verifica_giacenze({}), 0);
}

TEST_F(StockPostings, a_transfer_counts_in_both_warehouses_and_the_goods_of_others_in_their_deposit_alone)
{
    add(new_article("A"));
    StockMovement transfer = movement("TRAS", 1, {{"A", 4}});
    transfer.head.set(DBMV::to_warehouse, "02").set(DBMV::to_deposit, "03");
    written(transfer);
    StockMovement lent = movement("TERE", 1, {{"A", 9, 3}});
    lent.head.set(DBMV::to_deposit, "51");
    EXPECT_TRUE(written(lent).rows[0][DBRM::goods_of_others]);

    // Nothing was loaded before, so the transfer leaves the source at -4. The 9 pieces of others
    // are in the same warehouse and must not bring this to 5.
    EXPECT_EQ(giacenza(stock("A")), -4);
    // Deposit codes are not simply the index plus one: 03 is at index 2, but 51 is at 31.
    EXPECT_EQ(stock("A")[in_deposit[31]], 9);
    EXPECT_EQ(stock("A")[goods_of_others], 9);
    EXPECT_EQ(stock("A", "02")[transferred_in], 4);
    EXPECT_EQ(stock("A", "02")[in_deposit[2]], 4);
}

TEST_F(StockPostings, a_movement_that_would_move_nothing_is_refused)
{
    // Each case spoils one field of the head, and the movements have no rows, so the refusal
    // expected is about the head. A deposit that is filled in but unknown gets another code than
    // an empty one.
    const struct {
        const char* causal;
        TypedField<DBMV::Stored, std::string> field;
        const char* value;
        std::int32_t refusal;
    } cases[] = {
        {"NO", DBMV::note_number, "", refusal::unsuitable_stock_reason},
        {"ACQ", DBMV::to_warehouse, "", refusal::target_warehouse_missing},
        {"ACQ", DBMV::to_warehouse, "09", refusal::no_such_warehouse},
        {"VEN", DBMV::from_deposit, "", refusal::source_deposit_missing},
        {"VIS", DBMV::to_deposit, "00", refusal::no_such_deposit},
    };
    for (const auto& c : cases) {
        StockMovement wrong = movement(c.causal, 1, {});
        wrong.head.set(c.field, c.value);
        EXPECT_EQ(add_card(wrong), c.refusal) << c.causal << " " << c.value;
    }
}

TEST_F(StockPostings, automatic_and_final_movements_are_not_deleted)
{
    StockMovement automatic = movement("VEN", 9, {});
    automatic.head.set(DBMV::automatic);
    EXPECT_EQ(ZRTAskDelete(DBMV::code, written(automatic).number()), refusal::automatic_movement);
    const StockMovement old = written(movement("ACQ", 3, {}));
    // The limit is inclusive: a movement of day 3 is final once movements are final to day 3.
    change_settings([](auto status) { status.set(SYST::movements_final_to, day(3)); });
    EXPECT_EQ(ZRTAskDelete(DBMV::code, old.number()), refusal::final_movement);
}

TEST_F(StockPostings, the_verification_finds_what_is_wrong_mends_it_and_leaves_the_counts)
{
    add(new_article("A"));
    add(new_article("B"));
    written(movement("ACQ", 1, {{"A", 10, 2}, {"B", 1, 1}}));
    // The record is stored directly, without a movement, so that its counts no longer agree with
    // the rows. The deposit is an error to be found; the counted quantity is not derived from
    // movements and has to survive the correction.
    auto spoiled = find_record(DBMG::by_code("A"));
    spoiled[DBMG::stock[0]].set(in_deposit[4], 3).set(counted[0], 8);
    ASSERT_GE(store_record(spoiled), 0);

    std::vector<std::string> found;
    StockVerification verification;
    verification.differs = [&](const StockDifference& difference, Result written) {
        found.push_back(difference.article[DBMG::MGCD] + " in " + difference.warehouse);
        EXPECT_TRUE(written.ok() && difference.in_deposits() && !difference.in_counters());
    };
    EXPECT_EQ(verifica_giacenze(verification), 1);
    verification.corrects = true;
    // The result is the number of differences found, not of those that remain, so the correcting
    // run still returns 1 and only the next returns 0.
    EXPECT_EQ(verifica_giacenze(verification), 1);
    EXPECT_EQ(verifica_giacenze(verification), 0);
    // Two entries for three runs: the callback was called with and without correction, and not at
    // all once the stock was right.
    EXPECT_EQ(found, std::vector<std::string>(2, "A in 01"));
    EXPECT_EQ(stock("A")[counted[0]], 8);
}

TEST_F(StockPostings, the_verification_finds_a_wrong_last_cost_where_a_load_was_changed_after_the_next_one)
{
    add(new_article("A"));
    const StockMovement first = written(movement("ACQ", 5, {{"A", 1, 4}}));
    written(movement("ACQ", 5, {{"A", 1, 6}}));
    StockMovement longer = movement("ACQ", 5, {{"A", 1, 4}, {"A", 1, 5}});
    // Keeping the number makes this a change of the first load, now saved after the second. On the
    // same day the second still comes later, so the last cost stays 6 and does not become 5.
    longer.head.set(DBMV::number, first.number());
    written(longer);
    EXPECT_EQ(stock("A")[last_cost].euro, 6);
    EXPECT_EQ(verifica_giacenze({}), 0);

    auto spoiled = find_record(DBMG::by_code("A"));
    // These are the costs as they would stand if the longer load counted as the newest.
    spoiled[DBMG::stock[0]].set(last_cost, euro(5)).set(previous_cost, euro(6));
    ASSERT_GE(store_record(spoiled), 0);
    EXPECT_EQ(verifica_giacenze({}), 1);
}

TEST_F(StockPostings, after_any_saves_changes_and_deletions_the_verification_finds_nothing)
{
    // A fixed seed repeats the same draws at every run, so a round that fails can be run again.
    std::mt19937 random(19);
    const auto below = [&](int limit) { return static_cast<int>(random() % limit); };
    const auto one_of
        = [&](std::initializer_list<const char*> all) { return all.begin()[below(std::ssize(all))]; };
    for (const char* code : {"A", "B", "C"}) {
        auto made = new_article(code);
        // No movement accounts for these costs and dates, and the verification must accept them
        // all the same. Days are drawn from 0 to 11, so loads fall both before and after the
        // purchase of day 3.
        for (const auto& block : {DBMG::stock[0], DBMG::stock[1]})  // as a consolidation leaves it
            made[block].set(last_cost, euro(9)).set(last_purchase, day(3)).set(last_unload, day(2));
        ASSERT_GT(ZRTPutArchFromREFRecID(DBMG::code, 0, get_magaref_from_code("02"), made), 0);
    }

    std::vector<std::int32_t> numbers;
    for (int round = 0; round < 40; ++round) {
        Transaction quickly;
        for (int step = 0; step < 25; ++step) {
            std::vector<Line> lines(1 + below(3));
            // GONE is never added as an article, so some rows name goods that have no record. A
            // price is zero at least once in four draws.
            for (Line& line : lines)
                line = {
                    one_of({"A", "B", "C", "GONE"}), Dec(1 + below(900), 2), Dec(below(4) * below(999), 2)};
            StockMovement made = movement(
                one_of({"INIZ", "ACQ", "ACQ", "ACQ", "VEN", "RESC", "RESF", "RETS", "VIS", "TRAS", "TERU"}),
                below(12), lines);
            for (const auto& place :
                {DBMV::from_warehouse, DBMV::to_warehouse, DBMV::from_deposit, DBMV::to_deposit})
                made.head.set(place, one_of({"01", "02"}));
            made.head.set(DBMV::previous_year, below(4) == 0);

            // Until five movements exist each step adds one, so there is always something to
            // change or delete, and the draw below the size never divides by zero.
            const int action = numbers.size() < 5 ? 0 : below(3);
            const auto other = numbers.begin() + (action ? below(std::ssize(numbers)) : 0);
            if (action == 0) {
                numbers.push_back(written(made).number());
            } else if (action == 1) {
                // With the number of a stored movement the new content replaces it, and may change
                // its reason, day, places and rows all at once.
                made.head.set(DBMV::number, *other);
                written(made);
            } else {
                ASSERT_EQ(ZRTDeleteArc(DBMV::code, *other), 0);
                numbers.erase(other);
            }
        }
        ASSERT_GE(quickly.commit(), 0);
        // Checked after each commit of 25 steps, not only after all 1000, so that a failure names
        // the round in which the counters went astray.
        ASSERT_EQ(verifica_giacenze({}), 0) << "in round " << round;
    }
}

}
