// Two years of random work in three warehouses, with the turn of the year and consolidations between.
#include "database/transaction.h"
#include "norvo/orders/order_verification.h"
#include "norvo/prints/job.h"
#include "norvo/sales/lots/lot_verification.h"
#include "norvo/trade/lots.h"
#include "norvo/upkeep/year_change.h"
#include "norvo/warehouse/jobs/carry_over.h"
#include "norvo/warehouse/jobs/consolidation.h"
#include "norvo/warehouse/prints/article_layers.h"
#include "tests/warehouse/stock_fixture.h"

#include <map>
#include <random>

namespace norvo {
namespace {

using rules::StockYear;

// The sequence matters: the customer order in the constructor has its rows in the same one, so the
// article at index i is on order row i + 1.
constexpr std::array articles {"A", "B", "C"};
constexpr std::array warehouses {"01", "02", "03"};
constexpr int new_years_day = 20;

// Whether the goods arrive and whether they leave.
struct Reason {
    const char* code;
    bool arrives;
    bool leaves;
};
// ACQ stands twice so that it is drawn two times in seven. TRAS both arrives and leaves, which
// makes it a transfer between warehouses.
constexpr std::array<Reason, 7> reasons {{{"INIZ", true, false}, {"ACQ", true, false}, {"ACQ", true, false},
    {"RESC", true, false}, {"VEN", false, true}, {"RESF", false, true}, {"TRAS", true, true}}};

// Keeps its own account of the movements in the map all and checks the stored stock and orders
// against it. Random work fills the account, consolidations raise final_to, the turn of the year
// sets has_turned, and audit works out from these what the database must hold. Consolidated
// movements stay in the account because their quantities still count.
class StockYears : public Stockroom {
protected:
    StockYears()
    {
        EXPECT_GT(store_record(Record<TBMA::Stored>().set(TBMA::MACD, "03"), 0), 0);
        for (const char* code : articles)
            add(new_article(code));
        sale = written(order<rules::CustomerOrders>({{"A", 300}, {"B", 90}, {"C", 900}})).number();
    }

    void work_and_audit()
    {
        for (int round = 0; round < 4 && !HasFailure(); ++round) {
            Transaction quickly;
            for (int step = 0; step < 25; ++step)
                save_change_or_delete();
            ASSERT_GE(quickly.commit(), 0);
            audit();
        }
    }

    void consolidate(StockYear year, int up_to)
    {
        // final_to must follow the setting: any_movement draws days after it, and
        // save_change_or_delete leaves alone what lies on or before it.
        final_to = up_to;
        change_settings([up_to](auto status) { status.set(SYST::movements_final_to, day(up_to)); });
        view(year);
        ASSERT_EQ(ConsolidationPanel().run({.cut_off = day(up_to)}), 0) << desk.said.back();
        view(StockYear::current);
        // The earliest movement still stored must lie after the cut-off, so the consolidated ones
        // are gone.
        EXPECT_GT(find_record(DBMV::by_date())[DBMV::date], day(up_to));
        audit();
    }

    // What the stock of all warehouses is worth at FIFO and at LIFO.
    static std::string worth()
    {
        std::string all;
        ArticleLayers history;
        for (const char* code : articles) {
            const auto found = find_record(DBMG::by_code(code), get_magaref_from_code("01"));
            EXPECT_TRUE(history.read(found, 0).ok());
            const auto& layers = history.layers();
            all += layers.last().stock.text() + " " + code + ": " + layers.fifo().euro.text() + " or "
                + layers.lifo().euro.text() + "; ";
        }
        return all;
    }

    void carry_over()
    {
        view(StockYear::previous);
        // Day 40 comes after the latest day that any_movement can draw, 39. The opening stock
        // posted here is not entered in all, so an audit after it would not add up.
        ASSERT_GE(fineanno(day(2 * new_years_day)), 0) << desk.said.back();
        view(StockYear::current);
    }

    void turn_the_year()
    {
        ASSERT_GE(partenza_chiusura_esercizio(), 0) << desk.said.back();
        // Has to be set before the audit, since moved uses it to tell the years apart: movements
        // before day 20 now count as the previous year.
        has_turned = true;
        audit();
    }

    bool only_buys = false;  // no opening stock is typed, and no customer brings goods back

private:
    struct Made {
        StockMovement movement;
        Reason reason;
        int on;
    };

    int below(std::size_t limit) { return static_cast<int>(random() % limit); }
    static void view(StockYear year)
    {
        zrt_udp.previous_year = year == StockYear::previous;
        set_calculation_settings();
    }

    Made any_movement()
    {
        Reason reason = reasons[below(reasons.size())];
        // INIZ and RESC become purchases and can keep their flags, which are those of ACQ. TRAS
        // also leaves, so it stays as it is.
        if (only_buys && reason.arrives && !reason.leaves)
            reason.code = "ACQ";
        // With final_to at 5 this gives days 6 to 19 before the turn and 6 to 39 after it.
        // Consolidating up to day 19 needs the turn first, or the range would be empty and below
        // would divide by zero.
        const int on = final_to + 1 + below((has_turned ? 2 : 1) * new_years_day - 1 - final_to);
        std::vector<Line> lines(1 + below(3));
        for (Line& line : lines) {
            const int which = below(articles.size());
            line = {articles[which], Dec(1 + below(900), 2), Dec(1 + below(5))};
            if (reason.code == std::string_view("VEN"))
                std::tie(line.order, line.order_row) = std::pair(rules::OrderReference {sale}, which + 1);
            else if (reason.code == std::string_view("ACQ") && below(5) == 0)
                line.quantity = -line.quantity;  // goes back with the next delivery
        }
        StockMovement made = movement(reason.code, on, lines);
        // Both places are set whatever the reason, and moved looks at those the reason uses. A
        // transfer may get the same warehouse twice and then counts as nothing.
        for (const auto& place : {DBMV::from_warehouse, DBMV::to_warehouse})
            made.head.set(place, warehouses[below(warehouses.size())]);
        if (reason.code == std::string_view("ACQ"))
            made.head.set(DBMV::party, below(2) ? "F00001" : "F00002");
        made.head.set(DBMV::previous_year, has_turned && on < new_years_day);
        return {made, reason, on};
    }

