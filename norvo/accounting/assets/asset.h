// A fixed asset with its movements, and the values that follow from them.
#pragma once

#include "database/asset_value.h"

#include <limits>

namespace norvo {

using Asset = WholeCard<DBCE::Stored, DBRC::Stored>;
using AssetMovement = Record<DBRC::Stored>;
using database::rates_of;

std::int32_t NextCENum(DayNumber bought);  // a proposal: the database gives the number
int year_of_depreciation();                // that in which the session's fiscal year ends
std::string category_title(std::string_view code);
bool is_disposed_of(RecordView<DBCE::Stored> asset);

// Before any movement. The fixed codes say what part of the fiscal rate a year must take at least.
rules::AssetValues opening_values(const rules::LireEuro& depreciable, const rules::Dec& fiscal_rate);
rules::Shortfall apply_movement(rules::AssetValues& values, RecordView<DBRC::Stored> movement);

// After its movements up to that day
rules::AssetValues values_of(const Asset& asset, DayNumber last = std::numeric_limits<DayNumber>::max());
// Gives it the values that follow from its movements.
void update_one_cespite(Asset& asset);
// What is printed is as it was in the year in which one works: the next one's first days may be typed
// already.
void leave_out_next_year(Asset& asset);

}
