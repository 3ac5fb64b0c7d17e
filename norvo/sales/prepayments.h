// What is paid for an order apart from its documents counts once, however many documents evade it: its
// advance invoices, its down payment and its cash on delivery. Who is invoiced owes his goods less what he
// has paid, and what he has paid stands on his order now: what a draft or a delivery note shows is a proposal
// until the invoice asks for the money. A credit note for what comes back on an order has none of it,
// whichever way it was made: the goods have it all.
#pragma once

#include "norvo/sales/advance_invoices.h"
#include "records/DBOR.h"

#include <array>
#include <span>

namespace norvo {

// Adds what no document of the order has taken yet. Advances that find no free place in the head stay with
// the order: the answer is then false. The document's rows are those from before this order's came in.
bool take_prepayments(Document& document, RecordView<DBOR::Stored> order);
// Before that: what a document without goods still has of them is from rows that were deleted since.
void drop_prepayments(Document& document, RecordView<DBOR::Stored> order);

// What the orders of its goods have proposed to a document that has asked for nothing yet, worked out anew
// from the orders as they stand. False: nothing has changed; else it has to be totalled again. What was typed
// stays, and so does the cash that a confirmed delivery note has collected.
bool follow_corrected_orders(Document& document);
// The same for what was paid alone, when the document has become one of another kind.
bool follow_ordered_payments(Document& document);

// A delivery note without any: its invoice has those that it gets.
bool awaits_prices(const Document& document);

// A document takes no more of them than it asks for, so that the next one finds the rest; a delivery note
// without prices keeps them whole.
Result limit_prepayments(Document& document);

bool names_advance(std::int32_t order, RecordView<DBDF::Advance::Stored> advance);
// The entry of a down payment's money, or of other money on account, is older than the confirmed invoice, and
// so names no open item: how it is set off. Empty where there is none, or it is for an order that is still
// open.
std::string about_deposit(DocumentHead invoice);

// What a document takes of an advance.
enum class Borne {
    by_rows,           // what those with its VAT code are worth; without any it stays, and is asked about
    by_ordered_goods,  // the same, and nothing without any: the order's next document has the rest
    by_its_invoice     // all: a delivery note has no prices yet, or no order would have the rest
};
using AdvancesBorne = std::array<Borne, DBDF::advance.size()>;
AdvancesBorne advances_borne(const Document& document);
void limit_advances(
    RecordRef<DBDF::Stored> head, const rules::VatSummary& summary, const AdvancesBorne& borne);
// Of a totalled document: else it takes off no more advances than its rows are worth.
Result keep_advances_within_rows(Document& document);

// One more note's part of the advances that its invoice takes off; false, and nothing, where it has others.
bool join_advances(RecordRef<DBDF::Stored> invoice, DocumentHead note);

// The invoice charges that note, and takes off what the note has taken off. An advance without a free place
// is left for the customer's next document.
void take_over_payments(RecordRef<DBDF::Stored> invoice, DocumentHead note);

// For invoices of delivery notes that are made together. Each takes off what its orders have left by now, as
// far as it is worth it; the next one finds the rest. What was typed on a note goes on to its customer's next
// invoice, and stays where there is none.
struct DeferredInvoice;
Result share_prepayments(std::span<DeferredInvoice> invoices);

}
