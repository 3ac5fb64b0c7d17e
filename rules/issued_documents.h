// Where else a confirmed document stands: in the ledger, and in the bills that collect it.
#pragma once

#include "records/DBDF.h"
#include "records/DBEF.h"
#include "records/SYST.h"

namespace rules {

// Not once somebody has deleted its entry, nor where the company keeps no ledger.
bool is_in_the_ledger(RecordView<DBDF::Stored> document, RecordView<SYST::Stored> status);

// Whether the bill, or that place of it, names the document.
bool collects(RecordView<DBEF::Document::Stored> place, RecordView<DBDF::Stored> document);
bool collects(RecordView<DBEF::Stored> bill, RecordView<DBDF::Stored> document);
// No list has it, and nobody has said how it went.
bool is_untouched(RecordView<DBEF::Stored> bill);

}
