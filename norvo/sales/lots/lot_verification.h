// Whether the quantities that lots carry are what their movements add up to.
#pragma once

#include "database/records.h"
#include "kt4/base/error.h"
#include "records/DBLO.h"
#include "records/DBML.h"
#include "records/DBMV.h"
#include "records/DBRM.h"
#include "records/DBRT.h"

#include <functional>

namespace norvo {

struct LotDifference {
    Record<DBLO::Stored> kept;
    Record<DBLO::Stored> found;  // with the quantities of its movements
};

struct LotVerification {
    bool corrects = false;
    // Before each lot; false stops the run.
    std::function<bool()> goes_on = [] { return true; };
    // After the correction, if there is one: `written` says how that went.
    std::function<void(const LotDifference&, Result written)> differs = [](const LotDifference&, Result) {};
};

// Answers how many lots differ.
Result verifica_lotti(const LotVerification& verification);

// A row of a movement of stock whose lots say another quantity than went or came.
struct RowDifference {
    Found<DBMV::Stored> movement;
    Found<DBRM::Stored> row;
    rules::Dec of_lots;
};
// Each of them, but for rows that have no lots at all.
Result compare_lots_with_rows(
    const std::function<bool()>& goes_on, const std::function<void(const RowDifference&)>& differs);

// Each row that has moved the lot, with its head. One whose head is gone counts nowhere, and is left out.
using LotRowVisit = std::function<void(RecordView<DBML::Stored> head, RecordView<DBRT::Stored> row)>;
Result each_row_of_lot(std::int32_t lot, const LotRowVisit& visit);

}
