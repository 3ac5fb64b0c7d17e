/*
 * Looks for amounts that add up to a sum. An exact search comes first, among the likely amounts
 * and then among all, unless there are too many combinations to try. Without a match, made_up_of
 * hands the sum out in order, while made_up_with_costs looks for the largest total below the sum
 * and takes the rest for costs. Both answer a vector with one place for each amount.
 */
#include "rules/made_up_of.h"

#include <algorithm>
#include <span>

namespace rules {

static std::size_t equal_ones(std::span<const Dec> amounts)
{
    const auto other = std::ranges::find_if(amounts, [&](const Dec& one) { return one != amounts.front(); });
    return static_cast<std::size_t>(other - amounts.begin());
}

// Where the first of equal ones isn't meant, none of them is.
static bool make_up(const Dec& sum, std::span<const Dec> amounts, std::vector<Dec>::iterator taken)
{
    if (sum.sign() <= 0 || amounts.empty())
        return sum.sign() == 0;
    *taken = amounts.front();
    if (make_up(sum - *taken, amounts.subspan(1), taken + 1))
        return true;
    const std::size_t equal = equal_ones(amounts);
    // Cleared before going on, so that a failed search leaves nothing but zeros and the next one
    // can use the same vector.
    std::fill_n(taken, equal, Dec());
    return make_up(sum, amounts.subspan(equal), taken + static_cast<std::ptrdiff_t>(equal));
}

static constexpr std::size_t most_tried = 15;  // each one more doubles the work

static bool can_be_tried(std::span<const Dec> amounts)
{
    // A run of n equal amounts can be used in n + 1 ways: 5, 5, 3 has 3 * 2 = 6.
    std::size_t ways = 1;
    while (!amounts.empty() && ways <= std::size_t {1} << most_tried) {
        const std::size_t equal = equal_ones(amounts);
        ways *= equal + 1;
        amounts = amounts.subspan(equal);
    }
    return ways <= std::size_t {1} << most_tried;
}

static bool make_up_to_the_cent(
    const Dec& sum, std::span<const Dec> amounts, std::size_t likely, std::vector<Dec>& taken)
{
    // `likely` mustn't be above the number of amounts.
    return can_be_tried(amounts)
        && (make_up(sum, amounts.first(likely), taken.begin()) || make_up(sum, amounts, taken.begin()));
}

std::vector<Dec> made_up_of(const std::vector<Dec>& amounts, std::size_t likely, const Dec& sum)
{
    std::vector<Dec> taken(amounts.size());
    if (make_up_to_the_cent(sum, amounts, likely, taken))
        return taken;
    // A sum of 100 over 60, 70 and 20 gives 60, 40 and 0. A negative amount is taken whole and
    // leaves more for those behind it.
    Dec left = sum;
    for (std::size_t place = 0; place < amounts.size(); ++place) {
        const bool is_whole = amounts[place].compare(left) < 0;
        taken[place] = left.sign() <= 0 ? Dec() : is_whole ? amounts[place] : left;
        left = left - taken[place];
    }
    return taken;
}

// Tries every amount that still fits both without and with it, so the work may double with each:
// callers pass no more than `most_tried`.
static Dec most_within(const Dec& sum, std::span<const Dec> amounts)
{
    if (amounts.empty())
        return {};
    const Dec without = most_within(sum, amounts.subspan(1));
    if (amounts.front().sign() == 0 || sum.compare(amounts.front()) < 0)
        return without;
    const Dec with = amounts.front() + most_within(sum - amounts.front(), amounts.subspan(1));
    return with.compare(without) < 0 ? without : with;
}

static constexpr int least_without_costs = 10;  // times as much as they are

std::vector<Dec> made_up_with_costs(const std::vector<Dec>& amounts, std::size_t likely, const Dec& sum)
{
    std::vector<Dec> taken(amounts.size());
    if (make_up_to_the_cent(sum, amounts, likely, taken))
        return taken;
    const auto all = std::span(amounts).first(std::min(amounts.size(), most_tried));
    const auto meant = all.first(std::min(likely, all.size()));
    const auto others = all.subspan(meant.size());
    // Of a sum of 100, bills of 92 leave 8, which can be costs; bills of 85 leave 15, which can't.
    const auto leaves_costs
        = [&](const Dec& bills) { return (sum - bills).times(least_without_costs, 2).compare(sum) <= 0; };
    const Dec most = most_within(sum, meant);
    // With a sum of 100 and a likely 50, another 45 goes beside it. If the only other one is 97,
    // that replaces it.
    if (most.sign() > 0 && !leaves_costs(most)) {
        const Dec beside = most_within(sum - most, others);
        const Dec instead = most_within(sum, all);
        if (leaves_costs(most + beside))
            make_up(beside, others, taken.begin() + std::ssize(meant));
        else if (leaves_costs(instead)) {
            make_up(instead, all, taken.begin());
            return taken;
        }
    }
    // most_within gives only a total; this finds the amounts behind it.
    make_up(most, meant, taken.begin());
    return taken;
}

}
