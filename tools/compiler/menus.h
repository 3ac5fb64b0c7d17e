// The menu bar: the commands that its source names, and a line for every archive that asks for one.
#pragma once

#include "kt4/forms/definitions.h"
#include "tools/compiler/archive.h"

#include <span>
#include <utility>
#include <vector>

namespace compiler {

struct BuiltMenu {
    int number = 0;
    forms::StoredMenu menu;
};

std::vector<BuiltMenu> read_menus(const Node& source, std::span<const Archive> archives);

}
