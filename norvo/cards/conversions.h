// How stored values are shown and typed that mean more than their bytes: places in a list, amounts in two
// currencies. Fields name their conversion by its place in a pool that the dictionary carries.
#pragma once

#include "kt4/base/record.h"
#include "norvo/cards/codes.h"

#include <string>

namespace norvo {

// The description of the card whose code a field holds, by the field's display word; UTF-8, empty when there
// is none.
std::string decoded_text(std::span<const std::byte> code, Kt2DisplayItem shown);

// Where the codes of a conversion are looked up, in turn.
std::vector<CodeSource> archives_of_conversion(int conversion);

void install_conversions();

}
