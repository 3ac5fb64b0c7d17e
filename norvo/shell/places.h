// Where this person left the windows of lists, cards, searches and panels: they open there again.
#pragma once

#include "kt4/files/store.h"
#include "kt4/windows/window.h"

namespace norvo {

// The class procedure of members whose windows keep their place; `procedure` does all the rest.
std::int32_t keep_place(
    MBProc procedure, int member, MBMessage message, std::intptr_t parameter, std::intptr_t data);

void remember_open_windows();  // for a program that ends without closing them

void restore_preferred_window_rects(const SRResFile& settings);
Result save_preferred_window_rects(SRResFile& settings);

}
