// New cards that were saved at this desk today, since the program was started, and others' that the person
// was told of. Who types the like of them knows it; who types what another desk has, or what was typed the
// evening before, is asked.
#pragma once

#include "kt4/base/code.h"

#include <cstdint>

namespace norvo {

void note_known_here(Code archive, std::int32_t number);
bool is_known_here(Code archive, std::int32_t number);

}
