#include "rules/price_variation.h"

#include "rules/money.h"

namespace rules {

LireEuro PriceVariation::calcola_prezzo(const LireEuro& origin) const
{
    const auto change_of = [this](const Dec& half, Currency currency) {
        return half.sign() == 0 ? Dec() : discount_on(half, change, 0, currency, Figure::unit_price).value;
    };
    LireEuro price = sum(origin,
        {change_of(origin.lire, Currency::lire), change_of(origin.euro, Currency::euro)}, Figure::unit_price);
    if (rate) {
        const int decimals = settings().euro_price_decimals;
        price
            = {price.lire.over(rate->lire_for_one, decimals), price.euro.times(rate->for_one_euro, decimals)};
    }
    return to_step(price, step, rounding);
}

}
