// The chart of accounts: ledger groups, their accounts, and the sub-accounts that entries name.
#pragma once

#include "norvo/cards/list_logic.h"
#include "norvo/cards/makers.h"

namespace norvo {

std::unique_ptr<CardLogic> new_account();
void accounts_list(ListLogic& list);

}
