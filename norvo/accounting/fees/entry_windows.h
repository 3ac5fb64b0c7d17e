// After a journal entry with a payee is saved: the question, and the windows in which it becomes a fee or
// pays some.
#pragma once

#include "norvo/accounting/journal_entry.h"

namespace norvo {

void manage_pn2percipienti(const JournalEntry& saved);  // does nothing for an entry without a payee

}
