// What the work of panels stores, as their own sources say it: who has the right to a panel has that to these
// changes. The build makes the table.
#pragma once

#include "kt4/base/code.h"

#include <cstdint>
#include <span>

namespace database {

// The bits of a user's word of rights on an archive.
enum class Change : std::uint16_t { add = 1, rewrite = 4, remove = 8 };

struct PanelWriter {
    Code panel;
    Code archive;
    Change change;
};
std::span<const PanelWriter> panel_writers();

}
