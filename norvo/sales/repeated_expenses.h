// The expenses of an order come with each document that delivers a part of it. Those that were typed there
// may be agreed for all of its goods, and the customer has paid them with the first: whoever delivers the
// rest is told.
#pragma once

#include "norvo/sales/from_order.h"

#include <string_view>
#include <vector>

namespace norvo {

struct AgreedExpense {
    TypedField<DBOR::Stored, rules::LireEuro> ordered;
    TypedField<DBDF::Stored, rules::LireEuro> charged;
    std::string_view name;
};
// Those that were typed in the order. A charge that the customer's card, the rows or the payment give is due
// with each document.
std::vector<AgreedExpense> agreed_expenses(OrderHead order);

struct ChargedBefore {
    std::string documents;  // the first with each, in words: "Fattura 12 del 31/03/2026 (trasporto 20,00)"
    TypedField<DBDF::Stored, rules::LireEuro> field = DBDF::transport;  // one that they have
};
// What the customer's documents have of these expenses, but for the one with the number `except`.
ChargedBefore charged_before(
    OrderHead order, std::vector<AgreedExpense> expenses, std::string_view customer, std::int32_t except = 0);

}
