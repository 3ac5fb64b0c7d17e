// An article's stock as the open rows of orders will change it.
#pragma once

#include "kt4/base/date.h"
#include "rules/decimal.h"

#include <cstdint>
#include <string>
#include <vector>

namespace rules {

struct ExpectedGoods {
    DayNumber delivery = 0;
    bool purchase = false;
    int kind = 0;  // of the movement that the order's causal makes; 0 without one
    Dec quantity;
    std::int32_t order = 0;
    DayNumber order_date = 0;
    std::string party = {};
};

struct FutureStock {
    struct Line {
        ExpectedGoods first;
        bool of_several_orders = false;
        Dec before;
        Dec change;
    };

    Dec at_start;  // with what is expected before the first day
    std::vector<Line> lines;
};

enum class FutureLines { one_a_row, one_a_day };

// From the first day on. Within a day the customers come before the suppliers.
FutureStock future_stock(
    const Dec& stock, std::vector<ExpectedGoods> expected, DayNumber first_day, FutureLines lines);

}
