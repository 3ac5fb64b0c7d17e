/*
 * Drives the stock count end to end: a test posts movements, notes what was counted on the article
 * card, prints the panel of differences with corrections switched on, then reads back the stock
 * and the correction movements. The fixtures build on each other: the base one holds the panel
 * options and the helpers, one adds movements written or altered after the correction, another
 * replaces the clock so that a test can pass from day to day. Order matters throughout, because a
 * count is compared with the books of its own day and a movement typed before or after it may
 * change the result. Many tests end with verifica_giacenze, which must find nothing to put right
 * once the corrections are written.
 */
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "norvo/trade/lots.h"
#include "norvo/warehouse/inventory_adjustment.h"
#include "norvo/warehouse/inventory_counts.h"
#include "norvo/warehouse/jobs/consolidation.h"
#include "norvo/warehouse/prints/inventory.h"
#include "records/DBLO.h"
#include "rules/stock_count.h"
#include "tests/warehouse/print_fixture.h"

#include <sstream>

namespace norvo {

class PhysicalInventory : public WarehousePrints {
protected:
    PhysicalInventory()
    {
        wanted.kind = INFI::Kind::differences;
        wanted.adjusts = true;
        wanted.date = day(30);
    }

    // Notes a count on the article card without correcting anything; that happens when the panel
    // is printed. The range of deposits is half open and starts from zero, so {4, 5} is the
    // deposit "05" alone. A failed ASSERT leaves only this helper, and the test goes on.
    static void count(std::string_view code, rules::Deposits deposits, const Dec& counted, int on = 30)
    {
        auto found = find_record(DBMG::by_code(code));
        rules::note_count(found, {deposits, day(on), counted});
        ASSERT_GE(store_record(found), 0);
    }
    static Dec held(std::string_view code, std::string_view deposit)
    {
        return stock(code)[DBMG::Stock::in_deposit[get_offset_from_code_deposito(deposit)]];
    }
    // The causal of each, and how many rows it has.
    static std::string corrections(int on = 30)
    {
        std::string all;
        // Only movements dated on that day are seen, so a correction written for another day
        // leaves the string as it was. The scan gives heads, and the whole card has to be read to
        // count its rows. Two full cards and a short one give "RETC 50;RETC 50;RETS 1;", and a day
        // without movements gives an empty string.
        for (const auto& head : scan(DBMV::by_date(day(on)))) {
            StockMovement whole;
            EXPECT_GE(read_card(head.id, whole), 0);
            all += head[DBMV::causal] + " " + std::to_string(whole.rows.size()) + ";";
        }
        return all;
    }

