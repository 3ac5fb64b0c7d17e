/*
 * Runs the jobs that change many records at once: consolidation, zeroing, turnover, and the
 * variation of prices and codes. A test stores its cards and movements, runs a job with a desk
 * that answers for the user, and checks the last message and the records read back. The desk can
 * also stop a job after some steps, which shows what an interrupted run leaves behind.
 * Consolidation needs the movements to be final first, so its tests call make_final() before it.
 */
#include "common/documents.h"
#include "common/errors-warehouse.h"
#include "common/errors.h"
#include "database/protocol.h"
#include "norvo/session/program_options.h"
#include "norvo/trade/lots_by_expiry.h"
#include "norvo/trade/sale_prices.h"
#include "norvo/warehouse/jobs/code_variation.h"
#include "norvo/warehouse/jobs/consolidation.h"
#include "norvo/warehouse/jobs/inventory_book.h"
#include "norvo/warehouse/jobs/price_variation.h"
#include "norvo/warehouse/jobs/turnover.h"
#include "norvo/warehouse/jobs/zeroing.h"
#include "norvo/warehouse/prints/stock_card.h"
#include "norvo/warehouse/prints/stock_list.h"
#include "norvo/warehouse/prints/stock_situation.h"
#include "records/DBBA.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/TBCT.h"
#include "records/TBVA.h"
#include "rules/bank_account.h"
#include "rules/price_lists.h"
#include "tests/warehouse/print_fixture.h"

