// Customers' letters name the currency: open items are kept in that of the ledger, whatever was invoiced.
#pragma once

#include "norvo/accounting/prints/item_dues.h"
#include "norvo/prints/report.h"

#include <optional>

namespace norvo {

std::string currency_of_amounts(const BasicReport& report);  // "euro"
std::string foreign_currency(std::string_view code);         // "CHF"; empty for the company's own

struct InvoicedAmount {
    rules::Dec total;
    std::string currency;
};

// What stands on an item's sales document, when that has another currency and is still in the archive.
std::optional<InvoicedAmount> invoiced_abroad(ItemHead item);

}
