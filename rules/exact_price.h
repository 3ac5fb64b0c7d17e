// Unit prices that give their amount back, however few decimals the company's prices have.
#pragma once

#include "rules/money.h"

namespace rules {

inline constexpr int most_price_decimals = 6;  // that records have room for beside a large price

// With as many decimals, from `fewest` to `most`, as it takes.
Dec price_that_gives(const Dec& amount, const Dec& quantity, int fewest, int most);
// Of a pair the half that the books are kept in; the other one is as unit_price_of has it.
LireEuro unit_price_that_gives(const LireEuro& amount, const Dec& quantity);

}
