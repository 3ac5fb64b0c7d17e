// Work on many documents never waits for one of them, and writes only what it has printed.
#pragma once

#include "norvo/cards/conditions.h"
#include "norvo/cards/open_card.h"
#include "norvo/sales/document.h"

namespace norvo {

// Those on the document and on its customer.
bool passes_conditions(const Conditions& conditions, DocumentHead head);

// Locks and reads it; refused while anybody changes it, also in a window of this program.
Result hold_document(std::int32_t internal_number, RecordLock& lock, Document& document);
// Refused too when it no longer is what was seen.
Result hold_unchanged(const Document& seen, RecordLock& lock);

}
