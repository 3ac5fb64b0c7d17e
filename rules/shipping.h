// What goods weigh, and in how many parcels they travel.
#pragma once

#include "records/DBMG.h"
#include "rules/row_quantity.h"

namespace rules {

// In kilos. An article that is kept in kilos weighs what there is of it, unless its card says otherwise.
Dec weight_of_piece(RecordView<DBMG::Stored> article);

// Loose pieces travel in as many boxes as hold them, and what was typed as part of a box in one of its own.
// Grams of what is kept in kilos are no parcels.
Dec parcels_of(RecordView<DBMG::Stored> article, const RowUnit& row);

}
