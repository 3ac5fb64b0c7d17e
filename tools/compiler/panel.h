// Windows that are no archive's: dialogs, the wizard, settings. Their source says what they ask; places
// follow.
#pragma once

#include "tools/compiler/field.h"
#include "tools/compiler/objects.h"

#include <map>

namespace compiler {

// Where the program keeps each window procedure; stored windows name them by these numbers.
using Procedures = std::map<std::string, int>;
int procedure_place(const Procedures& procedures, const std::string& name, const Node& at);  // or refuses

BuiltWindow read_panel(const Node& source, const Procedures& procedures);
std::vector<Field> window_fields(const Node& source);
std::string window_header(const Node& source);  // panels/XXXX.h: its numbers, and the fields of its forms

}
