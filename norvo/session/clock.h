// The day and its time, read from the clock now.
#pragma once

#include "kt4/base/date.h"

namespace norvo {

inline Kt2DateTime moment_now()
{
    Kt2DateTime now;
    Kt2TimeNow(&now);
    return now;
}

inline Milliseconds time_now()
{
    return moment_now().time;
}

}
