// The stock of articles follows the rows of movements.
#pragma once

#include "database/postings/movements.h"
#include "rules/stock.h"

namespace database {

rules::Causal read_causal(Books& books, std::string_view code);  // without a type when there is none

// Each article is read and written once for each warehouse, and gives its rows its id.
void post_stock(Books& books, const StockMovement* before, StockMovement* after);

}
