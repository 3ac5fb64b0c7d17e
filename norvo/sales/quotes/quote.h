// A quote as a value: its roles, its number, its print. It moves neither goods nor accounts.
#pragma once

#include "database/filed.h"
#include "kt4/base/error.h"
#include "norvo/trade/trade.h"
#include "records/DBOF.h"
#include "records/DBRY.h"

namespace norvo {

using Quote = WholeCard<DBOF::Stored, DBRY::Stored>;

extern const TradeFields quote_fields;

std::int32_t NextOFRegNum();  // the internal number that a new one will probably get

// A type of quotes counts for itself, even where it says that it borrows: those are the invoices' numbers.
std::int32_t next_quote_number(std::string_view type);
// For a quote that has just been written, in the same transaction. It gets its type's next number, unless it
// has another than the one that was `proposed`; the type counts on from the higher.
Result number_quote(std::int32_t internal_number, std::int32_t proposed);

// Beside what every trade takes of its party: whom the quote is sent to.
void take_recipient(Trade& quote);

// The row's net prices, which know nothing of the discount of the whole quote.
void of_getLorScoNet(RecordRef<DBRY::Stored> row);

// What the customer has accepted stays as he read it.
bool is_agreed(RecordView<DBOF::Stored> head);

std::string name_of_quote(RecordView<DBOF::Stored> head);  // "Preventivo 3", "Preventivo 3 rev. 02"
bool print_quote(Quote quote);                             // true when all its pages went out

}
