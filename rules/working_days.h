// Days on which nobody works.
#pragma once

#include "kt4/base/date.h"

namespace rules {

DayNumber after_weekend(DayNumber day);  // the day itself, or the Monday after it

}
