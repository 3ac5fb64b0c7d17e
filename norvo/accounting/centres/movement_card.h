// The card of a movement of the centres. One that a journal entry has made is changed through that entry.
#pragma once

#include "norvo/cards/makers.h"

#include <cstdint>

namespace norvo {

std::unique_ptr<CardLogic> new_centre_movement();

std::int32_t NextMCRegNum();  // a proposal: the database gives the number

}
