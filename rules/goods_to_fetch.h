// What customers have paid and fetch later, perhaps in parts. The causal of an invoice says that its goods
// are still here; they are committed as ordered ones are, until delivery notes that name the invoice take
// them.
#pragma once

#include "records/DBDF.h"
#include "records/DBRI.h"
#include "rules/stock.h"

namespace rules {

bool leaves_goods_here(RecordView<DBDF::Stored> document, const Causal& causal);

// 1 for a document that leaves its customer more to fetch, -1 for one that leaves him less, 0 for others. One
// that names an invoice counts only while that is his, and leaves its goods here: `buyer` is the customer of
// such an invoice, and empty for any other.
int sign_to_fetch(RecordView<DBDF::Stored> document, const Causal& causal, std::string_view buyer = {});
// What a row of such a document counts for: not what its last box has beyond what was paid, and was given.
Dec pieces_to_fetch(RecordView<DBRI::Stored> row);

}
