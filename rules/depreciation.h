// What an asset is worth after its movements; a year's depreciation, and its three kinds.
#pragma once

#include "rules/money.h"

namespace rules {

struct DepreciationRates {
    Dec ordinary;
    Dec anticipated;
    Dec accelerated;

    Dec total() const { return ordinary + anticipated + accelerated; }
    bool operator==(const DepreciationRates&) const = default;
};

// They have the decimals of prices, and add up to the amount exactly.
struct DepreciationShares {
    LireEuro ordinary;
    LireEuro anticipated;
    LireEuro accelerated;
};

// The same with the decimals of amounts, as a book shows them.
DepreciationShares booked_shares(const DepreciationRates& rates, const LireEuro& amount);

// What a year's depreciation stays below the least one: it can't be made up for later.
struct Shortfall {
    Dec rate;
    LireEuro amount;
};

// An asset's values, movement after movement.
class AssetValues {
public:
    AssetValues(const LireEuro& depreciable, const Dec& least_rate)
        : updated(depreciable)
        , least_rate(least_rate)
    {
    }

    // `kind` is an entry of the list 'lcem'.
    Shortfall move(int kind, const DepreciationRates& rates, const LireEuro& amount);
    LireEuro residual() const;

    LireEuro updated;
    LireEuro depreciated;
    LireEuro not_taken;
    LireEuro used;  // of the fund, by what has left the firm

private:
    Dec least_rate;
};

// A year of depreciation once what the asset was worth is corrected: it stays the same part of that, unless
// another amount was typed.
LireEuro corrected_depreciation(const DepreciationRates& rates, const LireEuro& amount,
    const LireEuro& was_worth, const LireEuro& is_worth);

// Assets are numbered within the year of their purchase: the first of 2017 is 1170001.
std::int32_t asset_number(int year, std::int32_t count);

}

rules::DepreciationShares splitammo(const rules::DepreciationRates& rates, const rules::LireEuro& amount);
// What belongs to one percentage of an amount that stands for their total.
rules::Dec perc_rel(
    const rules::Dec& share, const rules::Dec& total, const rules::Dec& amount, rules::Currency currency);
rules::Dec Calce_pc(const rules::Dec& a, const rules::Dec& b);  // a percentage of a percentage
