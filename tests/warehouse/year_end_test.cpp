/*
 * Takes a warehouse through the end of 2025: the inventory book is recorded, valued and closed,
 * and the stock is carried over into the new year. Movements feed record_book and the recorded
 * slots feed value; write_book fills slots directly where a test needs several years. The year
 * counts as closed once inventory_years().last moves from 2024 to 2025, which is how the tests
 * tell a closing from a mere print. Some of them change data while a question is being answered,
 * and the run must then refuse.
 */
#include "common/errors-warehouse.h"
#include "common/inventory.h"
#include "norvo/prints/selection.h"
#include "norvo/warehouse/jobs/carry_over.h"
#include "norvo/warehouse/jobs/closing_stock.h"
#include "norvo/warehouse/jobs/inventory_book.h"
#include "norvo/warehouse/unpriced_loads.h"
#include "tests/warehouse/print_fixture.h"

namespace norvo {

using namespace DBIN::Year;

// Works on the previous year, which is 2025.
class WarehouseYearEnd : public WarehousePrints {
protected:
    WarehouseYearEnd()
    {
        change_settings([](auto status) { status.set(SYST::previous_year_open); });
        zrt_udp.previous_year = true;
        // Copied after change_settings, so that the copy already has the previous year open when
        // its end is set.
        rules::Settings settings = rules::settings();
        settings.works_on_previous_year = true;
        settings.previous_year.end = day_number(2025, 12, 31);
        xx_do_local_set(settings);
    }
    // The flag is global and would otherwise still be set for the next test.
    ~WarehouseYearEnd() override { zrt_udp.previous_year = false; }

    static void post_last_year(std::string_view causal, const std::vector<Line>& lines,
        std::string_view warehouse = "01", std::string_view deposit = "01")
    {
        StockMovement made = movement(causal, 1, lines);
        made.head.set(DBMV::previous_year).set(DBMV::to_warehouse, warehouse).set(DBMV::to_deposit, deposit);
        written(made);
    }

    struct Figures {
        Dec loaded;
        Dec left;
        Dec cost;
    };
    // The last entry of years is 2025, still open. Three entries make slot 0 the year 2023, with
    // 2023 and 2024 closed; a single entry gives the range 2025 to 2024, in which no year is
    // closed.
    static void write_book(std::string_view code, const std::vector<Figures>& years)
    {
        Record<DBIN::Stored> card;
        card.set(DBIN::article, code);
        for (std::size_t slot = 0; slot < years.size(); ++slot) {
            auto year = card[DBIN::years[slot]];
            year.set(loaded, years[slot].loaded).set(left, years[slot].left);
            year.set(average_cost, euro(years[slot].cost)).set(last_cost, euro(years[slot].cost));
        }
        ASSERT_GT(add_card(card), 0);
        ASSERT_GE(store_inventory_years({2026 - static_cast<int>(years.size()), 2024}), 0);
    }
    static Record<DBIN::Year::Stored> book(std::string_view code, int slot = 0)
    {
        return Record<DBIN::Year::Stored>(find_record(DBIN::by_code(code))[DBIN::years[slot]].bytes());
    }

