// Where a company allocates what it pays and collects, the accounts on the other side of a general entry say
// to which centres it goes.
#pragma once

#include "norvo/accounting/centres/centre_movement.h"

namespace norvo {

// By the other account of the row or, where it has none, by those of all other rows. Each share names the
// account that it comes from. Shares stay where no counter-account proposes any.
Result propose_by_counter_accounts(const JournalEntry& entry, EntryPlace place, Allocation& shares);

// The sub-account that a code stands for: itself, or a customer's or supplier's own. Else none.
std::string account_behind(std::string_view code);

}
