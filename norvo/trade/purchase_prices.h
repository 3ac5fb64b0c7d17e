// What the company pays for an article. The supplier's framework agreement comes first, then his discount
// class, his offer of these days, the head's price list, and at last the article's own prices: in his
// currency as he was last ordered at them, whatever its rate is by now.
#pragma once

#include "norvo/trade/trade.h"
#include "rules/row_values.h"

namespace norvo {

// Price, discount and agreement of a new row. False when the head's agreement doesn't have the article: the
// row then names none.
bool price_for_purchase(Trade& trade, TradeRow row);
// The same by the price list and the article's own prices alone; always true.
bool standing_purchase_price(Trade& trade, TradeRow row);

// The article's own for this supplier: the catalogue's price with his discount, or his net price, as the
// company wants.
rules::UnitTerms proposed_purchase(const Article& article, std::string_view supplier);
// What an agreement says, as the order's row has it: where his articles' own terms have his usual discount,
// so have those that were agreed, and the order takes it off once.
rules::UnitTerms agreed_purchase(Trade& trade, const Article& article, const rules::UnitTerms& agreed);
// What a piece that he brings on that day costs, in the company's currency: his price on the article's card,
// unless his class, his list or an offer says something else.
rules::LireEuro cost_of_purchase(const Article& article, std::string_view supplier, DayNumber day);

}
