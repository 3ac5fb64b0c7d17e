// Dates of open items and bills where the year must be a slip, as 2052 for 2025. No entry posts such cards,
// so nothing else looks whether they are of an open year.
#pragma once

#include "records/DBEF.h"
#include "records/DBPA.h"

namespace norvo {

struct UnlikelyDate {
    std::int32_t warning = 0;  // 0: there is none
    Code field = 0;            // of the form
    int row = 0;               // from 1, where the field stands in a table
};

// The first one that isn't in the card as it was `before`, which is empty for a new one.
UnlikelyDate unlikely_date(RecordView<DBPA::Stored> item, RecordView<DBPA::Stored> before);
UnlikelyDate unlikely_date(RecordView<DBEF::Stored> bill, RecordView<DBEF::Stored> before);

}
