// What a row has beyond its columns: account, agent and commissions, surcharge, agreement, cost, and where it
// is printed.
#pragma once

#include "norvo/trade/trade_totals.h"

namespace norvo {

enum class Details { edited, read };

// Shows them in a window. True when they were changed and confirmed: `row` has them then, and its values
// follow.
bool edit_details(Trade& trade, TradeRow row, const rules::Totals& totals, Details use);

// Why a row can't have it, or 0.
std::int32_t refusal_of_account(const std::string& account);
std::int32_t refusal_of_agreement(Trade& trade, TradeRow row, const std::string& agreement);

}
