// Cards whose figures contradict each other in a person's file, also after his changes were typed
// (typed_card.h): they are stored as they came, but he hears of it.
#pragma once

#include "norvo/cards/card_record.h"

#include <vector>

namespace norvo {

// Warnings: an entry that doesn't balance; a document or an order whose rows say something else than its
// totals; rows of these and of movements that the stock would count with another quantity or value; an open
// item with other instalments than its terms give, or with a date that must be a slip. None for other
// archives.
std::vector<std::int32_t> contradictions_in(Code archive, Card& card);

}
