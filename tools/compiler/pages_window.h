// The window of a record that each company has once: one of its pages at a time, chosen with a pop-up.
#pragma once

#include "tools/compiler/archive_window.h"

namespace compiler {

BuiltWindow pages_window(const Archive& archive, const SharedWords& words, const Procedures& procedures);

}
