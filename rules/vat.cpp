/*
 * Takes VAT out of an amount, puts it on a price, and sorts the kinds of registration.
 */
#include "rules/vat.h"

#include <algorithm>

namespace rules {

Dec vat_within(const Dec& rate, const Dec& amount, Currency currency, Figure figure)
{
    const int decimals = settings().decimals(currency, figure);
    // An amount of 122 at 22% gives 2684 over 122, so 22. In lire, 1000 at 20% gives 166,67 and
    // becomes 167.
    const Dec product = amount.times(rate, settings().decimals(currency, Figure::unit_price));
    const Dec divisor = (Dec(100) + rate).widened(std::max(4, decimals + 2));
    return product.over(divisor, decimals, currency == Currency::euro ? Rounding::half_up : Rounding::up);
}

LireEuro vat_of_price(const LireEuro& price, const Dec& rate, PriceVat result, const LireEuro& step)
{
    const LireEuro vat {vat_on(rate, price.lire, Currency::lire, Figure::unit_price),
        vat_on(rate, price.euro, Currency::euro, Figure::unit_price)};
    const LireEuro all = result == PriceVat::with_price ? sum(price, vat, Figure::unit_price) : vat;
    // The step comes after the sum, so that the price with VAT is its multiple: 12,20 with a step
    // of 0,50 becomes 12,50.
    return to_step(all, step, Rounding::up);
}

}

int iva_attiva(int kind)
{
    if (kind == 2 || kind == 3)
        return 0;
    return kind >= 4 && kind <= 6 ? 256 : -1;
}

int iva_is_costo(int kind)
{
    if (kind == 2 || kind == 5)
        return 1;
    return kind == 3 || kind == 4 || kind == 6 ? 0 : -1;
}
