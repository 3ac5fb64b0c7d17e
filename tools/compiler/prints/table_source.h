// The layout of a table that has none of its own, as the source that somebody would have written.
#pragma once

#include "tools/compiler/archive.h"

namespace compiler::prints {

// From the best looking to the one that always fits; the first that isn't refused counts.
std::vector<Node> table_sources(const Archive& table);
// The same for the records that a company has once, by the pages of their windows: each source is a layout.
std::vector<Node> record_sources(const Archive& record);

}
