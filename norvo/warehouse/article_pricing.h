// The prices on the card of a normal article: whichever is typed, those after it follow.
#pragma once

#include "records/DBMG.h"
#include "rules/article_prices.h"

#include <string_view>

namespace norvo {

class CardLogic;
class Rules;

void pricing_rules(Rules& r);
// The card shows the next price as its price, once that has come; not to who may not change prices.
void show_price_of_today(CardLogic& card);

// Of a stored article: that price is made anew, and those after it. A mark-up that gives no price leaves all.
Result calc_all_prices_file(RecordRef<DBMG::Stored> article, rules::PricesFrom first);

// The catalogue price that is meant by one that was typed: some companies type them with VAT.
rules::LireEuro typed_catalogue_price(const rules::LireEuro& typed, std::string_view vat_code);

}
