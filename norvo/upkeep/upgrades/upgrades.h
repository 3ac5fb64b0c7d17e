// What an earlier version of the program has written is brought up to date as its archive opens, once, for
// all its companies. Each step is stored whole, with the mark that it is done, or not at all.
#pragma once

#include "kt4/base/error.h"

namespace norvo {

// Only where the archive is held, while nobody else is in it. -1 when the user refused a step, or one
// couldn't be stored, which he has been told: then the archive stays closed, and the step is due at the next
// opening.
std::int32_t check_data_up_to_date();

// The balance-sheet items that may lie beside the program: they are offered once.
std::int32_t do_auto_import_cee_xbrl();
void import_raggr_cee_xbrl(const std::string& file);

}
