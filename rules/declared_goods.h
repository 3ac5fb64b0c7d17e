// What Intrastat declares as bought and sold within the Union.
#pragma once

#include "records/DBDF.h"
#include "records/DBMV.h"
#include "rules/stock.h"

namespace rules {

// Who has no VAT number pays Italian VAT in any country of the Union, and buys as an Italian does.
bool is_sold_within_union(RecordView<DBDF::Stored> document);
// 1 for a document that declares its goods, -1 for one that takes them off what was declared, 0 for others.
int sign_of_declared_goods(RecordView<DBDF::Stored> document, const Causal& causal);
// DBDI::purchases or DBDI::sales, where a movement declares its goods; 0: nowhere.
int section_of_declared_goods(RecordView<DBMV::Stored> movement, const Causal& causal);

}
