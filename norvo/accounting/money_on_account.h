// Money that has no invoice yet: it came before that, or was more than an open item owed.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/error.h"
#include "records/DBPA.h"
#include "rules/decimal.h"

#include <string>
#include <vector>

namespace norvo {

struct MoneyOnAccount {
    std::int32_t entry = 0;  // that brought it
    DayNumber date = 0;
    rules::Dec amount;      // that is left
    std::string open_item;  // which has it too much
    bool is_rest = false;   // the other part is gone

    bool operator==(const MoneyOnAccount&) const = default;
};
// What this customer or supplier still has there, the oldest first.
std::vector<MoneyOnAccount> money_on_account(const std::string& party, std::int32_t but_of_entry = 0);

// Sets it off against the item, up to `most`, in an entry of its own: that which has brought the money stays
// as it is. Refused when a colleague has given it to another invoice meanwhile.
Result set_off(const MoneyOnAccount& money, RecordView<DBPA::Stored> item, const rules::Dec& most);

// What set-offs have taken off the item.
rules::Dec taken_from_account(RecordView<DBPA::Stored> item);

// After an invoice is saved, asks whose money it is, first about as much as the invoice owes or has
// `announced`. What is for something else isn't asked about again. Answers whether the invoice was given any.
bool ask_about_money_on_account(std::int32_t invoice, const rules::Dec& announced = {});

}
