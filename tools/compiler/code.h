// The tables that the build makes of the sources: the database's archives, the program's archives.
#pragma once

#include "tools/compiler/archive.h"
#include "tools/compiler/options.h"

#include <span>
#include <string>

namespace compiler {

std::string database_source(std::span<const Archive> archives, std::span<const PanelOptions> panels);
std::string definitions_source(std::span<const Archive> archives);

// Leaves a file that holds the same text untouched, so that nothing is built anew for it.
void write_if_changed(const std::string& path, const std::string& text);

}