    INFI::Options wanted;
};

TEST_F(PhysicalInventory, a_shortage_leaves_the_deposit_that_was_counted_and_only_once)
{
    add_article("A");
    post("ACQ", 1, {{"A", 14, 2}});
    // Moves 10 of the 14 to the deposit "05", so the books say 4 and 10. The count of 8 then makes
    // a difference of -2 in "05", and "01" has to keep its 4.
    post("VIS", 2, {{"A", 10, 2}}, "01/01", "01/05");
    count("A", {4, 5}, 8);
    // The card is read again after the count was noted, otherwise storing it would wipe the count
    // out. The wrong purchased figure gives verifica_giacenze something to correct, and the
    // differences printed below prove that the waiting count outlives that repair.
    auto spoiled = find_record(DBMG::by_code("A"));
    spoiled[DBMG::stock[0]].set(DBMG::Stock::purchased, 7);
    ASSERT_GE(store_record(spoiled), 0);
    ASSERT_EQ(verifica_giacenze({.corrects = true}), 1);

    wanted.deposits = INFI::Deposits::one;
    wanted.deposit = "05";
    print<InventoryPanel>(wanted);
    EXPECT_TRUE(has({"A", "10,00", "8,00", "-2,00"}));
    EXPECT_EQ(std::tuple(held("A", "01"), held("A", "05")), std::tuple(Dec(4), Dec(8)));
    // The first print used the count up, so the second one has no row for the article and the day
    // keeps its single correction.
    print<InventoryPanel>(wanted);
    EXPECT_FALSE(has({"A"}));
    EXPECT_EQ(corrections(), "RETS 1;");
}

TEST_F(PhysicalInventory, the_goods_of_others_are_corrected_by_causals_of_their_own)
{
    add_article("A");
    add_article("B");
    post("ACQ", 1, {{"A", 3, 2}});
    post("TERE", 1, {{"A", 10}, {"B", 10}}, "01/50", "01/50");
    // The count of 99 belongs to a deposit outside the group that is printed. It must leave no
    // trace: A goes from 10 to 12 with TERE, B from 10 to 9 with TERU, and the own deposit stays
    // at 3.
    count("A", {30, 31}, 99);
    count("A", rules::deposits_of_others, 12);
    count("B", rules::deposits_of_others, 9);
    wanted.deposits = INFI::Deposits::of_others;
    print<InventoryPanel>(wanted);
    EXPECT_EQ(corrections(), "TERE 1;TERU 1;");
    EXPECT_EQ(
        std::tuple(held("A", "50"), held("B", "50"), held("A", "01")), std::tuple(Dec(12), Dec(9), Dec(3)));
}

TEST_F(PhysicalInventory, corrections_follow_the_definitive_cards_and_fill_movements_of_fifty_rows)
{
    // The 120 articles have no stock and one piece counted, so each needs one more. With at most
    // fifty rows to a movement that makes 50, 50 and 20, while SHORT goes down from 1 to 0 and
    // needs a movement with the other causal.
    for (int code = 100; code < 220; ++code) {
        add_article(std::to_string(code));
        count(std::to_string(code), rules::own_deposits, 1);
    }
    add_article("SHORT");
    post("ACQ", 1, {{"SHORT", 1, 2}});
    count("SHORT", rules::own_deposits, 0);

    // The cards are final up to the very day of the inventory, so the panel refuses and the print
    // must write nothing. With day 29 as the last final one, day 30 is free again.
    make_final(30);
    InventoryPanel panel;
    panel.options = wanted;
    EXPECT_EQ(panel.refusal().code, warning::inventory_before_final);
    print<InventoryPanel>(wanted);
    EXPECT_EQ(corrections(), "");

    make_final(29);
    // Changes only the panel's copy of the options. The print below still asks for day 30, where
    // corrections() looks.
    panel.options.date = 0;
    EXPECT_EQ(panel.refusal().code, 0);
    print<InventoryPanel>(wanted);
    EXPECT_EQ(corrections(), "RETC 50;RETC 50;RETC 20;RETS 1;");
    EXPECT_EQ(verifica_giacenze({}), 0);
}

TEST_F(PhysicalInventory, what_nobody_counted_stays_and_a_count_corrects_its_own_day_once)
{
    for (const char* code : {"A", "B", "C"})
        add_article(code);
    // On day 10 the books have 26 of A in "01", since 4 went to "05" on day 2, and the count of 25
    // gives -1. The sale of day 12 comes on top of that: 26 - 1 - 5 = 20. B was counted as the
    // books had it, and nobody counted C, so neither gets a row.
    post("ACQ", 1, {{"A", 30, 2}, {"B", 30, 2}, {"C", 30, 2}});
    post("VIS", 2, {{"A", 4, 2}}, "01/01", "01/05");
    post("VEN", 12, {{"A", 5, 3}, {"B", 5, 3}});
    count("A", {0, 1}, 25, 10);  // 26 on that day; the deposit 05 wasn't counted
    count("B", rules::own_deposits, 30, 10);

    print<InventoryPanel>(wanted);
    EXPECT_TRUE(has({"A", "26,00", "25,00", "-1,00"}));
    EXPECT_FALSE(has({"B"}) || has({"C"}));
    EXPECT_EQ(corrections(10), "RETS 1;");
    EXPECT_EQ(
        std::tuple(held("A", "01"), held("A", "05"), held("B", "01")), std::tuple(Dec(20), Dec(4), Dec(25)));

    // New sales don't bring the old counts back to life: they were used up by the first print, and
    // day 30 stays without corrections.
    post("VEN", 31, {{"A", 7, 3}, {"B", 7, 3}});
    print<InventoryPanel>(wanted);
    EXPECT_EQ(corrections(), "");

    count("B", rules::own_deposits, 30, 31);  // typed later, but of the tenth
    // The count of B is noted for day 31 while the panel asks for day 10, so B isn't listed.
    wanted.date = day(10);
    print<InventoryPanel>(wanted);
    EXPECT_FALSE(has({"B"}));
    EXPECT_EQ(verifica_giacenze({}), 0);
}

// A movement that came late, once somebody has said that its goods were counted.
class GoodsThatCameLate : public PhysicalInventory {
protected:
    GoodsThatCameLate()
    {
        add_article("A");
        add_article("B");
        post("ACQ", 1, {{"A", 200, 2}, {"B", 50, 2}});
    }

