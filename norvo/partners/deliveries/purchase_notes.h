// The distributor delivers what the firm has ordered from him straight to its customers. His file has a line
// for each piece; of a note become a load, the customer's document, and the lots of the serial numbers.
#pragma once

#include "norvo/partners/deliveries/distributor_goods.h"

#include <string>
#include <string_view>
#include <vector>

namespace norvo::distributor {

struct DeliveredPiece {
    int record = 0;  // in the file, from 1
    std::string order;
    std::string row;
    std::string article;
    std::string note;
    DayNumber date = 0;  // 0 where it is none
    std::string document;
    std::string shipment;
    std::string serial;
};

class PurchaseCustoms final : public DistributorCustoms {
public:
    using DistributorCustoms::DistributorCustoms;
    std::string_view row_name() const override { return "num_riga_aq"; }
};

std::vector<DeliveredPiece> read_pieces(std::string_view file, Layout layout);
Result find_purchases(
    const std::vector<DeliveredPiece>& pieces, const AgreedGoods& goods, DeliveryFile& file);

}

// For a person, who is asked for the file.
void import_kolbrand_ddt(norvo::distributor::Layout layout);
void convert_ddt_kolbrand();  // the fixed layout becomes one with tabs, behind what was converted before
