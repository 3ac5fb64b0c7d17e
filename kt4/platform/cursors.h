// The pointer's shape by numbered slots. The main one comes back after a shape that is shown for a moment.
#pragma once

#include "kt4/base/error.h"

namespace cursor_slot {
inline constexpr int main = -1;  // the last one of WPU_SetCursor
inline constexpr int arrow = 0;
inline constexpr int text = 1;
inline constexpr int cross = 2;
inline constexpr int watch = 3;
inline constexpr int hand = 5;
}

// not_found for a slot without a shape, bad_argument outside the 64 slots: nothing changes then.
Result WPU_SetCursor(int slot);
Result WPU_SetCursorWeak(int slot);  // the main one stays
int WPU_GetCursor();
