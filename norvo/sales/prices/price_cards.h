// The cards of what prices a row: price lists, discount classes and framework agreements. How a row finds its
// price among them is told in norvo/trade/sale_prices.h.
#pragma once

#include "norvo/cards/list_logic.h"
#include "norvo/cards/makers.h"

namespace norvo {

std::unique_ptr<CardLogic> new_price_list_card();
std::unique_ptr<CardLogic> new_discount_class_card();
std::unique_ptr<CardLogic> new_agreement_card();

void price_lists_list(ListLogic& list);
void discount_classes_list(ListLogic& list);

}
