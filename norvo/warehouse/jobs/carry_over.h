// The end of a warehouse year: what the previous year has left is loaded into the new one, and the inventory
// book goes on to its next year.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/error.h"

namespace norvo {

std::int32_t carry_over_obstacle(DayNumber date);  // 0, or why it can't be made on that day
// All or nothing. Answers how many movements it wrote.
Result fineanno(DayNumber date);

}
