// VAT: what an amount contains of it, prices with it, and what the kinds of VAT registration mean.
#pragma once

#include "rules/money.h"

namespace rules {

// The VAT in an amount that includes it; the rest is taxable. In lire any fraction makes one more.
Dec vat_within(const Dec& rate, const Dec& amount, Currency currency, Figure figure = Figure::amount);

enum class PriceVat { alone, with_price };
// Of a unit price; each half is raised to the next multiple of the step, unless that is 0.
LireEuro vat_of_price(const LireEuro& price, const Dec& rate, PriceVat result, const LireEuro& step = {});

}

inline void Scorpora(const rules::Dec& rate, const rules::Dec& amount, StdVal vat, rules::Currency currency,
    rules::Figure figure = rules::Figure::amount)
{
    vat = rules::vat_within(rate, amount, currency, figure);
}
// The step counts only when it is asked for.
inline void xx_calcPconiva(LIEUVal out, const rules::LireEuro& price, const rules::Dec& rate,
    rules::PriceVat result, const rules::LireEuro& step = {})
{
    out = rules::vat_of_price(price, rate, result, step);
}
// With the company's step, where it brings prices with VAT to one.
inline void cl_calcPconiva(
    LIEUVal out, const rules::LireEuro& price, const rules::Dec& rate, rules::PriceVat result)
{
    const rules::Settings& company = rules::settings();
    xx_calcPconiva(
        out, price, rate, result, company.prices_with_vat_to_step ? company.price_step : rules::LireEuro());
}

int iva_attiva(int kind);    // 0 purchases, 256 sales, else -1
int iva_is_costo(int kind);  // 1 yes, 0 no, -1 for a kind that doesn't exist