namespace norvo {

using rules::CustomerOrders;

class StockJobs : public WarehousePrints {
protected:
    // Answers the last thing that it said.
    template <class Class> static std::string run(const typename Class::Options& wanted, int stop_after = -1)
    {
        Unattended desk;
        desk.stop_after = stop_after;
        ignore(Class().run(wanted), "what it says tells");
        return desk.said.empty() ? "" : desk.said.back();
    }
    static std::string consolidate(int up_to, int stop_after = -1)
    {
        RIPG::Options wanted;
        wanted.cut_off = day(up_to);
        return run<ConsolidationPanel>(wanted, stop_after);
    }
    // As the code variation counts them
    static int coded_field(Code archive, std::string_view title)
    {
        // The options count these fields from 1, hence the 1 added to the index. An unknown title
        // fails the test and gives a number past the last field.
        const auto fields = coded_fields(archive);
        const auto found = std::ranges::find(fields, title, &CodedField::title);
        EXPECT_TRUE(found != fields.end()) << title;
        return static_cast<int>(found - fields.begin()) + 1;
    }
    static int movements()
    {
        int count = 0;
        for ([[maybe_unused]] const auto& head : scan(DBMV::by_number()))
            ++count;
        return count;
    }
    // Without the heads of their pages, which have the time.
    std::string prints_of_a_day()
    {
        LIMG::Options list;
        SITD::Options situation;
        SCHE::Options cards;
        // All three prints look at days after the cut-off of 12, where consolidation must not
        // change a figure.
        list.date = situation.date = day(20);
        situation.with_values = true;
        cards.period.from = day(21);
        cards.articles = {"TAZ", "TAZ"};
        return of_cups<StockListPanel>(list) + of_cups<StockSituationPanel>(situation)
            + of_cups<StockCardPanel>(cards);
    }
    template <class Class> std::string of_cups(const typename Class::Options& wanted)
    {
        print<Class>(wanted);
        // The text is copied before the print is dropped. It starts at the first line with TAZ,
        // and substr throws if there is none.
        const std::string text = printed->text();
        printed.reset();
        return text.substr(text.find("\nTAZ"));
    }
};

TEST_F(StockJobs, consolidation_keeps_stock_and_evasion_and_is_whole_or_nothing)
{
    post_a_month();
    auto ordered = written(order<CustomerOrders>({{"ZUC", 5}}));
    // Evades row 1 of the order in full, inside the days that will be consolidated.
    post("VEN", 11, {{"ZUC", 5, 26, {ordered.number()}, 1}});
    post("TRAS", 11, {{"TAZ", 7}}, "01/01", "02/01");
    StockMovement old = movement("ACQ", 1, {{"MAC", 50, 1}});
    // A movement of the previous year stays out of the consolidation even though its day is before
    // the cut-off.
    old.head.set(DBMV::previous_year);
    written(old);
    make_final(12);
    const std::string before = prints_of_a_day();

    // Stops the job one step later on each turn until it gets through. After each stop all 11
    // movements must still be there, the stock must verify and nothing may be carried over to the
    // order. The limit of 40 ends the loop if the job never finishes.
    for (int steps = 0; !consolidate(12, steps).starts_with("Movimenti consolidati: 6."); ++steps) {
        ASSERT_LT(steps, 40);
        ASSERT_EQ(movements(), 11);
        ASSERT_EQ(verifica_giacenze({}), 0);
        ASSERT_EQ(as_stored(ordered).rows[0][DBRO::carried_over].typed(), Dec(0));
    }
    // Of 11 movements, the 6 of this year up to day 12 are gone; four later ones and that of the
    // previous year remain.
    EXPECT_EQ(movements(), 5);
    EXPECT_EQ(verifica_giacenze({}), 0);
    EXPECT_EQ(prints_of_a_day(), before);
    EXPECT_EQ(company_status()[SYST::consolidated_to], day(12));
    EXPECT_EQ(giacenza(article("TAZ", "02")[rules::consolidated_stock(rules::StockYear::current)]), Dec(7));
    // The 60 pieces bought on day 5 stay in the figures of the article although their movement is
    // gone.
    EXPECT_EQ(article("TAZ")[DBMG::free_purchases[1]][DBMG::Purchases::quantity], Dec(60));
    // Writing the order again works out its evasion anew, now without the movement, so this relies
    // on what was carried over.
    EXPECT_TRUE(written(as_stored(ordered)).head[DBOR::fully_evaded]);
}

TEST_F(StockJobs, an_order_in_boxes_is_as_evaded_after_the_consolidation)
{
    add_article("MAC");
    auto boxes = order<CustomerOrders>({{"MAC", 2}});
    // 24 pieces in 2 boxes make 12 a box, so the 12 pieces sold below evade 1 box.
    boxes.rows[0].set(DBRO::fiscal_quantity, 24);
    const auto ordered = written(boxes);
    post("VEN", 11, {{"MAC", 12, 190, {ordered.number()}, 1}});
    make_final(12);
    consolidate(12);
    EXPECT_EQ(movements(), 0);
    // The evaded quantity stays in the unit of the order: 1 box and not 12 pieces.
    EXPECT_EQ(written(as_stored(ordered)).rows[0][DBRO::evaded].typed(), Dec(1));
}

TEST_F(StockJobs, what_came_back_on_an_order_has_come_back_after_the_consolidation_too)
{
    add_article("MAC");
    // A negative quantity orders a return; the piece that comes back then counts as -1 evaded.
    const auto ordered = written(order<CustomerOrders>({{"MAC", -4}}));
    post("RESC", 11, {{"MAC", 1, 190, {ordered.number()}, 1}});
    EXPECT_EQ(as_stored(ordered).rows[0][DBRO::evaded].typed(), Dec(-1));
    make_final(12);
    consolidate(12);
    EXPECT_EQ(movements(), 0);
    EXPECT_EQ(written(as_stored(ordered)).rows[0][DBRO::evaded].typed(), Dec(-1));
}

TEST_F(StockJobs, lots_lie_where_they_were_after_the_consolidation)
{
    add(new_article("A"));
    // Stores the load first, because the lots are attached to the head of a movement that has been
    // written.
    const auto load = [](const char* place, const char* lot, int pieces) {
        StockMovement made = movement("ACQ", 5, {{"A", pieces}});
        made.head.set(DBMV::to_warehouse, "01").set(DBMV::to_deposit, place);
        const RowWithLots rows[] = {{1, "A", {{0, lot, pieces}}}};
        ASSERT_GE(manage_mv2lotti(written(made).head, rows), 0);
    };
    load("01", "L1", 5);
    load("03", "L3", 7);
    // Last year had five of the first, too, which its count has taken off.
    const auto counted = find_record(DBRT::by_lot(find_record(DBLO::by_article("A", "L1"))[DBLO::number]));
    // Adds a second row to the lot's card, copied from the first but with -5 pieces and tied to no
    // movement. Together with the 5 of last year, entered next, it comes to nothing.
    const Result taken_off = change_card<DBML::Stored, DBRT::Stored>(counted[DBRT::head], [](auto& card) {
        auto row = card.rows[0];
        row.set(DBRT::quantity, -5).set(DBRT::movement, 0).set(DBRT::movement_row, 0);
        card.rows.push_back(row);
        return 0;
    });
    ASSERT_GE(taken_off, 0);
    const RowWithLots last_year[] = {{1, "A", {{0, "L1", 5}}}};
    ASSERT_GE(correct_lots(day(1), last_year), 0);
    make_final(12);
    ASSERT_TRUE(consolidate(12).starts_with("Movimenti consolidati: 2."));

    Lots lots;
    TakenOfLots taken;
    const LeavingShelf shelf {day(13), false, zrt_udp.warehouse, get_offset_from_code_deposito("03")};
    // Deposit 03 has only the 7 pieces of L3. The answer is what couldn't be found: 10 - 7 = 3.
    EXPECT_EQ(take_by_expiry(shelf, "A", 10, taken, lots), 3);
    ASSERT_EQ(lots.size(), 1);
    EXPECT_EQ(lots[0].code, "L3");

    // A deleted lot is not offered any more, so all 10 pieces are missing.
    auto recalled = find_record(DBLO::by_article("A", "L3"));
    recalled.set(any_card::deleted);
    ASSERT_GE(store_record(recalled), 0);
    taken.clear();
    EXPECT_EQ(take_by_expiry(shelf, "A", 10, taken, lots), 10);
}

TEST_F(StockJobs, lots_that_others_have_left_here_leave_with_their_own_goods_alone)
{
    add(new_article("A"));
    const auto load = [](const char* causal, const char* deposit, const LotEntry& lot) {
        StockMovement made = movement(causal, 5, {{"A", lot.quantity}});
        made.head.set(DBMV::to_deposit, deposit);
        const RowWithLots rows[] = {{1, "A", {lot}}};
        ASSERT_GE(manage_mv2lotti(written(made).head, rows), 0);
    };
    load("ACQ", "01", {0, "OURS", 5, 0, day(90)});
    // This lot expires before the other, so going by expiry alone would take it first from either
    // place.
    load("TERE", "50", {0, "HIS", 5, 0, day(60)});
    for (const auto& [deposit, lot] : {std::pair("01", "OURS"), {"50", "HIS"}}) {
        Lots lots;
        TakenOfLots taken;
        const LeavingShelf shelf {day(13), false, zrt_udp.warehouse, get_offset_from_code_deposito(deposit)};
        // The 3 pieces are found in full in both deposits, each time in the lot that belongs
        // there.
        EXPECT_EQ(take_by_expiry(shelf, "A", 3, taken, lots), 0);
        ASSERT_EQ(lots.size(), 1);
        EXPECT_EQ(lots[0].code, lot);
    }
}

TEST_F(StockJobs, consolidation_refuses_what_is_not_final_or_still_has_documents)
{
    post_a_month();
    make_final(12);
    ASSERT_GT(store_record(Record<DBDF::Stored>().set(DBDF::date, day(10)), 0), 0);
    const struct {
        DayNumber cut_off;
        std::int32_t refusal;
    } cases[] = {{0, refusal::date_missing}, {day(9), 0}, {day(10), refusal::earlier_document}};
    // Day 9 is before the document and passes; day 10 is the day of the document itself and is
    // refused.
    ConsolidationPanel panel;
    for (const auto& c : cases) {
        panel.options.cut_off = c.cut_off;
        EXPECT_EQ(panel.refusal().code, c.refusal);
    }
    // One movement is of day 2 and thus final, but with the cut-off at day 9 nothing is
    // consolidated, not even that one.
    make_final(4);
    EXPECT_TRUE(consolidate(9).starts_with("Nessun movimento"));
    EXPECT_EQ(movements(), 8);
}

TEST_F(StockJobs, consolidation_names_the_movement_that_a_colleague_is_changing)
{
    post_a_month();
    make_final(12);
    std::int32_t last = 0;
    // Ends with the id of the last movement up to day 9, one that the job is bound to reach.
    for (const auto& head : scan_between(DBMV::by_date(), DBMV::by_date(day(9))))
        last = head.id;
    const int before = movements();
    const std::int32_t mine = database::client_session();
    // The lock belongs to a second session in the same company. Calls go to the session in use, so
    // it has to be switched back before the job runs.
    const std::int32_t colleague = ZRTInternalLogin(0);
    ASSERT_GE(ZRTClientSetCurrentAzienda(1), 0);
    ASSERT_GE(ZRTLock(DBMV::code, last), 0);
    database::use_client_session(mine);
    const std::string said = consolidate(9);
    EXPECT_TRUE(said.starts_with("Nessun movimento è stato consolidato. Movimento " + std::to_string(last)))
        << said;
    EXPECT_EQ(movements(), before);
    database::use_client_session(colleague);
    // Logging out gives the lock up, after which the same consolidation goes through.
    ASSERT_GE(ZRTLogout(), 0);
    database::use_client_session(mine);
    EXPECT_TRUE(consolidate(9).starts_with("Movimenti consolidati"));
}

TEST_F(StockJobs, zeroing_asks_first_and_keeps_to_its_warehouse_and_year)
{
    post_a_month();
    post("TRAS", 11, {{"TAZ", 7}}, "01/01", "02/01");
    Record<DBIN::Stored> card;
    // Every year starts with 1, so the zeroed ones stand out from those left alone.
    for (const auto& year : DBIN::years)
        card[year].set(DBIN::Year::left, 1);
    ASSERT_GT(add_card(card.set(DBIN::article, "TAZ")), 0);
    ASSERT_GE(store_inventory_years({2024, 2025}), 0);
    const auto left
        = [](int slot) { return find_record(DBIN::by_code("TAZ"))[DBIN::years[slot]][DBIN::Year::left]; };

    AZZM::Options wanted;
    wanted.archives[AZZM::Archives::articles] = wanted.archives[AZZM::Archives::open_year] = true;
    {
        Unattended desk;
        // Refusing the question must leave the stock as it was: 43 at the end of the month less
        // the 7 sent to warehouse 02.
        desk.agrees = [](std::string_view) { return false; };
        EXPECT_FALSE(ZeroingPanel().run(wanted).ok());
        EXPECT_EQ(giacenza(stock("TAZ")), Dec(36));
    }
    run<ZeroingPanel>(wanted);
    EXPECT_EQ(giacenza(stock("TAZ")), Dec(0));
    EXPECT_EQ(giacenza(stock("TAZ", "02")), Dec(7));
    // Only slot 2, the open year, is zeroed; its neighbours keep their 1.
    EXPECT_EQ(std::tuple(left(1), left(2), left(3)), std::tuple(Dec(1), Dec(0), Dec(1)));
    wanted.archives[AZZM::Archives::all_years] = true;
    run<ZeroingPanel>(wanted);
    EXPECT_EQ(left(9), Dec(0));
}

TEST_F(StockJobs, turnover_weighs_the_stock_of_this_warehouse_by_its_days)
{
    for (const char* code : {"A", "IDLE", "NONE"})
        add(new_article(code).set(DBMG::turnover_days, 30));
    post("INIZ", -5, {{"A", 10, 1}, {"IDLE", 3, 1}});
    post("VEN", 10, {{"A", 6, 2}});
    // Goods loaded in warehouse 02. If these 500 counted, the index of A would be far lower.
    post("ACQ", 12, {{"A", 500, 1}}, "02/01", "02/01");
    // Comes in and goes out on the same day, so there is never a stock to weigh at the end of a
    // day.
    post("ACQ", 12, {{"NONE", 1, 1}});
    post("VEN", 12, {{"NONE", 1, 1}});
    const auto index
        = [](const char* code) { return article(code)[DBMG::turnover[0]][DBMG::Turnover::index]; };

    EXPECT_EQ(calcola_indice_di_rotazione("A", day(30)), 1);
    EXPECT_EQ(index("A"), Dec(95, 2));
    // The function answers how many indexes it worked out: IDLE has a stock but no sale, and gets
    // none.
    EXPECT_EQ(calcola_indice_di_rotazione("IDLE", day(30)), 0);
    EXPECT_EQ(calcola_indice_di_rotazione("NONE", day(30)), 1);
    // Without a mean stock to divide by, the index is 0.
    EXPECT_EQ(index("NONE"), Dec(0));
}

TEST_F(StockJobs, turnover_over_two_years_counts_what_was_carried_over_once)
{
    change_settings([](auto status) { status.set(SYST::previous_year_open); });
    rules::Settings settings = rules::settings();
    settings.this_year.start = day(15);
    xx_do_local_set(settings);
    add(new_article("A").set(DBMG::turnover_days, 30));
    // The same load and sale as A has in the test before, but put in the previous year, so the
    // same index is expected.
    for (StockMovement old : {movement("INIZ", -5, {{"A", 10, 1}}), movement("VEN", 10, {{"A", 6, 2}})}) {
        old.head.set(DBMV::previous_year);
        written(old);
    }
    // These 4 pieces are the rest of the old year, carried over. Counting them as a load would
    // raise the stock from 4 to 8 and lower the index.
    post("INIZ", 15, {{"A", 4, 1}});
    EXPECT_EQ(calcola_indice_di_rotazione("A", day(30)), 1);
    EXPECT_EQ(article("A")[DBMG::turnover[0]][DBMG::Turnover::index], Dec(95, 2));
}

TEST_F(StockJobs, turnover_of_a_new_year_begins_with_the_stock_that_is_still_to_be_carried_over)
{
    add_article("A");
    StockMovement old = movement("ACQ", 5, {{"A", 10, 1}});
    old.head.set(DBMV::previous_year);
    written(old);
    post("VEN", 20, {{"A", 4, 2}});
    rules::Settings settings = rules::settings();
    settings.this_year.start = day(15);
    // Tells that the 10 pieces of the old year haven't been entered in the new one yet. Without
    // them the sale of 4 would start from an empty stock.
    settings.stock_to_carry_over = true;
    xx_do_local_set(settings);
    EXPECT_EQ(calcola_indice_di_rotazione("A", day(35)), 1);
    EXPECT_EQ(article("A")[DBMG::turnover[0]][DBMG::Turnover::index], Dec(53, 2));
}

TEST_F(StockJobs, turnover_that_was_stopped_says_so)
{
    for (const char* code : {"X", "Y", "Z"})
        add(new_article(code));
    // The count is 0 because an article without sales gets no index, so the message can't tell a
    // stop from the count alone.
    EXPECT_EQ(run<TurnoverPanel>({.articles = {"X", "Z"}}, 1),
        "Indici calcolati: 0. Hai interrotto prima dell'ultimo.");
}

// Starts from three articles at 12,30 and a rise of 7% on the sale price. The mark-up is set to be
// taken on the sale price and not on the cost, so a cost of 90 with 10% gives 100.
class PriceVariations : public StockJobs {
protected:
    PriceVariations()
    {
        change_settings([](auto status) { status.set(SYST::markup_on_cost, false); });
        for (const char* code : {"A", "B", "C"})
            add(new_article(code).set(DBMG::sale_price, euro(Dec(1230, 2))));
        wanted.destination = VARL::Destination::sale;
        wanted.variation = "7";
    }
    static Dec price(const char* code) { return article(code)[DBMG::sale_price].euro; }

