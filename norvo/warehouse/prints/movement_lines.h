// The rows of a movement with their total, as its own print and the list of movements show them.
#pragma once

#include "database/filed.h"
#include "layouts/LIMV.h"
#include "norvo/prints/report.h"
#include "norvo/trade/lots.h"
#include "records/DBMV.h"
#include "records/DBRM.h"

namespace norvo {

using MovementSheets = decltype(Report(layouts::LIMV::layout));

// With the lots that are given, by the numbers of their rows.
void print_movement_rows(MovementSheets& report, const WholeCard<DBMV::Stored, DBRM::Stored>& movement,
    const std::map<int, Lots>& lots = {});

}