    // Counts A on day 30 and has it corrected at once. A range of one deposit also narrows the
    // panel to that deposit; with a wider one the panel keeps the deposits it had.
    void correct_to(const Dec& counted, rules::Deposits deposits = {0, 1})
    {
        count("A", deposits, counted);
        if (deposits.end - deposits.first == 1) {
            wanted.deposits = INFI::Deposits::one;
            wanted.deposit = depocode_from_index(deposits.first);
        }
        print<InventoryPanel>(wanted);
    }
    // Starts from the stored movement, since the caller's copy may be older than the last change.
    // That is how the mark set here is still on the movement when change() is called with the same
    // constant.
    static StockMovement mark(StockMovement movement)
    {
        movement = as_stored(movement);
        movement.head.set(DBMV::were_counted);
        return written(movement);
    }
    static StockMovement change(StockMovement movement, const Dec& quantity)
    {
        movement = as_stored(movement);
        movement.rows[0]
            .set(DBRM::quantity, rules::RowQuantity(quantity))
            .set(DBRM::fiscal_quantity, quantity);
        return written(movement);
    }
    static void remove(const StockMovement& movement)
    {
        ASSERT_GE(ZRTDeleteArc(DBMV::code, movement.number()), 0);
    }
    // Runs after each test of this fixture and before the base fixture is taken down, so the
    // records can still be read. However the late movements were altered, the stock must agree
    // with them.
    ~GoodsThatCameLate() override { EXPECT_EQ(verifica_giacenze({}), 0); }
};

TEST_F(GoodsThatCameLate, leave_the_counted_stock_however_they_are_corrected)
{
    correct_to(190);
    // The late sale first takes 10 off the corrected 190. The mark says that those goods were
    // already gone when A was counted, so A returns to 190. B wasn't counted, and its sale of 5
    // stays: 50 - 5 = 45.
    const StockMovement late = written(movement("VEN", 29, {{"A", 10, 3}, {"B", 5, 3}}));
    EXPECT_EQ(held("A", "01"), Dec(180));
    mark(late);
    EXPECT_EQ(std::tuple(held("A", "01"), held("B", "01")), std::tuple(Dec(190), Dec(45)));
    change(late, 13);
    EXPECT_EQ(held("A", "01"), Dec(190));

    // Read back so as to carry the mark and the quantity of 13. Dated after the count, the sale is
    // taken off it, 190 - 13 = 177, mark or no mark; back on the day of the count it is covered
    // again.
    StockMovement of_january = as_stored(late);
    of_january.head.set(DBMV::date, day(31));
    written(of_january);
    EXPECT_EQ(held("A", "01"), Dec(177));
    of_january.head.set(DBMV::date, day(30));
    written(of_january);
    EXPECT_EQ(held("A", "01"), Dec(190));
    remove(late);
    EXPECT_EQ(std::tuple(held("A", "01"), held("B", "01")), std::tuple(Dec(190), Dec(50)));
    EXPECT_EQ(corrections(), "RETS 1;");
}

TEST_F(GoodsThatCameLate, may_have_arrived_too)
{
    // The count is 12 above the books, and the load that explains them turns up later. Once marked
    // it must not add them twice, and removing it leaves 212 as well.
    correct_to(212);
    const StockMovement late = mark(written(movement("ACQ", 20, {{"A", 12, 2}})));
    EXPECT_EQ(held("A", "01"), Dec(212));
    remove(late);
    EXPECT_EQ(held("A", "01"), Dec(212));
}

TEST_F(GoodsThatCameLate, that_were_in_the_books_when_they_were_counted_need_no_mark)
{
    // Already written when the count is noted: the books say 190, and 188 are counted. Changing
    // the sale to 12 or removing it moves the books, never the 188 that were seen.
    const StockMovement sale = written(movement("VEN", 20, {{"A", 10, 3}}));
    correct_to(188);
    change(sale, 12);
    EXPECT_EQ(held("A", "01"), Dec(188));
    remove(sale);
    EXPECT_EQ(held("A", "01"), Dec(188));
    // What was sold after the count isn't its business.
    const StockMovement next = written(movement("VEN", 31, {{"A", 8, 3}}));
    change(next, 7);
    EXPECT_EQ(held("A", "01"), Dec(181));
    remove(next);
    EXPECT_EQ(held("A", "01"), Dec(188));
}

TEST_F(GoodsThatCameLate, of_a_group_are_those_that_were_counted_in_it)
{
    correct_to(190, rules::own_deposits);
    // The goods go from "01" to "05" on the day before the count. The mark keeps "01" at the
    // counted 190 instead of 180, and "05" still receives its 10.
    StockMovement lent = movement("VIS", 29, {{"A", 10, 2}});
    lent.head.set(DBMV::to_deposit, "05");
    mark(written(lent));
    EXPECT_EQ(std::tuple(held("A", "01"), held("A", "05")), std::tuple(Dec(190), Dec(10)));
}

TEST_F(GoodsThatCameLate, take_their_lots_off_the_correction)
{
    change_settings([](auto status) {
        status.set(SYST::lots_on_loads).set(SYST::lots_on_unloads);
        status.set(SYST::LGID, day(1)).set(SYST::SLGD, day(1));
    });
    add(new_article("C").set(DBMG::has_lots, true));
    const StockMovement load = written(movement("ACQ", 1, {{"C", 9, 2}}));
    // The movement has to be written first, because the lots are attached to its head. A lot
    // without a card yet is given the number 0; the sale below passes the number read from the
    // card.
    const RowWithLots loaded[] = {{1, "C", {{0, "L1", 9}}}};
    ASSERT_GE(manage_mv2lotti(load.head, loaded), 0);
    const auto on_hand = [] { return Dec(find_record(DBLO::by_article("C", "L1"))[DBLO::on_hand]); };
    count("C", {0, 1}, 6);
    // A is counted just as the books have it, so this call serves to print the panel, which also
    // corrects C from 9 to 6. C has one lot, and the lot goes down with it.
    correct_to(200);
    ASSERT_EQ(on_hand(), Dec(6));

    const StockMovement late = written(movement("VEN", 29, {{"C", 2, 3}}));
    const std::int32_t lot = find_record(DBLO::by_article("C", "L1"))[DBLO::number];
    const RowWithLots sold[] = {{1, "C", {{lot, "L1", 2}}}};
    ASSERT_GE(manage_mv2lotti(late.head, sold), 0);
    // The sale took 2 from the article and 2 from the lot. The mark has to give back both, or the
    // lot would stay at 4 while the deposit says 6.
    mark(late);
    EXPECT_EQ(std::tuple(held("C", "01"), on_hand()), std::tuple(Dec(6), Dec(6)));
}

TEST_F(PhysicalInventory, counts_that_all_match_are_done_too)
{
    add_article("A");
    post("ACQ", 1, {{"A", 10, 2}});
    count("A", rules::own_deposits, 10);
    // Without corrections the panel only reports, and the count must go on waiting. With them it
    // is used up, although there is no difference and so no movement to write. The message is the
    // same both times.
    for (const bool adjusts : {false, true}) {
        wanted.adjusts = adjusts;
        print<InventoryPanel>(wanted);
        const auto waiting = rules::counts_of(find_record(DBMG::by_code("A")), rules::own_deposits);
        EXPECT_EQ(waiting.empty(), adjusts);
        EXPECT_EQ(printed->desk.said, std::vector<std::string> {"I conteggi corrispondono alle giacenze."});
    }
    EXPECT_EQ(corrections(), "");
}

TEST_F(PhysicalInventory, what_was_counted_before_a_consolidation_is_counted_again)
{
    add_article("A");
    post("ACQ", 1, {{"A", 10, 2}});
    count("A", rules::own_deposits, 10, 5);
    post("VEN", 9, {{"A", 3, 3}});
    make_final(10);
    {
        // Ends with the block, before the panel is used.
        const Unattended desk;
        ASSERT_EQ(ConsolidationPanel().run({.cut_off = day(10)}), 0);
    }
    InventoryPanel panel;
    panel.options = wanted;
    for (const auto& [on, is_refused] : {std::pair(9, true), {10, false}}) {
        panel.options.date = day(on);
        EXPECT_EQ(panel.refusal().code == refusal::stock_is_consolidated, is_refused) << on;
    }
    // The count of day 5 lies before the consolidation and can no longer be compared with the
    // books. It isn't applied: the person is asked to count A again, and the stock stays at 10 - 3
    // = 7.
    print<InventoryPanel>(wanted);
    EXPECT_TRUE(printed->desk.said.back().ends_with("Conta di nuovo: A.")) << printed->desk.said.back();
    EXPECT_EQ(held("A", "01"), Dec(7));
}

TEST_F(PhysicalInventory, the_minimum_stock_of_each_deposit_outlasts_a_count)
{
    using DBMG::Stock::counted;
    add_article("A");
    post("ACQ", 1, {{"A", 10, 2}});
    auto article = find_record(DBMG::by_code("A"));
    // The minimum stock is kept in the same fields that hold counts. A waiting count may therefore
    // push a minimum to another stock of the card, and stock_with_minimum tells where it is. After
    // the correction both must be back where they were set.
    article[DBMG::stock[0]].set(counted[0], 25).set(counted[1], 8);
    ASSERT_GE(store_record(article), 0);
    const auto minimums = [] {
        const auto now = find_record(DBMG::by_code("A"));
        const auto of
            = [&](int deposit) { return now[rules::stock_with_minimum(now, deposit)][counted[deposit]]; };
        return std::pair(of(0), of(1));
    };
    for (const rules::Deposits deposits : {rules::Deposits {0, 1}, rules::own_deposits}) {
        // The second count replaces the first one: the stock becomes 7, not 9, and the minimums
        // mustn't be mistaken for counts on the way.
        for (const int pieces : {9, 7}) {  // counted again
            count("A", deposits, pieces);
            EXPECT_EQ(minimums(), std::pair(Dec(25), Dec(8)));
        }
        print<InventoryPanel>(wanted);
        EXPECT_EQ(held("A", "01"), Dec(7));
        EXPECT_EQ(std::pair(stock("A")[counted[0]], stock("A")[counted[1]]), std::pair(Dec(25), Dec(8)));
        post("ACQ", 1, {{"A", 3, 2}});
    }
}

TEST_F(PhysicalInventory, last_year_is_counted_on_its_own_days)
{
    rules::Settings settings = rules::settings();
    settings.works_on_previous_year = true;
    settings.previous_year.end = day(15);
    xx_do_local_set(settings);
    EXPECT_EQ(check_day_of_count(day(15)), 0);
    EXPECT_EQ(check_day_of_count(day(16)), warning::date_outside_year);
}

TEST_F(PhysicalInventory, differences_that_two_colleagues_read_are_corrected_once)
{
    add_article("A");
    post("ACQ", 1, {{"A", 10, 2}});
    count("A", rules::own_deposits, 8);
    // Both calls get the same list, as if two people had it on their screens. The first corrects
    // 10 to 8; the second finds the count already used and must not take off another 2.
    const CountDifference read[] = {{"A", {rules::own_deposits, day(30), 8}, -2}};
    LeftToPerson left;
    EXPECT_EQ(agg_genera_mv(read, left).code, 1);
    EXPECT_EQ(agg_genera_mv(read, left).code, 0);
    EXPECT_EQ(held("A", "01"), Dec(8));
}

// Seventy are in the books. Each case says in order what is typed, and what must be there in the end.
struct DayOfCounting {
    const char* steps;
    int left;

