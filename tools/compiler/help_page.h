// The page that F1 shows over an archive's or a panel's window, made of the few lines in its source.
#pragma once

#include "tools/compiler/field.h"

#include <span>
#include <string>

namespace compiler {

// `help` is a text or a list of paragraphs. The hints of the fields follow them.
std::string help_page(const std::string& title, const Node& help, std::span<const Field> fields);

}
