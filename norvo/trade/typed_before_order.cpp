/*
 * Matches rows typed without an order with the rows that the orders bring for the same goods.
 * First take_orders_of_typed sets the typed rows aside, lets `take` run and puts them back under
 * their old numbers. The number it answers is the border that join_typed_rows needs: up to it,
 * rows with order 0 are typed; behind it stand the ordered ones. join_typed_rows then hands pairs
 * to `join` and removes the ordered rows that were matched.
 */
#include "norvo/trade/typed_before_order.h"

#include "kt4/base/text.h"
#include "norvo/session/alerts.h"
#include "rules/evasion.h"

#include <algorithm>
#include <ranges>

namespace norvo {

int take_orders_of_typed(Rows& rows, const std::set<std::string>& articles, const OrderedColumns& columns,
    const std::function<void()>& take)
{
    rows.close_gaps();
    const int last_typed = rows.count();
    std::vector<std::pair<Row*, int>> typed;
    // Rows are noted from the last to the first and put back in reverse, so the lowest number
    // returns first: 5 and 2 go out in this order and come back as 2, then 5. The pointers have to
    // stay good while `take` runs.
    for (int number = last_typed; number > 0; --number) {
        Row& row = rows[number];
        if (row[columns.order] != 0 || !articles.contains(row[columns.article]))
            continue;
        typed.emplace_back(&row, number);
        rows.remove(row);
    }
    take();
    for (const auto& [row, number] : std::views::reverse(typed))
        rows.put_back(*row, number);
    return last_typed;
}

bool join_typed_rows(Rows& rows, int last_typed, TypedGoods goods, const OrderedColumns& columns,
    const std::function<void(Row& typed, const Row& ordered, const rules::Dec& pieces)>& join)
{
    // The product of the quantities is positive only where both have the same sign, so a return
    // never joins a sale, and a quantity of 0 joins nothing.
    const auto is_same = [&](const Row& one, const Row& other) {
        return rules::names_article(one[columns.article]) && one[columns.article] == other[columns.article]
            && one[columns.quantity].sign() * other[columns.quantity].sign() > 0;
    };
    std::vector<Row*> typed, ordered;
    std::set<std::string> articles;
    // One pass is enough because typed rows stand first: `typed` is full by the time the first
    // ordered row is compared with it.
    for (Row& row : rows) {
        const auto is_same_goods = [&](const Row* other) { return is_same(row, *other); };
        if (row.number() <= last_typed && row[columns.order] == 0) {
            typed.push_back(&row);
        } else if (row.number() > last_typed && std::ranges::any_of(typed, is_same_goods)) {
            ordered.push_back(&row);
            articles.insert(row[columns.article]);
        }
    }
    std::string named;
    for (const std::string& code : articles)
        add_to_list(named, code);
    // Only may_be_others asks. Yes means other goods, and nothing has been changed by then.
    if (named.empty()
        || (goods == TypedGoods::may_be_others
            && agreed("Hai già scritto " + named
                    + " senza ordine. È altra merce, da aggiungere a quella dell'ordine?",
                "È &altra merce", "È la &stessa")))
        return false;
    for (std::size_t i = 0; i < ordered.size(); ++i) {
        Row& row = *ordered[i];
        const auto is_same_goods = [&](const Row* other) { return is_same(row, *other); };
        // The last ordered row of the same goods takes all that is typed. With 5 and 4 typed for
        // an order of 6, `open` goes from 6 to 1 to -3, and both rows become the order's.
        const bool takes_rest = goods == TypedGoods::may_be_others
            && std::none_of(ordered.begin() + i + 1, ordered.end(), is_same_goods);
        rules::Dec open = row[columns.pieces];
        // Searched anew after each step, since erasing spoils the iterator and `open` has changed.
        // For 4 ordered pieces, typed rows of 10 and 4 give the second, and the 10 stay whole.
        const auto next = [&] {  // that has as many pieces, or else the first
            const auto as_many = std::ranges::find_if(typed,
                [&](const Row* other) { return is_same_goods(other) && (*other)[columns.pieces] == open; });
            return as_many != typed.end() ? as_many : std::ranges::find_if(typed, is_same_goods);
        };
        for (auto same = next(); same != typed.end() && (takes_rest || open.sign() != 0); same = next()) {
            Row& taken = **same;
            const rules::Dec all = taken[columns.pieces];
            const rules::Dec pieces = takes_rest ? all : rules::part_of(open, all);
            // A row taken in part stays in `typed`; the next ordered row reads its pieces afresh,
            // so what `join` leaves in it counts.
            if (pieces == all)
                typed.erase(same);
            open = open - pieces;
            join(taken, row, pieces);
        }
        rows.remove(row);
    }
    return true;
}

}
