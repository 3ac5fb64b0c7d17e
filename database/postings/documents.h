// What sales documents and bills post: the goods that leave, and what a customer owes before it is in the
// ledger.
#pragma once

#include "database/postings/books.h"
#include "records/DBDF.h"
#include "records/DBEF.h"
#include "records/DBRI.h"

namespace database {

using SalesDocument = WholeCard<DBDF::Stored, DBRI::Stored>;

// From its first save a document whose causal moves goods owns one movement of stock, which keeps its number
// through all changes. One whose goods are moved elsewhere neither makes nor removes any.
void post_document_goods(Books& books, const SalesDocument* before, SalesDocument* after);
// The numbers of the customer's notes that name his invoice in this field.
std::vector<std::int32_t> notes_naming(
    Books& books, RecordView<DBDF::Stored> invoice, const TypedField<DBDF::Stored, std::int32_t>& field);
// What customers have paid and still fetch is committed.
void post_goods_to_fetch(Books& books, const SalesDocument* before, SalesDocument* after);
// The last document of its type gives its number and date back when it is deleted, unless the ledger has it.
void post_document_number(Books& books, const SalesDocument* before, SalesDocument* after);
// With a document that the ledger doesn't have go the bills that nobody has put on a list yet.
void post_bills_of_document(Books& books, const SalesDocument* before, SalesDocument* after);
// Confirmed delivery notes count against the customer's credit until they are invoiced; their invoice then
// can't be deleted.
void post_document_credit(Books& books, const SalesDocument* before, SalesDocument* after);
// Its commissions bear its number, day and customer.
void post_commissions_of_document(Books& books, const SalesDocument* before, SalesDocument* after);
// Its Intrastat records follow it.
void post_declared_document(Books& books, const SalesDocument* before, SalesDocument* after);
// And so do bills, until they are paid.
void post_bill(Books& books, const Record<DBEF::Stored>* before, Record<DBEF::Stored>* after);

}
