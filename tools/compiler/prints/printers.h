// The descriptions of character printers, as their resources hold them.
#pragma once

#include "tools/compiler/source.h"

#include <map>

namespace compiler::prints {

std::map<int, std::vector<std::byte>> read_printers(const Node& source);  // by their ids

}
