// Templates that split an amount among cost and revenue centres, by percentages.
#pragma once

#include "norvo/cards/makers.h"

#include <cstdint>

namespace norvo {

std::unique_ptr<CardLogic> new_cost_split();

std::int32_t NextDRRegNum();  // a proposal: the database gives the number

}
