// Places the forms of a card with rows: tables, and the low, wide forms over and under them.
#pragma once

#include "tools/compiler/layout.h"

namespace compiler {

PlacedForm place_table(const FormSource& source);
// Each row is a line, and its fields stand under those of the line above. Codes get what room `width` leaves
// for their names.
PlacedForm place_strip(const FormSource& source, int width);

}
