/*
 * Calculates with amounts held in lire and euro side by side, with decimals that come from
 * settings() for each currency and kind of figure. Where both halves are given, each is worked out
 * for itself and neither is converted into the other; only in_both makes one from the other. The
 * percentages share one helper, so that they round in the same order, and so do margin and markup.
 */
#include "rules/money.h"

#include <algorithm>

namespace rules {

Dec to_euro(const Dec& lire, int decimals)
{
    return lire.over(settings().lire_per_euro, decimals);
}

Dec to_lire(const Dec& euro, int decimals)
{
    return euro.times(settings().lire_per_euro, decimals);
}

// The given amount stays as it is in its own half; only the other half is converted and rounded.
LireEuro in_both(const Dec& amount, Currency currency)
{
    if (currency == Currency::euro)
        return {to_lire(amount, settings().lire_decimals), amount};
    return {amount, to_euro(amount, settings().euro_decimals)};
}

bool first_year_in_euro()
{
    return settings().this_year.currency == Currency::euro
        && settings().previous_year.currency == Currency::lire;
}

Dec in_account_currency(const LireEuro& value)
{
    return get_valuta_di_conto() == Currency::euro ? value.euro : value.lire;
}

LireEuro rounded(const LireEuro& value, Figure figure)
{
    return {value.lire.at(settings().decimals(Currency::lire, figure)),
        value.euro.at(settings().decimals(Currency::euro, figure))};
}

LireEuro readable_price(const LireEuro& price)
{
    const LireEuro whole = rounded(price);
    // Each half decides for itself. With 2 decimals, 1.234 becomes 1.23, as 100 times the change
    // is 0.4; 0.123 stays, as 0.3 is more than the price itself.
    const auto nearer = [](const Dec& exact, const Dec& round) {
        const Dec change = (exact - round).absolute();
        return change.times(100, change.decimals()).compare(exact.absolute()) > 0 ? exact : round;
    };
    return {nearer(price.lire, whole.lire), nearer(price.euro, whole.euro)};
}

LireEuro to_step(const LireEuro& value, const LireEuro& step, Rounding rounding)
{
    return {value.lire.to_step(step.lire, rounding), value.euro.to_step(step.euro, rounding)};
}

// The result is rounded at every call, so a running total rounds at each step and not just at the
// end.
LireEuro sum(const LireEuro& a, const LireEuro& b, Figure figure)
{
    return rounded({a.lire + b.lire, a.euro + b.euro}, figure);
}

LireEuro amount_of(const Dec& quantity, const LireEuro& unit_price)
{
    return {unit_price.lire.times(quantity, settings().lire_decimals),
        unit_price.euro.times(quantity, settings().euro_decimals)};
}

LireEuro unit_price_of(const LireEuro& amount, const Dec& quantity)
{
    const auto half = [&](const Dec& value, int decimals) {
        return value.over(quantity.widened(std::max(decimals, settings().quantity_decimals) + 2), decimals);
    };
    return {
        half(amount.lire, settings().lire_price_decimals), half(amount.euro, settings().euro_price_decimals)};
}

// The product has the account currency's decimals even when the amount is in the other one. With 2
// of them, 4 % of 12.34 is 49.36, then 0.4936, which the caller still has to round.
static Dec hundredth_of_product(const Dec& percentage, const Dec& amount)
{
    return amount.times(percentage, settings().account_decimals()).over(100, 4);
}

Dec percent(const Dec& percentage, const Dec& amount, Currency currency, Figure figure)
{
    return hundredth_of_product(percentage, amount).at(settings().decimals(currency, figure));
}

LireEuro percent(const Dec& percentage, const LireEuro& amount, Figure figure)
{
    return {percent(percentage, amount.lire, Currency::lire, figure),
        percent(percentage, amount.euro, Currency::euro, figure)};
}

// Whole lire, or their decimals once the company keeps its books in euro.
Dec percent_up(const Dec& percentage, const Dec& amount, Currency currency, Figure figure)
{
    // The step is the smallest fraction that lire figures show, or 1. The hundredth has only 4
    // decimals, so a finer step isn't used. With books in lire, 20 % of 1001 is 200.2 and becomes
    // 201.
    const int decimals = settings().decimals(Currency::lire, figure);
    const bool in_fractions = settings().this_year.currency == Currency::euro && decimals <= 4;
    const Dec step(1, in_fractions ? decimals : 0);
    return hundredth_of_product(percentage, amount)
        .to_step(step, Rounding::up)
        .at(settings().decimals(currency, figure));
}

Dec vat_on(const Dec& rate, const Dec& amount, Currency currency, Figure figure)
{
    return currency == Currency::euro ? percent(rate, amount, currency, figure)
                                      : percent_up(rate, amount, currency, figure);
}

LireEuro vat_on(const Dec& rate, const LireEuro& amount)
{
    return {vat_on(rate, amount.lire, Currency::lire), vat_on(rate, amount.euro, Currency::euro)};
}

// 2 of 3 is 66.66 here, not 66.67, as both steps cut.
Dec incidence(const Dec& part, const Dec& base)
{
    return part.times(100, 2, Rounding::cut).over(base, 2, Rounding::cut);
}

Dec exact_incidence(const Dec& part, const Dec& base)
{
    return part.times(100, 4).over(base, 4);
}

// 100 times the first for one of the second, whatever their signs.
static Dec ratio(const Dec& first, const Dec& second)
{
    return first.absolute().times(100, 4).over(second.absolute(), 4);
}

// That is 99999.00, for a ratio whose base is 0 while the other figure isn't.
static const Dec beyond_measure(9'999'900, 2);

// A cost of 80 and a price of 100 give 20; a cost of 120 gives -20. For the first pair markup
// gives 25, as 100 is 125 % of 80.
Dec margin(const Dec& cost, const Dec& price)
{
    if (price.sign() == 0)
        return cost.sign() == 0 ? Dec() : -beyond_measure;
    return (Dec(100) - ratio(cost, price)).at(2);
}

Dec markup(const Dec& cost, const Dec& price)
{
    if (cost.sign() == 0)
        return price.sign() == 0 ? Dec() : beyond_measure;
    return (ratio(price, cost) - Dec(100)).at(2);
}

}
