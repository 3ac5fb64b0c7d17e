// Templates that split an amount among cost and revenue centres, by percentages.
#pragma once

#include "norvo/cards/makers.h"

#include <cstdint>

namespace norvo {

struct ListLogic;

std::unique_ptr<CardLogic> new_cost_split();
void cost_splits_list(ListLogic& list);

std::int32_t NextDRRegNum();  // a proposal: the database gives the number

}
