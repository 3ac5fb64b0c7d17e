/*
 * Walks the expected goods once in order of delivery with a running stock. Rows before the first
 * day are folded into the opening figure; from then on each new line starts from the previous
 * line's `before` plus its `change`.
 */
#include "rules/future_stock.h"

#include "records/DBMV.h"

#include <algorithm>

namespace rules {

static Dec change_by(const ExpectedGoods& goods)
{
    // A row of kind 0 goes by its side: a sale of 5 gives -5, a purchase of 5 gives 5.
    const bool leaves = goods.kind == DBMV::unload || (goods.kind == 0 && !goods.purchase);
    return leaves ? -goods.quantity : goods.quantity;
}

FutureStock future_stock(
    const Dec& stock, std::vector<ExpectedGoods> expected, DayNumber first_day, FutureLines lines)
{
    // Merging by day looks only at the last line, so rows of one day must stand next to each
    // other.
    std::ranges::stable_sort(
        expected, {}, [](const ExpectedGoods& goods) { return std::pair(goods.delivery, goods.purchase); });
    FutureStock future {stock, {}};
    for (const ExpectedGoods& goods : expected) {
        FutureStock::Line* const last = future.lines.empty() ? nullptr : &future.lines.back();
        if (goods.delivery < first_day) {
            if (goods.kind != DBMV::between_deposits && goods.kind != DBMV::between_warehouses)
                future.at_start = future.at_start + change_by(goods);
        } else if (last && lines == FutureLines::one_a_day && last->first.delivery == goods.delivery) {
            last->change = last->change + change_by(goods);
            if (goods.order != last->first.order || goods.purchase != last->first.purchase)
                last->of_several_orders = true;
        } else {
            future.lines.push_back(
                {goods, false, last ? last->before + last->change : future.at_start, change_by(goods)});
        }
    }
    return future;
}

}
