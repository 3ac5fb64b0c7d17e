// New cards that were saved at this desk today, since the program was started. Who types the same twice knows
// it; who types what another desk has, or what was typed the evening before, is asked.
#pragma once

#include "kt4/base/code.h"

#include <cstdint>

namespace norvo {

void note_written_here(Code archive, std::int32_t number);
bool was_written_here(Code archive, std::int32_t number);

}
