// After a journal entry with a payee is saved: the question, and the windows in which it becomes a fee or
// pays some.
#pragma once

#include "norvo/accounting/journal_entry.h"

namespace norvo {

void manage_pn2percipienti(const JournalEntry& saved);  // does nothing for an entry without a payee
// A corrected amount may leave a fee paid in part that had been paid whole: its payment is shown again.
void ask_about_begun_fees(const JournalEntry& before, const JournalEntry& saved);

}
