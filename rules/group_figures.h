// What the rows of one group of a statistic add up to, and what is worked out from the sums.
#pragma once

#include "rules/stock.h"

#include <string>

namespace rules {

// Of one row too.
struct GroupFigures {
    Dec quantity = {};  // in pieces; where loads are set against unloads, what is left
    LireEuro value = {};
    LireEuro vat = {};  // of that value: nobody earns it
    LireEuro cost = {};

    Dec loaded = {};
    LireEuro loaded_value = {};
    LireEuro unloaded_value = {};

    // Of the quantities. Where rows have unlike ones the sum of these says nothing.
    std::string unit = {};
    bool mixes_units = false;

    GroupFigures& operator+=(const GroupFigures& more);
};

enum class MovementSigns {
    all_add,
    loads_reduce,  // a customer's return lowers what was sold
    with_stock,    // loads add, unloads take away, transfers don't count
};

// Both halves are percentages.
using Percentages = LireEuro;

// What a group's loads and unloads say together.
struct StockBalance {
    Dec unloaded;
    LireEuro average_cost;
    LireEuro remaining_value;  // at that cost
    LireEuro average_price;
    Percentages margin;  // on the cost; 999 where something was sold and nothing loaded
};

}

// Adds the row of a movement.
void upd_rstat(rules::GroupFigures& group, rules::MovementType type, const rules::Dec& quantity,
    const rules::LireEuro& unit_price, rules::MovementSigns signs);
rules::StockBalance close_rstat(const rules::GroupFigures& group);  // once all rows are in
rules::Percentages calc_incidenza(
    const rules::LireEuro& total, const rules::LireEuro& value);  // of the value in the total

// True when the first ranks above the second.
bool hit_cmp_val(const rules::GroupFigures& group, const rules::GroupFigures& other);
bool hit_cmp_qta(const rules::GroupFigures& group, const rules::GroupFigures& other);
