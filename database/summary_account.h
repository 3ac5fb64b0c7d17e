// The account of the chart that adds up a customer's or a supplier's totals.
#pragma once

#include "records/DBCF.h"
#include "records/TBXF.h"

namespace database {

std::string summary_account_of(RecordView<DBCF::Stored> party, RecordView<TBXF::Stored> fixed_codes);

}
