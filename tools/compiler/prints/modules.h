// A placed band as the program prints it: fields for page printers, and the same as a stream of characters.
#pragma once

#include "kt4/printing/layout.h"
#include "tools/compiler/prints/bands.h"

namespace compiler::prints {

// Its record has these values.
printing::Module module_of(const Band& band, std::span<const Field> values);
int widest_line(const Band& band);  // in characters

}
