// Which accounting reason suits a document: its type proposes one, and what the document comes from may
// handle the VAT in another way.
#pragma once

#include "rules/document_kind.h"

#include <string>

namespace norvo {

bool splits_payment(std::string_view reason);  // the customer pays the VAT to the state

// `origin` is the reason of an invoice, a credit note or an order. One for the other kind of document handles
// the VAT alike; where it lowers an invoice's open item, the VAT that waits there goes with the item. `usual`
// where there is no such reason.
std::string suited_reason(
    rules::DocumentKind kind, std::string_view usual, std::string_view origin, bool lowers_item = false);

}
