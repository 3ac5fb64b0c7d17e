#include "norvo/trade/taken_orders.h"

#include "common/meanwhile.h"
#include "database/records.h"
#include "rules/evasion.h"

#include <algorithm>

namespace norvo {

using rules::Dec;

static Dec still_open(const std::pair<std::int32_t, std::int32_t>& place)
{
    const auto [order, is_purchase] = rules::OrderReference::stored(place.first);
    return is_purchase
        ? rules::open_pieces<rules::PurchaseOrders>(find_record(DBRA::by_head(order, place.second)))
        : rules::open_pieces<rules::CustomerOrders>(find_record(DBRO::by_head(order, place.second)));
}

void TakenOrders::follow(const Parts& taken)
{
    for (const auto& [place, quantity] : taken) {
        if (const auto [found, is_new] = open.try_emplace(place); is_new)
            found->second.when_taken = found->second.when_seen = still_open(place);
    }
}

bool TakenOrders::are_short(const Parts& unsaved)
{
    bool any = false;
    for (auto& [place, known] : open) {
        known.when_seen = still_open(place);
        const auto part = unsaved.find(place);
        any |= part != unsaved.end() && known.when_seen.compare(known.when_taken) < 0
            && part->second.compare(known.when_seen) > 0;
    }
    return any;
}

Result TakenOrders::are_as_seen() const
{
    return std::ranges::all_of(
               open, [](const auto& one) { return still_open(one.first) == one.second.when_seen; })
        ? 0
        : refusal::taken_meanwhile;
}

}
