/*
 * Makes a small set of figures of each movement row, adds it to its group, and works out averages,
 * remaining value and margin from the sums. The signs chosen in upd_rstat decide what quantity and
 * value mean. Only with_stock fills the loaded and unloaded sums that close_rstat needs.
 */
#include "rules/group_figures.h"

using namespace rules;

static constexpr int margin_without_cost = 999;

GroupFigures& GroupFigures::operator+=(const GroupFigures& more)
{
    quantity = quantity + more.quantity;
    value = sum(value, more.value);
    vat = sum(vat, more.vat);
    cost = sum(cost, more.cost);
    loaded = loaded + more.loaded;
    loaded_value = sum(loaded_value, more.loaded_value);
    unloaded_value = sum(unloaded_value, more.unloaded_value);
    if (unit.empty())
        unit = more.unit;
    // An empty unit has just been taken over from `more`, so only two named units that differ set
    // the flag, and it stays set.
    mixes_units = mixes_units || more.mixes_units || (!more.unit.empty() && more.unit != unit);
    return *this;
}

void upd_rstat(GroupFigures& group, MovementType type, const Dec& quantity, const LireEuro& unit_price,
    MovementSigns signs)
{
    const LireEuro value = amount_of(quantity, unit_price);
    const int kind = tipo_mov_mag({type});
    if (signs != MovementSigns::with_stock) {
        // This leans on the order of MovementType: whatever stands up to other_load counts as a
        // load.
        const bool reduces = signs == MovementSigns::loads_reduce && type <= MovementType::other_load;
        group += {.quantity = reduces ? -quantity : quantity, .value = reduces ? -value : value};
    } else if (kind == DBMV::load)
        group += {.quantity = quantity, .value = value, .loaded = quantity, .loaded_value = value};
    else if (kind == DBMV::unload)
        group += {.quantity = -quantity, .value = -value, .unloaded_value = value};
}

StockBalance close_rstat(const GroupFigures& group)
{
    StockBalance balance;
    balance.average_cost = val_medio(group.loaded, group.loaded_value);
    balance.remaining_value = amount_of(group.quantity, balance.average_cost);
    // The quantity is what is left, so 10 loaded and 4 left make 6 unloaded. At 0 the average
    // price and the margin stay empty, as there is nothing to divide by.
    balance.unloaded = group.loaded - group.quantity;
    if (balance.unloaded.sign() == 0)
        return balance;
    const LireEuro cost = amount_of(balance.unloaded, balance.average_cost);
    // A cost of 60 and an unloaded value of 90 set a profit of 30 against 60, which is 50 percent.
    balance.margin = group.loaded.sign() == 0 ? Percentages(margin_without_cost, margin_without_cost)
                                              : calc_incidenza(cost, sum(group.unloaded_value, -cost));
    balance.average_price = val_medio(balance.unloaded, group.unloaded_value);
    return balance;
}

Percentages calc_incidenza(const LireEuro& total, const LireEuro& value)
{
    return {incidence(value.lire, total.lire), incidence(value.euro, total.euro)};
}

bool hit_cmp_val(const GroupFigures& group, const GroupFigures& other)
{
    return in_account_currency(group.value).compare(in_account_currency(other.value)) > 0;
}

bool hit_cmp_qta(const GroupFigures& group, const GroupFigures& other)
{
    return group.quantity.compare(other.quantity) > 0;
}
