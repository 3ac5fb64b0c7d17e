// A currency that nobody has given a rate: its figures would be taken for the company's own.
#pragma once

#include "norvo/trade/trade.h"

#include <string>
#include <string_view>

namespace norvo {

// Neither the currency's table nor `agreed`, an order's own, says what an amount is worth.
bool lacks_rate(std::string_view currency, const rules::Dec& agreed = {});
// The head's own currency, in which prices can't be worked out yet.
bool awaits_rate(TradeHead head);
// A copy has the rate of its own day. One whose prices await theirs gets it once it is shown.
void take_rate_of_copy(TradeHead copy);
// The refusal of a card in such a currency. It names the page where the rate is typed.
std::int32_t rate_missing(const TradeFields& fields);
// Whether the row has no price because the head's list has one that nobody can convert; and in which currency
// that is.
bool awaits_rate_of_list(Trade& trade, TradeRow row);
std::string currency_awaited(Trade& trade, TradeRow row);  // empty: none

}
