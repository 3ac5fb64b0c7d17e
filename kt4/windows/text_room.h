// Whether a window has room for what it would say.
#pragma once

#include "kt4/windows/window.h"

#include <string_view>

// Whether that text can be read in one line of a text object, in the window as it is now.
bool WMTextFits(WMRecord* record, Code object, std::string_view text);
