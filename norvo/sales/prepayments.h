// What is paid for an order apart from its documents counts once, however many documents evade it: its
// advance invoices, its down payment and its cash on delivery.
#pragma once

#include "norvo/sales/document.h"
#include "records/DBOR.h"

#include <set>

namespace norvo {

// Adds what no document of the order has taken yet. Advances that find no free place in the head stay with
// the order: the answer is then false. The document's rows are those from before this order's came in.
bool take_prepayments(Document& document, RecordView<DBOR::Stored> order);
// Before that: what a document without goods still has of them is from rows that were deleted since.
void drop_prepayments(Document& document, RecordView<DBOR::Stored> order);

// The figures that no stored document but this one has taken yet: they change when a colleague's takes some.
std::vector<rules::LireEuro> prepayments_left(std::int32_t order, std::int32_t document);

// A document that leaves goods of the order behind takes no more of them than it is worth. A delivery note
// keeps advances and down payment whole, since its invoice may be that of the later notes too. `stored` are
// the document's rows as the archive has them.
Result limit_prepayments(
    Document& document, RecordView<DBOR::Stored> order, std::span<const Record<DBRI::Stored>> stored = {});

// What an invoice of delivery notes couldn't take off, for the next one with goods of these orders.
struct AdvanceRest {
    std::set<std::int32_t> orders;
    std::string currency;
    Record<DBDF::Advance::Stored> advance;
};
// For each of the invoices that are made together, one after the other: none takes off more than it is worth.
// `seen` are the orders whose rests from earlier invoices are among `rests` already.
Result share_advances(Document& invoice, std::set<std::int32_t>& seen, std::vector<AdvanceRest>& rests);

}
