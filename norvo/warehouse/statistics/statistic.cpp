/*
 * Adds rows one at a time to a grand total and, where codes and article allow, to a group and its
 * subgroup. Costs and dates are taken from the grouped rows alone.
 */
#include "norvo/warehouse/statistics/statistic.h"

#include "database/records.h"
#include "norvo/session/program_options.h"

#include <algorithm>
#include <utility>

namespace norvo {

// The keys are cut with the member plan, since the argument has been moved from; plan must
// therefore stay declared before keys.
Statistic::Statistic(StatisticPlan given)
    : plan(std::move(given))
    , keys {plan.first->cut(plan.codes.from), plan.first->cut(plan.codes.to)}
{
}

bool Statistic::takes(const std::string& article)
{
    if (!plan.takes_article)
        return true;
    const auto [answer, is_new] = taken.try_emplace(article);
    if (is_new) {
        const auto card = find_record(DBMG::by_code(article));
        answer->second = !card || plan.takes_article(card);
    }
    return answer->second;
}

bool Statistic::count(const CountedRow& row)
{
    rules::GroupFigures figures = row.figures;
    // The unit goes along only with a quantity that will be kept on some level.
    if (figures.quantity.sign() != 0 && (plan.second || plan.sums_quantities))
        figures.unit = cards.article(row.article).unit;
    rules::GroupFigures summed = figures;
    if (plan.second || !plan.sums_quantities) {
        summed.quantity = {};
        summed.unit = {};
    }
    grand_total += summed;

    const std::string key = plan.first->key_of(row, cards);
    if (!keys.holds(key) || !takes(row.article)) {
        // Kept by key, so that what is left can be valued group by group.
        if (plan.with_stock)
            left_out[key] += summed;
        return false;
    }
    if (row.cost)
        figures.cost = summed.cost = row.cost();
    // Must come before groups[key] adds the first group: while there is none, the row's own date
    // starts the range instead of the initial one.
    dates = {groups.empty() ? row.date : std::min(dates.from, row.date), std::max(dates.to, row.date)};
    Group& group = groups[key];
    group.figures += summed;
    if (plan.second) {
        Subgroup& subgroup = group.subgroups[plan.second->key_of(row, cards)];
        subgroup.figures += figures;
        if (plan.lines == StatisticPlan::Lines::rows)
            subgroup.lines.push_back({row.date, row.document, figures});
    }
    return true;
}

rules::LireEuro counted_price(const rules::LireEuro& net, const rules::LireEuro& with_vat)
{
    return is_on(program_option::statistics_with_vat) ? with_vat : net;
}

}
