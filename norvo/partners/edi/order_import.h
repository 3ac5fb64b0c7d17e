// The orders of a customer's EDI file become cards, each whole or not at all. A journal names what wasn't
// taken, and where the file's prices and ours differ: the card keeps those of the file.
#pragma once

#include "norvo/partners/journal.h"

namespace norvo {

struct ImportedOrders {
    int taken = 0;
    int to_check = 0;  // of them: a row or price is missing, a figure was rounded, or we had the order
    int refused = 0;
    int unread = 0;  // after a stop, or behind an order that is too long
};

// Refuses a file without orders. The journal isn't shown.
Result import_orders(const std::string& path, PartnerJournal& journal, ImportedOrders& orders);

}

void import_orders();  // for a person, who is asked for the file and sees the journal
