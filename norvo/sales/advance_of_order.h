// Who invoices an advance for an order knows which one, and others will deliver it. Named there, the advance
// comes off whatever document takes the order's goods.
#pragma once

#include "norvo/sales/document.h"
#include "records/DBOR.h"

#include <optional>

namespace norvo {

bool speaks_of_advance(RecordView<DBRI::Stored> row);
bool is_advance(const Document& invoice);  // it speaks of one, and has no goods
// Asked about an invoice that speaks of an advance and has no goods, while its customer has open orders.
// Where it speaks of an instalment or of a part of the work, haste says no.
std::optional<Record<DBOR::Stored>> ask_for_order_of_advance(const Document& invoice);
// Once the invoice is confirmed. Refused when the order has got two others meanwhile.
Result name_advance_on_order(DocumentHead invoice, std::int32_t order);
// For a batch, once it has confirmed the invoice: its customer's only open order gets it. Answers that one's
// number, or an empty text where somebody has to say which order it is for; nothing where it is for none.
std::optional<std::string> name_advance_unasked(const Document& invoice);
// The other way round: the deposit was invoiced at the counter, and its order is confirmed after it. Asked
// about each such invoice of the last month that no document and no order of the customer takes off.
void ask_for_advances_of_order(std::int32_t order);
// Advances of the customer's last half year that no open order names, and of which these goods can still take
// something off: a small job has none, and the invoice of an evaded one may have been credited. Not those
// that a row has taken off in words, here or later, nor those that somebody has left for other goods: until
// something of them has gone, only a sale that is worth more than those, or as much as the advance, may be
// what it was paid for.
std::vector<Record<DBDF::Stored>> free_advances_for(const Document& document, const rules::VatSummary& goods);

}
