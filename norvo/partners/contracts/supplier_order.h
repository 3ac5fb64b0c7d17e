// A reseller's customers order what his distributor delivers: their orders pass on to him.
#pragma once

#include "norvo/orders/order.h"
#include "norvo/partners/contract_order.h"
#include "norvo/partners/journal.h"

#include <optional>
#include <string>

// Asks, and makes the order to the distributor with the same rows; the customer's keeps its number. The
// agreement follows from the suffix of the order's number.
Result or_genera_ordine_fornitore(std::int32_t order);

// What SAP calls these orders, from a text file: a line has the internal number of a customer's order, a
// tabulator and the reference, which the order to the supplier behind it gets too.
void acquisisci_sap_qrm();

namespace norvo {

// What somebody has typed over the address that the destination brings.
std::optional<DestinationAddress> typed_address(const OrderOf<Selling>& order);

struct SapReferences {
    int stored = 0;
    int refused = 0;
};
Result store_sap_references(const std::string& path, PartnerJournal& journal, SapReferences& references);

}
