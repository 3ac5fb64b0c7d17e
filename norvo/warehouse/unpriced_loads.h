// Goods that came in, bought or not, whose value nobody has typed yet: at 0 they lower the average cost.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/error.h"
#include "rules/deposits.h"

#include <set>
#include <string>
#include <vector>

namespace norvo {

// A line for each row: its day, the supplier and the article. Of all articles and warehouses, unless some
// articles or one warehouse are given.
Result find_unpriced_loads(DayNumber first, DayNumber last, std::vector<std::string>& loads,
    const std::set<std::string>* of = nullptr, rules::Warehouse into = 0);

}
