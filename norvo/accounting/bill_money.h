// Money that a bank pays for bills. Its rows have no customer: where VAT waits for it, each names the invoice
// that its bill was drawn for.
#pragma once

#include "database/filed.h"
#include "records/DBFD.h"

#include <string>
#include <vector>

namespace norvo {

bool collects_bills(const std::string& debit_account, const std::string& credit_account);

// Sales whose VAT still waits.
std::vector<Filed<DBFD::Stored>> invoices_awaiting_money();
// The card of deferred VAT of the sale with this open item, or why it can't be told. A stored entry, unless
// its number is 0, goes on collecting for the one that it has.
Result invoice_of_bill(const std::string& reference, std::int32_t entry);

}
