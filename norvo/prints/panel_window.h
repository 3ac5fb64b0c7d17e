// The window procedure of all panels, for the program's table.
#pragma once

#include "kt4/windows/window.h"

namespace norvo {

std::int32_t PanelWProc(Window*, WMRecord*, Code, WMMessage, std::intptr_t, std::intptr_t);

}
