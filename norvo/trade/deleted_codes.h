// A colleague may delete a party, an article or a table's entry under a card that nobody has saved yet.
#pragma once

#include "norvo/cards/card.h"
#include "norvo/trade/trade_fields.h"

#include <optional>

namespace norvo {

// Looks at what is new on the card, and refuses the first code that has gone. Without `article` rows may name
// what isn't on file.
std::int32_t refuse_deleted_codes(CardLogic& card, FieldId party, std::optional<FieldId> article);
// Without its VAT code a row bears no VAT, without its terms a document is never due, without its causal no
// goods leave the stock.
std::int32_t refuse_deleted_terms(CardLogic& card, const TradeFields& fields);

}
