// What a batch will evade: the open rows of the chosen orders, their share of the stock, and the documents
// that they make. The print and the writer walk the same plan.
#pragma once

#include "norvo/orders/jobs/order_writers.h"
#include "panels/EVAS.h"

#include <deque>

namespace norvo {

class BasicReport;

struct EvasionCandidate {
    const Record<DBOR::Stored>* order = nullptr;
    Record<DBRO::Stored> row;
    rules::RowQuantity quantity;  // 0 for a description, and for goods that wait
    std::string location;
    bool waits = false;  // for stock
};

struct EvasionPlan {
    struct LeftOut {
        Record<DBOR::Stored> order;
        Result why;
    };

    std::deque<Record<DBOR::Stored>> orders;  // the candidates point here
    std::vector<std::vector<EvasionCandidate>> documents;
    std::vector<LeftOut> left_out;
};

// Each order is a step of the report, which a failure to read ends.
void plan_evasion(const EVAS::Options& wanted, BasicReport& report, EvasionPlan& plan);

// 0 when the two orders may share a document, else -1.
int cambio(OrderHead one, OrderHead other);

}
