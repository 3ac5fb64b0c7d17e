/*
 * Searches for the unit price with the fewest decimals that, times the quantity, gives the amount
 * back exactly.
 */
#include "rules/exact_price.h"

#include <algorithm>

namespace rules {

Dec price_that_gives(const Dec& amount, const Dec& quantity, int fewest, int most)
{
    const auto with = [&](int decimals) { return amount.over(quantity.widened(most + 2), decimals); };
    int decimals = fewest;
    // 1.00 for 8 needs three decimals: 0.12 or 0.13 misses it, 0.125 gives it. At `most` the
    // search ends, whether or not the amount comes out.
    while (decimals < most && with(decimals).times(quantity, amount.decimals()) != amount)
        ++decimals;
    return with(decimals);
}

LireEuro unit_price_that_gives(const LireEuro& amount, const Dec& quantity)
{
    LireEuro price = unit_price_of(amount, quantity);
    const Currency currency = get_valuta_di_conto();
    const auto half = currency == Currency::euro ? &LireEuro::euro : &LireEuro::lire;
    const int fewest = settings().decimals(currency, Figure::unit_price);
    price.*half = price_that_gives(amount.*half, quantity, fewest, std::max(fewest, most_price_decimals));
    return price;
}

}
