#include "norvo/trade/taken_orders.h"

#include "common/meanwhile.h"
#include "database/records.h"

#include <algorithm>

namespace norvo {

using rules::Dec;

namespace {

struct StoredRow {
    Dec open;
    std::string article;
};

}

template <class Orders> static StoredRow stored_row(std::int32_t order, std::int32_t place)
{
    const auto row = find_record(Orders::rows_by_head(order, place));
    return {rules::open_pieces<Orders>(row), row[Orders::article]};
}

static StoredRow stored_row(const TakenOrders::Place& place)
{
    const auto [order, is_purchase] = rules::OrderReference::stored(place.first);
    return is_purchase ? stored_row<rules::PurchaseOrders>(order, place.second)
                       : stored_row<rules::CustomerOrders>(order, place.second);
}

template <class Orders> static std::vector<rules::RowTraits> traits_of(std::int32_t order)
{
    std::vector<rules::RowTraits> rows;
    for (const auto& row : scan(Orders::rows_by_head(order))) {
        const rules::RowUnit unit = rules::unit_of<Orders>(row);
        rows.push_back({row[Orders::article], unit.all_pieces(), unit.pieces_in(row[Orders::evaded])});
    }
    return rows;
}

static std::vector<rules::RowTraits> rows_of_order(std::int32_t reference)
{
    const auto [order, is_purchase] = rules::OrderReference::stored(reference);
    return is_purchase ? traits_of<rules::PurchaseOrders>(order) : traits_of<rules::CustomerOrders>(order);
}

void TakenOrders::follow(const Parts& taken)
{
    for (const auto& [place, quantity] : taken) {
        if (open.contains(place))
            continue;
        const StoredRow row = stored_row(place);
        open[place] = {row.open, row.open, row.article};
        if (!rows.contains(place.first))
            rows[place.first] = rows_of_order(place.first);
    }
}

std::map<TakenOrders::Place, std::int32_t> TakenOrders::find_moved_rows()
{
    std::map<Place, std::int32_t> moved;
    for (auto& [order, before] : rows) {
        std::vector<rules::RowTraits> now = rows_of_order(order);
        const std::vector<int> places = rules::follow_rows(before, now);
        for (int old = 0; old < std::ssize(places); ++old)
            if (places[old] >= 0 && places[old] != old)
                moved[{order, old + 1}] = places[old] + 1;
        before = std::move(now);
    }
    std::map<Place, Open> followed;
    for (auto& [place, known] : open) {
        const auto now = moved.find(place);
        followed[{place.first, now == moved.end() ? place.second : now->second}] = std::move(known);
    }
    open = std::move(followed);
    return moved;
}

bool TakenOrders::are_short(const Parts& unsaved)
{
    bool any = false;
    for (auto& [place, known] : open) {
        const StoredRow row = stored_row(place);
        known.when_seen = row.article == known.article ? row.open : Dec();  // it has been removed
        const auto part = unsaved.find(place);
        any |= part != unsaved.end() && known.when_seen.compare(known.when_taken) < 0
            && part->second.compare(known.when_seen) > 0;
    }
    return any;
}

Result TakenOrders::are_as_seen() const
{
    const auto is_as_seen = [](const auto& one) {
        const StoredRow row = stored_row(one.first);
        return (row.article == one.second.article ? row.open : Dec()) == one.second.when_seen;
    };
    return std::ranges::all_of(open, is_as_seen) ? 0 : refusal::taken_meanwhile;
}

}
