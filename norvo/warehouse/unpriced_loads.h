// Goods that came in, bought or not, whose value nobody has typed yet: at 0 they lower the average cost.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/error.h"

#include <string>
#include <vector>

namespace norvo {

// A line for each row: its day, the supplier and the article.
Result find_unpriced_loads(DayNumber first, DayNumber last, std::vector<std::string>& loads);

}
