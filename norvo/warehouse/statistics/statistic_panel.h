// What the panels of all statistics ask, under the same names: one grouping or two, a period, a range of
// codes, a ranking, the rows one by one, a warehouse.
#pragma once

#include "common/statistics.h"
#include "norvo/prints/panel.h"
#include "norvo/warehouse/statistics/statistic.h"

#include <string>
#include <utility>
#include <vector>

namespace norvo {

// The common part of the statistics' panels, which a derived panel builds with its own list of
// groupings. The two choices are positions in that list, and plan_of() is the one place that turns
// them into pointers. A panel that overrides start() or rules() calls these first and then adds
// its own.
template <class Options> class StatisticPanel : public Panel<Options> {
protected:
    static constexpr int one_level = 1;  // the groupings follow it in the second choice
    // The first two of every statistic sum their quantities; the others mix unlike things.
    static constexpr int last_with_quantities = 2;

    explicit StatisticPanel(Groupings groupings)
        : groupings(groupings)
    {
    }

    StatisticPlan plan_of(const Options& wanted, std::string title) const
    {
        // The first choice counts from 1, so 2 means groupings[1]. The second has one more entry
        // in front, for no second level: there 1 is one level, 2 is groupings[0] and 3 is
        // groupings[1].
        StatisticPlan plan {.print = Options::code, .title = std::move(title), .codes = wanted.codes};
        plan.first = groupings[static_cast<std::size_t>(wanted.first - 1)];
        plan.sums_quantities = wanted.first <= last_with_quantities;
        if (wanted.second != one_level) {
            plan.second = groupings[static_cast<std::size_t>(wanted.second - one_level - 1)];
            plan.lines = wanted.details ? StatisticPlan::Lines::rows : StatisticPlan::Lines::groups;
        } else if (wanted.ranks)
            plan.ranked = wanted.measure == decltype(wanted.measure)::value
                ? StatisticPlan::Ranked::by_value
                : StatisticPlan::Ranked::by_quantity;
        if (wanted.warehouses == decltype(wanted.warehouses)::one)
            plan.warehouse = wanted.warehouse;
        if (wanted.conditions.any())
            plan.selection = "Con altre condizioni";
        // Refers to the options instead of copying them, so the plan, and a Statistic made from
        // it, may ask about articles only while those options live.
        if (wanted.conditions.any(DBMG::code))
            plan.takes_article = [&wanted](auto article) { return wanted.conditions.pass(article); };
        return plan;
    }

    void start() override
    {
        std::vector<std::string> names;
        for (const StatInfo* grouping : groupings)
            names.emplace_back(grouping->name);
        this->offer(this->options.first, names);
        // Goes in after the first choice got its names, and shifts those of the second by one, as
        // plan_of() expects.
        names.insert(names.begin(), "Nient'altro");
        this->offer(this->options.second, names);
    }

    void rules() override
    {
        const Options& chosen = this->options;
        this->enable(chosen.ranks, chosen.second == one_level);
        this->enable(chosen.measure, chosen.second == one_level && chosen.ranks);
        this->enable(chosen.details, chosen.second != one_level);
        this->enable(chosen.warehouse, chosen.warehouses == decltype(chosen.warehouses)::one);
    }

    Refusal check() override
    {
        // Ranking by quantity is refused where the first grouping mixes unlike things, for
        // instance the third of the list.
        const StatisticPlan plan = plan_of(this->options, {});
        if (plan.ranked == StatisticPlan::Ranked::by_quantity && !plan.sums_quantities)
            return {refusal::no_quantities_to_rank, this->options.measure};
        return {};
    }

private:
    const Groupings groupings;
};

}
