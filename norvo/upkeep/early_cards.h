// Cards that were dated in a fiscal year before that was opened. Until then they count in the old one.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/error.h"

#include <string>

namespace norvo {

class Job;

struct EarlyCards {
    int taken = 0;
    bool with_numbers = false;  // issued documents among them: the new year counts on from theirs
    std::string left;           // the others by name: their books are printed
};

// Right after the new year was opened, in the same transaction: all that they have posted goes along. It ends
// early, without a failure, when the job is stopped.
Result take_early_cards_along(Job& job, DayNumber first_day, EarlyCards& cards);

}
