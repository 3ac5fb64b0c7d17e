// Shares what is in stock among the rows of orders: the earliest delivery is served first.
#pragma once

#include "kt4/base/date.h"
#include "rules/row_quantity.h"

#include <cstdint>
#include <span>
#include <vector>

namespace rules {

struct Claim {
    std::int32_t order = 0;
    std::size_t stock = 0;  // the place of its article and deposit among the stocks
    DayNumber delivery = 0;
    RowQuantity quantity;
    bool all_or_nothing = false;  // its order can't go in part
    RowUnit unit = {};            // what its quantity takes from the stock
};

// What each claim gets. An order that goes whole or not at all leaves its share to the others when one of its
// rows would be cut.
std::vector<RowQuantity> allocate(std::span<const Claim> claims, std::span<const Dec> stocks);

}
