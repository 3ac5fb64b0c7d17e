/*
 * Keeps a progress bar's value within its range, tells when a change is large enough to be seen,
 * and paints the bar.
 */
#include "kt4/windows/progress.h"

#include "kt4/forms/look.h"

#include <algorithm>

static std::int64_t seen_steps(const ProgressIndicator& indicator)
{
    constexpr std::int64_t steps = 1000;  // more than a bar has points
    const std::int64_t range = std::int64_t {indicator.maximum} - indicator.minimum;
    // A value of 30 in 0 to 200 gives step 150. An empty or reversed range gives 0.
    return range > 0 ? (std::int64_t {indicator.value} - indicator.minimum) * steps / range : 0;
}

bool PIReset(ProgressIndicator& indicator, int value, int minimum, int maximum)
{
    const std::int64_t before = seen_steps(indicator);
    indicator.minimum = minimum;
    indicator.maximum = maximum;
    // The inner maximum keeps the bounds in order, which clamp requires.
    indicator.value = std::clamp(value, minimum, std::max(minimum, maximum));
    return seen_steps(indicator) != before;
}

void PIDisplay(platform::Painter& painter, const Rect& place, const ProgressIndicator& indicator)
{
    forms::paint_progress(
        painter, place, indicator.value - indicator.minimum, indicator.maximum - indicator.minimum);
}
