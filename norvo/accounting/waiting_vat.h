// What a credit note must not give back: VAT on a cash basis that isn't due yet, as its invoice isn't paid,
// and VAT that its invoice never asked for.
#pragma once

#include "norvo/accounting/reasons.h"

#include <string_view>

namespace norvo {

bool has_vat_that_waits(std::string_view party);
// Whether a credit note under this reason gives back its VAT at once, while that of an invoice which it may
// be for has never been due. One that lowers that invoice's open item takes back what waits instead.
bool gives_back_vat_that_waits(const Reason& reason, std::string_view party, std::string_view open_item);
// Whether the party didn't owe the VAT of the invoice with this item; without one, of any that he has.
bool was_invoiced_without_vat(std::string_view party, std::string_view open_item);

}
