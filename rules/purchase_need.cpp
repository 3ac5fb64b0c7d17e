/*
 * Says how much to order from what is missing, and how much will be used up from past unloads.
 */
#include "rules/purchase_need.h"

#include "rules/settings.h"

namespace rules {

Dec quantity_to_order(const Dec& required, const Dec& available, const Dec& minimum_purchase)
{
    const Dec missing = required - available;
    if (missing.sign() <= 0)
        return {};
    // The minimum is a floor, not a multiple: with a minimum of 6, 2 missing give 6, and 7 give 7.
    return missing.compare(minimum_purchase) < 0 ? minimum_purchase : missing;
}

// It counts in hundreds of days, so that a slow article isn't rounded away.
Dec forecast(std::span<const PastPeriod> periods, const Dec& days_to_cover)
{
    constexpr int fine_decimals = 4;
    const int decimals = settings().quantity_decimals;
    const auto divided
        = [&](const Dec& value, int by) { return value.over(Dec(by).at(decimals + 1), decimals); };
    Dec in_hundred_days;
    for (const PastPeriod& period : periods) {
        // At two decimals, 30 unloaded in 90 days are 33.33 in a hundred, and 45 days need
        // 14.9985; 0.33 a day would give 14.85.
        const Dec unweighted = divided(period.unloaded.times(100, decimals), period.days);
        in_hundred_days = in_hundred_days + divided(unweighted.times(period.weight, decimals), 100);
    }
    return in_hundred_days.times(days_to_cover, decimals).over(100, fine_decimals).at(decimals);
}

}
