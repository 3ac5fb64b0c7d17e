// What a customer pays for an article. His framework agreement comes first, then his discount class, the
// article's offer of that day where it costs him less, the head's price list, and at last the article's own
// price.
#pragma once

#include "norvo/trade/trade.h"
#include "rules/row_values.h"

namespace norvo {

// Price, discount, cost and agreement of a new row. False when the head's agreement doesn't have the article:
// the row then names none.
bool price_for_sale(Trade& trade, TradeRow row, const Article& article);
// What a customer has brought goes back to him without a price: the work on it has its own. What goes back to
// its supplier has the price that he gets for it.
bool gives_back_goods_of_others(std::string_view causal);

// The article's price in a list, or else the one given; in the row's unit and the head's currency. List 0 is
// none.
rules::LireEuro get_prezzo_dal_listino(
    Trade& trade, TradeRow row, std::int32_t list, const Article& article, const rules::LireEuro& otherwise);

// The number of the party's own class, or of his group's; 0 when he has none.
std::int32_t lookforclasco(Trade& trade);
// What the party's class says of the row's article: a net price or a discount. Where it says nothing of it
// the discount is the other one: none for a customer, a supplier's own.
void take_class_terms(Trade& trade, TradeRow row, const std::string& otherwise = {});
// Price, discount and cost from the row's agreement, the supplier's for a purchase; false when that doesn't
// have the article. Without a price it leaves the row's.
bool take_agreement(Trade& trade, TradeRow row);
// The same from the head's. A row whose article that doesn't have names none.
bool take_agreement_of_head(Trade& trade, TradeRow row);

// From its day on, the next one.
rules::LireEuro sale_price(RecordView<DBMG::Stored> article, DayNumber day);
// What it costs on that day at a list, in the company's currency: the article's own price where the list has
// none, or one that nobody can convert. List 0 is none.
rules::LireEuro price_in_force(RecordView<DBMG::Stored> article, std::int32_t list, DayNumber day);
// The article as it is sold on that day: the next price, once it has come, is its price, also with VAT.
void take_next_price(RecordRef<DBMG::Stored> article, DayNumber day);

// Terms of the article's first unit, for the row's own.
rules::UnitTerms terms_of_pieces(Trade& trade, TradeRow row, const rules::UnitTerms& terms);
// What cards keep for a piece in the company's currency, for the row's unit in the head's currency.
rules::UnitTerms terms_of_cards(Trade& trade, TradeRow row, const rules::UnitTerms& terms);

// A customer's or the supplier's. Without a last day it holds until somebody ends it, and without any it
// hasn't begun.
bool is_offer_of(DayNumber day, const rules::LireEuro& price, DayNumber first, DayNumber last);
// The row costs what the article's offer said, and that has ended before the head's day.
bool is_of_ended_offer(Trade& trade, TradeRow row);

// What a row says that an article costs: its supplier's price, the current one's unless another is named;
// without one, what it has cost on average.
rules::LireEuro fill_std_ropm(const Article& article, std::string_view supplier = {});

// Only one that takes off an amount becomes another.
std::string discount_at_rates(
    const std::string& expression, const rules::LireEuro& from, const rules::LireEuro& to);

}
