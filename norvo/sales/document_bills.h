// The bills with which a document is collected.
#pragma once

#include "norvo/sales/document.h"
#include "norvo/trade/numbering.h"

namespace norvo {

// One for each due date, where the terms are paid by bills; a company that joins them adds it to an untouched
// bill of the same customer, day, banks and kind. All are written, or none.
Result create_eff_from_df(const Document& document, TypeLock& numbers);
// Those that no bank has yet follow the banks of a confirmed document.
Result carry_banks_into_bills(RecordView<DBDF::Stored> before, RecordView<DBDF::Stored> now);

}
