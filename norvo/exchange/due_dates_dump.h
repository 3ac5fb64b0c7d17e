// What each customer owes, as a file for another program.
#pragma once

#include "kt4/base/error.h"

namespace norvo {

// Writes dump_scadenzario.txt in the program's folder. It is no print, so it may run beside one.
Result dump_scadenzario_clienti();
// The same for a person, who is told where it is.
void write_due_dates();

}
