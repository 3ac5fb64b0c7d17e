// VAT on a cash basis that isn't due yet, as its invoice isn't paid.
#pragma once

#include "norvo/accounting/reasons.h"

#include <string_view>

namespace norvo {

bool has_vat_that_waits(std::string_view party);
// Whether a credit note under this reason gives back its VAT at once, while that of an invoice which it may
// be for has never been due. One that lowers that invoice's open item takes back what waits instead.
bool gives_back_vat_that_waits(const Reason& reason, std::string_view party, std::string_view open_item);

}
