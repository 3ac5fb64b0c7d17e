// An archive written as text: for a spreadsheet, for other programs, for the way back by archive_import.h.
#pragma once

#include "norvo/cards/conditions.h"
#include "norvo/upkeep/text_fields.h"

namespace norvo {

struct TextExport {
    const archinfo* archive = nullptr;
    TextFields fields;
    Conditions conditions {};
    bool names = true;  // the first line names the fields
    // Also cards that are only kept for others, open items and entries that others have made, and articles
    // without a price in a list.
    bool all = false;
    // Of cards with rows:
    bool heads_beside_rows = false;  // for spreadsheets: nobody can read it back
    bool lots = false;
};

// In UTF-8, to be opened by a spreadsheet as text parted by tabulators. Answers how many cards are in the
// file; a failure or a stop leaves none.
Result do_export(const TextExport& wish, const FileSpec& file);

}
