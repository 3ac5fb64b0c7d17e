/*
 * Keeps, for each deposit and year, what was counted and on which day, and corrects it for goods
 * that move on that day. A group counted as one has the same day in all its deposits and its
 * quantity in the first. The counted field of the live block holds a minimum until there is a
 * count; note_count then moves the minimum to the consolidated block, and forget_counts brings it
 * back. moved_pieces and corrects_count_of tell which places a movement touches and whether it
 * corrects a count there.
 */
#include "rules/stock_count.h"

#include <set>

namespace rules {

using DBMG::Count::counted_on;
using DBMG::Stock::counted;

DayNumber last_day_to_count()
{
    return year_in_view() == StockYear::previous ? std::min(today(), settings().year().end) : today();
}

static const auto& days_of(StockYear year)
{
    return DBMG::counts[static_cast<std::size_t>(year)];
}

static Deposits group_of(Deposits deposits)
{
    // Only the first deposit is looked at, so a range must not run from our deposits into those of
    // others.
    return deposits.first < own_deposits.end ? own_deposits : deposits_of_others;
}

// The day on which a whole group was counted as one; 0: it wasn't.
static DayNumber common_day(RecordView<DBMG::Stored> article, Deposits group, StockYear year)
{
    const auto days = article[days_of(year)];
    // If no deposit was counted, all days are 0 and so is the answer; one that differs is enough
    // for 0 too.
    const DayNumber day = days[counted_on[group.first]];
    for (int deposit = group.first; deposit < group.end; ++deposit)
        if (days[counted_on[deposit]] != day)
            return 0;
    return day;
}

static bool is_whole(Deposits deposits)
{
    return deposits == group_of(deposits);
}

std::vector<StockCount> counts_of(RecordView<DBMG::Stored> article, Deposits deposits, StockYear year)
{
    const auto stock = article[live_stock(year)];
    if (const DayNumber day = common_day(article, group_of(deposits), year); day != 0) {
        // A group's quantity can't be split, so a part of it has no count of its own.
        if (!is_whole(deposits))
            return {};
        return {{deposits, day, stock[counted[deposits.first]]}};
    }
    std::vector<StockCount> counts;
    for (int deposit = deposits.first; deposit < deposits.end; ++deposit)
        if (const DayNumber day = article[days_of(year)][counted_on[deposit]]; day != 0)
            counts.push_back({{deposit, deposit + 1}, day, stock[counted[deposit]]});
    return counts;
}

std::vector<StockCount> counts_replaced_by(
    RecordView<DBMG::Stored> article, Deposits deposits, StockYear year)
{
    const Deposits group = group_of(deposits);
    // Counting one deposit of a group that was counted as one ends the count of the whole group,
    // so that is what gets replaced.
    return counts_of(article, common_day(article, group, year) != 0 ? group : deposits, year);
}

bool is_counted_in(Deposits deposits, int deposit, const DepositKinds& kinds)
{
    if (deposit < deposits.first || deposit >= deposits.end)
        return false;
    const DepositKind kind = kinds[deposit];
    // The first deposit counts whatever its kind, so a count of a single unavailable deposit still
    // finds its stock.
    return deposit == deposits.first || kind == DepositKind::none || kind == DepositKind::available;
}

Dec held_in(StockView stock, Deposits deposits, const DepositKinds& kinds)
{
    Dec held;
    for (int deposit = deposits.first; deposit < deposits.end; ++deposit)
        if (is_counted_in(deposits, deposit, kinds))
            held = held + stock[DBMG::Stock::in_deposit[deposit]];
    return held;
}

decltype(live_stock({})) stock_with_minimum(RecordView<DBMG::Stored> article, int deposit, StockYear year)
{
    // The day tells where the minimum is, so this must be asked before the day is changed.
    const bool is_counted = article[days_of(year)][counted_on[deposit]] != 0;
    return is_counted ? consolidated_stock(year) : live_stock(year);
}

void note_count(RecordRef<DBMG::Stored> article, const StockCount& count, StockYear year)
{
    const Deposits group = group_of(count.deposits);
    // A new count of the whole group needs no forgetting, as the loop below overwrites each of its
    // deposits.
    if (!is_whole(count.deposits) && common_day(article, group, year) != 0)
        forget_counts(article, group, year);  // the group is no longer counted as one
    for (int deposit = count.deposits.first; deposit < count.deposits.end; ++deposit) {
        // With a minimum of 5, a first count of 12 puts 5 in the consolidated block and 12 in the
        // live one. A second count of 9 finds the 5 there and keeps it. Setting the day before
        // this line would make the first count look in the wrong block.
        const Dec minimum = article[stock_with_minimum(article, deposit, year)][counted[deposit]];
        article[consolidated_stock(year)].set(counted[deposit], minimum);
        article[live_stock(year)].set(
            counted[deposit], deposit == count.deposits.first ? count.counted : Dec());
        article[days_of(year)].set(counted_on[deposit], count.day);
    }
}

void forget_counts(RecordRef<DBMG::Stored> article, Deposits deposits, StockYear year)
{
    for (int deposit = deposits.first; deposit < deposits.end; ++deposit) {
        // Where there was no count, the minimum comes from the live block and goes back unchanged,
        // so forgetting twice does no harm.
        const Dec minimum = article[stock_with_minimum(article, deposit, year)][counted[deposit]];
        article[live_stock(year)].set(counted[deposit], minimum);
        article[consolidated_stock(year)].set(counted[deposit], 0);
        article[days_of(year)].set(counted_on[deposit], 0);
    }
}

Dec moved_after_count(const Dec& surplus, const Dec& moved)
{
    // Counted 8 where 10 were held, the surplus is -2: a movement of -2 explains it, the pieces
    // were already gone, and the count stays. Counted 10 of 10, the same movement explains nothing
    // and is returned, to be added to the count.
    const bool explains_it = (surplus - moved).absolute().compare(surplus.absolute()) < 0;
    return explains_it ? Dec() : moved;
}

bool has_counts_of_day(RecordView<DBMG::Stored> article, DayNumber day, StockYear year)
{
    const auto days = article[days_of(year)];
    // Day 0 would match the deposits that weren't counted.
    return std::ranges::any_of(counted_on, [&](const auto& one) { return days[one] == day; });
}

bool move_counts(RecordRef<DBMG::Stored> article, StockView moved, DayNumber day, bool is_surely_since,
    const DepositKinds& kinds, StockYear year)
{
    // The pieces in `moved` must not be in the article's stock yet, or the surplus would already
    // include them.
    const Stock stock_before = stock_on_hand(article, year);
    bool has_moved = false;
    for (const Deposits group : {own_deposits, deposits_of_others})
        for (StockCount count : counts_of(article, group, year)) {
            const Dec surplus = count.counted - held_in(stock_before, count.deposits, kinds);
            Dec more = held_in(moved, count.deposits, kinds);
            if (!is_surely_since)
                more = moved_after_count(surplus, more);
            // Counts of other days stay as they are.
            if (count.day != day || more.sign() == 0)
                continue;
            count.counted = count.counted + more;
            note_count(article, count, year);
            has_moved = true;
        }
    return has_moved;
}

// ---- What a count has corrected

std::vector<MovedPieces> moved_pieces(const Movement& movement, std::span<const Record<DBRM::Stored>> rows)
{
    std::vector<MovedPieces> moved;
    for (const auto& row : rows)
        for (const Warehouse warehouse : std::set {movement.from, movement.to}) {
            // Each row is posted to an empty stock, whose deposits then hold just what it moved: 5
            // pieces between two deposits give -5 and 5. The set keeps a warehouse that is both
            // sides from being counted twice.
            Stock stock;
            if (warehouse != 0)
                local_DoAggMG(movement, row, stock, warehouse);
            for (int deposit = 0; deposit < deposit_count; ++deposit)
                if (const Dec pieces = stock[DBMG::Stock::in_deposit[deposit]]; pieces.sign() != 0)
                    moved.push_back({row[DBRM::article], warehouse, deposit, pieces});
        }
    return moved;
}

bool corrects_count_of(RecordView<DBMV::Stored> movement, const MovedPieces& place, const DepositKinds& kinds)
{
    if (!movement[DBMV::corrects_count])
        return false;
    const bool loads = movement[DBMV::kind] == DBMV::load;
    // A load is looked up by where goods arrive, other kinds by where they leave; the warehouse
    // below follows the same choice.
    const int first = get_offset_from_code_deposito(movement[loads ? DBMV::to_deposit : DBMV::from_deposit]);
    const Deposits alone {first, first + 1};
    const Deposits counted = movement[DBMV::corrects_group] ? group_of(alone) : alone;
    return get_magaref_from_code(movement[loads ? DBMV::to_warehouse : DBMV::from_warehouse])
        == place.warehouse
        && is_counted_in(counted, place.deposit, kinds);
}

}
