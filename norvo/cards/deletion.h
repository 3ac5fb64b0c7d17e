// Deleting cards. One that others need is only marked, so that they can still name it.
#pragma once

#include "norvo/session/session.h"

namespace norvo {

// What the database answers for a card that can only be marked.
inline constexpr std::int32_t others_need_it = 3;

// Asks, then deletes a card with its rows. 0 or more: it is gone; a refusal has been told.
Result DBXDeleteFiles(const archinfo& archive, std::int32_t record);
Result dbx_do_deletefiles(const archinfo& archive, std::int32_t record);  // without asking
// Asks, then takes the mark from a card that was deleted but is still needed.
Result DBXUnDeleteFiles(const archinfo& archive, std::int32_t record);
bool others_need(const archinfo& archive, std::int32_t record);  // in a large firm it takes a moment to see

}
