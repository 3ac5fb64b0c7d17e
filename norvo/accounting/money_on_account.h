// Money that was paid, or received, before its invoice was there: its entry names no open item yet.
#pragma once

#include "kt4/base/date.h"
#include "norvo/accounting/journal_entry.h"

#include <string>
#include <string_view>
#include <vector>

namespace norvo {

struct MoneyOnAccount {
    std::int32_t entry = 0;
    DayNumber date = 0;
    rules::Dec amount;
};
// What may still be given to an open item of this customer or supplier, the oldest first. It isn't what has
// paid fees without an invoice, or stands in a printed journal.
std::vector<MoneyOnAccount> money_on_account(const std::string& party);

// The entry then pays this item, as far as that is open; the rest stays on account. Refused while anybody
// changes the entry.
Result enter_for_item(std::int32_t entry, const std::string& party, const std::string& reference);

// After an invoice is saved, asks whose money it is. Answers whether the invoice was given any.
bool ask_about_money_on_account(std::int32_t invoice);

}
