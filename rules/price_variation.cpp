/*
 * Applies a list's rule to one price in a fixed order: the change first, then the exchange rate,
 * then the step, so that the step is one in the list's currency. A price with more decimals than
 * usual is tried as a crate's price first, and the result is brought back to the bottle.
 */
#include "rules/price_variation.h"

#include "rules/exact_price.h"

namespace rules {

// What is made of a bottle's price that has the decimals its crate needs has them, too.
static Dec changed(const Dec& price, const Discount& change, Currency currency)
{
    const int decimals = settings().decimals(currency, Figure::unit_price);
    // Nothing stays nothing, even where the change is an amount.
    if (price.sign() == 0)
        return {};
    if (price == price.at(decimals))
        return (price + discount_on(price, change, 0, currency, Figure::unit_price).value).at(decimals);
    return price
        + (change.kind == DiscountKind::amount
                ? change.value
                : price.times(change.value.over(100, most_price_decimals), most_price_decimals));
}

static bool has_usual_decimals(const LireEuro& price)
{
    const Dec own = in_account_currency(price);
    return own == own.at(settings().decimals(get_valuta_di_conto(), Figure::unit_price));
}

LireEuro PriceVariation::calcola_prezzo(const LireEuro& origin) const
{
    if (!has_usual_decimals(origin)) {
        // With a crate of 6 at 10.00 and 0.30 more on each bottle, the crate gets 1.80 and comes
        // to 11.80 before it is divided again. Rate and step act on the crate as well.
        const LireEuro crate = terms_in_unit({origin}, units.first, units.second, units).price;
        if (has_usual_decimals(crate)) {
            PriceVariation of_crate = *this;
            of_crate.units = {};
            if (change.kind == DiscountKind::amount)  // on each bottle
                of_crate.change.value = change.value.times(units.factor, change.value.decimals());
            return terms_in_unit({of_crate.calcola_prezzo(crate)}, units.second, units.first, units).price;
        }
    }
    LireEuro price
        = {changed(origin.lire, change, Currency::lire), changed(origin.euro, change, Currency::euro)};
    if (rate) {
        const int decimals = settings().euro_price_decimals;
        // The two rates run in opposite directions: 20000 lire at 2000 for one are 10, and 10 euro
        // at 1.10 for one euro are 11.
        price
            = {price.lire.over(rate->lire_for_one, decimals), price.euro.times(rate->for_one_euro, decimals)};
    }
    const LireEuro stepped = to_step(price, step, rounding);
    return in_account_currency(stepped).sign() == 0 ? price : stepped;  // less than a step isn't given away
}

}
