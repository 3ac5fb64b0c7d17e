// An installation whose archive was replaced by an older copy has lost what was written there since. The
// other one still has it, under the same marks: it is asked for that, and sends it once more. What isn't
// missing is passed over.
#pragma once

#include "database/exchanged_cards.h"

namespace norvo {

// The request for what came after a copy, once for each company that exchanges anything.
Result ask_for_lost_cards();

// What `asked` misses of the company at work: customers, articles and tables that were changed here since,
// and cards of the exchanged archives that came from there or have gone there.
Result let_lost_cards_leave(const FieldChanges& asked);

}
