// Timers of windows: the loop asks when the next one is due, and runs what is.
#pragma once

#include <cstdint>

namespace windows {

void run_timers();
std::uint32_t next_timer();  // its tick; 0 = none

}
