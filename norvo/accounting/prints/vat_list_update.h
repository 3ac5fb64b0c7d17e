// The amounts of the yearly VAT lists are worked out from the journal, and kept on each party's card.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/error.h"
#include "norvo/prints/range.h"

namespace norvo {

// From the invoices registered in the period; all cards or none.
Result aggiorna_dati_elenco_cf(int year, const Range<DayNumber>& period);

}
