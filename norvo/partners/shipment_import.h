// The shipments of a logistics provider go into the sales document that is being written: rows of the
// customer's orders with their parcels and serial numbers.
//
// A line is a row that has left (1), one whose serial numbers follow (2), or such a number (3). Its fields
// are divided by tabs: kind, internal number of the order, barcode or alternative code of the article,
// pieces, parcel.
#pragma once

#include "norvo/partners/journal.h"

namespace norvo {

struct ShippedLine {
    int line = 0;  // in the file, from 1
    std::int32_t order = 0;
    std::string article;
    int pieces = 0;
    std::string parcel;
    std::vector<std::string> serials;
};

struct ImportedShipment {
    int taken = 0;
    int refused = 0;
};
// Serial numbers that lack or are too many are told. So is a row whose order or quantity is no whole number:
// it stays out, and counts as refused.
std::vector<ShippedLine> parse_shipment(
    std::string_view file, PartnerJournal& journal, ImportedShipment& shipment);
Result import_shipment(const std::string& path, PartnerJournal& journal, ImportedShipment& shipment);

}

void import_file_sscc();  // for a person, who is asked for the file and sees the journal
