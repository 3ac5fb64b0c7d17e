// The cards of agents and of their commissions.
#pragma once

#include "norvo/cards/makers.h"

namespace norvo {

void agent_rules(CardLogic& card, Rules& rules);
std::unique_ptr<CardLogic> new_commission_card();

}
