// What the drafts of both kinds of orders share: how they begin, their lines of text, and how they are
// written.
#pragma once

#include "norvo/orders/order.h"
#include "norvo/trade/numbering.h"
#include "norvo/trade/trade_head.h"

#include <functional>

namespace norvo {

enum class OrderNumber {
    at_confirmation,  // until then it has none
    next,             // taken now, and the order is confirmed
    given             // that of the head, and the order is confirmed
};

// What a flow settles of a row, before its values are worked out.
using SettleRow = std::function<void(TradeRow)>;

// What its type and its party, which the head names, bring along.
inline void take_type_and_party(Trade& trade)
{
    take_type(trade.head);
    ignore(take_party(trade), "a discount that is an amount stays out, as on the card");
    take_older_carriage(trade.head, trade.party());
}

// One row, even of a blank text; `printed_on` names the documents that show it.
void add_text_row(Trade& trade, std::string_view text, std::uint32_t printed_on);

// Whole or not at all. Who gives up waiting for a number gets a draft. Answers its internal number.
template <class Side> Result write_order(OrderOf<Side> order, OrderNumber number);

}