    void save(Made made)
    {
        made.movement = written(made.movement);
        const auto& row = made.movement.rows[0];
        std::vector<RowWithLots> lots;
        // Transfers get no lots. About half of the other movements put the whole quantity of their
        // first row, even a negative one, under one lot.
        if (made.reason.arrives != made.reason.leaves && below(2) == 0)
            lots.push_back(
                {1, row[DBRM::article], {{0, below(2) ? "L1" : "L2", row[DBRM::quantity].typed()}}});
        EXPECT_GE(manage_mv2lotti(made.movement.head, lots), 0);
        // A changed movement has to replace its former self under the same number, which a plain
        // insert would not do.
        all.insert_or_assign(made.movement.number(), made);
    }

    void save_change_or_delete()
    {
        Made made = any_movement();
        // May point one past the last movement, which stands for a new one; while the account is
        // empty there is no other choice.
        const auto other = std::next(all.begin(), below(all.size() + 1));
        // 0 and 1 save a new movement, 2 puts a newly drawn one under an old number, and 3
        // deletes. Consolidated movements are neither changed nor deleted.
        const int action = other == all.end() || other->second.on <= final_to ? 0 : below(4);
        if (action == 3) {
            EXPECT_EQ(ZRTDeleteArc(DBMV::code, other->first), 0);
            all.erase(other);
            return;
        }
        made.movement.head.set(DBMV::number, action == 2 ? other->first : 0);
        save(made);
    }

    Dec moved(std::string_view code, std::string_view warehouse, StockYear year) const
    {
        Dec sum;
        for (const auto& [number, made] : all) {
            const auto& head = made.movement.head;
            // A transfer from 01 to 02 counts -1 for 01, 1 for 02 and 0 for 03.
            const int sign = (made.reason.arrives && head[DBMV::to_warehouse] == warehouse)
                - (made.reason.leaves && head[DBMV::from_warehouse] == warehouse);
            // Before the turn the left side is false throughout, so the current year gets every
            // movement and the previous one must come to zero.
            if ((has_turned && made.on < new_years_day) == (year == StockYear::previous))
                for (const auto& row : made.movement.rows)
                    sum = row[DBRM::article] == code ? sum + row[DBRM::quantity].typed().times(sign, 2) : sum;
        }
        return sum;
    }

    Dec sold(std::string_view code) const
    {
        Dec sum;
        for (const auto& [number, made] : all)
            for (const auto& row : made.movement.rows)
                sum = row[DBRM::article] == code && row[DBRM::order] != 0 ? sum + row[DBRM::quantity].typed()
                                                                          : sum;
        return sum;
    }

    void audit() const
    {
        for (const char* code : articles)
            for (const char* warehouse : warehouses)
                for (const StockYear year : {StockYear::current, StockYear::previous})
                    EXPECT_EQ(giacenza(article(code, warehouse)[rules::live_stock(year)]),
                        moved(code, warehouse, year))
                        << code << " in " << warehouse;
        for (const auto& row : scan(DBRO::by_head(sale)))
            EXPECT_EQ(row[DBRO::evaded].typed(), sold(row[DBRO::article]));
        EXPECT_EQ(verifica_giacenze({}), 0);
        EXPECT_EQ(verifica_ordini({}), 0);
        EXPECT_EQ(verifica_lotti({}), 0);
    }

    // The fixed seed gives the same numbers at each run, so a failure can be repeated.
    std::mt19937 random {19};
    Unattended desk;
    std::map<std::int32_t, Made> all;  // the consolidated ones too
    std::int32_t sale = 0;
    int final_to = 0;
    bool has_turned = false;
};

// The cut-off days have to rise, here 5, 12, 19 and 26, so the old year is consolidated to its
// last day before the new one is touched.
TEST_F(StockYears, stock_orders_and_lots_add_up_through_consolidations_and_the_turn_of_the_year)
{
    work_and_audit();
    consolidate(StockYear::current, 5);
    work_and_audit();
    turn_the_year();
    work_and_audit();
    consolidate(StockYear::previous, 12);
    work_and_audit();
    consolidate(StockYear::previous, new_years_day - 1);
    consolidate(StockYear::current, new_years_day + 6);
    work_and_audit();
}

// Goods that come back after their sale was consolidated are the exception: nobody knows what they cost.
TEST_F(StockYears, no_consolidation_no_new_year_and_no_carry_over_changes_fifo_and_lifo)
{
    only_buys = true;
    // Takes the worth before and after one job. Random work changes it and therefore has to stand
    // outside these calls.
    const auto stays = [this](const char* what, const auto& work) {
        const std::string before = worth();
        work();
        EXPECT_EQ(worth(), before) << what;
    };
    work_and_audit();
    stays("consolidated", [&] { consolidate(StockYear::current, 5); });
    stays("a new year", [&] { turn_the_year(); });
    work_and_audit();
    stays("the old year consolidated", [&] { consolidate(StockYear::previous, new_years_day - 1); });
    stays("the new one before the carry-over", [&] { consolidate(StockYear::current, new_years_day + 6); });
    work_and_audit();
    stays("carried over", [&] { carry_over(); });
}

}
}
