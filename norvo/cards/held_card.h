// Work on many cards never waits for one of them.
#pragma once

#include "norvo/cards/open_card.h"

namespace norvo {

bool is_edited_here(Code archive, std::int32_t number);  // in a window of this program
// Locks it; refused while anybody changes it, also in a window of this program.
Result hold_card(Code archive, std::int32_t number, RecordLock& lock);

}
