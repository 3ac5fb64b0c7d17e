// Sale prices: from what an article costs, and varied by a percentage or an amount.
#pragma once

#include "kt4/base/error.h"
#include "rules/discount.h"
#include "rules/money.h"

namespace rules {

enum class Markup { on_cost, on_price };

// The price that the expression makes of a cost: 25 on 75 gives 93,75 on the cost and 100,00 on the price. A
// step other than 0 raises it to the next multiple. An expression that can't be read, or a margin of 100 % or
// more, is refused and leaves the price.
Result sale_price(const Dec& cost, Dec& price, std::string_view expression, Markup markup, const Dec& step,
    Currency currency);

enum class ToStep { up, down };
LireEuro varied(const LireEuro& price, const Dec& percentage, const LireEuro& step, ToStep direction,
    Figure figure = Figure::amount);
LireEuro varied(const LireEuro& price, const LireEuro& amount, const LireEuro& step, ToStep direction);

}

namespace sale_price_flag {
inline constexpr int markup_on_cost = 8;
inline constexpr int to_step = 16;
}
Result xx_calc_pr_vend(const rules::Dec& cost, StdVal price, std::string_view expression,
    const rules::Dec& step, rules::Currency currency, int flags);
// As the company makes its prices: on cost or price, to the step or not.
Result calc_pr_vend(const rules::Dec& cost, StdVal price, std::string_view expression, const rules::Dec& step,
    rules::Currency currency);

inline void LIEUVariap(LIEUVal price, const rules::Dec& percentage, const rules::LireEuro& step,
    rules::ToStep direction, rules::Figure figure = rules::Figure::amount)
{
    price = rules::varied(price, percentage, step, direction, figure);
}
inline void LIEUVariap(LIEUVal price, const rules::LireEuro& amount, const rules::LireEuro& step,
    rules::ToStep direction, rules::Figure /* amounts need none */ = rules::Figure::amount)
{
    price = rules::varied(price, amount, step, direction);
}
