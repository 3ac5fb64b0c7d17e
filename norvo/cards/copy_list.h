// Copies of lists: the rows that an archive's list shows now stay listed while the work in it goes on.
#pragma once

#include "kt4/windows/window.h"
#include "norvo/session/session.h"

namespace norvo {

void open_copy_list(const archinfo& archive);  // a window for each copy

std::int32_t CopyWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);

}
