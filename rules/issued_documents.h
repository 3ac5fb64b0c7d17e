// Where else a confirmed document stands.
#pragma once

#include "records/DBDF.h"
#include "records/SYST.h"

namespace rules {

// Not once somebody has deleted its entry, nor where the company keeps no ledger.
bool is_in_the_ledger(RecordView<DBDF::Stored> document, RecordView<SYST::Stored> status);

}
