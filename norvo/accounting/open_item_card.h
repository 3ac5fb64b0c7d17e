// The card of an open item: a document that a customer or a supplier has to settle, and what has moved it.
#pragma once

#include "norvo/cards/makers.h"

namespace norvo {

struct ListLogic;

std::unique_ptr<CardLogic> new_open_item();
void opening_reasons_lookup(ListLogic& list);
void moving_reasons_lookup(ListLogic& list);
void item_terms_lookup(ListLogic& list);
std::int32_t NextPARegNum();  // a proposal: the next item's number

}
