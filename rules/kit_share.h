// A kit's price, spread over what it is made of.
#pragma once

#include "rules/row_values.h"

#include <span>

namespace rules {

// What the components of one kit come to at their own prices and discounts.
LireEuro kit_value(std::span<const RowPrice> components);
// The unit price that gives the component the share of `kit_price` that it has of the kit's value.
LireEuro price_in_kit(const RowPrice& component, const LireEuro& kit_value, const LireEuro& kit_price);

}
