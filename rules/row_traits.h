// How rows of orders are told apart when others change their places: see follow_rows() in rules/evasion.h.
#pragma once

#include "rules/evasion.h"

namespace rules {

template <class Orders> RowTraits traits_of(RecordView<typename Orders::Row> row)
{
    const RowUnit unit = unit_of<Orders>(row);
    return {row[Orders::article], unit.all_pieces(), unit.pieces_in(row[Orders::evaded])};
}

}
