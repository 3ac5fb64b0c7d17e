// Documents in another currency than that of the books.
#pragma once

#include "rules/money.h"

namespace rules {

// Rates of exchange: lire for one of a currency, and the currency for one euro. 0 is 1.
struct ExchangeRates {
    LireEuro rates;
    bool whole_lire = false;
};

bool is_foreign(std::string_view currency);  // by its code; without one it is the company's own
// In the company's currency, with as many decimals as it takes to give the amount of so many.
LireEuro price_at_rates(const LireEuro& price, const LireEuro& rates, const Dec& quantity);
// From a currency with these rates into another; none are those of the company's own.
LireEuro exchanged(
    const LireEuro& amount, const LireEuro& from, const LireEuro& to, Figure figure = Figure::amount);

}

// From the document's currency into lire and into euro.
rules::LireEuro do_changeval(const rules::ExchangeRates& exchange, const rules::LireEuro& amount);
