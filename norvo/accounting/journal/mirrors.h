// Purchases whose VAT the buyer owes go into a sales register too, under a fixed reason and customer: those
// within the European Union, those under reverse charge, and self-invoices.
#pragma once

#include "norvo/accounting/journal_entry.h"

namespace norvo {

// Of an entry that was just written for the first time. Answers the mirror's number; 0 where none is due, or
// the fixed codes name no reason for it.
Result write_mirror(const JournalEntry& purchase);
// After a change of the purchase, or its deletion, which leaves nothing after it. A mirror that somebody has
// changed since is his: it stays, and the answer is a refusal.
Result update_mirror(const JournalEntry& before, const JournalEntry& after);

}
