/*
 * Makes a sale price from a cost and a markup expression, and varies prices that exist.
 * calc_pr_vend() turns the company's settings into flags, xx_calc_pr_vend() turns flags into
 * arguments, and sale_price() does the sum: the expression gives an amount on the cost, which is
 * either added or taken as a margin, and only then is the price raised to the step.
 */
#include "rules/sale_price.h"

#include "common/stock.h"

namespace rules {

// A margin is a part of the price, not of the cost: price = cost / (1 - margin / cost).
static Result price_by_margin(const Dec& cost, const Dec& margin, Dec& price, Currency currency)
{
    const Dec one(1, 0);
    // With a cost of 75 and 25 %, the margin is 18,75 and its share 0,25, so 75 / 0,75 = 100,00.
    const Dec left = one - margin.over(cost, currency == Currency::euro ? 5 : 3);
    // Tested before the division: a margin as large as the cost leaves 0 to divide by.
    if (left.sign() <= 0)
        return refusal::margin_too_large;
    const int decimals = settings().account_decimals();
    price = cost.over(left.widened(decimals + 2), decimals);
    return 0;
}

Result sale_price(const Dec& cost, Dec& price, std::string_view expression, Markup markup, const Dec& step,
    Currency currency)
{
    Discount discount;
    const Result result = read_markup(expression, discount);
    if (!result.ok())
        return result;
    const Dec added = discount_on(cost, discount, 0, currency, Figure::unit_price).value;
    Dec made;
    if (markup == Markup::on_cost) {
        const Figure figure = currency == Currency::euro ? Figure::unit_price : Figure::amount;
        made = (cost + added).at(settings().decimals(currency, figure));
    } else if (const Result refused = price_by_margin(cost, added, made, currency); !refused.ok()) {
        return refused;
    }
    price = made.to_step(step, Rounding::up);
    return 0;
}

LireEuro varied(
    const LireEuro& price, const Dec& percentage, const LireEuro& step, ToStep direction, Figure figure)
{
    return varied(price, percent(percentage, price, figure), step, direction);
}

LireEuro varied(const LireEuro& price, const LireEuro& amount, const LireEuro& step, ToStep direction)
{
    // The amount's own sign raises or lowers the price; direction only chooses how the sum is
    // brought to the step.
    return to_step(sum(price, amount), step, direction == ToStep::up ? Rounding::up : Rounding::cut);
}

}

Result xx_calc_pr_vend(const rules::Dec& cost, StdVal price, std::string_view expression,
    const rules::Dec& step, rules::Currency currency, int flags)
{
    const auto markup
        = flags & sale_price_flag::markup_on_cost ? rules::Markup::on_cost : rules::Markup::on_price;
    rules::Dec result;
    // Without its flag the caller's step is dropped, whatever it holds.
    const Result refused = rules::sale_price(
        cost, result, expression, markup, flags & sale_price_flag::to_step ? step : rules::Dec(), currency);
    if (refused.ok())
        price = result;
    return refused;
}

Result calc_pr_vend(const rules::Dec& cost, StdVal price, std::string_view expression, const rules::Dec& step,
    rules::Currency currency)
{
    const rules::Settings& company = rules::settings();
    const int flags = (company.markup_on_cost ? sale_price_flag::markup_on_cost : 0)
        | (company.sale_prices_to_step ? sale_price_flag::to_step : 0);
    return xx_calc_pr_vend(cost, price, expression, step, currency, flags);
}
