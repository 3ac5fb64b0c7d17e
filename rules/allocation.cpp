/*
 * Serves claims on stock by their day of delivery, and takes out orders that must go whole when a
 * row would be cut. Each round starts again from the full stocks, until no remaining order fails.
 */
#include "rules/allocation.h"

#include <algorithm>
#include <numeric>
#include <optional>
#include <set>

namespace rules {

static bool fails_its_order(const Claim& claim, const RowQuantity& share)
{
    return claim.all_or_nothing && share.typed() != claim.quantity.typed();
}

std::vector<RowQuantity> allocate(std::span<const Claim> claims, std::span<const Dec> stocks)
{
    std::vector<std::size_t> queue(claims.size());
    std::iota(queue.begin(), queue.end(), 0);
    std::ranges::stable_sort(queue, {}, [&](std::size_t i) { return claims[i].delivery; });

    std::set<std::int32_t> dropped;
    // An order that fails even with the full stock goes out first; otherwise its other rows could
    // take pieces and get another order dropped for good.
    for (const Claim& claim : claims) {
        if (fails_its_order(claim, claim.unit.within(stocks[claim.stock], claim.quantity)))
            dropped.insert(claim.order);
    }
    std::vector<RowQuantity> shares(claims.size());
    const auto first_failing_order = [&]() -> std::optional<std::int32_t> {
        std::vector<Dec> left(stocks.begin(), stocks.end());
        for (const std::size_t i : queue) {
            const Claim& claim = claims[i];
            const bool waits = dropped.contains(claim.order);
            shares[i] = waits ? RowQuantity() : claim.unit.within(left[claim.stock], claim.quantity);
            if (!waits && fails_its_order(claim, shares[i]))
                return claim.order;
            left[claim.stock] = left[claim.stock] - claim.unit.pieces_in(shares[i]);
        }
        return {};
    };
    // Each round drops one more order, so this ends, and what that order leaves is shared out
    // anew.
    while (const auto order = first_failing_order())
        dropped.insert(*order);
    return shares;
}

}
