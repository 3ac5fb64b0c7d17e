// How an order begins that a program makes.
#pragma once

#include "norvo/trade/numbering.h"
#include "norvo/trade/trade_head.h"

namespace norvo {

// What its type and its party, which the head names, bring along.
inline void take_type_and_party(Trade& trade)
{
    take_type(trade.head);
    ignore(take_party(trade), "a discount that is an amount stays out, as on the card");
    take_older_carriage(trade.head, trade.party());
}

}
