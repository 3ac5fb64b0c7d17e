/*
 * Makes an article's prices in a chain from catalogue to net, each step from those before it.
 * calc_all_prices starts the chain where something has changed, while follow_rule and is_with_vat
 * tell prices that were made from those that somebody typed. The work is done on a copy, so a
 * refused mark-up changes nothing.
 */
#include "rules/article_prices.h"

#include "kt4/base/text.h"
#include "rules/price_variation.h"
#include "rules/row_values.h"
#include "rules/sale_price.h"
#include "rules/vat.h"

#include <algorithm>

static constexpr int ratio_decimals = 4;

namespace rules {

template <class Half> static LireEuro by_halves(const LireEuro& price, const Half& half)
{
    return {half(price.lire, Currency::lire), half(price.euro, Currency::euro)};
}

LireEuro price_from_euro(const Dec& euro)
{
    // Brought to its decimals before the change, so that the lire belong to the euro price that is
    // kept.
    const Dec price = euro.at(settings().euro_price_decimals);
    return {to_lire(price, settings().lire_price_decimals), price};
}

LireEuro discounted_price(const LireEuro& price, std::string_view discount)
{
    Discount off;
    ignore(read_discount(discount, off), "what can't be read takes nothing off");
    off.value = -off.value;
    return PriceVariation {off}.calcola_prezzo(price);
}

LireEuro to_price_step(const LireEuro& price)
{
    return settings().sale_prices_to_step ? to_step(price, settings().price_step, Rounding::up) : price;
}

static Result make_sale_price(const ArticlePrices& prices, LireEuro& made)
{
    if (prices.purchase == LireEuro() || trim(prices.markup).empty()) {
        made = to_price_step(prices.catalogue);
        return 0;
    }
    const LireEuro& step = settings().price_step;
    // Each half is made from its own purchase price and step, not changed from the other. After a
    // refusal `made` may hold only one of them, so callers must not use it.
    const Result euro
        = calc_pr_vend(prices.purchase.euro, made.euro, prices.markup, step.euro, Currency::euro);
    return euro.ok() ? calc_pr_vend(prices.purchase.lire, made.lire, prices.markup, step.lire, Currency::lire)
                     : euro;
}

LireEuro sale_price_by_rule(const ArticlePrices& prices)
{
    LireEuro made;
    return make_sale_price(prices, made).ok() ? made : LireEuro();
}

// A price from before the company chose more decimals hasn't got them.
static bool is_same(const LireEuro& price, const LireEuro& made)
{
    const Dec kept = in_account_currency(price);
    return kept == in_account_currency(made).at(std::max(settings().account_decimals(), kept.decimals()));
}

// One that is typed as the rule would have it may differ in the other currency, and one from before the
// company rounded its prices by less than a step.
static Result follow_rule(ArticlePrices& prices)
{
    LireEuro made;
    if (const Result refused = make_sale_price(prices, made); !refused.ok())
        return refused;
    if (made == LireEuro())
        return 0;
    // With `by_rule` at 10 and a rule that now gives 12, a sale price of 10 or 0 becomes 12, and a
    // typed 11 stays.
    if (is_same(to_price_step(prices.sale), prices.by_rule) || prices.sale == LireEuro())
        prices.sale = made;
    // Set even where a typed price stays, since the next change is compared with it.
    prices.by_rule = made;
    return 0;
}

// 10,01 with VAT is 8,20 without, and that would be 10,00: who has typed it keeps it as long as that price
// stays.
static bool is_with_vat(const LireEuro& price, const ArticlePrices& prices)
{
    return is_same(prices.sale, price_without_vat(price, prices.vat_rate));
}

Result calc_all_prices(ArticlePrices& prices, PricesFrom first)
{
    ArticlePrices made = prices;
    // The comparisons need PricesFrom in the order of the chain: a start at purchase goes through
    // the later steps too, one at net makes only the last.
    if (first <= PricesFrom::purchase && made.catalogue != LireEuro())
        made.purchase = discounted_price(made.catalogue, made.supplier_discount);
    if (first <= PricesFrom::sale)
        if (const Result refused = follow_rule(made); !refused.ok())
            return refused;
    // A start at this price makes it anew in any case; an earlier start keeps it while it still
    // gives the sale price without VAT.
    if (first == PricesFrom::with_vat || (first < PricesFrom::with_vat && !is_with_vat(made.with_vat, made)))
        cl_calcPconiva(made.with_vat, made.sale, made.vat_rate, PriceVat::with_price);
    made.net = made.sale == LireEuro() ? LireEuro() : discounted_price(made.sale, made.discount);
    prices = made;
    return 0;
}

std::optional<LireEuro> price_by_size(const Size& size, const Size& leader, const LireEuro& leaders_price)
{
    if (leader.height.sign() == 0 || leader.width.sign() == 0)
        return {};
    const auto measure = [&](const Size& of) {
        const Dec surface = of.height.times(of.width, ratio_decimals);
        return leader.depth.sign() == 0 ? surface : surface.times(of.depth, ratio_decimals);
    };
    const Dec own = measure(size);
    if (own.sign() == 0 || leaders_price == LireEuro())  // not typed, or not yet
        return {};
    // A leader of 100 x 50 and a size of 200 x 50 give a ratio of 2, so a leader's price of 10
    // becomes 20.
    return amount_of(own.over(measure(leader), ratio_decimals), leaders_price);
}

}

rules::LireEuro calc_p_con_iva_noarr(const rules::LireEuro& price, const rules::Dec& rate)
{
    using namespace rules;
    const LireEuro vat = by_halves(price,
        [&](const Dec& half, Currency currency) { return vat_on(rate, half, currency, Figure::unit_price); });
    return sum(price, vat, Figure::unit_price);
}

rules::Dec calcola_indice_di_permanenza(const rules::Dec& turnover, int days)
{
    // A stock that turns over 4 times in 365 days gives 0.25 x 365, or 91.25 days.
    return rules::Dec(1).over(turnover, ratio_decimals).times(days, ratio_decimals);
}
