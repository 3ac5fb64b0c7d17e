// The card of an article in the inventory book: its quantities and costs, year by year.
#pragma once

#include <memory>

namespace norvo {

class CardLogic;

std::unique_ptr<CardLogic> new_inventory_card();

}
