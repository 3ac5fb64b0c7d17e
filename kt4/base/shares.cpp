/*
 * Cuts a whole amount by weights, and each rounding passes on to the shares behind: 10 by 1, 1, 1
 * gives 3, 3, 4.
 */
#include "kt4/base/shares.h"

#include <numeric>

void add_shares(std::vector<int>& to, std::span<const int> weights, int amount)
{
    int rest = std::accumulate(weights.begin(), weights.end(), 0);
    for (std::size_t i = 0; i < weights.size() && rest > 0; ++i) {
        const int share = amount * weights[i] / rest;
        to[i] += share;
        amount -= share;
        rest -= weights[i];
    }
}
