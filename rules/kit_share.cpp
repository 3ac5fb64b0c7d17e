/*
 * Adds up the net values of a kit's components, and turns each one's percentage of that sum into
 * the same percentage of the kit price, divided by its quantity.
 */
#include "rules/kit_share.h"

namespace rules {

LireEuro kit_value(std::span<const RowPrice> components)
{
    LireEuro value;
    for (const RowPrice& component : components)
        value = sum(value, row_values(component).net);
    return value;
}

LireEuro price_in_kit(const RowPrice& component, const LireEuro& kit_value, const LireEuro& kit_price)
{
    constexpr int decimals = 4;
    const LireEuro value = row_values(component).net;
    // Lire and euro are shared separately. A net value of 30 in a kit worth 120 is 25 %, so 25 of
    // a kit price of 100.
    const auto share = [&](Dec LireEuro::*half) {
        const Dec percentage = (value.*half).times(100, decimals).over(kit_value.*half, decimals);
        return percentage.times(kit_price.*half, decimals).over(100, decimals);
    };
    return unit_price_of(rounded({share(&LireEuro::lire), share(&LireEuro::euro)}, Figure::unit_price),
        component.quantity.typed());
}

}
