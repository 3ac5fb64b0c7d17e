// The stock between two years: before its carry-over, and when the old year changes after it.
#include "database/transaction.h"
#include "norvo/session/program_options.h"
#include "norvo/upkeep/arrived_stock.h"
#include "norvo/upkeep/year_change.h"
#include "norvo/warehouse/inventory_adjustment.h"
#include "norvo/warehouse/jobs/carry_over.h"
#include "norvo/warehouse/jobs/closing_stock.h"
#include "norvo/warehouse/jobs/consolidation.h"
#include "norvo/warehouse/jobs/inventory_book.h"
#include "norvo/warehouse/prints/stock_list.h"
#include "records/DBLR.h"
#include "tests/warehouse/print_fixture.h"

namespace norvo {

using rules::StockYear;

// Checks stock, its value and the inventory book while two years stand side by side, against
// figures worked out by hand. A test opens the new year first, then carries last year's goods over
// or closes last year, and writes movements to either year in between. The year that a step works
// on hangs on zrt_udp.previous_year, which is shared by the whole program, so the helpers and
// tests call set_calculation_settings() after changing it. Many tests make the same checks before
// and after carry_over(), because the stock on hand must not depend on whether it has run.
class StockOfNewYear : public WarehousePrints {
protected:
    // Opens a year when zrt_udp.previous_year is off. Tests that have switched the flag on use the
    // same call to close last year instead. A failed ASSERT leaves this helper only, and the test
    // goes on.
    static void open_new_year()
    {
        const Unattended desk;
        ASSERT_GE(partenza_chiusura_esercizio(), 0);
    }
    // Runs the carry-over from within the old year and then returns to the new one. The default
    // day lies before day 401, on which most tests begin the new year's movements.
    static void carry_over(DayNumber on = day(400))
    {
        const Unattended desk;
        zrt_udp.previous_year = true;
        set_calculation_settings();
        // EXPECT and not ASSERT, so that a failure still reaches the lines that switch back to the
        // current year.
        EXPECT_GE(fineanno(on), 0);
        zrt_udp.previous_year = false;
        set_calculation_settings();
    }
    // Makes the days up to the given one final before consolidating to that same day. The last
    // message of the desk is read only when the run fails.
    static void consolidate(int up_to)
    {
        make_final(up_to);
        const Unattended desk;
        EXPECT_EQ(ConsolidationPanel().run({.cut_off = day(up_to)}), 0) << desk.said.back();
    }
    // Builds a movement of day 20 that is marked as belonging to the old year, for use once the
    // new one is open. It is not written yet, so the caller passes it to written() or changes it
    // first.
    static StockMovement of_last_year(std::string_view causal, const std::vector<Line>& lines)
    {
        StockMovement made = movement(causal, 20, lines);
        made.head.set(DBMV::previous_year);
        return made;
    }
    static void buy(const char* supplier, int on, const Line& line)
    {
        StockMovement bought = movement("ACQ", on, {line});
        bought.head.set(DBMV::party, supplier);
        written(bought);
    }
    // The cost that a movement card proposes for a piece that goes back.
    Dec cost_of_return(std::string_view article, int on, const char* supplier)
    {
        // The supplier is set directly on the head, before the row is typed, because the proposal
        // depends on it. The quantity comes last and is negative, and the unit value that the card
        // has filled in by then is the result.
        TypedSheet sheet {archive(DBMV::code)};
        sheet.card.start_new(DBMV::load);
        EXPECT_EQ(sheet.enter(DBMV::date, day(on)), 0);
        EXPECT_EQ(sheet.enter(DBMV::causal, "ACQ"), 0);
        sheet.fields().set(DBMV::party, supplier);
        EXPECT_EQ(sheet.enter(1, DBRM::article, article), 0);
        EXPECT_EQ(sheet.enter(1, DBRM::quantity, rules::RowQuantity(-1)), 0);
        return sheet.fields().rows()[1][DBRM::unit_value].euro;
    }
    // Notes the count on the card first and then has one movement made for the difference. The
    // surplus is what was counted less what the books said, so 190 counted of 200 is passed as
    // -10.
    static void count(const char* code, DayNumber on, const Dec& pieces, const Dec& surplus)
    {
        const rules::StockCount counted {{0, 1}, on, pieces};
        auto article = find_record(DBMG::by_code(code));
        rules::note_count(article, counted);
        ASSERT_GE(store_record(article), 0);
        const CountDifference difference[] = {{code, counted, surplus}};
        LeftToPerson left;
        ASSERT_EQ(agg_genera_mv(difference, left).code, 1);
    }
    // Adds up the deposits of one warehouse: 40 pieces in 01/01 and 5 in 01/02 give 45 for "01",
    // while goods in "02" stay out of it.
    static Dec on_hand(std::string_view code, std::string_view warehouse = "01")
    {
        return giacenza(rules::stock_on_hand(article(code, warehouse)));
    }
};

// The average is (30 x 8 + 10 x 12) / 40 = 9 and the last cost 12. After the sale of 5, the 35
// left are worth 315 at the average and 420 at the last cost. The 4 pieces in warehouse 02 change
// neither figure.
TEST_F(StockOfNewYear, goods_and_their_last_cost_are_there_before_the_carry_over_and_after_it)
{
    add_article("A");
    post("INIZ", 1, {{"A", 30, 8}});
    post("ACQ", 2, {{"A", 10, 12}});
    post("RETC", 3, {{"A", 4, 9}}, "02/01", "02/01");
    open_new_year();
    post("VEN", 401, {{"A", 5, 20}});
    // The first pass sees the new year without a carry-over, the second one with it. Goods counted
    // in both years would show up as 70 instead of 35.
    for (int pass = 0; pass < 2; ++pass) {
        EXPECT_EQ(std::pair(on_hand("A"), on_hand("A", "02")), std::pair(Dec(35), Dec(4)));
        print<StockListPanel>({.kind = LIMG::Kind::valued});
        EXPECT_TRUE(has({"A", "35,00", "9,00", "315,00", "12,00", "420,00"}));
        EXPECT_EQ(verifica_giacenze({}), 0);
        if (pass == 0)
            carry_over();
    }
}

// Last year is closed although fineanno() has never run, so closing has to keep its 30 pieces of
// each article. B also has 5 typed as opening stock in deposit 02, which add to the 30 in deposit
// 01 and do not replace them.
TEST_F(StockOfNewYear, a_year_that_is_closed_without_a_carry_over_leaves_its_stock)
{
    for (const char* code : {"A", "B"})
        add_article(code);
    post("INIZ", 1, {{"A", 30, 8}, {"B", 30, 8}});
    make_final(1);
    open_new_year();
    post("INIZ", 401, {{"B", 5, 8}}, "01/02", "01/02");
    // From here the old year is the one worked on, so the consolidation and the call after it
    // finish that year and do not open another.
    zrt_udp.previous_year = true;
    set_calculation_settings();
    const Unattended desk;
    ASSERT_EQ(ConsolidationPanel().run({.cut_off = day(1)}), 0) << desk.said.back();
    ASSERT_GE(partenza_chiusura_esercizio(), 0) << desk.said.back();
    EXPECT_FALSE(company_status()[SYST::previous_year_open]);
    EXPECT_EQ(std::pair(on_hand("A"), on_hand("B")), std::pair(Dec(30), Dec(35)));
    EXPECT_EQ(verifica_giacenze({}), 0);
    // Sells all 30 pieces of A, so that nothing is left of it when it stops being kept in stock.
    post("VEN", 402, {{"A", 30, 20}});
    EXPECT_GE(change_card<DBMG::Stored>(article("A")[any_card::number],
                  [](auto& sold_out) { return sold_out.set(DBMG::kept_in_stock, false), 0; }),
        0);

    // The stock is asked of a card in memory that is not stored again. All 35 pieces must be in
    // the first stock of the card, 30 from the closed year and 5 from the new one.
    auto moved = article("B", "01");  // into another installation, whose year before is closed too
    begin_with_its_stock(moved, company_status());
    EXPECT_EQ(giacenza(moved[DBMG::stock[0]]), Dec(35));
}

// A typed opening stock replaces last year's only in its own deposit. A has 38 typed over 40 and
// stays at 38, while B has 5 typed in deposit 02 and keeps its 40 in deposit 01, 45 in all.
TEST_F(StockOfNewYear,
    an_opening_stock_that_was_typed_is_not_carried_over_again_and_leaves_other_deposits_theirs)
{
    for (const char* code : {"A", "B"})
        add_article(code);
    post("INIZ", 1, {{"A", 40, 9}, {"B", 40, 9}});
    open_new_year();
    post("INIZ", 401, {{"A", 38, 9}});
    post("INIZ", 401, {{"B", 5, 9}}, "01/02", "01/02");
    for (int pass = 0; pass < 2; ++pass) {
        EXPECT_EQ(std::pair(on_hand("A"), on_hand("B")), std::pair(Dec(38), Dec(45)));
        EXPECT_EQ(verifica_giacenze({}), 0);
        if (pass == 0)
            carry_over();
    }
    // A late sale of 3 in the old year reaches B, whose 40 came from that year, and gives 42. A no
    // longer depends on last year in that deposit, so its 38 stand.
    written(of_last_year("VEN", {{"A", 3, 20}, {"B", 3, 20}}));
    EXPECT_EQ(std::pair(on_hand("A"), on_hand("B")), std::pair(Dec(38), Dec(42)));
}

// The same 10 pieces are typed in both years for deposit 50. They must be counted as 10 and not
// 20, in the total of others' goods as well as in the deposit, which is found at index 30.
TEST_F(StockOfNewYear, goods_of_others_are_opened_once)
{
    add_article("A");
    post("INIT", 1, {{"A", 10, 0}}, "01/50", "01/50");
    open_new_year();
    post("INIT", 401, {{"A", 10, 0}}, "01/50", "01/50");
    for (int pass = 0; pass < 2; ++pass) {
        const rules::Stock stock = rules::stock_on_hand(article("A", "01"));
        EXPECT_EQ(std::pair(stock[DBMG::Stock::goods_of_others], stock[DBMG::Stock::in_deposit[30]]),
            std::pair(Dec(10), Dec(10)));
        EXPECT_EQ(verifica_giacenze({}), 0);
        if (pass == 0)
            carry_over();
    }
}

// The same deposit 50 holds goods under two warehouses, and the carry-over must keep the 10 of the
// one apart from the 8 of the other.
TEST_F(StockOfNewYear, goods_of_others_are_carried_over_in_each_warehouse)
{
    add_article("A");
    post("INIT", 1, {{"A", 10, 0}}, "01/50", "01/50");
    post("INIT", 1, {{"A", 8, 0}}, "02/50", "02/50");
    open_new_year();
    carry_over();
    for (const auto& [warehouse, pieces] : {std::pair("01", 10), {"02", 8}})
        EXPECT_EQ(rules::stock_on_hand(article("A", warehouse))[DBMG::Stock::goods_of_others], Dec(pieces));
    EXPECT_EQ(verifica_giacenze({}), 0);
}

// Deposit 50 has an opening of 12 typed over last year's 10, and deposit 51 has none, so its 4 are
// carried over. That gives 16 pieces of others beside the 7 own ones.
TEST_F(StockOfNewYear, goods_of_others_opened_by_an_earlier_version_are_not_carried_over_again)
{
    add_article("A");
    post("INIZ", 1, {{"A", 7, 9}});
    post("INIT", 1, {{"A", 10, 0}}, "01/50", "01/50");
    post("INIT", 1, {{"A", 4, 0}}, "01/51", "01/51");
    open_new_year();
    post("INIZ", 401, {{"A", 7, 9}});
    post("INIT", 401, {{"A", 12, 0}}, "01/50", "01/50");
    auto card = find_record(DBMG::by_code("A"), get_magaref_from_code("01"));
    // Clears the card's note of which deposits of others were opened. The carry-over must then
    // find out from the movements that deposit 50 already has its opening, or it would add the 10
    // again.
    ASSERT_TRUE((card.set(DBMG::opened_for_others[0], 0), store_record(card)).ok());
    carry_over();
    const rules::Stock stock = rules::stock_on_hand(article("A", "01"));
    EXPECT_EQ(std::pair(stock[DBMG::Stock::in_deposit[30]], stock[DBMG::Stock::in_deposit[31]]),
        std::pair(Dec(12), Dec(4)));
    EXPECT_EQ(std::pair(giacenza(stock), stock[DBMG::Stock::goods_of_others]), std::pair(Dec(7), Dec(16)));
}

// Once consolidated, the opening of 38 is part of the stock on the card. A late sale in the old
// year must still find that it was typed, and leave it alone.
TEST_F(StockOfNewYear, an_opening_stock_that_was_typed_stays_once_it_is_consolidated)
{
    add_article("A");
    post("INIZ", 1, {{"A", 40, 9}});
    open_new_year();
    post("INIZ", 401, {{"A", 38, 9}});
    carry_over();
    consolidate(401);
    // The consolidation has made the days up to 401 final, and the sale that follows is of day 20.
    make_final(0);
    written(of_last_year("VEN", {{"A", 3, 20}}));
    EXPECT_EQ(on_hand("A"), Dec(38));
}

// The typed 38 replace the 40 of deposit 01 only, and the 5 in deposit 02 stay, which makes 43.
// This must hold even when the card has lost its note of the opened deposits.
TEST_F(StockOfNewYear, an_opening_stock_typed_by_an_earlier_version_leaves_the_other_deposits_too)
{
    // Puts the card into the state of one that was stored without any note of which deposits had a
    // typed opening.
    const auto forget_deposits = [] {
        auto card = find_record(DBMG::by_code("A"), get_magaref_from_code("01"));
        EXPECT_TRUE((card.set(DBMG::opened_deposits[0], 0), store_record(card)).ok());
    };
    add_article("A");
    post("INIZ", 1, {{"A", 40, 9}});
    post("INIZ", 1, {{"A", 5, 9}}, "01/02", "01/02");
    make_final(1);
    open_new_year();
    const StockMovement opening = written(movement("INIZ", 401, {{"A", 38, 9}}));
    forget_deposits();
    // Writing the same opening again on a card without the note must neither add the 38 twice nor
    // drop the 5 of the other deposit.
    written(opening);
    EXPECT_EQ(on_hand("A"), Dec(43)) << "saved again";
    // The note is cleared once more, because closing last year has to do without it too.
    forget_deposits();
    zrt_udp.previous_year = true;
    set_calculation_settings();
    const Unattended desk;
    ASSERT_EQ(ConsolidationPanel().run({.cut_off = day(1)}), 0) << desk.said.back();
    ASSERT_GE(partenza_chiusura_esercizio(), 0) << desk.said.back();
    EXPECT_EQ(on_hand("A"), Dec(43));
}

// Two openings in one deposit add up, 30 + 8 = 38, and together replace last year's 40. When none
// is left there, the 40 count again.
TEST_F(StockOfNewYear, an_opening_stock_that_is_taken_back_gives_last_years_again)
{
    add_article("A");
    post("INIZ", 1, {{"A", 40, 9}});
    make_final(1);
    open_new_year();
    StockMovement first = written(movement("INIZ", 401, {{"A", 30, 9}}));
    const StockMovement second = written(movement("INIZ", 402, {{"A", 8, 9}}));
    EXPECT_EQ(on_hand("A"), Dec(38));
    // Moves the first opening to deposit 02, so that the second is the last one in deposit 01.
    // With that one deleted, the stock is last year's 40 in deposit 01 and 30 in deposit 02.
    first.head.set(DBMV::to_deposit, "02");
    written(first);
    ASSERT_EQ(ZRTDeleteArc(DBMV::code, second.number()), 0);
    EXPECT_EQ(on_hand("A"), Dec(70));
    consolidate(401);
    EXPECT_EQ(on_hand("A"), Dec(70));
    // A new opening in deposit 01 after the consolidation replaces the 40 again: 8 + 30 = 38.
    written(movement("INIZ", 403, {{"A", 8, 9}}));
    EXPECT_EQ(on_hand("A"), Dec(38));
}

// Of 40 at 9 and 40 at 21, the sale of 40 leaves the later ones by FIFO, worth 840, and the
// earlier ones by LIFO, worth 360. Opening the new year and carrying over must keep these layers
// and not melt them into one average.
TEST_F(StockOfNewYear, the_layers_of_fifo_and_lifo_go_on)
{
    const auto is_worth = [this](const char* fifo, const char* lifo) {
        print<StockListPanel>({.kind = LIMG::Kind::valued, .method = LIMG::Method::layers});
        return has({"A", "40,00", fifo, lifo});
    };
    add_article("A");
    post("INIZ", 1, {{"A", 40, 9}});
    post("ACQ", 2, {{"A", 40, 21}});
    post("VEN", 3, {{"A", 40, 30}});
    EXPECT_TRUE(is_worth("840,00", "360,00"));
    open_new_year();
    EXPECT_TRUE(is_worth("840,00", "360,00"));
    carry_over();
    EXPECT_TRUE(is_worth("840,00", "360,00"));
    post("ACQ", 401, {{"A", 10, 5}});
    post("VEN", 402, {{"A", 10, 30}});
    // FIFO takes the 10 sold from the layer at 21 and leaves 30 x 21 + 10 x 5 = 680. LIFO takes
    // the 10 just bought at 5, so its 360 stay.
    EXPECT_TRUE(is_worth("680,00", "360,00"));
    consolidate(401);
    EXPECT_TRUE(is_worth("680,00", "360,00"));
}

// The carry-over is dated nine days after the first of the year and the list four days after it.
// On that day the carried goods have not arrived yet, so the layers must still come from the old
// year.
TEST_F(StockOfNewYear, the_layers_have_last_years_goods_on_the_days_before_their_carry_over)
{
    add_article("A");
    post("INIZ", 1, {{"A", 40, 9}});
    open_new_year();
    const DayNumber first_day = rules::settings().year().start;
    carry_over(static_cast<DayNumber>(first_day + 9));
    LIMG::Options wanted {.kind = LIMG::Kind::valued, .method = LIMG::Method::layers};
    wanted.date = static_cast<DayNumber>(first_day + 4);
    print<StockListPanel>(wanted);
    EXPECT_TRUE(has({"A", "40,00", "360,00", "360,00"}));
}

// Both articles make the same movements, FIRST before the carry-over and LATER after it, and must
// end with the same worth. FIFO leaves 20 x 21 + 10 x 5 = 470. LIFO sells the 10 at 5 and 10 of
// those at 9, which leaves 30 x 9 = 270.
TEST_F(StockOfNewYear, the_layers_of_fifo_and_lifo_go_on_when_the_new_year_is_consolidated_before_or_after)
{
    const auto is_worth = [this](const char* article) {
        print<StockListPanel>({.kind = LIMG::Kind::valued, .method = LIMG::Method::layers});
        return has({article, "30,00", "470,00", "270,00"});
    };
    for (const char* code : {"FIRST", "LATER"})
        add_article(code);
    post("INIZ", 1, {{"FIRST", 40, 9}, {"LATER", 40, 9}});
    post("ACQ", 2, {{"FIRST", 40, 21}, {"LATER", 40, 21}});
    post("VEN", 3, {{"FIRST", 40, 30}, {"LATER", 40, 30}});
    open_new_year();
    post("ACQ", 390, {{"FIRST", 10, 5}});
    post("VEN", 391, {{"FIRST", 20, 30}});
    EXPECT_TRUE(is_worth("FIRST"));
    consolidate(391);
    EXPECT_TRUE(is_worth("FIRST"));
    carry_over();
    post("ACQ", 392, {{"LATER", 10, 5}});
    post("VEN", 393, {{"LATER", 20, 30}});
    // The cut-off moves on a day at a time: day 392 takes in only the purchase of LATER, day 393
    // its sale as well, and day 400 is that of the carry-over. Nothing is consolidated at 391,
    // which was done before.
    for (const int to : {391, 392, 393, 400}) {
        if (to != 391)
            consolidate(to);
        EXPECT_TRUE(is_worth("FIRST") && is_worth("LATER")) << to;
    }
}

// The opening of 38 at 9,50 is worth 361. The sale of 5 then falls on the purchases: FIFO leaves
// 15 x 12 + 10 x 15 = 330, LIFO 20 x 12 + 5 x 15 = 315. The sums are 691 and 676, for 63 pieces.
TEST_F(StockOfNewYear, an_opening_stock_typed_after_a_consolidation_leaves_the_layers_of_the_others)
{
    const auto is_worth = [this](const char* fifo, const char* lifo) {
        written(movement("INIZ", 393, {{"A", 38, Dec(950, 2)}}));
        print<StockListPanel>({.kind = LIMG::Kind::valued, .method = LIMG::Method::layers});
        return has({"A", "63,00", fifo, lifo});
    };
    add_article("A");
    post("INIZ", 1, {{"A", 40, 9}});
    open_new_year();
    post("ACQ", 390, {{"A", 20, 12}});
    post("ACQ", 391, {{"A", 10, 15}});
    post("VEN", 392, {{"A", 5, 30}});
    {
        // Takes back the opening that is_worth() writes, when the scope ends. The second check
        // writes it again after the consolidation, and two openings would make 101 pieces.
        const Transaction undone;
        EXPECT_TRUE(is_worth("691,00", "676,00"));
    }
    consolidate(392);
    EXPECT_TRUE(is_worth("691,00", "676,00"));
}

// The layers of the consolidated days are removed and only their two totals are put on the card.
// The list has to fall back on these totals, and they must outlast the opening of the new year.
TEST_F(StockOfNewYear, what_an_earlier_version_has_consolidated_keeps_its_fifo_and_lifo)
{
    add_article("A");
    post("INIZ", 1, {{"A", 40, 9}});
    post("ACQ", 2, {{"A", 40, 21}});
    post("VEN", 3, {{"A", 40, 30}});
    consolidate(3);
    // The records are gathered first and removed afterwards, so that the scan does not run over a
    // table that is changing.
    std::vector<Filed<DBLR::Stored>> parts;
    for (const auto& part : scan(DBLR::by_article("A")))
        parts.push_back(part);
    for (const auto& part : parts)
        ASSERT_GE(remove_record(part), 0);
    auto card = find_record(DBMG::by_code("A"), get_magaref_from_code("01"));
    card[DBMG::layers[0]].set(DBMG::Layers::fifo, euro(840)).set(DBMG::Layers::lifo, euro(360));
    ASSERT_GE(store_record(card), 0);
    for (int pass = 0; pass < 2; ++pass) {
        print<StockListPanel>({.kind = LIMG::Kind::valued, .method = LIMG::Method::layers});
        EXPECT_TRUE(has({"A", "40,00", "840,00", "360,00"}));
        if (pass == 0)
            open_new_year();
    }
}

// The figure for a deposit sits among the fields of the current stock, which the opening of a year
// works on. With reorders_by_deposit on, the 7 must still be there afterwards.
TEST_F(StockOfNewYear, the_minimum_stock_of_each_deposit_stays)
{
    add(new_article("A"));
    auto stored = find_record(DBMG::by_code("A"));
    stored[rules::live_stock(StockYear::current)].set(DBMG::Stock::counted[1], 7);
    ASSERT_GE(store_record(stored), 0);
    turn(program_option::reorders_by_deposit, true);
    open_new_year();
    turn(program_option::reorders_by_deposit, false);
    EXPECT_EQ(stock("A")[DBMG::Stock::counted[1]], Dec(7));
}

// The year begins with 40 x 9 + 40 x 21 = 1200. At the corrected cost of 11 this becomes 360 + 440
// = 800, and the 10 pieces that went back in the new year take the 11 too, although their own
// movement is not touched.
TEST_F(StockOfNewYear, a_cost_that_is_corrected_in_the_old_year_reaches_the_new_one)
{
    add_article("A");
    post("INIZ", 1, {{"A", 40, 9}});
    StockMovement purchase = written(movement("ACQ", 2, {{"A", 40, 21}}));
    open_new_year();
    carry_over();
    EXPECT_EQ(stock("A")[DBMG::Stock::initial_value].euro, Dec(1200));
    const StockMovement back = written(movement("RESF", 402, {{"A", 10, 21}}));
    // Reads the purchase again, so that the correction starts from what is stored by now.
    purchase = as_stored(purchase);
    purchase.rows[0].set(DBRM::unit_value, euro(11)).set(DBRM::fiscal_value, euro(11));
    written(purchase);
    EXPECT_EQ(stock("A")[DBMG::Stock::initial_value].euro, Dec(800));
    EXPECT_EQ(as_stored(back).rows[0][DBRM::fiscal_value].euro, Dec(11)) << "what went back since";
    EXPECT_EQ(on_hand("A"), Dec(70));
    EXPECT_EQ(verifica_giacenze({}), 0);
}

// The load has two rows of one article and no price, so the goods are carried over without a
// value. Pricing both rows later must give (4 + 6) x 5 = 50.
TEST_F(StockOfNewYear, goods_that_were_carried_over_without_a_price_get_that_of_their_invoice)
{
    add_article("A");
    StockMovement purchase = written(movement("ACQ", 2, {{"A", 4}, {"A", 6}}));
    open_new_year();
    carry_over();
    purchase = as_stored(purchase);
    for (auto& row : purchase.rows)
        row.set(DBRM::unit_value, euro(5)).set(DBRM::fiscal_value, euro(5));
    written(purchase);
    EXPECT_EQ(stock("A")[DBMG::Stock::initial_value].euro, Dec(50));
}

// Each change to the old year has to reach the opening of the new one, whether a movement is
// added, altered or deleted. A goes from 30 to 30 - 5 + 25 = 50, to 54 when the sale shrinks to 1,
// and to 29 without the purchase. B is carried over only through that purchase.
TEST_F(StockOfNewYear, what_the_old_year_gets_after_the_carry_over_changes_what_the_new_one_began_with)
{
    for (const char* code : {"A", "B"})
        add_article(code);
    post("INIZ", 1, {{"A", 30, 8}});
    open_new_year();
    carry_over();
    StockMovement sale = written(of_last_year("VEN", {{"A", 5, 20}}));
    const StockMovement purchase = written(of_last_year("ACQ", {{"A", 25, 10}, {"B", 3, 7}}));
    EXPECT_EQ(std::pair(on_hand("A"), on_hand("B")), std::pair(Dec(50), Dec(3)));
    EXPECT_EQ(stock("A")[DBMG::Stock::initial_value].euro, Dec(4455, 1));  // 50 at (240 + 250) / 55
    sale.rows[0].set(DBRM::quantity, rules::RowQuantity(1)).set(DBRM::fiscal_quantity, 1);
    written(sale);
    EXPECT_EQ(on_hand("A"), Dec(54));
    ASSERT_EQ(ZRTDeleteArc(DBMV::code, purchase.number()), 0);
    EXPECT_EQ(std::pair(on_hand("A"), on_hand("B")), std::pair(Dec(29), Dec(0)));
    // Without the purchase the cost is 8 again, and 29 x 8 = 232.
    EXPECT_EQ(stock("A")[DBMG::Stock::initial_value].euro, Dec(232));
    EXPECT_FALSE(has_record(DBRM::by_article("B", StockYear::current))) << "a row without a quantity";
    EXPECT_EQ(verifica_giacenze({}), 0);
}

// The count found 190 of 200. A late sale of 10 lowers that to 180, unless it is marked
// were_counted: the count then covers it already, and the stock is 190 with the sale as well as
// without it.
TEST_F(StockOfNewYear, is_what_was_counted_though_a_paper_of_the_old_year_comes_late)
{
    add_article("A");
    post("INIZ", 1, {{"A", 200, 8}});
    count("A", day(30), 190, -10);
    open_new_year();
    carry_over();
    StockMovement late = written(of_last_year("VEN", {{"A", 10, 20}}));
    EXPECT_EQ(on_hand("A"), Dec(180));
    late = as_stored(late);
    late.head.set(DBMV::were_counted);
    written(late);
    EXPECT_EQ(on_hand("A"), Dec(190));
    ASSERT_EQ(ZRTDeleteArc(DBMV::code, late.number()), 0);
    EXPECT_EQ(on_hand("A"), Dec(190));
    EXPECT_EQ(verifica_giacenze({}), 0);
}

// The count of 22 in the new year comes after the carry-over of 25. Deleting the load of 5 in the
// old year may not lower what was found on the shelf, so the 22 stay.
TEST_F(StockOfNewYear, is_what_was_counted_since_the_carry_over_though_the_old_year_changes)
{
    add_article("A");
    post("INIZ", 1, {{"A", 20, 8}});
    const StockMovement loaded_twice = written(movement("ACQ", 2, {{"A", 5, 8}}));
    open_new_year();
    carry_over();
    count("A", static_cast<DayNumber>(rules::settings().year().start + 1), 22, -3);
    ASSERT_EQ(ZRTDeleteArc(DBMV::code, loaded_twice.number()), 0);
    EXPECT_EQ(on_hand("A"), Dec(22));
    StockMovement late = written(of_last_year("ACQ", {{"A", 4, 8}}));
    EXPECT_EQ(on_hand("A"), Dec(26)) << "unless its goods were counted";
    late = as_stored(late);
    late.head.set(DBMV::were_counted);
    written(late);
    EXPECT_EQ(on_hand("A"), Dec(22));
    EXPECT_EQ(verifica_giacenze({}), 0);
}

// The first count was mistyped as 220. The second one, of 22 in the new year, must stand while the
// surplus of the first is corrected from 200 to 100 and then to 2.
TEST_F(StockOfNewYear, is_what_was_counted_since_though_a_count_of_the_old_year_is_corrected)
{
    add_article("A");
    const StockMovement opening = written(movement("INIZ", 1, {{"A", 20, 8}}));
    count("A", day(30), 220, 200);
    open_new_year();
    count("A", day(401), 22, -198);
    for (const int surplus : {100, 2}) {  // before the carry-over and after it
        StockMovement mistyped;
        // The movement that count() made is the next one after the opening, hence the number plus
        // one. The check of corrects_count makes sure that it is the right one.
        ASSERT_GE(read_card(opening.number() + 1, mistyped), 0);
        ASSERT_TRUE(mistyped.head[DBMV::corrects_count]);
        mistyped.rows[0].set(DBRM::quantity, rules::RowQuantity(surplus)).set(DBRM::fiscal_quantity, surplus);
        written(mistyped);
        EXPECT_EQ(on_hand("A"), Dec(22)) << surplus;
        if (surplus == 100)
            carry_over();
    }
    EXPECT_EQ(verifica_giacenze({}), 0);
}

// The count is noted for the same day as the carry-over. It must still be found with its 40
// pieces, and not be dropped as older than the goods that arrive that day.
TEST_F(StockOfNewYear, a_count_stays_when_the_goods_are_carried_over_on_its_day)
{
    add_article("A");
    post("INIZ", 1, {{"A", 40, 9}});
    open_new_year();
    auto card = find_record(DBMG::by_code("A"));
    rules::note_count(card, {{0, 1}, today(), 40});
    ASSERT_GE(store_record(card), 0);
    const Unattended desk;
    zrt_udp.previous_year = true;
    set_calculation_settings();
    ASSERT_GE(fineanno(today()), 0);
    zrt_udp.previous_year = false;
    set_calculation_settings();
    EXPECT_EQ(rules::counts_of(article("A"), {0, 1}).at(0).counted, Dec(40));
}

// A return to a known supplier is proposed at the cost of that supplier's last load, 9 for F00001,
// and one without a supplier at that of the last load of all, 5. Both must survive the opening,
// the carry-over, the closing and a consolidation.
TEST_F(StockOfNewYear, goods_of_last_year_go_back_at_the_cost_of_their_load)
{
    add_article("A");
    buy("F00001", 2, {"A", 18, 9});
    buy("F00002", 3, {"A", 60, 5});
    const auto is_proposed = [this](int on, const char* when) {
        EXPECT_EQ(cost_of_return("A", on, "F00001"), Dec(9)) << when;
        EXPECT_EQ(cost_of_return("A", on, ""), Dec(5)) << when;
    };
    is_proposed(4, "in the same year");
    make_final(3);
    open_new_year();
    is_proposed(402, "in the new year");
    carry_over();
    is_proposed(402, "after the carry-over");
    zrt_udp.previous_year = true;
    set_calculation_settings();
    {
        const Unattended desk;
        ASSERT_EQ(ConsolidationPanel().run({.cut_off = day(3)}), 0) << desk.said.back();
        ASSERT_GE(partenza_chiusura_esercizio(), 0) << desk.said.back();
    }
    EXPECT_FALSE(company_status()[SYST::previous_year_open]);
    is_proposed(402, "after last year's closing");
    consolidate(401);
    is_proposed(402, "after a consolidation");
    // A new load from F00001 changes the proposal for that supplier to 7 and leaves the 5 of the
    // other one, which comes from the closed year.
    buy("F00001", 402, {"A", 2, 7});
    EXPECT_EQ(cost_of_return("A", 403, "F00001"), Dec(7));
    EXPECT_EQ(cost_of_return("A", 403, "F00002"), Dec(5));
}

// While last year waits for its carry-over, the book still records that year: 60 + 40 = 100 over
// both warehouses, without the sale of 30 in the new year. After the carry-over the next slot gets
// 70 and the first keeps its 100.
TEST_F(StockOfNewYear, the_inventory_book_takes_last_years_stock_until_that_is_closed)
{
    const auto record_book = [&] { print<InventoryBookPanel>({.kind = UTIN::Kind::record}); };
    const auto left = [](int slot) -> Dec {
        return find_record(DBIN::by_code("A"))[DBIN::years[slot]][DBIN::Year::left];
    };
    add_article("A");
    add_article("B");
    post("ACQ", 2, {{"B", 5, 1}});
    record_book();
    post("ACQ", 2, {{"A", 60, 1}});
    post("ACQ", 3, {{"A", 40, 1}}, "02/01", "02/01");
    open_new_year();
    post("VEN", 401, {{"A", 30, 2}});
    record_book();
    EXPECT_TRUE(has({"A", "100,00"}));
    EXPECT_FALSE(has({"B"}));
    EXPECT_EQ(left(0), Dec(100));

    carry_over();
    record_book();
    EXPECT_EQ(std::pair(left(0), left(1)), std::pair(Dec(100), Dec(70)));
}

// Recording the book before the carry-over must not make its figures count as stock beside the
// goods themselves, or the 6 pieces would become 12.
TEST_F(StockOfNewYear, an_inventory_book_begun_in_january_begins_with_last_year_and_leaves_the_goods)
{
    add_article("A");
    post("ACQ", 2, {{"A", 6, 80}});
    open_new_year();
    print<InventoryBookPanel>({.kind = UTIN::Kind::record});
    set_calculation_settings();  // as at the next start
    EXPECT_EQ(on_hand("A"), Dec(6));
    carry_over();
    EXPECT_EQ(on_hand("A"), Dec(6));
}

// Last year is closed without its final book having been recorded. The next recording must still
// leave that year's 10 in its own slot and put 10 - 3 = 7 in the new one.
TEST_F(StockOfNewYear, a_year_closed_without_its_inventory_leaves_the_next_ones_right)
{
    add_article("A");
    post("ACQ", 2, {{"A", 10, 1}});
    print<InventoryBookPanel>({.kind = UTIN::Kind::record});
    const int first = inventory_years().open();
    open_new_year();
    zrt_udp.previous_year = true;
    set_calculation_settings();
    consolidate(3);
    open_new_year();  // closes the last one
    ASSERT_FALSE(company_status()[SYST::previous_year_open]);

    post("VEN", 401, {{"A", 3, 2}});
    print<InventoryBookPanel>({.kind = UTIN::Kind::record});
    const auto card = find_record(DBIN::by_code("A"));
    EXPECT_EQ(card[DBIN::years[0]][DBIN::Year::left], Dec(10));
    EXPECT_EQ(card[DBIN::years[1]][DBIN::Year::left], Dec(7));
    EXPECT_EQ(inventory_years().open(), first + 1);

    // Goes one year further, to show that the slots stay in step with the years and that a late
    // sale still reaches the stock: 7 - 1 = 6.
    open_new_year();
    carry_over();
    EXPECT_EQ(on_hand("A"), Dec(7));
    EXPECT_EQ(inventory_years().open(), first + 2);
    written(of_last_year("VEN", {{"A", 1, 2}}));
    EXPECT_EQ(on_hand("A"), Dec(6));
}

// One purchase in the year that was closed and one in the next, with a third year open on top. The
// verification may report no difference when the only loads lie in separate years.
TEST_F(StockOfNewYear, what_was_bought_once_in_each_year_is_verified_as_it_stands)
{
    add_article("A");
    post("ACQ", 2, {{"A", 10, 1}});
    open_new_year();
    zrt_udp.previous_year = true;
    set_calculation_settings();
    consolidate(3);
    open_new_year();  // closes the last one
    post("ACQ", 401, {{"A", 5, 2}});
    open_new_year();
    EXPECT_EQ(verifica_giacenze({}), 0);
}

// The slots of a card count from the first year of the book. With 2023 as the first, 2026 is slot
// 3, although the years on record end at 2024.
TEST_F(StockOfNewYear, an_inventory_book_that_lacks_a_closed_year_goes_on_with_the_open_one)
{
    add_article("A");
    post("ACQ", 2, {{"A", 7, 1}});
    ASSERT_GE(store_inventory_years({2023, 2024}), 0);
    print<InventoryBookPanel>({.kind = UTIN::Kind::record});
    EXPECT_TRUE(has({"Anno 2026 · Tutti i magazzini"}));
    const auto left
        = [](int slot) { return find_record(DBIN::by_code("A"))[DBIN::years[slot]][DBIN::Year::left]; };
    EXPECT_EQ(left(3), Dec(7));

    auto card = find_record(DBIN::by_code("A"));
    card[DBIN::years[3]].clear();
    card[DBIN::years[9]].set(DBIN::Year::left, 5);  // of 2025, typed by hand
    ASSERT_GE(store_record(card), 0);
    // With 2016 as the first year, slot 9 is 2025 and the ten slots are full. Taking in 2026 moves
    // the first year to 2017, so the typed 5 go from slot 9 to slot 8 and 2026 gets slot 9.
    ASSERT_GE(store_inventory_years({2016, 2024}), 0);
    print<ClosingStockPanel>({});
    EXPECT_FALSE(has({"A", "5,00"}));
    EXPECT_EQ(inventory_years().first, 2017) << "the oldest of ten made room";
    print<InventoryBookPanel>({.kind = UTIN::Kind::record});
    EXPECT_EQ(left(8), Dec(5));
    EXPECT_EQ(left(9), Dec(7));
}

}
