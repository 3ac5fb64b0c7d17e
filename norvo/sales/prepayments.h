// What is paid for an order apart from its documents counts once, however many documents evade it: its
// advance invoices, its down payment and its cash on delivery.
#pragma once

#include "norvo/sales/advance_invoices.h"
#include "records/DBOR.h"
#include "rules/evasion.h"

#include <array>
#include <optional>
#include <span>

namespace norvo {

Money money_of(RecordView<DBOR::Stored> order);

// Of a document's row. Texts that have come with an order's goods may stay without them.
template <class Row> bool has_ordered_goods(const Row& row)
{
    return row[DBRI::order] != 0 && !rules::is_description(row[DBRI::article]);
}

// Adds what no document of the order has taken yet. Advances that find no free place in the head stay with
// the order: the answer is then false. The document's rows are those from before this order's came in.
bool take_prepayments(Document& document, RecordView<DBOR::Stored> order);
// Before that: what a document without goods still has of them is from rows that were deleted since.
void drop_prepayments(Document& document, RecordView<DBOR::Stored> order);

// The figures that no stored document but this one has taken yet: they change when a colleague's takes some.
std::vector<rules::LireEuro> prepayments_left(std::int32_t order, std::int32_t document);

// A document takes no more of them than it asks for, so that the next one finds the rest; a delivery note
// without prices keeps them whole.
Result limit_prepayments(Document& document);

bool names_advance(std::int32_t order, RecordView<DBDF::Advance::Stored> advance);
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

// For invoices of delivery notes that are made together: none takes off more than it is worth, and what it
// leaves goes to the next one of the same orders, also to one of a later day.
Result share_prepayments(std::span<Document* const> invoices);

// What the orders of its rows have left of an advance for the document itself; none where they don't name it.
std::optional<Record<DBDF::Advance::Stored>> advance_left_for(
    const Document& document, RecordView<DBDF::Advance::Stored> advance);

}
