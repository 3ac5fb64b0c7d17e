// The window of a panel: its options in one form, a line of help, and the button that says its verb.
#pragma once

#include "tools/compiler/options.h"
#include "tools/compiler/panel.h"

namespace compiler {

// Its number is the panel's code.
BuiltWindow options_window(
    const PanelOptions& panel, int form_number, const Procedures& procedures, const Node& words);

}
