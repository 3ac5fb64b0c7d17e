// What the event loop and the base library need of the clock.
#pragma once

#include "kt4/base/date.h"

namespace platform {

// How many ticks until somebody's timer falls due; -1: nobody waits for one.
int ticks_to_deadline();
void forget_deadline();

DateRecord read_clock();

}
