// From a movement to the cards that it came from. Each beeps when there is none.
#pragma once

#include "records/DBMV.h"
#include "records/DBRM.h"

namespace norvo {

// The document that owns it; for one that was typed, the one with its number and date.
void apri_df_from_mv(RecordView<DBMV::Stored> movement);
void apri_or_from_mv(RecordView<DBRM::Stored> row);  // the row's order
void apri_ml_from_mv(std::int32_t movement);         // the movement of lots

}
