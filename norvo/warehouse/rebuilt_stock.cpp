/*
 * Works out the stock of articles by adding their movement rows to the consolidated stock. For one
 * article, agg_mg scans its rows through the index by article. For all of them, rebuild_all counts
 * every row in one pass into tallies by year and article, and turns to agg_mg where that pass met
 * the priced purchases out of order. Both get a row's movement from a map that read_all_movements
 * can fill beforehand and find_movement completes when needed. The long passes ask goes_on as they
 * go and end as cancelled when it says no.
 */
#include "norvo/warehouse/rebuilt_stock.h"

#include "database/blocks.h"
#include "database/records.h"
#include "norvo/trade/stock_tables.h"
#include "rules/stock_value.h"

namespace norvo {

using namespace rules;
using database::code::cancelled;

void StockRebuilder::remember(RecordView<DBMV::Stored> head)
{
    // Many movements share a causal, so each is read once, when first met, and then taken from the
    // map.
    const auto [causal, is_new] = causals.try_emplace(head[DBMV::causal]);
    if (is_new)
        causal->second = MVReadCau(causal->first);
    movements.insert_or_assign(head[DBMV::number], Movement(head, causal->second));
}

Result StockRebuilder::read_all_movements(const GoesOn& goes_on)
{
    return in_blocks<DBMV::Stored>([&](std::span<const RecordView<DBMV::Stored>> heads) -> Result {
        for (const auto& head : heads) {
            if (!goes_on())
                return cancelled;
            remember(head);
        }
        return 0;
    });
}

Result StockRebuilder::find_movement(RecordView<DBRM::Stored> row, const Movement*& movement)
{
    const std::int32_t number = row[DBRM::head];
    auto known = movements.find(number);
    if (known == movements.end()) {
        const auto head = record_by_id<DBMV::Stored>(number);
        // A row whose head is missing is no failure: the result is good and movement stays as the
        // caller set it. Callers therefore start from null and leave such rows uncounted.
        if (!head)
            return head.missing() ? Result(0) : head.result;
        remember(head);
        known = movements.find(number);
    }
    // Points into the map, and count_rows holds such pointers while more movements are added. The
    // map must therefore be of a kind that leaves its elements in place as it grows.
    movement = &known->second;
    return 0;
}

Result StockRebuilder::local_UpdateMG(RecordView<DBRM::Stored> row, Stock& stock, Warehouse warehouse)
{
    const Movement* movement = nullptr;
    const Result found = find_movement(row, movement);
    if (movement)
        local_DoAggMG(*movement, row, stock, warehouse);
    return found;
}

Result StockRebuilder::agg_mg(
    RecordView<DBMG::Stored> article, Warehouse warehouse, StockYear year, Stock& stock, DayNumber last_day)
{
    const std::string code = article[DBMG::MGCD];
    stock.assign(article[consolidated_stock(year)]);
    auto rows = scan_between(DBRM::by_article(code, year), DBRM::by_article(code, year, last_day));
    for (const auto& row : rows)
        if (const Result counted = local_UpdateMG(row, stock, warehouse); !counted.ok())
            return counted;
    // The loop also ends when the scan fails, and only this result tells that from the last row.
    return rows.result();
}

// The tallies lie all over the memory, and waiting for it takes longer than counting. So first all rows look
// for theirs, and each is on its way while the next ones are looked for.
Result StockRebuilder::count_rows(std::span<const RecordView<DBRM::Stored>> rows, Warehouse warehouse,
    const GoesOn& goes_on, std::array<Tallies, 2>& tallies)
{
    constexpr std::size_t cache_line = 64;
    struct Counted {
        RecordView<DBRM::Stored> row;
        const Movement* movement;
        Tally* tally;
    };
    std::vector<Counted> counted;
    counted.reserve(rows.size());
    for (const auto& row : rows) {
        if (!goes_on())
            return cancelled;
        const Movement* movement = nullptr;
        if (const Result found = find_movement(row, movement); !found.ok())
            return found;
        if (!movement || !movement->concerns(warehouse))
            continue;
        const StockYear year = row[DBRM::previous_year] ? StockYear::previous : StockYear::current;
        auto& tally = tallies[static_cast<std::size_t>(year)][std::string(row.characters(DBRM::article))];
        // Each tally has its own allocation, so the pointer kept in counted stays good however the
        // map changes.
        if (!tally)
            tally = std::make_unique<Tally>();
        // One request for each cache line: a tally of 200 bytes would take four, at 0, 64, 128 and
        // 192.
        for (std::size_t at = 0; at < sizeof(Tally); at += cache_line)
            __builtin_prefetch(reinterpret_cast<const std::byte*>(tally.get()) + at);
        counted.push_back({row, movement, tally.get()});
    }
    for (const auto& [row, movement, tally] : counted) {
        if (is_priced_purchase(*movement, row)) {
            // Pairs compare by date first and then by the number of the head. After (day 10, head
            // 7), a purchase (day 10, head 5) clears in_order, and it stays cleared whatever
            // follows. Equal pairs are in order, as one movement may have several rows of the
            // article.
            const std::pair purchase(movement->date, row[DBRM::head]);
            tally->in_order = tally->in_order && purchase >= tally->latest_purchase;
            tally->latest_purchase = purchase;
        }
        local_DoAggMG(*movement, row, tally->stock, warehouse);
    }
    return 0;
}

Result StockRebuilder::count_all_rows(
    Warehouse warehouse, const GoesOn& goes_on, std::array<Tallies, 2>& tallies)
{
    return in_blocks<DBRM::Stored>([&](std::span<const RecordView<DBRM::Stored>> rows) {
        return count_rows(rows, warehouse, goes_on, tallies);
    });
}

Result StockRebuilder::rebuild_all(Warehouse warehouse, const GoesOn& goes_on,
    const std::function<Result(RecordView<DBMG::Stored>, const Years&)>& visit)
{
    std::array<Tallies, 2> tallies;
    Result result = count_all_rows(warehouse, goes_on, tallies);
    auto articles = scan(DBMG::by_code(), warehouse);
    for (auto article = articles.begin(); result.ok() && article != articles.end(); ++article) {
        if (!goes_on())
            return cancelled;
        Years stocks;
        for (std::size_t i = 0; i < stocks.size() && result.ok(); ++i) {
            const auto year = static_cast<StockYear>(i);
            // The key is made with characters(), as in count_rows, so that both sides spell the
            // code alike.
            const auto tally = tallies[i].find(std::string((*article).characters(DBMG::MGCD)));
            const bool has_moved = tally != tallies[i].end();
            // The tally is dropped here, and the year is counted again from the article's own rows
            // in the order of their index.
            if (has_moved && !tally->second->in_order) {
                result = agg_mg(*article, warehouse, year, stocks[i]);
                continue;
            }
            stocks[i].assign((*article)[consolidated_stock(year)]);
            // The tally was counted from nothing, so it goes on top of the consolidated stock as
            // the later part. Without a tally the consolidated stock stands alone.
            if (has_moved)
                add_later(stocks[i], tally->second->stock);
        }
        if (result.ok())
            result = visit(*article, stocks);
    }
    // A failure in counting or in visit comes first; otherwise the scan of the articles tells
    // whether it reached its end.
    return result.ok() ? articles.result() : result;
}

}
