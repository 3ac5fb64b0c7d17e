/*
 * Follows an asset's value through its movements and divides a year's depreciation among its
 * rates. AssetValues::move() needs the movements in their order, since each is measured against
 * the totals that the earlier ones left. Where an amount is divided, the last share is what
 * remains after the others, so the sum stays exact.
 */
#include "rules/depreciation.h"

#include "common/assets.h"
#include "rules/bounds.h"

using namespace rules;

Dec perc_rel(const Dec& share, const Dec& total, const Dec& amount, Currency currency)
{
    constexpr int quotient_decimals = 4;
    // over() cuts the quotient at the most decimals it finds; the fifth one in the divisor lets
    // the fourth be rounded. A total of 0 gives 0.
    return amount.times(share, quotient_decimals)
        .over(total.widened(quotient_decimals + 1), quotient_decimals)
        .at(settings().decimals(currency, Figure::unit_price));
}

DepreciationShares splitammo(const DepreciationRates& rates, const LireEuro& amount)
{
    // Also the way out when no rates were typed: the whole amount is ordinary.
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
    // 20 % of 50 %: 20 times 50 is 1000, and a hundredth of that is 10.
    return a.times(b, 4).times(Dec(1, 2), 2);
}

DepreciationShares rules::booked_shares(const DepreciationRates& rates, const LireEuro& amount)
{
    const DepreciationShares exact = splitammo(rates, amount);
    const LireEuro ordinary = rounded(exact.ordinary);
    // Each share is taken from the amount after rounding. 100 at three equal rates, with two
    // decimals, gives 33,33, 33,33 and 33,34.
    const LireEuro rest = sum(amount, -ordinary);
    const LireEuro anticipated = rates.accelerated.sign() == 0 ? rest : rounded(exact.anticipated);
    return {ordinary, anticipated, sum(rest, -anticipated)};
}

// An amount that was booked without percentages is a part of the value, too.
static Dec rate_taken(const DepreciationRates& rates, const LireEuro& amount, const LireEuro& value)
{
    const Dec typed = rates.total();
    return typed.sign() != 0 ? typed
                             : exact_incidence(in_account_currency(amount), in_account_currency(value)).at(2);
}

Shortfall AssetValues::move(int kind, const DepreciationRates& rates, const LireEuro& amount)
{
    switch (kind) {
    case lcem::depreciation:
    case lcem::plain_depreciation:
        depreciated = sum(depreciated, amount);
        break;
    case lcem::revaluation:
    case lcem::increase:
    case lcem::purchase:
        updated = sum(updated, amount);
        break;
    case lcem::fund_used:
        used = sum(used, amount);
        // The fund used leaves the updated value as well. As residual() adds `used` again, what is
        // left to depreciate stays the same.
        [[fallthrough]];
    case lcem::write_down:
    case lcem::sale:
    case lcem::scrapping:
    case lcem::decrease:
        updated = sum(updated, -amount);
        break;
    default:
        break;
    }
    // The last year takes what the others have left, and no more than that can be lost.
    const Dec left = incidence(in_account_currency(residual()), in_account_currency(updated));
    // With a least rate of 10, a year at 6 lacks 4; if only 3 % of the value is left after this
    // movement, it lacks 3.
    const Dec missing = lesser(least_rate - rate_taken(rates, amount, updated), left);
    if (kind != lcem::depreciation || missing.sign() <= 0)
        return {};
    const Shortfall lost {missing, percent(missing, updated)};
    // This lowers the residual for the years to come, as if it had been depreciated.
    not_taken = sum(not_taken, lost.amount);
    return lost;
}

LireEuro AssetValues::residual() const
{
    return sum(sum(updated, used), -sum(depreciated, not_taken));
}

LireEuro rules::corrected_depreciation(const DepreciationRates& rates, const LireEuro& amount,
    const LireEuro& was_worth, const LireEuro& is_worth)
{
    const Dec part = rates.total();
    // 100 at 10 % of 1000 becomes 120 when the asset is worth 1200. 90 isn't what the rate gives,
    // so it was typed and stays.
    return part.sign() != 0 && amount == percent(part, was_worth) ? percent(part, is_worth) : amount;
}

std::int32_t rules::asset_number(int year, std::int32_t count)
{
    // The division by 1000 must come first: 2017 gives 2 * 100 - 100 = 100, and with 17 makes 117.
    // 1999 gives 99. The count has four digits; a fifth would run into the year.
    const int century = year < 2000 ? 0 : year / 1000 * 100 - 100;
    return (century + year % 100) * 10000 + count;
}
