/*
 * Gives articles that arrive with stock a beginning, and later takes out of it the movements that
 * arrive after them. That beginning is the consolidated stock of both years, which
 * begin_with_its_stock fills from the live stock. MovementsThatFollow notes the last movement's
 * number when it is made, so it must be made before new movements are stored. take_out_of_stock
 * then sums in memory what the later ones did to an article in a warehouse, applies the sums to
 * the consolidated stock and has the stock verified. Without a day noted by note_stock_arrives it
 * does nothing.
 */
#include "norvo/upkeep/arrived_stock.h"

#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/date.h"
#include "norvo/session/status.h"
#include "norvo/trade/stock_tables.h"
#include "norvo/warehouse/jobs/carry_over.h"
#include "norvo/warehouse/stock_verification.h"
#include "rules/opening_stock.h"
#include "rules/stock_value.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>
#include <string>
#include <utility>

namespace norvo {

using namespace rules;

// The values also serve as indexes into MovedInYears, so they must stay 0 and 1.
static constexpr StockYear years[] = {StockYear::current, StockYear::previous};

Result note_stock_arrives()
{
    Record<SYST::Stored> status;
    const Result read = ZRTUpdate_Local_Systatus(status);
    return read.ok() ? ZRTWrite_Systatus(status.set(SYST::stock_arrived_on, today())) : read;
}

// Compares just what add_counters brings over; whatever else the record holds can't make it count
// as stock.
static bool is_nothing(StockView stock)
{
    const Stock nothing;
    Stock sums;
    add_counters(sums, stock);
    return same_counters(sums, nothing) && same_deposits(sums, nothing);
}

void begin_with_its_stock(RecordRef<DBMG::Stored> article, RecordView<SYST::Stored> status)
{
    const StockRef now = article[live_stock(StockYear::current)];
    const StockRef before = article[live_stock(StockYear::previous)];
    // Who moves in before he has closed last year may begin without it: nothing carries its stock over here.
    if (!status[SYST::previous_year_open])
        add_counters(now, stock_to_carry_over(article));
    // Where last year is empty this year's stock is all there is, also once last year's movements follow.
    const bool is_all_there_is = !is_nothing(now) && is_nothing(before);
    // The complement of an empty set marks all deposits as opened. Otherwise the live marks hold,
    // and the loop below gives them to the consolidated part too.
    const DepositBits opened = is_all_there_is ? ~DepositBits() : opened_deposits(article, Part::live);
    for (const Part part : {Part::live, Part::consolidated})
        set_opened_deposits(article, part, opened);
    keep_typed_opening(article, opened);
    // Comes after last year's stock may have been added to this year's. Copied earlier, the
    // beginning would lack that part, and has_more_than_its_beginning would be true at once.
    for (const StockYear year : years)
        take_counters(article[consolidated_stock(year)], article[live_stock(year)]);
}

bool has_more_than_its_beginning(RecordView<DBMG::Stored> article)
{
    // A difference in one year is enough, be it in the counters or in the deposits.
    return std::ranges::any_of(years, [&](StockYear year) {
        const StockView now = article[live_stock(year)];
        const StockView start = article[consolidated_stock(year)];
        return !same_counters(now, start) || !same_deposits(now, start);
    });
}

std::vector<Field> marks_of_opened_deposits()
{
    std::vector<Field> marks;
    for (const auto& pair : {DBMG::opened_deposits, DBMG::opened_for_others, DBMG::typed_deposits})
        marks.insert(marks.end(), {pair[0], pair[1]});
    return marks;
}

// A constructor has no result to return, so a failed read is kept in known, and take_out_of_stock
// gives it back before it changes anything.
MovementsThatFollow::MovementsThatFollow()
{
    ArchiveStatus movements;
    known = read_archive_status(DBMV::code, movements);
    last_before = movements.last_id;
}

namespace {

using Place = std::pair<std::string, Warehouse>;  // an article in a warehouse

// The sum of the undone movements of one year, and the two dates that tell which movements are too
// late to be in the stock that came.
struct Moved {
    Stock stock;
    DayNumber last_purchase = 0;  // that the article came with
    DayNumber last_unload = 0;
};
using MovedInYears = std::array<Moved, 2>;

}

static MovedInYears nothing_moved(const Place& place)
{
    using namespace DBMG::Stock;
    const auto article = find_record(DBMG::by_code(place.first), place.second);
    MovedInYears moved;
    for (const StockYear year : years) {
        const StockView start = article[consolidated_stock(year)];
        moved[static_cast<std::size_t>(year)] = {{}, start[last_purchase], start[last_unload]};
    }
    return moved;
}

// The other installation may have gone on between its list of articles and that of its movements.
static bool is_later(const Movement& movement, RecordView<DBRM::Stored> row, const Moved& moved)
{
    return (is_priced_purchase(movement, row) && movement.date > moved.last_purchase)
        || (is_dated_unload(movement) && movement.date > moved.last_unload);
}

// Takes the rows of one movement out of the sums of the warehouses concerned. The set holds an
// equal origin and destination once, so such a row isn't undone twice.
static Result undo_rows(const Filed<DBMV::Stored>& head, std::map<Place, MovedInYears>& all)
{
    const Movement movement(head, MVReadCau(head[DBMV::causal]));
    const auto year = static_cast<std::size_t>(year_of(head));
    auto rows = scan(DBRM::by_head(head.id));
    for (const auto& row : rows)
        for (const Warehouse warehouse : std::set {movement.from, movement.to}) {
            if (!movement.concerns(warehouse))
                continue;
            const Place place(row[DBRM::article], warehouse);
            if (!all.contains(place))
                all.emplace(place, nothing_moved(place));
            // If the last purchase that came is of day 100, a priced purchase of day 101 is passed
            // over, and one of day 100 is undone.
            Moved& moved = all.at(place)[year];
            if (!is_later(movement, row, moved))
                local_DoAggMG(movement, row, moved.stock, warehouse, Counting::undo);
        }
    return rows.result();
}

// An article that came without stock has none to take them out of.
static Result take_out(const Place& place, const MovedInYears& moved, ArticleHistory& history)
{
    const auto& [code, warehouse] = place;
    auto article = find_record(DBMG::by_code(code), warehouse);
    if (!article)
        return article.missing() ? Result(0) : article.result;
    bool had_stock = false;
    for (const StockYear year : years) {
        const StockRef start = article[consolidated_stock(year)];
        if (is_nothing(start))
            continue;
        had_stock = true;
        // The sums were counted with Counting::undo, so adding them takes the movements away: a
        // beginning of 10 with a load of 4 undone becomes 6.
        add_counters(start, moved[static_cast<std::size_t>(year)].stock);
        if (!is_nothing(start))
            continue;
        take_counters(start, Stock());  // its last costs too
        if (year == StockYear::current)
            forget_opened_deposits(article);
    }
    if (!had_stock)
        return 0;
    const Result stored = find_opened_deposits(article, history);
    return stored.ok() ? verify_stock_of(code, warehouse_code(warehouse), {.corrects = true}) : stored;
}

Result MovementsThatFollow::take_out_of_stock() const
{
    Record<SYST::Stored> status;
    if (const Result read = known.ok() ? ZRTUpdate_Local_Systatus(status) : known; !read.ok())
        return read;
    const DayNumber arrived_on = status[SYST::stock_arrived_on];
    if (arrived_on == 0)
        return 0;
    // One transaction for the whole work: a return before the commit doesn't leave some articles
    // reduced and others not.
    Transaction whole;
    std::map<Place, MovedInYears> moved;
    // If the last number was 120, the scan begins at 121. Movements dated after the day of arrival
    // are passed over, as the stock that came can't contain them. The sums must be complete before
    // take_out starts, for it judges from them whether a beginning is used up.
    auto heads = scan_from(DBMV::by_number(last_before + 1));
    for (const auto& head : heads)
        if (const Result undone = head[DBMV::date] <= arrived_on ? undo_rows(head, moved) : Result(0);
            !undone.ok())
            return undone;
    // A scan that broke off ends the loop just as a finished one does; partial sums must not reach
    // the articles.
    if (!heads.result().ok())
        return heads.result();
    ArticleHistory history;
    for (const auto& [place, in_years] : moved)
        if (const Result taken = take_out(place, in_years, history); !taken.ok())
            return taken;
    return whole.commit();
}

}
