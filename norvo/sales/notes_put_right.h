// A delivery note that waits for its invoice has the VAT and the payment of its day. The cards of its
// articles and its customer may have been put right since: its own may then be the slip, or what was agreed.
#pragma once

#include "norvo/sales/deferred_invoicing.h"

namespace norvo {

struct PutRight {
    NotesByNumber notes;               // as they would be today
    std::vector<std::string> changes;  // "Tazzine, da 22 a 4"
};

// What was typed stays, and so do the terms of an order.
PutRight with_vat_of_today(const std::vector<Document>& notes);
PutRight with_payment_of_today(const std::vector<Document>& notes);

}
