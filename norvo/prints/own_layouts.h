// A firm's own layouts, in a file of the layout configurator: they take the place of the program's.
#pragma once

#include "kt4/printing/layout.h"

namespace norvo {

// True when the file has a layout of this id that can be used; `layout` is that one then. The file's pictures
// stay at hand until it is closed.
bool take_own_layout(Code id, printing::PageLayout& layout, bool program_has_one);
void xxclose_plindex();

}
