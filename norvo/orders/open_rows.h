// What a customer is still waiting for, order by order.
#pragma once

#include "norvo/orders/order.h"
#include "rules/evasion.h"

#include <optional>

namespace norvo {

struct OpenOrderRow {
    Record<DBRO::Stored> row;
    std::string code;                     // as the company calls the article
    std::optional<rules::Dec> available;  // in the order's deposit, or in all that are available; goods only
};

struct OpenOrderRows {
    Record<DBOR::Stored> head;
    std::vector<OpenOrderRow>
        rows;  // from the first article that has something to evade, with the descriptions
    std::vector<rules::RowTraits> traits;  // of all its rows, by which these are found again

    std::int32_t number() const { return head[DBOR::internal_number]; }
};

// His confirmed orders that have something to evade, by internal number.
Result righe_altri_ord(std::string_view customer, std::vector<OpenOrderRows>& orders);

}
