// The end of a VAT year.
#pragma once

#include "norvo/accounting/prints/vat_settlement.h"

namespace norvo {

struct AnnualSettlement {
    Settlement whole;              // from 1 January to 31 December
    rules::Dec settled_elsewhere;  // of the days before its first periodic settlement; below 0 a credit
    // Of its periodic settlements
    rules::Dec paid;  // with the advance, without interest
    rules::Dec credit_used;
    rules::Dec brought_in;      // and not left by one of them: a credit, or below 0 a debt
    rules::Dec made_available;  // the credit that the last has left, if it reached the year's end
    rules::Dec credit_left;     // of the year before, when the last was made

    rules::Dec balance() const;  // still to pay; below 0 a credit
    bool operator==(const AnnualSettlement&) const = default;
};

Result calculate_year(AnnualSettlement& year, Waits waits = Waits::can_be_stopped);  // the current one

// The next year becomes the current one, with its protocols, and with the credit that the whole year gives;
// the progressives of the registers begin anew. Whole or not at all, and only while the year still gives what
// was printed.
Result close_vat_year(const AnnualSettlement& printed);

}
