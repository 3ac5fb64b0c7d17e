// The advance invoices that a sales document takes off.
#pragma once

#include "norvo/trade/trade_fields.h"
#include "records/DBDF.h"
#include "rules/vat_summary.h"

namespace norvo {

// A confirmed invoice of his; while there is no party yet, anybody's.
bool can_be_advance_of(std::string_view party, RecordView<DBDF::Stored> invoice);
// Gives it the number and the amounts of the invoice that it names, in the head's currency. A refusal where
// that can't be one.
std::int32_t propose_advance(TradeHead head, RecordRef<DBDF::Advance::Stored> advance);
// No more of them than the rows with their VAT code are worth. Without such rows they stay.
void limit_advances(RecordRef<DBDF::Stored> head, rules::VatSummary summary);
// Its lines as they add up to the document's taxable amount and VAT.
rules::VatSummary less_advances(TradeHead head, rules::VatSummary summary);

bool exceeds(const rules::LireEuro& one, const rules::LireEuro& other);
rules::LireEuro rest_of(const rules::LireEuro& whole, const rules::LireEuro& taken);  // never below zero

}
