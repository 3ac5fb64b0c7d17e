// What the change of the fiscal year does to each archive.
#pragma once

#include "kt4/base/error.h"

#include <span>

namespace norvo {

class Job;

// It ends early, without a failure, when the job is stopped.
struct YearStep {
    Code archive;
    Result (*run)(Job& job);
};

// Figures move to their places for the year before; entries, movements and documents become that year's.
std::span<const YearStep> new_year_steps();
// Each refuses an archive that still has a card of the year before, and that its owner has to empty.
std::span<const YearStep> closing_checks();
// The stock that nobody has carried over would be lost with its year: the new one begins with it.
Result keep_stock_of_closed_year(Job& job);

}
