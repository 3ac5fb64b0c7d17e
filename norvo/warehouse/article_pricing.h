// The prices on the card of a normal article: whichever is typed, those after it follow.
#pragma once

#include "rules/decimal.h"

#include <string_view>

namespace norvo {

class Rules;

void pricing_rules(Rules& r);

// The catalogue price that is meant by one that was typed: some companies type them with VAT.
rules::LireEuro typed_catalogue_price(const rules::LireEuro& typed, std::string_view vat_code);

}
