// The order that a document or a movement takes its goods of.
#pragma once

#include "common/documents.h"
#include "common/errors-sales.h"
#include "database/records.h"
#include "rules/evasion.h"

namespace norvo {

// Numbers begin again every year: the party's own come first, then those that are open, and of these the last
// one. A refused one is in `order`, too.
template <class Orders>
Result find_open_order(const KeyValue<typename Orders::Head>& number, std::string_view party,
    Record<typename Orders::Head>& order)
{
    Result answer = Orders::purchases ? refusal::no_such_purchase : refusal::no_such_order;
    int best = 0;
    auto orders = scan(number);
    for (const auto& found : orders) {
        const bool is_open = found[Orders::confirmed] && !found[Orders::fully_evaded];
        const bool is_own = party.empty() || found[Orders::party] == party;
        const int rank = (is_own ? 2 : 0) + (is_open ? 1 : 0);
        if (rank < best)
            continue;
        best = rank;
        order = found;
        answer = is_open               ? 0
            : found[Orders::confirmed] ? refusal::order_delivered
                                       : refusal::order_not_confirmed;
    }
    return orders.result().ok() ? answer : orders.result();
}

}
