// Whether the supplier has what an order to him names: each article, and what his service answers.
#pragma once

#include "norvo/orders/order.h"

namespace norvo {

// To the viewer. The order needn't be stored. Articles without an answer are named at the end.
void stampa_disp_quarvel(const OrderOf<Buying>& order);

}
