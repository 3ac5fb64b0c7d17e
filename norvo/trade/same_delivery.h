// Two people write down one delivery: one takes its order up, the other types its goods.
#pragma once

#include "norvo/trade/awaited_goods.h"
#include "norvo/trade/row_lots.h"
#include "records/DBMV.h"

#include <string>

namespace norvo {

// Whether it has just these pieces, and none of other lots.
bool has_same_goods(RecordView<DBMV::Stored> movement, PiecesByArticle typed, const RowLots& lots);

// Empty unless that movement of the same day has just the pieces and lots that were typed, and has closed an
// order with them. While an order is open the person is asked whether the goods are its, and who sells the
// same twice a day without one is asked nothing. `name`: where the goods are, "movimento 3".
std::string question_about_same_delivery(
    RecordView<DBMV::Stored> movement, PiecesByArticle typed, const RowLots& lots, const std::string& name);

}
