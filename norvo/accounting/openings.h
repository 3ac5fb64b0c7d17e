// What the year before brings into this one: the balances of assets, liabilities and memorandum accounts,
// what is left on closing accounts, and its result in one sum. Until it is closed they are only counted; its
// closing makes an entry of them.
#pragma once

#include "norvo/accounting/journal_entry.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

// Sub-accounts with debit less credit. The result stands on the account that the fixed codes have for a
// profit or a loss.
using OpeningBalances = std::map<std::string, rules::Dec, std::less<>>;

// The accounts that go on with their balance of the previous year, read once. That of any other is part of
// the result.
class CarriedAccounts {
public:
    CarriedAccounts();
    bool holds(std::string_view account) const;

private:
    bool were_closed_by_hand = true;
};

// Empty when the previous year is closed, when the session works on it, and where the firm types its openings
// itself.
Result read_openings(OpeningBalances& balances);

// Whether the year before has any balance, carried by the program or not.
Result look_for_previous_balances(bool& found);

// The entries that open this year's accounts, not written yet: mostly one, none when there is nothing to
// carry. Refused where the fixed codes lack what they need. Stopped by `go_on` it answers code::cancelled.
Result make_opening_entries(
    DayNumber date, std::vector<JournalEntry>& entries, const std::function<bool()>& go_on);

}
