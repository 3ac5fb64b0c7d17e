// Timers of windows: the loop asks when the next one is due, and runs what is.
#pragma once

#include "kt4/windows/window.h"

#include <cstdint>

namespace windows {

void run_timers();
void end_timers(const Window* window);  // of a window that closes
std::uint32_t next_timer();             // its tick; 0 = none

}
