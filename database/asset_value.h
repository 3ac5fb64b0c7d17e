// How an asset's movements follow what it is worth, whether its entry is corrected or the window of its
// assets.
#pragma once

#include "database/filed.h"
#include "records/DBCE.h"
#include "records/DBRC.h"
#include "rules/depreciation.h"

namespace database {

// A movement by which an asset, or a part of it, leaves the firm.
bool leaves_firm(RecordView<DBRC::Stored> movement);
// It was the whole asset: its state and its day say so from then on, and until that movement is taken back.
void dispose_of(RecordRef<DBCE::Stored> asset, RecordView<DBRC::Stored> movement);
bool is_disposed_by(RecordView<DBCE::Stored> asset, RecordView<DBRC::Stored> movement);
void take_back(RecordRef<DBCE::Stored> asset);

rules::DepreciationRates rates_of(RecordView<DBRC::Stored> movement);

// `is` has the same movements as `was`, and perhaps more behind them. A depreciation that an entry has booked
// is what that entry says, and that of a closed year is in its register.
void follow_value(const WholeCard<DBCE::Stored, DBRC::Stored>& was, WholeCard<DBCE::Stored, DBRC::Stored>& is,
    DayNumber first_open_day);

}
