// The card of the payees' movements, in its two types: a fee, and the remittance of a month's withholdings.
#pragma once

#include "norvo/cards/list_logic.h"
#include "norvo/cards/makers.h"

namespace norvo {

std::unique_ptr<CardLogic> new_fee_card();
void fees_list(ListLogic& list);

}
