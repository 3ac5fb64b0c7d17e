// The cards in which orders of customers and to suppliers are written and confirmed.
#pragma once

#include "kt4/base/error.h"
#include "norvo/cards/list_logic.h"
#include "norvo/cards/makers.h"

namespace norvo {

std::unique_ptr<CardLogic> new_customer_order_card();
std::unique_ptr<CardLogic> new_purchase_order_card();

// Ctrl+= on a reseller's card passes the order on to his distributor, by its internal number.
void install_order_to_distributor(Result (*generate)(std::int32_t order));

void order_causals_lookup(ListLogic& list);  // those that suit what the open order will become

}
