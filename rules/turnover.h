// How often stock turns over in a period: what was unloaded, over the stock weighted by the days it lasted.
#pragma once

#include "kt4/base/date.h"
#include "rules/decimal.h"

namespace rules {

class Turnover {
public:
    Turnover(DayNumber start, const Dec& opening_stock);

    void change(DayNumber day, const Dec& by);  // in the order of the days
    void count_unload(const Dec& quantity) { unloaded = unloaded + quantity; }

    Dec index(DayNumber end, int decimals) const;  // 0 without days, or without stock

private:
    Dec stock_days_at(DayNumber day) const;

    const DayNumber start;
    DayNumber last_day;
    Dec stock;
    Dec stock_days;  // the opening stock counts one day more than it lasted
    Dec unloaded;
};

}
