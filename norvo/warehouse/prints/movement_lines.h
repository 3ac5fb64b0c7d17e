// The rows of a movement with their total, as its own print and the list of movements show them.
#pragma once

#include "database/filed.h"
#include "layouts/LIMV.h"
#include "norvo/prints/report.h"
#include "records/DBMV.h"
#include "records/DBRM.h"

namespace norvo {

using MovementSheets = decltype(Report(layouts::LIMV::layout));

void print_movement_rows(MovementSheets& report, const WholeCard<DBMV::Stored, DBRM::Stored>& movement);

}
