// From which of a payee's invoices something was withheld, where a payment of several doesn't say so, or no
// payment is left to tell it. The amounts do, as far as they can.
#pragma once

#include "rules/decimal.h"

#include <vector>

namespace rules {

struct PartPaid {       // of an invoice, by the payment in question
    Dec paid;           // with what was withheld from it
    Dec open;           // of the invoice, before that
    Dec withheld;       // still to be, before that
    Dec contributions;  // that its withholding has in it; they go to another account, maybe later
};

enum class PaidWith { invoices_alone, other_things };  // which the amounts may belong to

// What each invoice bears of the amounts that the payment has withheld. What it is paid beyond the payee's
// part is withheld. The rest is all that some invoices still have to bear, or goes with the part of each that
// is paid; or else the others share it, but not those of which the payee plainly got her own part alone.
// Beside other things the amounts count only if they tell it.
std::vector<Dec> share_withheld(
    const std::vector<PartPaid>& invoices, const std::vector<Dec>& amounts, PaidWith with);

// What was withheld of each amount that one invoice was paid, which may have been withheld whole. `left` is
// what known payments leave of all that is `withheld` from it; `total` is the whole invoice.
std::vector<Dec> withheld_in(
    const std::vector<Dec>& paid, const Dec& left, const Dec& withheld, const Dec& total);

}
