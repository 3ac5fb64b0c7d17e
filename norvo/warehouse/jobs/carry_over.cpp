/*
 * Carries last year's closing stock into the new year and closes the old one in the inventory
 * book. fineanno does it in one transaction: it checks for obstacles, completes the marks of
 * opened deposits, writes the loads of each warehouse, closes the book's year and commits last, so
 * a failure on the way returns before the commit. The book's cards hold a fixed number of yearly
 * slots, which are rolled on when the year that opens would find no place.
 */
#include "norvo/warehouse/jobs/carry_over.h"

#include "common/errors-warehouse.h"
#include "common/inventory.h"
#include "database/records.h"
#include "database/transaction.h"
#include "norvo/prints/job.h"
#include "norvo/session/company_records.h"
#include "norvo/session/records.h"
#include "norvo/warehouse/jobs/inventory_book.h"
#include "norvo/warehouse/movement_writer.h"
#include "norvo/warehouse/prints/stock_at_date.h"
#include "rules/opening_stock.h"

namespace norvo {

using namespace rules;

// Answers the first obstacle it meets, or 0. Status and fixed codes are refreshed first, as the
// checks below read them.
std::int32_t carry_over_obstacle(DayNumber date)
{
    ignore(ZRTUpdate_Local_Systatus(zrt_udp.status), "the session's copy serves");
    ignore(ZRTUpdate_Local_CoFix(zrt_udp.fixed_codes), "the session's copy serves");
    if (year_in_view() != StockYear::previous)
        return refusal::carry_needs_previous_year;
    // Both reasons must exist, whichever deposits hold goods: rim_createmv_head takes this one for
    // deposits of others and the next for own ones.
    if (!has_record(TBCM::by_code(fixed_codes()[TBXF::FXZT])))
        return refusal::no_second_carry_reason;
    if (!has_record(TBCM::by_code(fixed_codes()[TBXF::FXZP])))
        return refusal::no_first_carry_reason;
    // The day up to which movements are final is itself still allowed.
    if (date < company_status()[SYST::movements_final_to])
        return refusal::carry_before_final;
    return inventory_is_closed() ? refusal::inventory_year_closed : 0;
}

Result find_opened_deposits(Filed<DBMG::Stored>& article, ArticleHistory& history)
{
    // The live marks are built anew from the consolidated ones, plus what the current year's
    // movements into this warehouse have opened.
    DepositBits opened = opened_deposits(article, Part::consolidated);
    const auto add = [&](const ArticleHistory::Entry& entry) {
        // The history is looked up by article code alone, so movements into other warehouses are
        // left out here.
        if (entry.movement.to == article.warehouse)
            opened |= deposit_opened_by(entry.movement);
        return true;
    };
    const Result read = history.walk(article[DBMG::MGCD], {}, add, StockYear::current);
    set_opened_deposits(article, Part::live, opened);
    // After a failed reading the marks may be incomplete, so the article isn't stored.
    return read.ok() ? store_record(article) : read;
}

// Goods of others count in no initial stock: only what last year has left of them can be carried over twice.
static bool may_lack_opened_deposits(RecordView<DBMG::Stored> article)
{
    const StockView closing = article[live_stock(StockYear::previous)];
    bool has_goods_of_others = false;
    for (int deposit = deposits_of_others.first; deposit < deposits_of_others.end; ++deposit)
        has_goods_of_others |= closing[DBMG::Stock::in_deposit[deposit]].sign() != 0;
    const bool is_opened = article[live_stock(StockYear::current)][DBMG::Stock::initial].sign() != 0;
    return (is_opened && article[DBMG::opened_deposits[0]] == 0)
        || (has_goods_of_others && article[DBMG::opened_for_others[0]] == 0);
}

Result find_opened_deposits()
{
    ArticleHistory history;
    for (const std::string& warehouse : warehouse_codes()) {
        auto articles = scan(DBMG::by_code(), get_magaref_from_code(warehouse));
        for (auto& article : articles) {
            // The history is walked only for articles whose marks look incomplete; the others are
            // left as they are.
            if (!is_normal_article(article) || !may_lack_opened_deposits(article))
                continue;
            if (const Result found = find_opened_deposits(article, history); !found.ok())
                return found;
        }
        // A scan that fails ends the loop just as a finished one does; only its result tells them
        // apart.
        if (!articles.result().ok())
            return articles.result();
    }
    return 0;
}

static Record<DBMV::Stored> rim_createmv_head(DayNumber date, int deposit, const std::string& warehouse)
{
    Record<DBMV::Stored> head;
    head.set(DBMV::date, date).set(DBMV::kind, DBMV::load).set(DBMV::carries_over);
    head.set(DBMV::causal, fixed_codes()[deposit < own_deposits.end ? TBXF::FXZP : TBXF::FXZT]);
    head.set(DBMV::to_warehouse, warehouse).set(DBMV::to_deposit, depocode_from_index(deposit));
    return head;
}

// Of one warehouse; answers how many movements.
static Result rim_genera_mv(DayNumber date, const std::string& warehouse)
{
    // One writer for each deposit, at the index of that deposit, collects the lines of all
    // articles.
    std::vector<MovementWriter> loads;
    for (int deposit = 0; deposit < deposit_count; ++deposit)
        loads.emplace_back(rim_createmv_head(date, deposit, warehouse));

    PleaseWait wait("Riporto delle rimanenze del magazzino " + warehouse, get_num_in_file(DBMG::code));
    StockAtDate now(0);
    auto articles = scan(DBMG::by_code(), get_magaref_from_code(warehouse));
    for (const auto& article : articles) {
        wait.step();
        if (!is_normal_article(article) || !article[DBMG::kept_in_stock])
            continue;
        const StockView stock = article[live_stock(StockYear::previous)];
        const Stock to_carry = stock_to_carry_over(article);
        for (int deposit = 0; deposit < deposit_count; ++deposit) {
            const Dec left = to_carry[DBMG::Stock::in_deposit[deposit]];
            // Only an exact zero is skipped; a quantity below zero would be carried over too.
            if (left.sign() == 0)
                continue;
            LireEuro cost;
            // The cost comes from last year's stock of the whole article, not from the single
            // deposit.
            Result added = now.find_cost(article.id, stock, cost);
            if (added.ok())
                added = loads[deposit].add(article, left, cost);
            if (!added.ok())
                return added;
        }
    }
    if (!articles.result().ok())
        return articles.result();

    int movements = 0;
    for (MovementWriter& load : loads) {
        const Result written = load.finish();
        if (!written.ok())
            return written;
        // The code of a successful finish is the number of movements it wrote.
        movements += written.code;
    }
    return movements;
}

// Shifts the slots of every card by the same number of years. The book's first year must move
// along with them, or the figures would appear under the wrong years; so callers need a
// transaction around both.
static Result roupinv(int by)
{
    auto cards = scan(DBIN::by_code());
    for (auto& card : cards) {
        roll_years(card, by);
        if (const Result written = store_record(card); !written.ok())
            return written;
    }
    return cards.result();
}

// The year that opens must have a place in the book.
static Result close_inventory_up_to(int year)
{
    InventoryYears years = inventory_years();
    years.last = year;
    // If the book starts in 2015, the open year is 2025 and there were 10 slots, 11 years would
    // need a place: too_many is 1, the cards roll by 1 and the first year becomes 2016.
    const int too_many = years.open() - years.first + 1 - inventory_slots;
    if (too_many > 0) {
        if (const Result rolled = roupinv(too_many); !rolled.ok())
            return rolled;
        years.first += too_many;
    }
    return store_inventory_years(years);
}

// Opens no transaction of its own; fineanno calls it within the one it commits.
Result close_inventory_of_last_year()
{
    return close_inventory_up_to(calendar_date(settings().previous_year.end).year);
}

Result make_room_in_inventory_book()
{
    if (!inventory_years().is_full())
        return 0;
    Transaction transaction;
    // The last closed year stays the same, so this closes nothing further and only rolls the cards
    // where a place is lacking.
    const Result closed = close_inventory_up_to(inventory_years().last);
    return closed.ok() ? transaction.commit() : closed;
}

Result fineanno(DayNumber date)
{
    Transaction transaction;
    if (const std::int32_t obstacle = carry_over_obstacle(date))
        return obstacle;
    if (const Result found = find_opened_deposits(); !found.ok())
        return found;
    int movements = 0;
    for (const std::string& warehouse : warehouse_codes()) {
        const Result written = rim_genera_mv(date, warehouse);
        if (!written.ok())
            return written;
        movements += written.code;
    }
    Result result = close_inventory_of_last_year();
    if (result.ok())
        result = transaction.commit();
    // On success the answer is the number of movements over all warehouses, not the code of the
    // commit.
    return result.ok() ? Result(movements) : result;
}

}
