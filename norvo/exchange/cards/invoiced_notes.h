// A delivery note is invoiced once, in both of two installations. It may have left before its invoice was
// made, or be in an archive that an older copy has replaced: whichever of the two arrives second finds the
// other one.
#pragma once

#include "kt4/base/error.h"

#include <cstdint>
#include <vector>

namespace norvo {

// For a document that has just arrived: the notes that an invoice names are invoiced from now on, or the note
// is, by an invoice that was here before it. What there is to say of it, such as a note that has another
// invoice already, is added to `warnings`.
Result join_notes_and_invoices(std::int32_t document, std::vector<std::int32_t>& warnings);

}
