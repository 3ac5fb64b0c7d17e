#include "norvo/warehouse/rebuilt_stock.h"

#include "database/records.h"
#include "norvo/trade/stock_tables.h"

#include <cstring>

namespace norvo {

using namespace rules;

void StockRebuilder::remember(RecordView<DBMV::Stored> head)
{
    const auto [causal, is_new] = causals.try_emplace(head[DBMV::causal]);
    if (is_new)
        causal->second = MVReadCau(causal->first);
    movements.insert_or_assign(head[DBMV::number], Movement(head, causal->second));
}

Result StockRebuilder::read_all_movements()
{
    auto heads = scan(DBMV::by_number());
    for (const auto& head : heads)
        remember(head);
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

// As their keys order them.
static int compare_codes(RecordView<DBRM::Stored> row, RecordView<DBMG::Stored> article)
{
    return std::memcmp(
        DBRM::article.in(row.bytes()).data(), DBMG::MGCD.in(article.bytes()).data(), DBMG::MGCD.length);
}

Result StockRebuilder::rebuild_all(
    Warehouse warehouse, const std::function<Result(RecordView<DBMG::Stored>, const Years&)>& visit)
{
    auto articles = scan(DBMG::by_code(), warehouse);
    auto rows = scan(DBRM::by_article());
    auto row = rows.begin();
    for (const auto& article : articles) {
        Stock current(article[consolidated_stock(StockYear::current)].bytes());
        Stock previous(article[consolidated_stock(StockYear::previous)].bytes());
        Result result;
        for (; result.ok() && row != rows.end() && compare_codes(*row, article) <= 0; ++row)
            if (compare_codes(*row, article) == 0)
                result = local_UpdateMG(*row, (*row)[DBRM::previous_year] ? previous : current, warehouse);
        if (result.ok())
            result = rows.result().ok() ? visit(article, {current, previous}) : rows.result();
        if (!result.ok())
            return result;
    }
    return articles.result();
}

}
