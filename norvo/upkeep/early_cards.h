// Cards that were dated in a fiscal year before that was opened. Until then they count in the old one.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/error.h"
#include "norvo/prints/range.h"

#include <string>

namespace norvo {

class Job;

struct EarlyCards {
    int taken = 0;
    bool with_numbers = false;  // numbers were given in the new year, which counts on from them
    std::string left;           // the others by name
    Result why;                 // the last of them was refused
};

// Right after the new year was opened, in the same transaction: all that they have posted goes along. It ends
// early, without a failure, when the job is stopped.
Result take_early_cards_along(Job& job, const Range<DayNumber>& old_year, EarlyCards& cards);

}
