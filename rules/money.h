// Lire and euro, percentages of amounts and ratios between them.
#pragma once

#include "rules/settings.h"

namespace rules {

// ---- Lire and euro. Convert once, never back: the way back doesn't give the same figure.

Dec to_euro(const Dec& lire, int decimals);
Dec to_lire(const Dec& euro, int decimals);
LireEuro in_both(const Dec& amount, Currency currency = get_valuta_di_conto());
bool first_year_in_euro();
// The half that the books are kept in.
Dec in_account_currency(const LireEuro& value);

// Each half with the decimals that the company gives such figures.
LireEuro rounded(const LireEuro& value, Figure figure = Figure::amount);
// A price as customers read it: with whole cents, or as it is where those would change it by more than 1 %.
LireEuro readable_price(const LireEuro& price);
LireEuro sum(const LireEuro& a, const LireEuro& b, Figure figure = Figure::amount);
LireEuro amount_of(const Dec& quantity, const LireEuro& unit_price);
LireEuro unit_price_of(const LireEuro& amount, const Dec& quantity);
// Half by half to a multiple of the step; a half whose step is 0 stays.
LireEuro to_step(const LireEuro& value, const LireEuro& step, Rounding rounding);

// ---- Percentages. They round three times: the product to the account currency's decimals, a hundredth of it
// to 4, the result to its own. Amounts come out the same everywhere only when all use these.

Dec percent(const Dec& percentage, const Dec& amount, Currency currency, Figure figure = Figure::amount);
LireEuro percent(const Dec& percentage, const LireEuro& amount, Figure figure = Figure::amount);
// Any fraction of a lira makes one more.
Dec percent_up(const Dec& percentage, const Dec& amount, Currency currency, Figure figure = Figure::amount);
// VAT on top of an amount; in lire any fraction makes one more.
Dec vat_on(const Dec& rate, const Dec& amount, Currency currency, Figure figure = Figure::amount);
LireEuro vat_on(const Dec& rate, const LireEuro& amount);

// ---- Ratios, as percentages; 0 when the base is.

Dec incidence(const Dec& part, const Dec& base);        // 2 decimals, cut
Dec exact_incidence(const Dec& part, const Dec& base);  // 4 decimals
Dec margin(const Dec& cost, const Dec& price);          // on the price; -99999 when that is 0
Dec markup(const Dec& cost, const Dec& price);          // on the cost; 99999 when that is 0

}
