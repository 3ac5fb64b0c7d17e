// The chart of accounts: ledger groups, their accounts, and the sub-accounts that entries name.
#pragma once

#include "norvo/cards/list_logic.h"
#include "norvo/cards/makers.h"
#include "rules/decimal.h"

namespace norvo {

std::unique_ptr<CardLogic> new_account();
void accounts_list(ListLogic& list);
std::string amount_in_list(const rules::Dec& amount);

}
