/*
 * Gives the prints the stock of the year in view, either as the articles hold it now or rebuilt up
 * to a day. StockAtDate fixes its day once and reads one article in one warehouse or in all;
 * StockOfDays keeps one such reader for each day asked. Days up to the consolidation date can't be
 * rebuilt, so check_stock_date refuses them and the constructor raises them.
 */
#include "norvo/warehouse/prints/stock_at_date.h"

#include "common/errors-warehouse.h"
#include "database/records.h"
#include "norvo/session/fresh_status.h"
#include "norvo/trade/year_question.h"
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

// Until it is carried over, last year's closing stock is also this year's: its last day needs no other year.
static bool is_last_years_closing(DayNumber day)
{
    // The last day before the year counts as its opening while it lies before the first open day
    // or there is still stock to carry over.
    const bool is_carried_over = day >= first_open_day() && !settings().stock_to_carry_over;
    return day + 1 == settings().year().start && !is_carried_over;
}

std::int32_t check_stock_date(DayNumber day)
{
    if (const Result year = check_year(day); !year.ok() && !is_last_years_closing(day))
        return year.code;
    // The consolidation date itself is refused too; 0 means now and passes this test.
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
    const DayNumber last_noted = fresh_status()[in_previous_year() ? SYST::last_movement_of_previous_year
                                                                   : SYST::last_movement_date];
    // Today is held within the year, so a year that has ended gives its last day.
    DayNumber last = std::clamp(today(), settings().year().start, settings().year().end);
    if (last_noted <= last)
        return last;
    // What was noted may have been deleted since, or have got an earlier day.
    for (const auto& head :
        scan_between(DBMV::by_date(static_cast<DayNumber>(last + 1)), DBMV::by_date(last_noted)))
        if (year_of(head) == year_in_view())
            last = head[DBMV::date];
    return last;
}

Result StockAtDate::read(RecordView<DBMG::Stored> article, Warehouse warehouse, Stock& stock)
{
    if (day == 0) {
        stock.assign(stock_on_hand(article));
        return 0;
    }
    const Result read = rebuilder.agg_mg(article, warehouse, year_in_view(), stock, day);
    // Last year's stock is added only when last year isn't itself the year in view.
    if (!in_previous_year())
        add_stock_to_carry_over(stock, article);
    return read;
}

Result StockAtDate::read(std::int32_t article, std::string_view warehouse, Stock& stock)
{
    stock.clear();
    const auto copy = record_by_id<DBMG::Stored>(article, get_magaref_from_code(warehouse));
    if (!copy)
        return copy.missing() ? Result(0) : copy.result;
    return read(copy, copy.warehouse, stock);
}

Result StockAtDate::read_everywhere(std::int32_t article, Stock& stock)
{
    Stock whole;
    for (const std::string& warehouse : warehouses) {
        if (const Result read = this->read(article, warehouse, stock); !read.ok())
            return read;
        // Each read clears the stock first, so the sum has to grow in a variable of its own.
        add_later(whole, stock);
    }
    stock.assign(whole);
    return 0;
}

Result StockAtDate::find_cost(std::int32_t article, StockView stock, LireEuro& cost)
{
    const bool has_goods = !stock.blank(DBMG::Stock::own_goods) || !stock.blank(DBMG::Stock::goods_of_others);
    cost = average_cost(stock);
    // The other warehouses are read only for goods that are there without a cost, and only if
    // there is more than one warehouse.
    if (cost != LireEuro() || !has_goods || warehouses.size() < 2)
        return 0;
    Stock everywhere;
    const Result read = read_everywhere(article, everywhere);
    cost = PrezzoMedio(everywhere, {.initial = true, .other_loads = true});
    return read;
}

Result StockOfDays::read(RecordView<DBMG::Stored> article, DayNumber day, Stock& stock)
{
    // Days from the last movement on share key 0, the stock as it is now. With the last movement
    // on day 200, days 200 and 210 use one reader and day 150 gets its own.
    const DayNumber wanted = day >= last_movement ? 0 : day;
    return days.try_emplace(wanted, wanted).first->second.read(article, zrt_udp.warehouse, stock);
}

Result read_opening(std::int32_t article, const std::vector<std::string>& warehouses, Stock& stock)
{
    stock.clear();
    for (const std::string& warehouse : warehouses) {
        const auto copy = record_by_id<DBMG::Stored>(article, get_magaref_from_code(warehouse));
        // A warehouse that simply lacks the article is no failure here.
        if (copy.failed())
            return copy.result;
        add_counters(stock, copy[consolidated_stock(year_in_view())]);
        if (!in_previous_year())
            add_stock_to_carry_over(stock, copy);
    }
    return 0;
}

}
