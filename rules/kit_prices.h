// What a kit costs, and the prices of its components when it is to cost something else.
#pragma once

#include "kt4/base/error.h"
#include "rules/money.h"

#include <span>
#include <string>
#include <string_view>

namespace rules {

struct Component {
    Dec quantity;
    LireEuro price;
    std::string discount;
};

LireEuro kit_calctot(std::span<const Component> kit);  // what all of it costs

// Each price changes in proportion; with a total below 0 every piece changes by the same amount, to reach the
// total without its sign. What rounding leaves goes to the first components that can take it in whole cents.
void reprice_kit(std::span<Component> kit, const LireEuro& total);
// By a percentage, or by an amount in that currency for each piece. An expression that can't be read changes
// nothing.
Result vary_kit(std::span<Component> kit, std::string_view variation, Currency currency);

}
