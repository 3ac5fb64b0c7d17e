// A price made from another: marked up, changed into a price list's currency, brought to a step.
#pragma once

#include "rules/discount.h"
#include "rules/row_values.h"

#include <optional>

namespace rules {

struct ExchangeRate {
    Dec lire_for_one;
    Dec for_one_euro;
};

struct PriceVariation {
    Discount change = {};  // it is added
    std::optional<ExchangeRate> rate = {};
    LireEuro step = {};  // a half that is 0 isn't rounded
    Rounding rounding = Rounding::up;
    Units units = {};  // of the article: a bottle's price that was made from its crate's follows that one

    LireEuro calcola_prezzo(const LireEuro& origin) const;  // a half that is 0 stays so
};

}
