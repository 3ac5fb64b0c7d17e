// The card of a movement of the centres. One that a journal entry has made is changed through that entry.
#pragma once

#include "norvo/cards/makers.h"

#include <cstdint>

namespace norvo {

struct ListLogic;

std::unique_ptr<CardLogic> new_centre_movement();
void centre_movements_list(ListLogic& list);

std::int32_t NextMCRegNum();  // a proposal: the database gives the number

}
