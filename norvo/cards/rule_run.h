// How rules run, those of a card and those of its rows.
#pragma once

#include "norvo/cards/form_values.h"
#include "norvo/session/session.h"

#include <algorithm>
#include <vector>

namespace norvo {

constexpr std::int32_t last_rule = 1;  // an answer that accepts the field and ends its rules

template <class Moment> constexpr unsigned bit(Moment moment)
{
    return static_cast<unsigned>(moment);
}

template <class Rule, class Of, class Moment>
std::int32_t run_rules(const std::vector<Rule>& rules, Of& of, Moment moment, Code field)
{
    std::int32_t warning = 0;
    for (const Rule& rule : rules) {
        const bool concerns
            = moment != Moment::changed || std::ranges::count(rule.fields, field, &FieldId::code);
        if (!(rule.moments & bit(moment)) || !concerns)
            continue;
        const std::int32_t answer = rule.action(of);
        if (answer == last_rule)
            break;
        if (answer && !warns(answer))
            return answer;
        if (!warning)
            warning = answer;
    }
    return warning;
}

}
