// The pages of a VAT register: its entries, the summary by VAT code, and the deferred VAT that fell due.
#pragma once

#include "layouts/SRGV.h"
#include "norvo/accounting/prints/statutory.h"

namespace norvo {

using RegisterReport = Report<layouts::SRGV::Stored>;

// Answers what it has printed.
RegisterSums print_register(RegisterReport& report, const VatRegister& book, const Period& period);

}
