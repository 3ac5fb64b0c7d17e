/*
 * Sums stock times days as changes come in, and sets the unloaded quantity against that sum at the
 * end.
 */
#include "rules/turnover.h"

namespace rules {

Turnover::Turnover(DayNumber start, const Dec& opening_stock)
    : start(start)
    , last_day(start)
    , stock(opening_stock)
    , stock_days(opening_stock)
{
}

Dec Turnover::stock_days_at(DayNumber day) const
{
    return stock_days + stock.times(day - last_day, stock.decimals());
}

void Turnover::change(DayNumber day, const Dec& by)
{
    // The days until now belong to the old stock, so they are summed before it changes: 10 pieces
    // for 5 days add 50.
    stock_days = stock_days_at(day);
    last_day = day;
    stock = stock + by;
}

Dec Turnover::index(DayNumber end, int decimals) const
{
    return unloaded.times(end - start, unloaded.decimals())
        .over(stock_days_at(end).widened(decimals + 1), decimals);
}

}
