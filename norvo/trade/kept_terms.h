// A sales document that is in the books keeps what settings and tables said when it was confirmed: its
// reprints, files and corrections go by that, whatever is changed later.
#pragma once

#include "norvo/trade/trade_totals.h"
#include "records/DBDF.h"

namespace norvo {

// The books have its customer and its amounts, once it is confirmed; those of a delivery note are in its
// invoice.
bool is_invoiced(RecordView<DBDF::Stored> document);

void keep_terms(TradeHead document);
// Whether gifts have amounts: a note keeps that too, though the rest of it can still be changed.
void keep_way_of_giving(TradeHead draft);
bool keeps_terms(TradeHead head);  // no order does
// What another type or payment has left there before it was corrected.
void forget_unkept_terms(TradeHead document);
// A document that was confirmed by an earlier version has none: they are those of today's tables, but for its
// expenses, whose VAT is worked out from its own.
void find_terms(Trade& document);
// Takes the place of what the conditions have by today's tables, where the document keeps any.
void take_kept_terms(TradeHead head, rules::DocumentConditions& conditions);
// A credit note gives back the VAT of that invoice, also that of its expenses, whatever the rates are by now.
void take_back(TradeHead note, TradeHead invoice);

// Its payment, with the kind that it was confirmed with.
std::optional<rules::Payment> payment_of(TradeHead head);
std::optional<rules::Payment> payment_of(RecordView<DBDF::Stored> document);

// What is made of a document or an order that bears the name and numbers of the party's card takes them from
// the card again.
void take_corrected_identity(TradeHead head);
// So does a stored draft before it is shown, printed or confirmed, unless somebody had typed another name.
void take_corrected_party(TradeHead draft);

}
