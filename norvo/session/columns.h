// The columns of an archive's list: which fields it shows, how they are headed and how wide they are.
#pragma once

#include "norvo/session/session.h"

namespace norvo {

std::vector<IndexColumn> stored_columns(const archinfo& archive);
std::vector<IndexColumn> possible_columns(const archinfo& archive);  // one for each field of its cards

}