    // googletest calls this to describe the parameter, so a failure shows the steps instead of raw
    // bytes.
    friend void PrintTo(const DayOfCounting& day, std::ostream* out) { *out << day.steps; }
};

class DaysOfCounting : public PhysicalInventory {
protected:
    DaysOfCounting()
    {
        begin_day(10);
        // No day is asked for, because the steps move the clock while the test runs.
        wanted.date = 0;
    }
    // The clock is shared by the whole process, and the tests that follow mustn't inherit the
    // invented day.
    ~DaysOfCounting() override { install_clock(nullptr); }

    static void begin_day(int number)
    {
        // Static, so that the function given to install_clock can read it without capturing
        // anything. A later call changes the day for a clock that is already installed.
        static DayNumber now;
        now = day(number);
        install_clock([] {
            const CalendarDate date = calendar_date(now);
            // The casts are needed because a braced initializer doesn't accept a narrowing
            // conversion.
            return DateRecord {.year = static_cast<std::int16_t>(date.year),
                .month = static_cast<std::int16_t>(date.month),
                .day = static_cast<std::int16_t>(date.day)};
        });
    }
};

class CountedWhileGoodsMove : public DaysOfCounting, public testing::WithParamInterface<DayOfCounting> {
protected:
    CountedWhileGoodsMove()
    {
        for (const char* code : {"A", "B"})
            add_article(code);
        post("ACQ", 1, {{"A", 70, 2}, {"B", 70, 2}});
    }

