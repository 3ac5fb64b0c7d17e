// The columns of an archive's list: which fields it shows, how they are headed and how wide they are.
#pragma once

#include "norvo/session/session.h"

#include <string>
#include <vector>

namespace norvo {

std::vector<IndexColumn> stored_columns(const archinfo& archive);
// What a person chose goes before the program's own columns. Bytes that aren't such a choice are passed over.
void use_columns(std::string chosen);
std::string columns_to_keep();                                       // of all archives of the open company
std::size_t free_columns();                                          // how many more can be kept
std::vector<IndexColumn> possible_columns(const archinfo& archive);  // one for each field of its cards

}
