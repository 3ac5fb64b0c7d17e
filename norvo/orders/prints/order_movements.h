// The movements that have evaded one order.
#pragma once

#include "norvo/trade/trade_fields.h"
#include "rules/evasion.h"

namespace norvo {

// Straight to the viewer; while Ctrl is held, into a text file with tabs.
void print_situazione(rules::OrderReference order, TradeHead head);

}