    // The paper is the last one that was typed, with as many of another article.
    void play(const std::string& step, int number)
    {
        // Words that change a paper work on the last one typed, so one of sell, load or send must
        // come first. A word that matches none of the branches prints the panel, which is how
        // "correct" works. The day of a count is passed as today() - day(0), since count() turns
        // it into a date again.
        if (step == "day")
            begin_day(number);
        else if (step == "count" || step == "count_other")
            count(step == "count" ? "A" : "B", rules::own_deposits, number, today() - day(0));
        else if (step == "sell" || step == "load" || step == "send") {
            paper = movement(step == "sell" ? "VEN"
                    : step == "load"        ? "ACQ"
                                            : "TRAS",
                1, {{"A", number, 2}, {"B", number, 2}});
            // Replaces the day 1 given to movement() with the current day. Only "send" goes to the
            // warehouse "02".
            paper.head.set(DBMV::date, today()).set(DBMV::to_warehouse, step == "send" ? "02" : "01");
            paper = written(paper);
        } else if (step == "really") {
            paper = as_stored(paper);
            // Changes only the first row, the one of A. The row of B keeps the quantity that was
            // typed.
            paper.rows[0].set(DBRM::quantity, rules::RowQuantity(number)).set(DBRM::fiscal_quantity, number);
            written(paper);
        } else if (step == "dated") {
            paper = as_stored(paper);
            paper.head.set(DBMV::date, day(number));
            written(paper);
        } else if (step == "never")
            ASSERT_GE(ZRTDeleteArc(DBMV::code, paper.number()), 0);
        else
            print<InventoryPanel>(wanted);
    }

