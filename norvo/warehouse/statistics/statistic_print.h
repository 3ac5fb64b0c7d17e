// A statistic from the print window to its totals.
#pragma once

#include "norvo/prints/report.h"
#include "norvo/warehouse/statistics/statistic.h"

namespace norvo {

// `collect` walks through the cards of `heads`, a step for each, and counts their rows.
void print_statistic(
    const StatisticPlan& plan, Code heads, const std::function<void(BasicReport&, Statistic&)>& collect);

}
