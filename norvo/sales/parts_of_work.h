// Work that was ordered at a lump sum, and is charged as it goes on: see rules/part_of_work.h. What is left
// stays in its order.
#pragma once

#include "norvo/sales/from_order.h"

namespace norvo {

bool is_lump_sum(RecordView<DBRO::Stored> ordered);  // one, no day of 8 hours, and nothing in stock
bool is_part_of_work(RecordView<DBRI::Stored> row);  // that has an amount
// A lump sum of which a part has had an amount.
bool is_charged_by_amounts(RecordView<DBRO::Stored> ordered);

// So much of the work is open: what it costs where all of it costs `whole`. Its price may have been corrected
// since a part was charged.
rules::LireEuro price_of_rest(
    RecordView<DBRO::Stored> ordered, const rules::Dec& open, const rules::LireEuro& whole);
inline constexpr int share_decimals = 8;  // so that a million leaves no cent behind
// The share that an amount is of the whole.
rules::Dec share_of_work(const rules::LireEuro& amount, const rules::LireEuro& whole);
void make_part_of_work(RecordRef<DBRI::Stored> row, const rules::Dec& share, const rules::LireEuro& amount);
bool takes_an_amount(const std::string& discount);  // off the whole, and so not off each part
// A row that an order proposes for what is left of its work: by an amount, if a part has had one.
void follow_charged_parts(RecordRef<DBRI::Stored> row, RecordView<DBRO::Stored> ordered);

}
