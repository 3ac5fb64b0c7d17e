// A progress indicator: how far a value has come between two bounds, as a bar.
#pragma once

#include "kt4/platform/desktop.h"

struct ProgressIndicator {
    int minimum = 0;
    int maximum = 0;
    int value = 0;
};

// The value stays between the bounds. All answer whether the bar looks different now: long work counts far
// more steps than anyone can see.
bool PIReset(ProgressIndicator& indicator, int value, int minimum, int maximum);
inline bool PIAdjust(ProgressIndicator& indicator, int value)
{
    return PIReset(indicator, value, indicator.minimum, indicator.maximum);
}
inline bool PISetMin(ProgressIndicator& indicator, int minimum)
{
    return PIReset(indicator, indicator.value, minimum, indicator.maximum);
}
inline bool PISetMax(ProgressIndicator& indicator, int maximum)
{
    return PIReset(indicator, indicator.value, indicator.minimum, maximum);
}

void PIDisplay(platform::Painter& painter, const Rect& place, const ProgressIndicator& indicator);
