// Bills that came back unpaid, and what each of them still owes of its open item. The money of some may have
// been entered meanwhile, in any order of marking and paying.
#pragma once

#include "database/filed.h"
#include "records/DBEF.h"
#include "records/DBPA.h"
#include "records/DBRP.h"

namespace norvo {

using ItemWithRows = WholeCard<DBPA::Stored, DBRP::Stored>;

// Never more than the instalment, nor than the item's balance.
rules::LireEuro still_owed(
    RecordView<DBEF::Stored> bill, const ItemWithRows& item, const rules::LireEuro& instalment);

// Whether a row of an item has money that doesn't say which bill it is for, if any.
bool is_plain_money(RecordView<DBRP::Stored> row);

// Promissory notes leave their item when they are written, under this reason.
inline constexpr const char* reason_of_notes = "VP";

}
