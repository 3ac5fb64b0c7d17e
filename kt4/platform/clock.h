// What the event loop needs of the clock.
#pragma once

#include <cstdint>

namespace platform {

// How many ticks until somebody's timer falls due; -1: nobody waits for one.
int ticks_to_deadline();
void forget_deadline();

}
