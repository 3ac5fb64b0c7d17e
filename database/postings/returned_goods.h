// What goods that went back to their supplier are worth.
#pragma once

#include "database/postings/movements.h"

namespace database {

// A load below zero and a return take goods back at the cost of their load. When that is corrected, because
// the supplier's invoice names another price than his delivery note, they follow it; what somebody has typed
// otherwise stays, and what a sales document says, unless it is the note that took them back to him.
void post_returned_goods(Books& books, const StockMovement* before, const StockMovement* after);

}
