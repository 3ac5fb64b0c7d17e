// The time of day, read from the clock now.
#pragma once

#include "kt4/base/date.h"

namespace norvo {

inline Milliseconds time_now()
{
    Kt2DateTime now;
    Kt2TimeNow(&now);
    return now.time;
}

}
