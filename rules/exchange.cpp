/*
 * Converts prices and amounts that are held as a pair of lire and euro. A currency's lire rate
 * multiplies and its euro rate divides, and each function reads a rate of 0 as 1 through or_one.
 * Results are rounded to the decimals that the settings or the figure ask for.
 */
#include "rules/exchange.h"

#include "rules/exact_price.h"

#include <algorithm>

namespace rules {

static Dec or_one(const Dec& rate)
{
    return rate.sign() == 0 ? Dec(1) : rate;
}

bool is_foreign(std::string_view currency)
{
    return !currency.empty() && !(currency == "EU" && get_valuta_di_conto() == Currency::euro);
}

LireEuro price_at_rates(const LireEuro& price, const LireEuro& rates)
{
    // One that needs more decimals than prices have keeps them.
    const auto decimals = [](const Dec& half, int usual) {
        // With 2 usual decimals a price of 2 stays at 2, but one of 4 gets 6, so that the exchange
        // doesn't cut it short.
        return half.decimals() > usual ? std::max(half.decimals(), most_price_decimals) : usual;
    };
    const int of_euro = decimals(price.euro, settings().euro_price_decimals);
    return {price.lire.times(or_one(rates.lire), decimals(price.lire, settings().lire_price_decimals)),
        price.euro.over(or_one(rates.euro).widened(of_euro + 2), of_euro)};
}

LireEuro exchanged(const LireEuro& amount, const LireEuro& from, const LireEuro& to, Figure figure)
{
    if (from == to)
        return amount;
    constexpr int decimals = 4;
    const Dec lire = amount.lire.times(or_one(from.lire), decimals, Rounding::cut);
    // The rates swap places here, as the euro rate is currency for one euro: 100 at 1.25 into a
    // currency at 0.80 is 100 x 0.80 / 1.25 = 64.
    const Dec euro = amount.euro.times(or_one(to.euro), decimals + 2);
    return rounded(LireEuro {lire.over(or_one(to.lire), decimals, Rounding::cut),
                       euro.over(or_one(from.euro), decimals + 2)},
        figure);
}

}

rules::LireEuro do_changeval(const rules::Exchange& exchange, const rules::LireEuro& amount)
{
    const rules::Settings& company = rules::settings();
    return rules::rounded({amount.lire.times(rules::or_one(exchange.rates.lire),
                               exchange.whole_lire ? 0 : company.lire_decimals),
        amount.euro.over(
            rules::or_one(exchange.rates.euro).widened(company.euro_decimals + 2), company.euro_decimals)});
}
