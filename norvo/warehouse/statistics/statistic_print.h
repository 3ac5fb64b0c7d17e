// A statistic from the print window to its totals.
#pragma once

#include "norvo/prints/report.h"
#include "norvo/warehouse/statistics/statistic.h"

#include <optional>

namespace norvo {

// `collect` walks through the cards of `heads`, a step for each, and counts their rows. Answers the statistic
// once all of it was read and printed; nothing after a stop or a failure.
std::optional<Statistic> print_statistic(
    const StatisticPlan& plan, Code heads, const std::function<void(BasicReport&, Statistic&)>& collect);

}
