// What a customer is still waiting for, order by order.
#pragma once

#include "norvo/orders/order.h"

namespace norvo {

struct OpenOrderRow {
    Record<DBRO::Stored> row;
    std::string code;      // as the company calls the article
    rules::Dec available;  // in the order's deposit, or in all that are available
};

struct OpenOrderRows {
    Record<DBOR::Stored> head;
    std::vector<OpenOrderRow>
        rows;  // from the first article that has something to evade, with the descriptions
};

// His confirmed orders that have something to evade, by internal number.
Result righe_altri_ord(std::string_view customer, std::vector<OpenOrderRows>& orders);

}
