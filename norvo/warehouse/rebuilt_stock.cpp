#include "norvo/warehouse/rebuilt_stock.h"

#include "database/records.h"
#include "norvo/trade/stock_tables.h"

#include <utility>

namespace norvo {

using namespace rules;
using database::code::cancelled;

void StockRebuilder::remember(RecordView<DBMV::Stored> head)
{
    const auto [causal, is_new] = causals.try_emplace(head[DBMV::causal]);
    if (is_new)
        causal->second = MVReadCau(causal->first);
    movements.insert_or_assign(head[DBMV::number], Movement(head, causal->second));
}

Result StockRebuilder::read_all_movements(const GoesOn& goes_on)
{
    auto heads = scan(DBMV::by_number());
    for (const auto& head : heads) {
        if (!goes_on())
            return cancelled;
        remember(head);
    }
    return heads.result();
}

Result StockRebuilder::local_UpdateMG(RecordView<DBRM::Stored> row, Stock& stock, Warehouse warehouse)
{
    const std::int32_t number = row[DBRM::head];
    if (!movements.contains(number)) {
        const auto head = record_by_id<DBMV::Stored>(number);
        if (!head)
            return head.missing() ? Result(0) : head.result;
        remember(head);
    }
    local_DoAggMG(movements.at(number), row, stock, warehouse);
    return 0;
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

// In the order in which the rows lie on the disk: by article, each would be read from another page.
Result StockRebuilder::count_all_rows(
    Warehouse warehouse, const GoesOn& goes_on, std::array<Tallies, 2>& tallies)
{
    auto rows = scan(DBRM::by_head());
    for (const auto& row : rows) {
        if (!goes_on())
            return cancelled;
        const StockYear year = row[DBRM::previous_year] ? StockYear::previous : StockYear::current;
        const auto [entry, is_new] = tallies[static_cast<std::size_t>(year)].try_emplace(row[DBRM::article]);
        Tally& tally = entry->second;
        if (is_new) {
            const auto article = find_record(DBMG::by_code(entry->first), warehouse);
            if (article.failed())
                return article.result;
            tally.stock.assign(article[consolidated_stock(year)]);
        }
        if (row[DBRM::date] < std::exchange(tally.last_day, row[DBRM::date]))
            tally.in_order = false;
        if (const Result counted = local_UpdateMG(row, tally.stock, warehouse); !counted.ok())
            return counted;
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
            const auto tally = tallies[i].find((*article)[DBMG::MGCD]);
            if (tally == tallies[i].end())
                stocks[i].assign((*article)[consolidated_stock(year)]);
            else if (tally->second.in_order)
                stocks[i] = tally->second.stock;
            else
                result = agg_mg(*article, warehouse, year, stocks[i]);
        }
        if (result.ok())
            result = visit(*article, stocks);
    }
    return result.ok() ? articles.result() : result;
}

}
