// The card of a quote, and the list that its rows look their articles up in.
#pragma once

#include "norvo/cards/list_logic.h"
#include "norvo/cards/makers.h"

namespace norvo {

std::unique_ptr<CardLogic> new_quote_card();
void quoted_articles_list(ListLogic& list);

}
