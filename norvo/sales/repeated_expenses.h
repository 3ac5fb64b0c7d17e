// The expenses of an order come with each document that delivers a part of it. Those that were typed there
// may be agreed for all of its goods, and the customer has paid them with the first: whoever delivers the
// rest is told.
#pragma once

#include "norvo/sales/from_order.h"

#include <string_view>

namespace norvo {

// What was typed in the order and another document of its goods has charged. A charge that the customer's
// card, the rows or the payment give is due with each document.
struct ChargedBefore {
    struct Expense {
        TypedField<DBOR::Stored, rules::LireEuro> ordered;
        TypedField<DBDF::Stored, rules::LireEuro> charged;
        std::string_view name;
    };
    std::string document;  // in words
    std::vector<Expense> expenses;
};
ChargedBefore charged_before(OrderHead order, std::int32_t document = 0);  // but for this one

}
