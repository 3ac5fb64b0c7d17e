// What follows from the figures of a payee's fee.
#pragma once

#include "records/DBPM.h"
#include "rules/money.h"
#include "rules/record.h"

#include <vector>

namespace rules {

using Fee = Record<DBPM::Stored>;

LireEuro total_of(RecordView<DBPM::Stored> fee);       // taxable, not taxable and expenses
LireEuro withheld_from(RecordView<DBPM::Stored> fee);  // what the payee doesn't get of it
// Works out what a payment has to cover, and what is left to pay after all that is withheld.
void settle_fee(RecordRef<DBPM::Stored> fee);
// One for each gross amount, with its part of all that goes with the whole fee. The last takes the remainder.
std::vector<Fee> fees_of_instalments(const Fee& whole, const std::vector<LireEuro>& gross);

}
