// Sharing out what can't be cut into fractions: pixels, points.
#pragma once

#include <span>
#include <vector>

// Each gets its part of `amount` by its weight, and together they get all of it. Below 0 they give it.
void add_shares(std::vector<int>& to, std::span<const int> weights, int amount);
