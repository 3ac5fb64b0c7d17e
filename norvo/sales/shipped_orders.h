// A reseller's order tells with which document its goods have left.
#pragma once

#include "norvo/sales/document.h"
#include "records/DBOR.h"

namespace norvo {

// `year` has two digits. The number stands in the place of the first advance invoice, unless there is one.
void name_shipment(
    RecordRef<DBOR::Stored> order, std::int32_t number, std::string_view year, std::string_view name);

// For a confirmed document. Nothing to do where the company is no reseller, or the order is gone.
Result name_document_in_order(const Document& document);

}
