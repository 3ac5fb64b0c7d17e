// Where the row of a customer's order is priced otherwise than that of a sales document.
#pragma once

#include "norvo/trade/trade.h"

namespace norvo {

// The two that `TradeFields` asks for
bool price_for_order(Trade& order, TradeRow row);
std::int32_t take_order_agreement(Trade& order, TradeRow row);

}
