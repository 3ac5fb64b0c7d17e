// How an asset's movements follow what it is worth, whether its entry is corrected or the window of its
// assets.
#pragma once

#include "database/filed.h"
#include "records/DBCE.h"
#include "records/DBRC.h"
#include "rules/depreciation.h"

namespace database {

rules::DepreciationRates rates_of(RecordView<DBRC::Stored> movement);

// `is` has the same movements as `was`, and perhaps more behind them. A depreciation that an entry has booked
// is what that entry says.
void follow_value(
    const WholeCard<DBCE::Stored, DBRC::Stored>& was, WholeCard<DBCE::Stored, DBRC::Stored>& is);

}
