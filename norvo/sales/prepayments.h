// What is paid for an order apart from its documents counts once, however many documents evade it: its
// advance invoices, its down payment and its cash on delivery.
#pragma once

#include "norvo/sales/document.h"
#include "records/DBOR.h"

namespace norvo {

// The order's head, with only so much of them as no document has taken yet.
Record<DBOR::Stored> less_prepayments_taken(RecordView<DBOR::Stored> order);

// For a part of an order: the document takes no more of them than it is worth. A delivery note keeps advances
// and down payment whole, since its invoice may be that of the later notes too.
Result limit_prepayments(Document& document);

}
