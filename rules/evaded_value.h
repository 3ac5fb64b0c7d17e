// What of an order has left is worth what it was then: the row's price may have changed since.
#pragma once

#include "rules/evasion.h"
#include "rules/exchange_rates.h"

namespace rules {

template <class Orders> LireEuro evaded_value(RecordView<typename Orders::Row> row)
{
    return sum(row[Orders::evaded].at(row[Orders::row_net_price]), row[Orders::evaded_difference]);
}

// For a row that had another price, or another unit. In another currency all is worth today's price.
template <class Orders>
void keep_evaded_value(RecordRef<typename Orders::Row> row, RecordView<typename Orders::Row> before)
{
    const Dec pieces = unit_of<Orders>(before).pieces_in(before[Orders::evaded]);
    const LireEuro at_its_price = unit_of<Orders>(row).holding(pieces).at(row[Orders::row_net_price]);
    const bool is_same_money = row[Orders::row_currency] == before[Orders::row_currency];
    row.set(Orders::evaded_difference,
        is_same_money ? sum(evaded_value<Orders>(before), -at_its_price) : LireEuro());
}

// So much is evaded by now, by movements of this value. When some of it was taken back, that tells at which
// price the rest left; where movements are gone, or in other money, what came back had the mean price.
template <class Orders>
void set_evaded(RecordRef<typename Orders::Row> row, const RowQuantity& now, const LireEuro& moved)
{
    const Dec before = row[Orders::evaded].typed();
    const LireEuro difference = row[Orders::evaded_difference];
    if (now.typed().absolute().compare(before.absolute()) < 0 && difference != LireEuro()) {
        const bool is_known
            = row.blank(Orders::carried_over) && !is_foreign(row.characters(Orders::row_currency));
        row.set(Orders::evaded_difference,
            is_known ? sum(moved, -now.at(row[Orders::row_net_price]))
                     : amount_of(now.typed(), unit_price_of(difference, before)));
    }
    row.set(Orders::evaded, now);
}

}
