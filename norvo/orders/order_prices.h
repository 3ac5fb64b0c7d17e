// The row of a customer's order is priced as that of a sales document, but for its own agreement.
#pragma once

#include "norvo/trade/trade.h"

namespace norvo {

// See TradeFields::agreement.
std::int32_t take_order_agreement(Trade& order, TradeRow row);

}