    StockMovement paper;
};

TEST_P(CountedWhileGoodsMove, leave_what_lies_on_the_shelf)
{
    // A correction is added at the end, so that a case which doesn't ask for one is still brought
    // to its final stock. The loop stops when no complete pair is left.
    std::istringstream steps(std::string(GetParam().steps) + " correct 0");
    std::string step;
    for (int number = 0; steps >> step >> number;)
        play(step, number);
    EXPECT_EQ(held("A", "01"), Dec(GetParam().left));
    EXPECT_EQ(verifica_giacenze({}), 0);
}

// With a count and a paper on the same day, the figures say whether the paper was in the count.
// "count 69 sell 5" leaves 69 - 5 = 64, but "count 63 sell 7" leaves 63, as 70 - 7 is just what
// was counted. Likewise "count 110 load 40" stays at 110 and "count 69 load 40" gives 109. A paper
// typed after the count and then altered moves the result, as in 69 - 7 = 62; one that the count
// already included doesn't.
INSTANTIATE_TEST_SUITE_P(Days, CountedWhileGoodsMove,
    testing::Values(DayOfCounting {"count 69 sell 5", 64}, DayOfCounting {"sell 5 count 64", 64},
        DayOfCounting {"count 69 load 40", 109}, DayOfCounting {"count 110 load 40", 110},
        DayOfCounting {"count 69 correct 0 sell 5", 64}, DayOfCounting {"count 69 sell 5 never 0", 69},
        // The differences have shown that the paper was wrong.
        DayOfCounting {"sell 5 count 63 really 7", 63}, DayOfCounting {"sell 5 count 70 never 0", 70},
        DayOfCounting {"load 40 count 108 really 38", 108}, DayOfCounting {"count 63 sell 7", 63},
        DayOfCounting {"count 63 sell 7 never 0", 63}, DayOfCounting {"count 63 sell 7 really 5", 63},
        DayOfCounting {"sell 5 count 63 correct 0 count 63 really 7", 63},
        DayOfCounting {"count 60 correct 0 count 60", 60}, DayOfCounting {"sell 5 count 65 really 7", 65},
        DayOfCounting {"count 69 sell 5 really 7", 62},
        DayOfCounting {"count 69 sell 5 correct 0 really 7", 62},
        DayOfCounting {"count 69 sell 5 correct 0 never 0", 69},
        DayOfCounting {"sell 5 count 64 correct 0 really 7", 64},
        // On the next day
        DayOfCounting {"count 69 sell 5 day 11 really 7", 62},
        DayOfCounting {"count 69 sell 5 day 11 never 0", 69},
        DayOfCounting {"count 69 sell 5 day 11 dated 11", 64},
        DayOfCounting {"count 69 sell 5 day 11 sell 3", 61},
        DayOfCounting {"sell 5 day 11 count 64 dated 11", 64},
        DayOfCounting {"count 69 sell 5 day 11 correct 0 really 7", 62},
        DayOfCounting {"count 69 correct 0 sell 5 count 60", 60},
        DayOfCounting {"count 69 correct 0 sell 5 count 60 correct 0 never 0", 60},
        DayOfCounting {"count 69 correct 0 sell 5 day 11 count 60 correct 0 never 0", 60},
        DayOfCounting {"count 69 sell 5 correct 0 count 60 correct 0 never 0", 60},
        // To another warehouse
        DayOfCounting {"count 69 send 5 day 11 never 0", 69},
        // The other article of the paper was counted before it left.
        DayOfCounting {"count_other 70 sell 5 count 63 really 7", 63},
        DayOfCounting {"count_other 70 sell 5 count 63 correct 0 really 7", 63},
        DayOfCounting {"count 69 sell 5 count_other 65 correct 0 really 7", 62}),
    [](const auto& info) {
        // Test names can't contain spaces. They must also differ from each other, so the same
        // steps can't be listed twice.
        std::string name = info.param.steps;
        std::ranges::replace(name, ' ', '_');
        return name;
    });

TEST_F(DaysOfCounting, a_lot_that_was_not_sold_after_all_is_there_as_it_was_counted)
{
    change_settings([](auto status) {
        status.set(SYST::lots_on_loads).set(SYST::lots_on_unloads);
        status.set(SYST::LGID, day(1)).set(SYST::SLGD, day(1));
    });
    add(new_article("C").set(DBMG::has_lots, true));
    const StockMovement load = written(movement("ACQ", 1, {{"C", 12, 2}}));
    const RowWithLots loaded[] = {{1, "C", {{0, "L1", 12}}}};
    ASSERT_GE(manage_mv2lotti(load.head, loaded), 0);
    const auto lot = [] { return find_record(DBLO::by_article("C", "L1")); };
    // The article and its lot are both counted as 11, one less than loaded, before the sale of 4
    // on the same day.
    count("C", rules::own_deposits, 11, 10);
    ASSERT_GE(note_lots("C", today(), {{0, "L1", 11}}, {}), 0);
    const StockMovement sale = written(movement("VEN", 10, {{"C", 4, 3}}));
    const RowWithLots sold[] = {{1, "C", {{lot()[DBLO::number], "L1", 4}}}};
    ASSERT_GE(manage_mv2lotti(sale.head, sold), 0);

    begin_day(11);
    // The sale disappears on the day after the count. Neither the article nor the lot may keep the
    // 4 taken off: both must end at the 11 that were counted.
    ASSERT_GE(ZRTDeleteArc(DBMV::code, sale.number()), 0);
    print<InventoryPanel>(wanted);
    EXPECT_EQ(std::tuple(held("C", "01"), Dec(lot()[DBLO::on_hand])), std::tuple(Dec(11), Dec(11)));
}

// Two of one lot lie where there should be two of the other. Then some of both are sold, before the
// corrections.
TEST_F(PhysicalInventory, lots_that_were_counted_follow_what_is_sold_on_that_day)
{
    change_settings([](auto status) {
        status.set(SYST::lots_on_loads).set(SYST::lots_on_unloads);
        status.set(SYST::LGID, day(1)).set(SYST::SLGD, day(1));
    });
    add(new_article("C").set(DBMG::has_lots, true));
    // Writes a movement of today with both lots in one row, whose quantity is their sum. A lot
    // without a card gets the number 0, which happens on the first load.
    const auto move = [](std::string_view causal, const Dec& first, const Dec& second) {
        StockMovement made = movement(causal, 1, {{"C", first + second, 2}});
        made.head.set(DBMV::date, today());
        made = written(made);
        const auto number = [](std::string_view lot) {
            const auto card = find_record(DBLO::by_article("C", lot));
            return card ? std::int32_t(card[DBLO::number]) : 0;
        };
        const RowWithLots rows[] = {{1, "C", {{number("L1"), "L1", first}, {number("L2"), "L2", second}}}};
        ASSERT_GE(manage_mv2lotti(made.head, rows), 0);
    };
    move("ACQ", 12, 30);
    auto article = find_record(DBMG::by_code("C"));
    rules::note_count(article, {rules::own_deposits, today(), 41});
    ASSERT_GE(store_record(article), 0);
    ASSERT_GE(note_lots("C", today(), {{0, "L1", 9}, {0, "L2", 32}}, {}), 0);
    // After the sale the books have 33 and the count is worth 41 - 9 = 32. By lot, L1 has 12 - 4 =
    // 8 against 9 - 4 = 5, and L2 has 25 against 27: the -3 and the +2 add up to the article's -1.
    move("VEN", 4, 5);

    wanted.date = 0;
    print<InventoryPanel>(wanted);
    EXPECT_TRUE(has({"33,00", "32,00", "-1,00"}) && has({"8,00", "5,00", "-3,00"}));
    const auto on_hand
        = [](std::string_view lot) { return Dec(find_record(DBLO::by_article("C", lot))[DBLO::on_hand]); };
    EXPECT_EQ(
        std::tuple(held("C", "01"), on_hand("L1"), on_hand("L2")), std::tuple(Dec(32), Dec(5), Dec(27)));
}

TEST_F(PhysicalInventory, the_only_lot_is_corrected_too_and_a_choice_is_left_to_the_person)
{
    change_settings([](auto status) {
        status.set(SYST::lots_on_loads).set(SYST::lots_on_unloads);
        status.set(SYST::LGID, day(1)).set(SYST::SLGD, day(1)).set(SYST::checks_lot_stock);
    });
    for (const char* code : {"FEW", "ONE", "TWO"})
        add(new_article(code).set(DBMG::has_lots, true));
    const StockMovement load = written(movement("ACQ", 1, {{"ONE", 9, 2}, {"TWO", 9, 2}, {"FEW", 9, 2}}));
    const RowWithLots rows[] = {{1, "ONE", {{0, "L1", 9}}}, {2, "TWO", {{0, "L2", 4}, {0, "L3", 5}}},
        {3, "FEW", {{0, "L4", 2}}}};  // the others came before it had lots
    ASSERT_GE(manage_mv2lotti(load.head, rows), 0);
    // ONE is 3 short and has a single lot, which can take the whole correction. TWO has two lots,
    // so somebody must choose. FEW is 4 short, but its only lot has 2, so it is left to the person
    // as well. All three articles are corrected just the same.
    count("ONE", rules::own_deposits, 6);
    count("TWO", rules::own_deposits, 8);
    count("FEW", rules::own_deposits, 5);
    print<InventoryPanel>(wanted);
    EXPECT_EQ(find_record(DBLO::by_article("ONE", "L1"))[DBLO::on_hand], Dec(6));
    EXPECT_EQ(printed->desk.said.back(),
        "Articoli rettificati: 3. Scegli nei movimenti di rettifica i lotti di: FEW, TWO.");
}

}
