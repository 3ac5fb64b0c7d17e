// What customers have paid and still fetch: of all of them, as it is committed in the articles, or of one.
#pragma once

#include "database/records.h"
#include "kt4/base/date.h"
#include "records/DBDF.h"
#include "rules/decimal.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace norvo {

struct PaidDocuments {
    struct Later {
        Record<DBDF::Stored> head;
        int sign;  // below 0 where less is left since
    };
    std::map<std::int32_t, Record<DBDF::Stored>> invoices;  // that leave their goods here, by their numbers
    std::vector<Later> later;                               // what was fetched, brought back or credited
    Result result;
};
// Their rows are likely to be read next: a client has asked for them. An invoice that doesn't count takes the
// notes that name it along.
PaidDocuments find_paid_documents(
    const KeyValue<DBDF::Stored>& among, const std::function<bool(RecordView<DBDF::Stored>)>& counts);

// Visits each row of the invoices that leave their goods here, and below 0 those of what was fetched since:
// its deposit is the invoice's. Later documents than `until` don't count; 0: all do.
using PaidRow = std::function<void(
    RecordView<DBDF::Stored> sale, const std::string& article, const rules::Dec& pieces)>;
Result each_paid_row(const PaidRow& visit, DayNumber until = 0);

}
