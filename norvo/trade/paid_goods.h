// What all customers have paid and still fetch, as it is committed in the articles.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/error.h"
#include "records/DBDF.h"
#include "rules/decimal.h"

#include <functional>
#include <string>

namespace norvo {

// Visits each row of the invoices that leave their goods here, and below 0 those of what was fetched since:
// its deposit is the invoice's. Later documents than `until` don't count; 0: all do.
using PaidRow = std::function<void(
    RecordView<DBDF::Stored> sale, const std::string& article, const rules::Dec& pieces)>;
Result each_paid_row(const PaidRow& visit, DayNumber until = 0);

}
