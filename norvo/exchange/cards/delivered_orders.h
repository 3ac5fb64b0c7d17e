// Orders that a file brings back after they were deleted. What they had delivered is said by movements that
// no longer name them.
#pragma once

#include "norvo/cards/card_record.h"
#include "norvo/sales/goods_to_fetch.h"
#include "rules/row_quantity.h"

#include <vector>

namespace norvo {

// By the rows of an order as a text tells it; empty for other cards.
using Deliveries = std::vector<rules::RowQuantity>;
Deliveries deliveries_of(Code archive, Card& order);

// The stored order is evaded as far as it was. Above 0: some of its goods are open again. Where movements are
// exchanged they may still come and evade it, and a person who may change no orders leaves it as it came.
Result keep_deliveries(Code archive, std::int32_t order, const Deliveries& deliveries);

// Of an order that leaves: invoices of goods that are still here evade it there, too, once they arrive.
Result leave_to_its_invoices(Card& order, DocumentsOwing& owing);

}
