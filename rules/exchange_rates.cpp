/*
 * Converts document amounts by a pair of rates, one for lire and one for euro. A unit price goes
 * the long way: its amount for the quantity is converted by do_changeval, and
 * unit_price_that_gives then looks for the price that leads to that converted amount. Rates of 0
 * count as 1 throughout.
 */
#include "rules/exchange_rates.h"

#include "rules/exact_price.h"

namespace rules {

static Dec or_one(const Dec& rate)
{
    return rate.sign() == 0 ? Dec(1) : rate;
}

bool is_foreign(std::string_view currency)
{
    // The code EU is foreign as long as the books are not kept in euro.
    return !currency.empty() && !(currency == "EU" && get_valuta_di_conto() == Currency::euro);
}

LireEuro price_at_rates(const LireEuro& price, const LireEuro& rates, const Dec& quantity)
{
    if (rates == LireEuro())
        return price;
    // A row without a quantity is priced as if it had one piece, which keeps 0 out of the
    // division.
    const Dec sold = quantity.sign() == 0 ? Dec(1) : quantity;
    return unit_price_that_gives(do_changeval({.rates = rates}, amount_of(sold, price)), sold);
}

LireEuro exchanged(const LireEuro& amount, const LireEuro& from, const LireEuro& to, Figure figure)
{
    if (from == to)
        return amount;
    constexpr int decimals = 4;
    const Dec lire = amount.lire.times(or_one(from.lire), decimals, Rounding::cut);
    const Dec euro = amount.euro.times(or_one(to.euro), decimals + 2);
    return rounded(LireEuro {lire.over(or_one(to.lire), decimals, Rounding::cut),
                       euro.over(or_one(from.euro), decimals + 2)},
        figure);
}

}

rules::LireEuro do_changeval(const rules::ExchangeRates& exchange, const rules::LireEuro& amount)
{
    const rules::Settings& company = rules::settings();
    return rules::rounded({amount.lire.times(rules::or_one(exchange.rates.lire),
                               exchange.whole_lire ? 0 : company.lire_decimals),
        amount.euro.over(
            rules::or_one(exchange.rates.euro).widened(company.euro_decimals + 2), company.euro_decimals)});
}
