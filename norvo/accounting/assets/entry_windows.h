// After a journal entry with an asset account is saved: the question, and the window in which its rows become
// assets or their movements.
#pragma once

#include "norvo/accounting/journal_entry.h"

namespace norvo {

void manage_pn2cespiti(const JournalEntry& saved);  // does nothing for an entry without an asset
void ask_about_assets_of(std::int32_t entry);       // the same for one that a document has made

}
