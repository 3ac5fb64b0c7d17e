/*
 * Gathers rows of goods until a deposit is charged. The first goods after that start a new list,
 * so deposits that follow each other share the same goods.
 */
#include "rules/crate_deposits.h"

#include "rules/bounds.h"

#include <ranges>
#include <utility>

namespace rules {

void GoodsInCrates::add(const Dec& open, const Dec& leaving)
{
    if (std::exchange(has_deposit, false))
        above.clear();
    above.push_back({open, leaving});
}

Dec GoodsInCrates::charged(const Dec& deposit)
{
    has_deposit = true;
    Dec open;
    Dec leaving;
    for (const Goods& goods : above | std::views::reverse) {
        open = open + goods.open;
        leaving = leaving + goods.leaving;
        if (open == deposit)
            return leaving;
    }
    // Without goods above, both sums are 0 and the deposit leaves whole. 3 crates for 10 pieces,
    // of which 5 leave, make 1,5 and count as 2.
    return leaving == open
        ? deposit
        : lesser(
            deposit, deposit.times(leaving, 2 * leaving.decimals()).over(open.widened(4), 0, Rounding::up));
}

}
