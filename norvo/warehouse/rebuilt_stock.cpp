#include "norvo/warehouse/rebuilt_stock.h"

#include "database/records.h"
#include "norvo/trade/stock_tables.h"
#include "rules/stock_value.h"

namespace norvo {

using namespace rules;
using database::code::cancelled;

// As the records lie on the disk: in the order of a key, each would have to be looked up.
template <class Of> static Scan<Of> scan_by_id()
{
    return scan(KeyValue<Of> {.number = 0, .value = {}});
}

void StockRebuilder::remember(RecordView<DBMV::Stored> head)
{
    const auto [causal, is_new] = causals.try_emplace(head[DBMV::causal]);
    if (is_new)
        causal->second = MVReadCau(causal->first);
    movements.insert_or_assign(head[DBMV::number], Movement(head, causal->second));
}

Result StockRebuilder::read_all_movements(const GoesOn& goes_on)
{
    auto heads = scan_by_id<DBMV::Stored>();
    for (const auto& head : heads) {
        if (!goes_on())
            return cancelled;
        remember(head);
    }
    return heads.result();
}

Result StockRebuilder::find_movement(RecordView<DBRM::Stored> row, const Movement*& movement)
{
    const std::int32_t number = row[DBRM::head];
    auto known = movements.find(number);
    if (known == movements.end()) {
        const auto head = record_by_id<DBMV::Stored>(number);
        if (!head)
            return head.missing() ? Result(0) : head.result;
        remember(head);
        known = movements.find(number);
    }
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
    return rows.result();
}

Result StockRebuilder::count_all_rows(
    Warehouse warehouse, const GoesOn& goes_on, std::array<Tallies, 2>& tallies)
{
    auto rows = scan_by_id<DBRM::Stored>();
    for (const auto& row : rows) {
        if (!goes_on())
            return cancelled;
        const Movement* movement = nullptr;
        if (const Result found = find_movement(row, movement); !found.ok())
            return found;
        if (!movement || !movement->concerns(warehouse))
            continue;
        const StockYear year = row[DBRM::previous_year] ? StockYear::previous : StockYear::current;
        Tally& tally = tallies[static_cast<std::size_t>(year)][std::string(row.characters(DBRM::article))];
        if (is_priced_purchase(*movement, row)) {
            const std::pair purchase(movement->date, row[DBRM::head]);
            tally.in_order = tally.in_order && purchase >= tally.latest_purchase;
            tally.latest_purchase = purchase;
        }
        local_DoAggMG(*movement, row, tally.stock, warehouse);
    }
    return rows.result();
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
            const auto tally = tallies[i].find(std::string((*article).characters(DBMG::MGCD)));
            const bool has_moved = tally != tallies[i].end();
            if (has_moved && !tally->second.in_order) {
                result = agg_mg(*article, warehouse, year, stocks[i]);
                continue;
            }
            stocks[i].assign((*article)[consolidated_stock(year)]);
            if (has_moved)
                add_later(stocks[i], tally->second.stock);
        }
        if (result.ok())
            result = visit(*article, stocks);
    }
    return result.ok() ? articles.result() : result;
}

}
