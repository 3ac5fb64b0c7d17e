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
// What this customer or supplier still has there, the oldest first.
std::vector<MoneyOnAccount> money_on_account(const std::string& party, std::int32_t but_of_entry = 0);

// Its entry then pays this item, as far as that is open; the rest stays on account. Refused while anybody
// changes the entry.
Result enter_for_item(const MoneyOnAccount& money, const std::string& party, const std::string& reference);

// After an invoice is saved, asks whose money it is, but for what has paid fees without an invoice or stands
// in a printed journal. Answers whether the invoice was given any.
bool ask_about_money_on_account(std::int32_t invoice);

}
