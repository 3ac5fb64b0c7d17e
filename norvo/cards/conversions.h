// How stored values are shown and typed that mean more than their bytes: places in a list, amounts in two
// currencies. Fields name their conversion by its place in a pool that the dictionary carries.
#pragma once

#include "kt4/base/record.h"
#include "norvo/cards/codes.h"

namespace norvo {

// Where the codes of a conversion are looked up, in turn.
std::vector<CodeSource> archives_of_conversion(int conversion);

void install_conversions();

}
