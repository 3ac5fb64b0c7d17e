/*
 * Remembers the order rows that goods were taken from and finds out what others have changed in
 * them meanwhile. `open` holds, by order and row, the pieces open when taken and the row as last
 * seen; `orders` holds the last reading of each order. follow has to come first. find_moved_rows
 * reads the orders again and are_short compares with that reading, so it sees only what
 * find_moved_rows has fetched; are_as_seen asks the database itself.
 */
#include "norvo/trade/taken_orders.h"

#include "common/meanwhile.h"
#include "database/records.h"
#include "kt4/base/text.h"
#include "rules/row_traits.h"

#include <algorithm>

namespace norvo {

using rules::Dec;

template <class Orders> static TakenOrders::Ordered ordered_by(RecordView<typename Orders::Row> row)
{
    return {row[Orders::article], rules::open_pieces<Orders>(row), row[Orders::row_net_price]};
}

template <class Orders> static TakenOrders::Ordered stored_row(std::int32_t order, std::int32_t place)
{
    return ordered_by<Orders>(find_record(Orders::rows_by_head(order, place)));
}

static TakenOrders::Ordered stored_row(const TakenOrders::Place& place)
{
    const auto [order, is_purchase] = rules::OrderReference::stored(place.first);
    return is_purchase ? stored_row<rules::PurchaseOrders>(order, place.second)
                       : stored_row<rules::CustomerOrders>(order, place.second);
}

template <class Orders> TakenOrders::SeenOrder TakenOrders::read(std::int32_t order)
{
    SeenOrder seen;
    for (const auto& row : scan(Orders::rows_by_head(order))) {
        // Both lists run in step, and row n is looked up at n - 1.
        seen.rows.push_back(rules::traits_of<Orders>(row));
        seen.ordered.push_back(ordered_by<Orders>(row));
    }
    return seen;
}

TakenOrders::SeenOrder TakenOrders::read_order(std::int32_t reference)
{
    const auto [order, is_purchase] = rules::OrderReference::stored(reference);
    return is_purchase ? read<rules::PurchaseOrders>(order) : read<rules::CustomerOrders>(order);
}

void TakenOrders::follow(const Parts& taken)
{
    for (const auto& [place, quantity] : taken) {
        // The first sight counts: taking more of the same row later doesn't reset what was open at
        // the start.
        if (open.contains(place))
            continue;
        const Ordered row = stored_row(place);
        open[place] = {row.open, row};
        if (!orders.contains(place.first))
            orders[place.first] = read_order(place.first);
    }
}

std::map<TakenOrders::Place, std::int32_t> TakenOrders::find_moved_rows()
{
    std::map<Place, std::int32_t> moved;
    for (auto& [order, before] : orders) {
        SeenOrder now = read_order(order);
        const std::vector<int> places = rules::follow_rows(before.rows, now.rows);
        for (int old = 0; old < std::ssize(places); ++old)
            if (places[old] != old)
                moved[{order, old + 1}] = places[old] + 1;
        // Replaced only after the comparison, so that the next call reports just the moves since
        // this one.
        before = std::move(now);
    }
    std::map<Place, Open> followed;
    for (auto& [place, known] : open) {
        const auto now = moved.find(place);
        const Place at {place.first, now == moved.end() ? place.second : now->second};
        Open& here = followed[at];
        // Two rows that now share a place join what was open in both; the later one gives what was
        // seen. A new map is needed, since a changed place could meet one not yet handled.
        known.when_taken = here.when_taken + part_at(at.second, known.when_taken);
        here = std::move(known);
    }
    open = std::move(followed);
    return moved;
}

bool TakenOrders::are_short(const Parts& unsaved)
{
    bool any = false;
    std::string repriced;
    for (auto& [place, known] : open) {
        const std::vector<Ordered>& rows = orders.at(place.first).ordered;
        const auto row = static_cast<std::size_t>(place.second - 1);
        // Place 0 wraps round to the largest index and so counts as not there, like a row that now
        // has another article.
        const bool is_there = row < rows.size() && rows[row].article == known.seen.article;
        const Ordered before = known.seen;
        // Updated for each followed row, also those without unsaved pieces, so a change of price
        // is noticed once. A row that is gone has nothing open and keeps its price, which raises
        // no question about it.
        known.seen = is_there ? rows[row] : Ordered {before.article, {}, before.price};
        const auto part = unsaved.find(place);
        if (part == unsaved.end())
            continue;
        if (known.seen.price != before.price && part->second.sign() != 0)
            add_to_list(repriced, before.article);
        // Returns have negative pieces; with the sign turned, one comparison serves both
        // directions.
        const bool comes_back = known.when_taken.sign() < 0;
        const auto counted = [&](const Dec& pieces) { return comes_back ? -pieces : pieces; };
        const Dec left = counted(known.seen.open);
        // Short needs both: less is open than when taken, and more is wanted than is left. With 10
        // open then and 6 now, 8 are short and 5 are not. With 10 still open, 12 are not short
        // either: that was so from the start.
        any |= left.compare(counted(known.when_taken)) < 0 && counted(part->second).compare(left) > 0;
    }
    if (!repriced.empty())
        price_question = "Nel frattempo nell'ordine è cambiato il prezzo di " + repriced
            + ": controlla quello che vedi qui. Vuoi continuare ugualmente?";
    return any;
}

std::map<std::string, Dec> TakenOrders::taken_beyond(const Parts& unsaved) const
{
    std::map<std::string, Dec> beyond;
    for (const auto& [place, pieces] : unsaved)
        if (const auto known = open.find(place); known != open.end()) {
            // What part_of leaves over goes beyond the pieces open when taken. Rows of one article
            // are added up.
            const Dec more = pieces - rules::part_of(pieces, known->second.when_taken);
            if (more.sign() > 0)
                beyond[known->second.seen.article] = beyond[known->second.seen.article] + more;
        }
    return beyond;
}

Result TakenOrders::are_as_seen() const
{
    const auto is_as_seen = [](const auto& one) {
        const Ordered now = stored_row(one.first), &seen = one.second.seen;
        // The same article must agree in open pieces and price too. A row that is gone or has
        // another article passes only when nothing was open in it, which are_short records for
        // rows it no longer found.
        return now.article == seen.article ? now == seen : seen.open == Dec();
    };
    return std::ranges::all_of(open, is_as_seen) ? 0 : refusal::taken_meanwhile;
}

}
