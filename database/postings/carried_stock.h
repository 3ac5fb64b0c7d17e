// What is typed into last year after its closing stock was carried over changes what this year began with.
#pragma once

#include "database/postings/movements.h"

namespace database {

// After the stock itself is posted.
void post_carried_stock(Books& books, const StockMovement* before, const StockMovement* after);

}
