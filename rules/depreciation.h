// A year's depreciation of an asset, and its three kinds.
#pragma once

#include "rules/money.h"

namespace rules {

struct DepreciationRates {
    Dec ordinary;
    Dec anticipated;
    Dec accelerated;

    Dec total() const { return ordinary + anticipated + accelerated; }
};

// They have the decimals of prices, and add up to the amount exactly.
struct DepreciationShares {
    LireEuro ordinary;
    LireEuro anticipated;
    LireEuro accelerated;
};

}

rules::DepreciationShares splitammo(const rules::DepreciationRates& rates, const rules::LireEuro& amount);
// What belongs to one percentage of an amount that stands for their total.
rules::Dec perc_rel(
    const rules::Dec& share, const rules::Dec& total, const rules::Dec& amount, rules::Currency currency);
rules::Dec Calce_pc(const rules::Dec& a, const rules::Dec& b);  // a percentage of a percentage
