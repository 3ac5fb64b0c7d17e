// A delivery note is invoiced once, in both of two installations. It may have left before its invoice was
// made, or be in an archive that an older copy has replaced: whichever of the two arrives second finds the
// other one.
#pragma once

#include "kt4/base/error.h"

#include <cstdint>
#include <string_view>
#include <vector>

namespace norvo {

// For a document that has just arrived with this text: the notes that an invoice names are invoiced from now
// on, or the note is, by an invoice that was here before it. Invoices of earlier versions name them in the
// words of their rows alone. An invoice that has charged a note's goods with its own, or with its work, takes
// it along in the same way. What there is to say of it, such as a note that has another invoice already, is
// added to `warnings`.
Result join_notes_and_invoices(
    std::int32_t document, std::string_view text, std::vector<std::int32_t>& warnings);
// The invoice has waited for it.
Result join_note_and_invoice(std::int32_t note, std::int32_t invoice);

}
