// An invoice, a credit note or a debit note goes into the ledger.
#pragma once

#include "norvo/sales/document.h"

namespace norvo {

// Refuses where the company posts its documents, since there is no journal to write to yet.
Result create_pn_from_df(const Document& document);
// What can be known to refuse it: fixed codes, date, reason, accounts.
Result check_posting(const Document& document);
std::optional<std::size_t> row_without_account(const Document& document);  // from 0

// In the currency of the books: the same due dates as the entry has.
struct Receivable {
    rules::LireEuro total;
    std::vector<rules::Instalment> due;
};
Result receivable_of(const Document& document, Receivable& receivable);

}
