// What the documents of an order have left of what was paid for it apart from them: its advance invoices, its
// down payment and its cash on delivery.
#pragma once

#include "norvo/sales/advance_invoices.h"
#include "records/DBOR.h"
#include "rules/evasion.h"

#include <optional>
#include <set>
#include <span>
#include <vector>

namespace norvo {

// At the order's own rate, whatever today's is: so its advances and deposits were worked out.
Money money_of(RecordView<DBOR::Stored> order);

// The figures that no stored document but this one has taken yet: they change when a colleague's takes some.
std::vector<rules::LireEuro> prepayments_left(std::int32_t order, std::int32_t document);
// Documents of its customer have deducted the invoice or refunded it, or an open order is to.
bool is_counted_on(DocumentHead invoice);
// Whether that document can still deduct one of the order's advances from goods with this VAT code.
bool has_advance_left(std::int32_t order, std::string_view vat_code, std::int32_t document);
// What credit notes have refunded of the order's advances isn't paid any more. True where there was some.
bool leave_out_refunded(RecordRef<DBOR::Stored> order);
// What the customer has paid for those that are evaded, or by the advances that the document names, and none
// of his goods take off any more: "Da scalare o rimborsare: acconto 3, 132,00". Empty where that is nothing.
std::string money_left(std::span<const std::int32_t> orders, DocumentHead document);
// What the orders of its rows have left of an advance for the document itself; none where they don't name it.
std::optional<Record<DBDF::Advance::Stored>> advance_left_for(
    const Document& document, RecordView<DBDF::Advance::Stored> advance);

// Those whose orders would have more left without the document.
std::set<std::string> customers_it_counts_for(const Document& document);
// Their open orders that were paid for beforehand, each with what it has left beside those before it.
std::vector<Record<DBOR::Stored>> open_orders_with_left(const std::set<std::string>& customers);
// Now that a document is deleted for good, they keep no more than `before`: nothing else tells what it has
// taken.
Result keep_left(std::span<const Record<DBOR::Stored>> before, const std::set<std::string>& customers,
    std::set<std::int32_t>& changed);
std::string payments_in_words(RecordView<DBOR::Stored> order);  // "Ordine 5 del 20/12/2026: caparra 36,40"

std::string in_words(DocumentHead document);  // "Fattura 12/A del 31/03/2026"

// What documents that don't follow the order any more have taken of its deposit, in its money.
struct DepositTaken {
    rules::LireEuro amount;
    std::vector<std::string> documents;  // in words
};
DepositTaken deposit_taken(RecordView<DBOR::Stored> order);
// What he has paid for orders that are still to invoice, less what their invoices have taken off. A draft and
// a delivery note have asked for nothing yet.
rules::Dec deposits_for_invoices_to_come(const std::string& customer);
// What his invoices have taken off, where nothing else of them is open: no payment names them yet. Beside the
// new item `but_of` it is also that of invoices of which nothing has been paid.
rules::Dec deposits_still_open(const std::string& customer, const std::string& but_of);
// Down payment and cash on delivery that are for all orders of a pro forma together: it keeps what no
// document of these has taken.
void leave_taken_payments(Document& document);

// ---- For an open document

// Of a document's row. Texts that have come with an order's goods may stay without them.
template <class Row> bool has_ordered_goods(const Row& row)
{
    return row[DBRI::order] != 0 && !rules::is_description(row[DBRI::article]);
}
std::set<std::int32_t> orders_of(const Document& document);  // by their internal numbers

bool has_advances(DocumentHead head);
bool has_prepayments(DocumentHead head);
bool is_same_advance(RecordView<DBDF::Advance::Stored> one, RecordView<DBDF::Advance::Stored> other);
void convert(RecordRef<DBDF::Advance::Stored> advance, const Money& from, const Money& to);

void drop_payments(RecordRef<DBDF::Stored> head, std::uint32_t dropped);  // those of `by_orders`
Document head_without_payments(const Document& document);

// What its orders have proposed to it, of `by_orders`; nothing where one is deleted: only the document itself
// still tells what was paid for that.
std::uint32_t proposed_to(const Document& document);

// Invoices of delivery notes that are made together: the archive has none of them yet.
struct MadeInvoices {
    std::vector<const Document*> invoices;
    std::set<std::int32_t> notes;  // which they have taken over
};

// The order with what is left of its payments, in the document's money. Several orders may name one advance:
// what the document's head has of it already is gone.
Record<DBOR::Stored> left_for(
    const Document& document, RecordView<DBOR::Stored> order, const MadeInvoices* made = nullptr);
// What was typed on a note may have been taken off elsewhere since.
void keep_within_paid(RecordRef<DBDF::Stored> invoice, const MadeInvoices& made);

}
