// An invoice, a credit note or a debit note goes into the ledger.
#pragma once

#include "norvo/sales/document.h"

namespace norvo {

// The entry of the VAT register, whose posting opens the customer's item, its cost centres and, where the
// company collects such terms at once, the entry that closes it. Both are written or neither; none where
// documents aren't posted.
Result create_pn_from_df(const Document& document);
// Goods that left in the month before the invoice count in that month's VAT, while it isn't settled: its last
// day. Else 0, and the invoice's own date holds, as it does where one quarter settles both months.
DayNumber vat_date_of_notes(const Document& invoice);
// What can be known to refuse it: fixed codes, date, reason, accounts.
Result check_posting(const Document& document);
std::optional<std::size_t> row_without_account(const Document& document);  // from 0
// Though it pays its VAT to the state. A note without a reason is invoiced under that of the invoices' type.
bool asks_office_for_vat(DocumentHead head);
// The same of a customer abroad whose card doesn't say that he pays VAT here.
bool asks_abroad_for_vat(DocumentHead head);
// Of a customer abroad, whose goods bear none, or who lacks the number for which they don't; or 0.
std::int32_t warning_about_charged_vat(DocumentHead head, RecordView<DBCF::Stored> customer);

// In the currency of the books: the due dates of the entry, without what is paid at once.
struct Receivable {
    rules::LireEuro total;
    std::vector<rules::Instalment> due;
};
Result receivable_of(const Document& document, Receivable& receivable);

}
