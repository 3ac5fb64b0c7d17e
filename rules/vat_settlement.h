// The arithmetic of a VAT settlement, and of takings whose rates aren't known.
#pragma once

#include "rules/money.h"

#include <vector>

namespace rules {

struct SettlementBasis {
    Dec owed;
    Dec deducted;
    Dec carried;      // from the period before: a credit, or below 0 a debt that was too small to pay
    Dec credit_used;  // of the previous year
    Dec interest_rate;
    Dec advance;
    Dec least_payment;  // up to this a debt waits for the next period
};

struct SettlementOutcome {
    Dec due;       // before interest and advance; below 0 a credit
    Dec interest;  // on what the advance hasn't paid
    Dec to_pay;
};

SettlementOutcome settle(const SettlementBasis& basis);

struct RatedAmount {
    Dec rate;
    Dec taxable;
    Dec vat;
};

// Takings with their VAT are shared among the rates as the purchases for resale are, with theirs. One answer
// for each purchase, and together they give the takings; none where the purchases come to nothing.
std::vector<RatedAmount> apportion(const Dec& takings, const std::vector<RatedAmount>& purchases);

}
