// What must be bought, article by article: from the stock, from the customers' orders, or from what was sold.
#pragma once

#include "panels/GENA.h"

#include <vector>

namespace norvo {

class BasicReport;

struct PurchaseNeed {
    // An open row of a customer's order that asks for the article.
    struct Demand {
        std::int32_t order;
        std::int32_t order_number;
        std::string customer;
        rules::Dec quantity;
    };

    std::string article;
    std::string supplier;
    std::string deposit;  // only where the company reorders by deposit
    std::string sort_text;
    rules::Dec stock;
    rules::Dec committed;
    rules::Dec on_order;
    rules::Dec on_order_anywhere;  // of the article, whatever deposit the proposal is for
    rules::Dec required;
    rules::Dec to_order;          // 0 when there is enough
    std::vector<Demand> demands;  // only a reseller's
};

struct SalesPeriod {
    bool counts;
    const Range<DayNumber>& days;
    const rules::Dec& weight;
};
std::array<SalesPeriod, 3> periods_of(const GENA::Options& wanted);

// Else all that customers have ordered counts, whenever it is to be delivered.
bool picks_orders(const GENA::Options& wanted);

// By supplier and deposit, then as asked. Each record read is a step of the report, which a failure ends.
std::vector<PurchaseNeed> purchase_needs(const GENA::Options& wanted, BasicReport& report);

}
