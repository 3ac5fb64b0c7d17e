// The cards of a lot and of a movement of lots. Most of both are made by movements of stock: see
// norvo/trade/lots.h.
#pragma once

#include "norvo/cards/makers.h"

namespace norvo {

std::unique_ptr<CardLogic> new_lot_card();
std::unique_ptr<CardLogic> new_lot_movement_card();

}
