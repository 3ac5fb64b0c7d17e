// Cards of an archive from a text file, as archive_export.h writes it and a spreadsheet changes it.
#pragma once

#include "kt4/base/date.h"
#include "norvo/exchange/cards/card_text.h"
#include "norvo/upkeep/text_fields.h"

namespace norvo {

// The program asks nobody: it goes on without what it doesn't know, and tells who sits down later what it has
// refused.
enum class ImportedBy { person, program };

struct TextImport {
    using Does = CardTextWish::Does;

    const archinfo* archive = nullptr;
    TextFields fields;  // of a file whose first line doesn't name them
    Does does = Does::store;
    Writing pass = Writing::commit;
    ImportedBy by = ImportedBy::person;
    DayNumber counted_on = 0;  // a list of stock; 0: that of the year's first day
};

// At the end it says how many cards came in, and where those stand that didn't.
Result do_import(const TextImport& wish, const FileSpec& file);

// Those of the balance sheet, as another installation has grouped them.
Result import_balance_sheet_items(const FileSpec& file, ImportedBy by = ImportedBy::person);

}
