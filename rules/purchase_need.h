// How much of an article to buy.
#pragma once

#include "rules/decimal.h"

#include <span>

namespace rules {

// What is missing, raised to the least that the supplier sells; 0 when nothing is missing.
Dec quantity_to_order(const Dec& required, const Dec& available, const Dec& minimum_purchase);

struct PastPeriod {
    Dec unloaded;
    int days = 0;
    Dec weight;  // a percentage
};
// What so many days will use up: the periods' unloads of a day, each by its weight.
Dec forecast(std::span<const PastPeriod> periods, const Dec& days_to_cover);

}
