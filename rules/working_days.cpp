/*
 * Moves a Saturday on by two days and a Sunday by one, to Monday.
 */
#include "rules/working_days.h"

namespace rules {

DayNumber after_weekend(DayNumber day)
{
    constexpr int sunday = 0;
    constexpr int saturday = 6;
    const int weekday = Kt2DayOfWeek(day);
    return static_cast<DayNumber>(day + (weekday == saturday ? 2 : weekday == sunday ? 1 : 0));
}

}
