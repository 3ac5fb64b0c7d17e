// An order on paper, in the layout and the number of copies of its type.
#pragma once

#include "norvo/orders/order.h"
#include "norvo/session/program_options.h"

namespace norvo {

class TradePrint;

enum class PrintTo { where_asked, screen };

// One that isn't confirmed is headed as a draft, without a number. False: it was cancelled, stopped or has
// failed, which has been told.
bool print_order(const OrderOf<Selling>& order, PrintTo place = PrintTo::where_asked);
bool print_order(const OrderOf<Buying>& order, PrintTo place = PrintTo::where_asked);

inline constexpr ProgramOption other_order_layout {configuration::more_variants, 0x200};
Code customer_order_layout();  // that the configuration wants for all of them; 0 = each its type's

// As one of many in a print.
void add_order(TradePrint& print, const OrderOf<Selling>& order);
void add_order(TradePrint& print, const OrderOf<Buying>& order);

}
