// The card of a fixed asset: what was bought, its movements, and what is left to depreciate.
#pragma once

#include "norvo/cards/list_logic.h"
#include "norvo/cards/makers.h"

namespace norvo {

std::unique_ptr<CardLogic> new_asset_card();
void asset_category_rules(CardLogic&, Rules& r);
void assets_list(ListLogic& list);

}