    VARL::Options wanted;
};

TEST_F(PriceVariations, round_to_their_step_and_name_the_last_article_after_a_stop)
{
    // 12,30 + 7% is 13,161. Unless told otherwise the rounding goes up to the next 0,05, so A gets
    // 13,20; rounding down gives B 13,15.
    wanted.euro_step = Dec(5, 2);
    EXPECT_EQ(run<PriceVariationPanel>(wanted, 1),
        "Prezzi variati: 1. Hai interrotto: l'ultimo articolo variato è A.");
    wanted.rounding = VARL::Rounding::down;
    wanted.articles = {"B", "B"};
    run<PriceVariationPanel>(wanted);
    EXPECT_EQ(price("A"), Dec(1320, 2));
    EXPECT_EQ(price("B"), Dec(1315, 2));
    // The stop came before C, and the second run was for B alone.
    EXPECT_EQ(price("C"), Dec(1230, 2));
    // The price with VAT is worked out from the rounded one: 13,20 + 22% = 16,104.
    EXPECT_EQ(article("A")[DBMG::price_with_vat].euro, Dec(1610, 2));
}

TEST_F(PriceVariations, what_costs_less_than_is_taken_off_stays)
{
    add(new_article("D").set(DBMG::sale_price, euro(100)));
    // The sign "=" makes this an amount and not a percentage. 12,30 less 20 would fall below zero,
    // so those articles are named and kept.
    wanted.variation = "=-20";
    EXPECT_EQ(run<PriceVariationPanel>(wanted), "Prezzi variati: 1. Non è stato possibile variare: A, B, C.");
    EXPECT_EQ(price("A"), Dec(1230, 2));
    EXPECT_EQ(price("D"), 80);
}

TEST_F(PriceVariations, a_next_price_that_has_come_is_the_one_that_changes)
{
    add(new_article("D")
            .set(DBMG::sale_price, euro(10))
            .set(DBMG::next_price, euro(20))
            .set(DBMG::next_price_from, today()));
    wanted.variation = "150";
    run<PriceVariationPanel>(wanted);
    // 150% is added to the 20 that hold from today, not to the former 10. The result becomes the
    // sale price, and the next price is emptied.
    EXPECT_EQ(price("D"), 50);
    EXPECT_TRUE(article("D").blank(DBMG::next_price));
}

TEST_F(PriceVariations, a_price_made_anew_follows_a_next_one_that_has_come)
{
    // 111,11 is what a mark-up of 10% makes of a cost of 100 (100 / 0,9), so the next price of D
    // counts as made by it. The 120 of E doesn't.
    for (const auto& [code, next] : {std::pair("D", Dec(11111, 2)), {"E", 120}}) {
        auto priced = new_article(code).set(DBMG::sale_price, euro(110)).set(DBMG::markup, "10");
        priced.set(DBMG::next_price, euro(next)).set(DBMG::next_price_from, today());
        priced[DBMG::supplier[0]].set(DBMG::Supplier::price, euro(100));
        add(priced);
    }
    wanted.destination = VARL::Destination::purchase;
    wanted.variation = "20";
    run<PriceVariationPanel>(wanted);
    // The cost rises to 120, and 120 / 0,9 = 133,33.
    EXPECT_EQ(sale_price(article("D"), today()).euro, Dec(13333, 2));
    EXPECT_EQ(sale_price(article("E"), today()).euro, 120) << "which the mark-up hadn't made";
    EXPECT_EQ(price("E"), 110) << "for documents of earlier days";
}

TEST_F(PriceVariations, a_catalogue_price_makes_the_others_and_zero_stays_zero)
{
    auto priced = new_article("D").set(DBMG::catalogue_price, euro(100)).set(DBMG::markup, "10");
    priced[DBMG::supplier[0]].set(DBMG::Supplier::discount, "10");
    add(priced);
    wanted.destination = VARL::Destination::catalogue;
    wanted.variation = "=20";
    // The catalogue price becomes 120, the supplier's discount of 10% makes a cost of 108, and the
    // mark-up brings that back to 120.
    run<PriceVariationPanel>(wanted);
    EXPECT_EQ(article("D")[DBMG::supplier[0]][DBMG::Supplier::price].euro, Dec(108));
    EXPECT_EQ(price("D"), Dec(120));
    // A price of 0 means that there is none, so adding 20 to it must not create one.
    EXPECT_TRUE(article("A").blank(DBMG::catalogue_price));
    EXPECT_EQ(price("A"), Dec(1230, 2));

    // With both switched off the fixed price is stored as it is, and the prices derived from it
    // stay.
    wanted.varies = wanted.recalculates = false;
    wanted.fixed_price = euro(9);
    run<PriceVariationPanel>(wanted);
    EXPECT_EQ(article("D")[DBMG::catalogue_price].euro, Dec(9));
    EXPECT_EQ(price("D"), Dec(120));
}

TEST_F(PriceVariations, a_fixed_price_has_its_vat_where_prices_are_typed_so)
{
    wanted.varies = false;
    wanted.fixed_price = euro(Dec(1220, 2));
    // On only for the run. The 12,20 is then read as including 22% VAT, which leaves a sale price
    // of 10.
    turn(program_option::sale_prices_with_vat, true);
    run<PriceVariationPanel>(wanted);
    turn(program_option::sale_prices_with_vat, false);
    EXPECT_EQ(price("A"), 10);
    EXPECT_EQ(article("A")[DBMG::price_with_vat].euro, Dec(1220, 2));
}

TEST_F(PriceVariations, a_list_in_another_currency_is_changed_into_it_once)
{
    ASSERT_GT(store_record(Record<TBVA::Stored>().set(TBVA::VACD, "XX").set(TBVA::VAEI, 2), 0), 0);
    ASSERT_GT(store_record(Record<DBLI::Stored>().set(DBLI::LINR, 3).set(DBLI::currency, "XX"), 0), 0);
    const auto listed
        = [] { return find_record(DBLP::by_list(3, article("B")[any_card::number]))[DBLP::price].euro; };
    wanted.destination = VARL::Destination::list;
    wanted.destination_list = 3;
    wanted.starts_from = VARL::StartsFrom::another;
    wanted.origin = VARL::Origin::sale;
    wanted.variation = "=0,20";
    run<PriceVariationPanel>(wanted);
    // The amount is added in euro before the change of currency: (12,30 + 0,20) * 2 = 25.
    EXPECT_EQ(listed(), Dec(25));
    wanted.starts_from = VARL::StartsFrom::itself;
    wanted.variation = "-10";
    run<PriceVariationPanel>(wanted);
    // The list starts from its own price, which is in its currency already, so the rate is not
    // applied again.
    EXPECT_EQ(listed(), Dec(2250, 2));

    ASSERT_GT(store_record(Record<DBLI::Stored>().set(DBLI::LINR, 4), 0), 0);
    wanted.destination_list = 4;
    wanted.starts_from = VARL::StartsFrom::another;
    wanted.origin = VARL::Origin::list;
    wanted.origin_list = 3;
    wanted.variation = "";
    run<PriceVariationPanel>(wanted);
    // Back from that currency to a list in euro: 22,50 / 2 = 11,25.
    EXPECT_EQ(find_record(DBLP::by_list(4, article("B")[any_card::number]))[DBLP::price].euro, Dec(1125, 2));
}

TEST_F(PriceVariations, a_list_without_prices_has_none_to_raise)
{
    ASSERT_GT(store_record(Record<DBLI::Stored>().set(DBLI::LINR, 3), 0), 0);
    wanted.destination = VARL::Destination::list;
    wanted.destination_list = 3;
    // The articles have no price of their own in the list, so there is nothing to raise by 7%, and
    // none is stored from the sale price.
    EXPECT_EQ(run<PriceVariationPanel>(wanted),
        "Prezzi variati: 0. Senza il prezzo di partenza, vale quello di vendita: A, B, C.");
}

TEST_F(PriceVariations, a_list_follows_what_it_was_made_by_whole_and_keeps_its_rule_after_a_stop)
{
    Record<DBLI::Stored> list;
    list.set(DBLI::LINR, 3).set(DBLI::LITR, rules::ListMadeOf::sale).set(DBLI::LISC, "-10");
    ASSERT_GT(store_record(list, 0), 0);
    // Compares the price stored in list 3, not the one in force, so it would notice a missing
    // record.
    const auto expect = [](const char* code, const Dec& listed) {
        auto priced = article(code);
        EXPECT_EQ(find_record(DBLP::by_list(3, priced[any_card::number]))[DBLP::price].euro, listed) << code;
    };
    const auto costs = [](const char* code, int price) {
        auto priced = find_record(DBMG::by_code(code));
        ASSERT_GT(store_record(priced.set(DBMG::sale_price, euro(price)), priced.id), 0);
    };
    wanted.destination = VARL::Destination::list;
    wanted.destination_list = 3;
    wanted.starts_from = VARL::StartsFrom::another;
    wanted.origin = VARL::Origin::sale;
    for (const char* code : {"A", "B"})
        costs(code, 100);
    wanted.variation = "-20";
    // A run over all articles that gets to its end also changes the rule of the list from -10 to
    // -20.
    run<PriceVariationPanel>(wanted);
    expect("A", 80);
    wanted.variation = "-50";
    // Stopped after A, so B still has 80 and the rule of the list stays at -20.
    run<PriceVariationPanel>(wanted, 1);
    expect("A", 50);
    expect("B", 80);
    // A run for some articles leaves the rule alone too; its price for B is treated as one of B's
    // own.
    wanted.articles = {"B", "B"};
    run<PriceVariationPanel>(wanted);
    expect("B", 50);
    for (const char* code : {"A", "B"})
        costs(code, 200);
    // A goes back to the rule, 200 - 20%, although the stopped run had given it 50. B keeps its 50
    // from the run made for it alone.
    expect("A", 160);
    expect("B", 50);
}

TEST_F(PriceVariations, a_new_list_for_some_goods_has_no_others_also_when_its_first_run_was_stopped)
{
    ASSERT_GT(
        store_record(Record<DBLI::Stored>().set(DBLI::LINR, 3).set(DBLI::LITR, rules::ListMadeOf::sale), 0),
        0);
    wanted.destination = VARL::Destination::list;
    wanted.destination_list = 3;
    wanted.starts_from = VARL::StartsFrom::another;
    wanted.origin = VARL::Origin::sale;
    wanted.articles = {"A", "B"};
    PriceVariationPanel panel;
    panel.new_list = 3;
    // The same panel runs twice, as when a user starts again after a stop. The mark that the list
    // is for some goods comes only once a run gets to its end.
    for (const int stop_after : {1, -1}) {
        Unattended desk;
        desk.stop_after = stop_after;
        // A stopped run answers 0 as well, so the mark is what tells the two apart.
        EXPECT_EQ(panel.run(wanted), 0);
        EXPECT_EQ(find_record(DBLI::by_number(3))[DBLI::for_some_goods], stop_after != 1);
    }
}

TEST_F(PriceVariations, a_price_is_not_worked_out_across_a_currency_without_a_rate)
{
    // The answer of store_record is also the id of the new record, which is used below to change
    // its rate.
    const std::int32_t currency = store_record(Record<TBVA::Stored>().set(TBVA::VACD, "XX"), 0).code;
    for (const int list : {3, 4})
        ASSERT_GT(store_record(Record<DBLI::Stored>().set(DBLI::LINR, list).set(DBLI::currency, "XX"), 0), 0);
    // A 0 in "to" makes the catalogue price the destination. The last two cases stay within one
    // currency and so need no rate at all.
    const struct {
        int to, from;  // lists; 0: the sale price
        std::int32_t expected;
    } cases[] = {
        {3, 0, refusal::currency_without_rate}, {0, 3, refusal::currency_without_rate}, {3, 4, 0}, {3, 3, 0}};
    for (const int rate : {0, 2}) {
        ASSERT_GE(store_record(record_by_id<TBVA::Stored>(currency).set(TBVA::VAEI, rate), currency), 0);
        for (const auto& c : cases) {
            PriceVariationPanel panel;
            panel.options = wanted;
            panel.options.starts_from = VARL::StartsFrom::another;
            // Each case gets a new panel and so starts from the same options.
            panel.options.destination = c.to ? VARL::Destination::list : VARL::Destination::catalogue;
            panel.options.destination_list = c.to;
            panel.options.origin = c.from ? VARL::Origin::list : VARL::Origin::sale;
            panel.options.origin_list = c.from;
            EXPECT_EQ(panel.refusal().code, rate ? 0 : c.expected) << c.to << " from " << c.from;
        }
    }
}

TEST_F(StockJobs, a_code_is_replaced_only_where_it_stands_whole_within_the_range)
{
    for (const char* code : {"NU", "NU01"})
        ASSERT_GT(store_record(Record<TBCT::Stored>().set(TBCT::CTCD, code), 0), 0);
    add_article("A", "VE");
    add_article("B", "VE01");
    add_article("C", "VE");
    add_article("D", "VE");

    CodeVariationPanel panel;
    panel.options.archive = VARC::Archive::articles;
    panel.options.article_field = coded_field(DBMG::code, "Categoria");
    panel.options.old_value = "VE";
    panel.options.cards.to = "C";
    // Nothing is varied by these refusals. The three new values fail for different reasons: one
    // doesn't exist, one is only a group, and one is a deleted category.
    panel.options.new_value = "XX";
    EXPECT_EQ(panel.refusal().code, refusal::not_in_archive);
    panel.options.new_value = "NU";
    EXPECT_EQ(panel.refusal().code, refusal::code_too_short) << "it is a group of categories";
    panel.options.new_value = "NU01";
    for (const bool is_deleted : {true, false}) {
        // A deleted category is still found by its code, so the panel has to look at the mark and
        // not only at whether the record exists.
        auto new_category = find_record(TBCT::by_code("NU01"));
        new_category.set(any_card::deleted, is_deleted);
        ASSERT_GT(store_record(new_category, new_category.id), 0);
        EXPECT_EQ(panel.refusal().code, is_deleted ? refusal::code_deleted : 0);
    }
    EXPECT_EQ(run<CodeVariationPanel>(panel.options), "Schede variate: 2.");
    std::string categories;
    for (const char* code : {"A", "B", "C", "D"})
        categories += article(code)[DBMG::category] + " ";
    // A and C had exactly "VE" within the range. B only begins with it, and D comes after the last
    // card.
    EXPECT_EQ(categories, "NU01 VE01 NU01 VE ");

    add_article("E");
    // The old and the new value are both empty, so even E, which has no category, has nothing to
    // change.
    panel.options.old_value = panel.options.new_value = panel.options.cards.to = "";
    EXPECT_TRUE(run<CodeVariationPanel>(panel.options).ends_with("nulla da variare."));
}

TEST_F(StockJobs, another_bank_of_a_customer_makes_another_iban)
{
    // The two banks differ only in DBBA::BAAB, so a changed check figure can come only from there.
    for (const auto& [code, abi] : {std::pair("B1", "03069"), std::pair("B2", "05034")}) {
        Record<DBBA::Stored> bank;
        bank.set(DBBA::BACD, code).set(DBBA::BAPI, "IT").set(DBBA::BAAB, abi).set(DBBA::BACA, "01600");
        ASSERT_GT(store_record(bank, 0), 0);
    }
    const std::string account = "000000100000";
    Record<DBCF::Stored> customer;
    customer.set(DBCF::CFCD, "C00900").set(DBCF::CFCB, "B1").set(DBCF::CFCC, account).set(DBCF::CFIC, "60");
    ASSERT_GT(store_record(customer, 0), 0);

    CodeVariationPanel panel;
    panel.options.archive = VARC::Archive::parties;
    panel.options.party_field = coded_field(DBCF::code, "Banca");
    panel.options.old_value = "B1";
    panel.options.new_value = "B2";
    EXPECT_EQ(run<CodeVariationPanel>(panel.options), "Schede variate: 1.");
    const auto now = find_record(DBCF::by_code("C00900"));
    // The check figures cover the bank as well, so those stored with the old one would no longer
    // fit. They are read from the card together with the values of the new bank.
    EXPECT_TRUE(rules::is_good_iban(
        joined(rules::Iban {"IT", now[DBCF::CFIC], now[DBCF::CFII], "05034", "01600", account})));
}

TEST_F(StockJobs, a_supplier_is_replaced_wherever_an_article_has_him)
{
    const auto suppliers = [](std::string_view code) {
        const auto found = article(code);
        std::string all;
        for (const auto& supplier : DBMG::supplier)
            all += found[supplier][DBMG::Supplier::party] + "/";
        return all;
    };
    // F2 stands once in the second place, once in the first and once not at all.
    const std::array<std::array<const char*, 3>, 3> stored {
        {{"F1", "F2", ""}, {"F2", "F1", ""}, {"F1", "", ""}}};
    for (std::size_t i = 0; i < stored.size(); ++i) {
        // The second place is the current supplier of all three articles, which decides what an
        // empty old value means below.
        auto made = new_article(std::string(1, static_cast<char>('A' + i))).set(DBMG::current_supplier, 2);
        for (std::size_t place = 0; place < stored[i].size(); ++place)
            made[DBMG::supplier[place]].set(DBMG::Supplier::party, stored[i][place]);
        add(made);
    }
    VARC::Options wanted {.archive = VARC::Archive::articles, .old_value = "F2", .new_value = "F3"};
    wanted.article_field = coded_field(DBMG::code, "Fornitore");
    EXPECT_EQ(run<CodeVariationPanel>(wanted), "Schede variate: 2.");
    // All three have an empty third place, but only C lacks its current supplier. That place alone
    // is filled, so one card changes.
    wanted.old_value = "";
    EXPECT_EQ(run<CodeVariationPanel>(wanted), "Schede variate: 1.");
    EXPECT_EQ(suppliers("A") + suppliers("B") + suppliers("C"), "F1/F3//F3/F1//F1/F3//");
}

}
