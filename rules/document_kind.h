// The kinds of documents, and what hangs on each: its number, its print, its postings.
#pragma once

#include "kt4/base/code.h"
#include "records/DBDF.h"
#include "records/TBTD.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace rules {

// As the list of the document types counts them.
enum class DocumentKind {
    none = 0,
    delivery_note,
    invoice,
    credit_note,
    pro_forma,
    fiscal_receipt,
    debit_note,
    invoice_with_receipt,
    quote,
    customer_order,
    purchase_order
};

inline DocumentKind kind_of(RecordView<DBDF::Stored> document)
{
    return static_cast<DocumentKind>(document[DBDF::kind]);
}
inline DocumentKind kind_of(RecordView<TBTD::Stored> type)
{
    return static_cast<DocumentKind>(type[TBTD::TDTI]);
}

bool is_posted_to_the_ledger(DocumentKind kind);
bool is_sales_invoice(DocumentKind kind);  // with its receipt, too
bool makes_bills(DocumentKind kind);
// The layout that prints a type which names none.
Code usual_layout(DocumentKind kind);

}

// "125/AB", or "125" without a suffix.
std::string fill_numdoc_from_fields(std::int32_t number, std::string_view suffix);
// The type whose numbers those types take that count none of their own.
std::string_view get_indirect_tdcd(rules::DocumentKind kind);
