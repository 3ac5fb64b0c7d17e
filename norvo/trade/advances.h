// The advance invoices that a sales document takes off.
#pragma once

#include "norvo/trade/trade.h"
#include "records/DBDF.h"
#include "rules/vat_summary.h"

#include <vector>

namespace norvo {

// None in heads that have no place for them.
std::vector<RecordRef<DBDF::Advance::Stored>> advances_of(TradeHead head);

// No more of them than the rows with their VAT code are worth. Without such rows they stay.
void limit_advances(TradeHead head, rules::VatSummary summary);
// A credit note takes back an advance only as far as the goods that the customer keeps don't cover it.
void cover_advances(TradeHead head, const rules::VatSummary& invoiced, const rules::VatSummary& returned);

bool exceeds(const rules::LireEuro& one, const rules::LireEuro& other);
rules::LireEuro rest_of(const rules::LireEuro& whole, const rules::LireEuro& taken);  // never below zero

}
