// What the company remembers of the sheets that have come, so that they may come again.
#pragma once

#include "norvo/exchange/cards/card_marks.h"

#include <string>
#include <string_view>

namespace norvo {

// In the caller's transaction. A later text takes the place of an earlier one for the same.
Result remember(Code archive, const MarkSum& of, std::string_view text);
std::string remembered(Code archive, const MarkSum& of);  // empty: nothing

}