    void value(RIMF::Method method, bool closes = false)
    {
        RIMF::Options wanted;
        wanted.method = method;
        wanted.closes = closes;
        wanted.date = day(400);
        print<ClosingStockPanel>(wanted);
    }
    void record_book()
    {
        UTIN::Options wanted;
        wanted.kind = UTIN::Kind::record;
        print<InventoryBookPanel>(wanted);
    }
    static Result carry_over()
    {
        const Unattended desk;
        return fineanno(day(400));
    }
    static int movements_of_this_year()
    {
        int count = 0;
        for (const auto& head : scan(DBMV::by_number()))
            count += !head[DBMV::previous_year];
        return count;
    }
};

TEST_F(WarehouseYearEnd, the_book_takes_all_warehouses_once_and_marks_what_changes_later)
{
    for (const char* code : {"MAC", "TAZ", "ZUC"})
        add_article(code);
    post_last_year("INIZ", {{"MAC", 5, 50}, {"TAZ", 4, 9}});
    post_last_year("ACQ", {{"MAC", 6, 80}, {"ZUC", 3, 1}});
    post_last_year("ACQ", {{"MAC", 4, 90}}, "02");
    post_last_year("VEN", {{"MAC", 2, 200}, {"ZUC", 3, 2}});

    print<InventoryBookPanel>({});
    EXPECT_FALSE(has_record(DBIN::by_code("MAC")));
    record_book();
    // 5 + 6 + 4 - 2 = 13 are left in the two warehouses together. The cost is that of the
    // purchases, (6 x 80 + 4 x 90) / 10 = 84, without the opening 5.
    EXPECT_TRUE(has({"MAC", "13,00", "84,00"}));
    EXPECT_TRUE(has({"TAZ", "4,00", "9,00"}));
    EXPECT_FALSE(has_record(DBIN::by_code("ZUC")));

    post_last_year("VEN", {{"TAZ", 1, 20}});
    record_book();
    // Recording again marks what has changed since and leaves the stored slot alone: 3 are
    // printed, 4 stay in the book.
    EXPECT_TRUE(has({"TAZ", "3,00", "**"}));
    EXPECT_FALSE(has({"MAC"}));
    EXPECT_EQ(book("TAZ")[left], Dec(4));
    EXPECT_EQ(book("MAC")[loaded], Dec(10));
    EXPECT_EQ(book("MAC")[unloaded], Dec(2));
    EXPECT_EQ(book("MAC")[left], Dec(13));
    EXPECT_EQ(book("MAC")[last_cost].euro, Dec(90));
}

TEST_F(WarehouseYearEnd, the_book_takes_nothing_that_has_moved_while_a_question_stood)
{
    add_article("MAC");
    post_last_year("ACQ", {{"MAC", 6, 0}});
    printed.emplace();
    // The sale is posted while the question is open and the answer is still yes, so the run itself
    // has to notice that its figures are old.
    printed->desk.agrees = [this](std::string_view) {
        return post_last_year("VEN", {{"MAC", 2, 200}}), true;
    };
    EXPECT_LT(InventoryBookPanel().run({.kind = UTIN::Kind::record}), 0);
    EXPECT_FALSE(has_record(DBIN::by_code("MAC")));
    record_book();
    EXPECT_EQ(book("MAC")[left], Dec(4));
}

TEST_F(WarehouseYearEnd, years_are_valued_in_four_ways)
{
    write_book("A", {{100, 40, 2}, {50, 60, 3}, {10, 30, 4}});
    write_book("B", {{9, 9, 100}, {0, 0, 0}, {0, 0, 0}});
    value(RIMF::Method::lifo);
    // LIFO puts new layers on the old ones: 40 x 2 + 20 x 3 = 140. In 2025 the newest go first,
    // and the 30 left are worth 2 each.
    EXPECT_TRUE(has({"2024", "60,00", "140,00"}));
    EXPECT_TRUE(has({"Rimanenze finali 2025", "60,00"}));
    EXPECT_FALSE(has({"B"}));
    value(RIMF::Method::fifo);
    // FIFO leaves the newest: 50 x 3 + 10 x 2 = 170 for 2024, and 10 x 4 + 20 x 3 = 100 for 2025.
    EXPECT_TRUE(has({"2024", "60,00", "170,00"}));
    EXPECT_TRUE(has({"Rimanenze finali 2025", "100,00"}));

    write_book("C", {{9, 9, 100}, {5, 5, 7}, {0, 2, 0}});  // its last year takes the costs of the one before
    value(RIMF::Method::last_cost);
    EXPECT_TRUE(has({"A", "2025", "30,00", "120,00"}));
    EXPECT_TRUE(has({"C", "2025", "2,00", "14,00"}));
    EXPECT_FALSE(has({"2024"}));
    value(RIMF::Method::average);  // with what each year began with
    // The average runs on from year to year: (40 x 2 + 50 x 3) / 90 = 2,5556, then (60 x 2,5556 +
    // 10 x 4) / 70 = 2,7619, and 30 of these make 82,86. C loads nothing in 2025 and keeps 935 /
    // 14 = 66,79 for its 2 pieces.
    EXPECT_TRUE(has({"A", "2025", "30,00", "82,86"}));
    EXPECT_TRUE(has({"C", "2025", "2,00", "133,57"}));
    // The average comes to 82,86 + 133,57 = 216,43 and LIFO to 60 + 2 x 100 = 260, so the remark
    // is due, and the year stays open even with closes.
    for (const bool closes : {false, true}) {  // who only prints it would enter it in the journal
        value(RIMF::Method::average, closes);
        EXPECT_TRUE(has({"Il valore è inferiore a quello LIFO."}));
        EXPECT_EQ(printed->desk.said.size(), 1) << closes;
        EXPECT_EQ(inventory_years().last, 2024);
    }
}

TEST_F(WarehouseYearEnd, the_closing_stock_counts_what_was_there_before_and_the_newest_cost_of_all_warehouses)
{
    for (const char* code : {"TAZ", "MAC"})
        add_article(code);
    post_last_year("INIZ", {{"TAZ", 30, 8}, {"MAC", 6, 80}});
    post_last_year("ACQ", {{"TAZ", 1, 20}});
    // Day 9 is later than the other loads, so 24 is the newest cost, though paid in warehouse 02:
    // 32 x 24 = 768. The other methods get 30 x 8 + 20 + 24 = 284.
    StockMovement later = movement("ACQ", 9, {{"TAZ", 1, 24}});
    later.head.set(DBMV::previous_year).set(DBMV::to_warehouse, "02");
    written(later);
    record_book();
    for (const auto method : {RIMF::Method::lifo, RIMF::Method::fifo, RIMF::Method::average}) {
        value(method);
        EXPECT_TRUE(has({"TAZ", "32,00", "284,00"}));
    }
    value(RIMF::Method::last_cost);
    EXPECT_TRUE(has({"TAZ", "32,00", "768,00"}));

    post_last_year("VEN", {{"MAC", 6, 200}});
    record_book();
    EXPECT_TRUE(has({"MAC", "**"}));
    auto service = find_record(DBMG::by_code("MAC"));
    ASSERT_GT(store_record(service.set(DBMG::kept_in_stock, false), service.id), 0);
    record_book();
    EXPECT_TRUE(has({"MAC", "**"})) << "the book still values it";
}

TEST_F(WarehouseYearEnd, a_carry_over_that_fails_or_is_repeated_loads_the_stock_once)
{
    std::vector<Line> lines;
    for (int i = 100; i < 220; ++i) {
        add_article(std::to_string(i));
        lines.push_back({std::to_string(i), 2, Dec(150, 2)});
    }
    post_last_year("ACQ", lines);
    post_last_year("INIT", {{"100", 7}}, "02", "50");
    record_book();

    auto causal = find_record(TBCM::by_code("INIT"));
    // The wrong type goes into a copy, so causal can restore the card below.
    ASSERT_GE(
        store_record(Record<TBCM::Stored>(causal).set(TBCM::CMTP, rules::MovementType::sale), causal.id), 0);
    EXPECT_EQ(carry_over().code, refusal::unsuitable_stock_reason);
    EXPECT_EQ(movements_of_this_year(), 0);
    EXPECT_EQ(inventory_years().last, 2024);

    ASSERT_GE(store_record(causal), 0);
    value(RIMF::Method::lifo, true);
    // The closing has already carried the stock over; this second attempt is refused and must not
    // double the 4 movements.
    EXPECT_EQ(carry_over().code, refusal::inventory_year_closed);
    EXPECT_EQ(movements_of_this_year(), 4);
    EXPECT_EQ(inventory_years().last, 2025);
    EXPECT_EQ(stock("219")[DBMG::Stock::initial], Dec(2));
    EXPECT_EQ(stock("219")[DBMG::Stock::initial_value].euro, Dec(3));
    EXPECT_EQ(stock("100", "02")[DBMG::Stock::goods_of_others], Dec(7));
    // The value of one piece: 1,50 x 1,22 = 1,83.
    EXPECT_EQ(find_record(DBRM::by_article("219", 0))[DBRM::value_with_vat].euro, Dec(183, 2));
    EXPECT_EQ(verifica_giacenze({}), 0);
}

TEST_F(WarehouseYearEnd, the_closing_names_articles_that_the_book_has_otherwise)
{
    for (const char* code : {"MAC", "TAZ", "ZUC"})
        add_article(code);
    post_last_year("ACQ", {{"MAC", 6, 80}, {"TAZ", 4, 9}});
    // Answers no, so the year stays open and the next call can ask again. The last thing said to
    // the desk is the question.
    const auto question = [this] {
        printed.emplace();
        printed->desk.agrees = [](std::string_view) { return false; };
        EXPECT_EQ(ClosingStockPanel().run({.closes = true, .date = day(400)}), 0);
        EXPECT_EQ(inventory_years().last, 2024);
        return printed->desk.said.back();
    };
    EXPECT_TRUE(question().starts_with("Il libro inventario 2025 è vuoto"));
    record_book();
    EXPECT_EQ(question(), MGetString(text_id::RFCH));
    post_last_year("ACQ", {{"ZUC", 7, 10}}, "02");
    post_last_year("VEN", {{"MAC", 6, 100}});
    EXPECT_NE(question().find("articoli: MAC, ZUC."), std::string::npos);

    // 4 come in and 4 go out, so the count stays at 4, and comparing pieces alone would miss TAZ.
    post_last_year("ACQ", {{"TAZ", 4, 0}});
    post_last_year("VEN", {{"TAZ", 4, 20}});
    EXPECT_NE(question().find("articoli: MAC, TAZ, ZUC."), std::string::npos)
        << "as many pieces, at another cost";
}

TEST_F(WarehouseYearEnd, only_the_book_that_was_printed_is_closed)
{
    add_article("A");
    write_book("A", {{.loaded = 5, .left = 5, .cost = 2}});
    printed.emplace();
    // Alters the recorded card after the question has been put and then says yes.
    printed->desk.agrees = [](std::string_view) {
        auto card = find_record(DBIN::by_code("A"));
        card[DBIN::years[0]].set(left, 4);
        return store_record(card).ok();
    };
    EXPECT_LT(ClosingStockPanel().run({.closes = true, .date = day(400)}), 0);
    EXPECT_EQ(inventory_years().last, 2024);
    value(RIMF::Method::lifo, true);
    EXPECT_EQ(inventory_years().last, 2025);
}

TEST_F(WarehouseYearEnd, goods_without_a_purchase_of_their_warehouse_are_carried_over_at_what_they_cost)
{
    for (const char* code : {"MAC", "TAZ"})
        add_article(code);
    post_last_year("ACQ", {{"MAC", 6, 80}});
    post_last_year("TRAS", {{"MAC", 2}}, "02");
    post_last_year("RETC", {{"TAZ", 3, 5}});
    EXPECT_EQ(carry_over().code, 2);
    // Warehouse 02 got its 2 by transfer, so the 80 paid in warehouse 01 counts. TAZ was never
    // bought and takes the 5 of its return, 3 x 5 = 15.
    EXPECT_EQ(stock("MAC", "02")[DBMG::Stock::initial_value].euro, Dec(160));
    EXPECT_EQ(stock("TAZ")[DBMG::Stock::initial_value].euro, Dec(15));
}

TEST_F(WarehouseYearEnd, who_values_the_stock_reads_which_goods_came_in_without_a_value)
{
    add(new_article("N"));
    for (const char* causal : {"ACQ", "RETC", "RESC", "TERE"})
        written(movement(causal, 5, {{"N", 4, 0}, {"N", 1, 9}}));
    std::vector<std::string> loads;
    ASSERT_TRUE(find_unpriced_loads(day(5), day(5), loads).ok());
    // Two of the eight rows are named: those at 9 have a value, and just two of the four reasons
    // are reported for lacking one.
    EXPECT_EQ(loads, std::vector<std::string>(2, day_in_words(day(5)) + ", N")) << "bought, or brought";
}

TEST_F(WarehouseYearEnd, a_full_book_merges_its_oldest_years)
{
    std::vector<Figures> years(10, {1, 5, 9});
    years[0] = {30, 5, 2};
    years[1] = {10, 6, 6};
    write_book("A", years);
    ASSERT_GE(carry_over(), 0);
    EXPECT_EQ(inventory_years().first, 2017);
    EXPECT_EQ(inventory_years().open_slot(), 9);
    // 2016 and 2017 become one year: 30 + 10 = 40 loaded at (30 x 2 + 10 x 6) / 40 = 3. What is
    // left is not summed but taken from the later year, 6.
    EXPECT_EQ(book("A")[loaded], Dec(40));
    EXPECT_EQ(book("A")[left], Dec(6));
    EXPECT_EQ(book("A")[average_cost].euro, Dec(3));
    // The slots have moved down by one: 2025 goes from 9 to 8, and 9 is free for 2026.
    EXPECT_EQ(book("A", 8)[left], Dec(5));
    EXPECT_EQ(book("A", 9)[left], Dec(0));
}

TEST_F(WarehouseYearEnd, what_stands_in_the_way_is_said_and_the_print_runs_without_closing)
{
    write_book("A", {{1, 1, 1}});
    change_settings([](auto status) { status.set(SYST::movements_final_to, day(401)); });
    // Each obstacle below is added while the earlier ones still stand, so the answers also show
    // their order: the wrong year comes before the missing reason, and that before the final date.
    EXPECT_EQ(carry_over_obstacle(day(400)), refusal::carry_before_final);
    ASSERT_GE(remove_record(find_record(TBCM::by_code("INIT"))), 0);
    EXPECT_EQ(carry_over_obstacle(day(400)), refusal::no_second_carry_reason);
    zrt_udp.previous_year = false;
    change_settings([](auto) {});
    EXPECT_EQ(carry_over_obstacle(day(400)), refusal::carry_needs_previous_year);

    value(RIMF::Method::lifo, true);
    EXPECT_TRUE(has({"Rimanenze finali 2025", "1,00"}));
    EXPECT_EQ(printed->desk.said.size(), 1);
    EXPECT_EQ(inventory_years().last, 2024);
}

}
