// Where the row of a customer's order is priced otherwise than that of a sales document.
#pragma once

#include "norvo/trade/trade.h"

namespace norvo {

// Its supplier's price; without one, what it has cost on average.
rules::LireEuro fill_std_ropm(const Article& article);

// The two that `TradeFields` asks for
bool price_for_order(Trade& order, TradeRow row);
std::int32_t take_order_agreement(Trade& order, TradeRow row);

}
