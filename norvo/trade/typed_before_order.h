// Goods that a person has typed before he names their order, which then brings them again.
#pragma once

#include "norvo/cards/rows.h"
#include "norvo/trade/trade_fields.h"

#include <functional>
#include <set>
#include <string>

namespace norvo {

struct OrderedColumns {
    Role<std::string> article;
    Role<rules::RowQuantity> quantity;
    Role<rules::Dec> pieces;
    Role<std::int32_t> order;
    Role<std::string> unit;
};

// Lets `take` bring the orders of these articles as if nobody had typed them: with the terms of their heads,
// and from all of the stock. Answers the last row that stands before those of the orders.
int take_orders_of_typed(Rows& rows, const std::set<std::string>& articles, const OrderedColumns& columns,
    const std::function<void()>& take);

enum class TypedGoods {
    may_be_others,     // where the person says no, the last order gets what is beyond them
    are_in_part_other  // so many as its row has are the order's
};

// The order's rows stand behind `last_typed`. Where the person says that they are the same goods, `join`
// makes the typed row, or so many pieces of it, the order's; the ordered row that it stands for goes.
// False: it is other goods, and all rows stay.
bool join_typed_rows(Rows& rows, int last_typed, TypedGoods goods, const OrderedColumns& columns,
    const std::function<void(Row& typed, const Row& ordered, const rules::Dec& pieces)>& join);

}
