// What credit notes have taken back of an invoice: a further one proposes the rest.
#pragma once

#include "norvo/sales/document.h"

namespace norvo {

// How many pieces of each of these rows, which are the invoice's, no credit note has taken back yet. One that
// lowers only a price leaves them all.
std::vector<rules::Dec> pieces_to_credit(DocumentHead invoice, std::span<const Record<DBRI::Stored>> rows);

}
