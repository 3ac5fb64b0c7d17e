#include "rules/depreciation.h"

using namespace rules;

Dec perc_rel(const Dec& share, const Dec& total, const Dec& amount, Currency currency)
{
    constexpr int quotient_decimals = 4;
    return amount.times(share, quotient_decimals)
        .over(total.widened(quotient_decimals + 1), quotient_decimals)
        .at(settings().decimals(currency, Figure::unit_price));
}

DepreciationShares splitammo(const DepreciationRates& rates, const LireEuro& amount)
{
    if (rates.total().compare(rates.ordinary) <= 0)
        return {amount, {}, {}};
    const auto share = [&](const Dec& rate) {
        return LireEuro(perc_rel(rate, rates.total(), amount.lire, Currency::lire),
            perc_rel(rate, rates.total(), amount.euro, Currency::euro));
    };
    const auto less
        = [](const LireEuro& a, const LireEuro& b) { return LireEuro(a.lire - b.lire, a.euro - b.euro); };
    const LireEuro ordinary = share(rates.ordinary);
    const LireEuro rest = less(amount, ordinary);
    if (rates.accelerated.sign() == 0)
        return {ordinary, rest, {}};
    const LireEuro anticipated = share(rates.anticipated);
    return {ordinary, anticipated, less(rest, anticipated)};
}

Dec Calce_pc(const Dec& a, const Dec& b)
{
    return a.times(b, 4).times(Dec(1, 2), 2);
}
