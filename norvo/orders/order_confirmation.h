// A confirmed order has its number for good, and can be evaded.
#pragma once

#include "norvo/orders/order.h"

#include <functional>

namespace norvo {

// Gives a stored draft the next number of its type; order and type are written together or not at all.
// `agreed` sees the draft, which nobody else can change meanwhile: 0 goes on, anything else leaves it as it
// is and is answered. Colleagues get numbers while it asks. An order that is confirmed already stays as it
// is.
template <class Side>
Result confirm_order(
    std::int32_t internal_number, const std::function<Result(const OrderOf<Side>&)>& agreed = {});

}
