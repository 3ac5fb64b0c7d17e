// The columns of an archive's list: which fields it shows, how they are headed and how wide they are. All
// archives share one record, stored with the settings; the program's dictionary holds the one that everybody
// begins with.
#pragma once

#include "norvo/session/session.h"

#include <vector>

namespace norvo {

std::vector<IndexColumn> stored_columns(const archinfo& archive);
void store_columns();        // of the open company's lists, as they are now
std::size_t free_columns();  // how many more there is room for
std::vector<IndexColumn> possible_columns(const archinfo& archive);  // one for each field of its cards

Result save_indexconf(SRResFile& settings);
// Answers below 0 when there is none, or none that can be used: lists then show the program's own columns.
Result restore_indexconf(const SRResFile& settings);

}
