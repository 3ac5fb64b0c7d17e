// An order on paper, in the layout and the number of copies of its type.
#pragma once

#include "norvo/orders/order.h"

namespace norvo {

class TradePrint;

// With the number that the head has. False: it was cancelled, stopped or has failed, which has been told.
bool print_order(const OrderOf<Selling>& order);
bool print_order(const OrderOf<Buying>& order);

// As one of many in a print.
void add_order(TradePrint& print, const OrderOf<Selling>& order);
void add_order(TradePrint& print, const OrderOf<Buying>& order);

}
