#include "norvo/warehouse/prints/stock_at_date.h"

#include "common/errors-warehouse.h"
#include "database/records.h"
#include "norvo/session/fresh_status.h"
#include "records/TBMA.h"
#include "rules/stock_value.h"

namespace norvo {

using namespace rules;

static bool in_previous_year()
{
    return year_in_view() == StockYear::previous;
}

DayNumber consolidation_date()
{
    return fresh_status()[in_previous_year() ? SYST::previous_year_consolidated_to : SYST::consolidated_to];
}

std::int32_t check_stock_date(DayNumber day)
{
    return day != 0 && day <= consolidation_date() ? refusal::stock_is_consolidated : 0;
}

std::vector<std::string> warehouse_codes(std::string_view only)
{
    if (!only.empty())
        return {std::string(only)};
    std::vector<std::string> codes;
    for (const auto& warehouse : scan(TBMA::by_code()))
        codes.push_back(warehouse[TBMA::MACD]);
    return codes;
}

StockAtDate::StockAtDate(DayNumber day)
    : day(day == 0 ? day : std::max(day, consolidation_date()))
{
}

DayNumber StockAtDate::date() const
{
    if (day != 0)
        return day;
    return fresh_status()[in_previous_year() ? SYST::last_movement_of_previous_year
                                             : SYST::last_movement_date];
}

Result StockAtDate::read(RecordView<DBMG::Stored> article, Warehouse warehouse, Stock& stock)
{
    if (day != 0)
        return rebuilder.agg_mg(article, warehouse, year_in_view(), stock, day);
    stock.assign(article[live_stock(year_in_view())]);
    return 0;
}

Result StockAtDate::read(std::int32_t article, std::string_view warehouse, Stock& stock)
{
    stock.clear();
    const auto copy = record_by_id<DBMG::Stored>(article, get_magaref_from_code(warehouse));
    if (!copy)
        return copy.missing() ? Result(0) : copy.result;
    return read(copy, copy.warehouse, stock);
}

static Result read_together(std::int32_t article, const std::vector<std::string>& warehouses,
    decltype(live_stock(StockYear::current)) block, Stock& stock)
{
    stock.clear();
    for (const std::string& warehouse : warehouses) {
        const auto copy = record_by_id<DBMG::Stored>(article, get_magaref_from_code(warehouse));
        if (copy.failed())
            return copy.result;
        add_counters(stock, copy[block]);
    }
    return 0;
}

Result read_consolidated(std::int32_t article, const std::vector<std::string>& warehouses, Stock& stock)
{
    return read_together(article, warehouses, consolidated_stock(year_in_view()), stock);
}

Result read_live(std::int32_t article, const std::vector<std::string>& warehouses, Stock& stock)
{
    return read_together(article, warehouses, live_stock(year_in_view()), stock);
}

}
