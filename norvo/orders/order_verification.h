// Whether what orders call evaded is what their movements add up to, and whether what articles call committed
// and on order is what the orders leave open.
#pragma once

#include "kt4/base/error.h"
#include "rules/decimal.h"

#include <functional>
#include <string>

namespace norvo {

struct OrderDifference {
    enum class Kind {
        names_other_row,  // a movement's row belongs to `order_row`, and names `movement_row`
        evaded,
        article_not_ordered,  // a movement's row; this is never corrected
        open,                 // of an article
        open_without_orders,
    };
    Kind kind = Kind::evaded;
    bool purchases = false;
    std::string article;
    rules::Dec kept = {};
    rules::Dec found = {};
    std::int32_t order = 0;  // internal numbers
    std::int32_t order_row = 0;
    std::int32_t movement = 0;
    std::int32_t movement_row = 0;
};

struct OrderVerification {
    bool corrects = false;
    // Before each order and each article; false stops the run.
    std::function<bool()> goes_on = [] { return true; };
    // After the correction, if there is one.
    std::function<void(const OrderDifference&)> differs = [](const OrderDifference&) {};
    std::function<void()> articles_begin = [] {};
};

// Answers the number of differences. Each order and each article is corrected whole or not at all, and a
// correction that fails ends the run.
Result verifica_ordini(const OrderVerification& verification);

}
