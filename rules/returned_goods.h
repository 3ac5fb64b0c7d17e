// Rows that were ordered below zero: goods that are to come back, or a rebate. Beside goods that leave they
// stand below zero, as they were ordered; in what does nothing but take back, above.
#pragma once

#include "records/DBMV.h"
#include "rules/document_kind.h"
#include "rules/evasion.h"
#include "rules/money.h"

#include <algorithm>
#include <functional>
#include <utility>

namespace rules {

// Whether a document has a row of an order on the other side of zero, by the sign that it was ordered with.
constexpr bool turns(int ordered, DocumentKind kind)
{
    return ordered < 0 && kind == DocumentKind::credit_note;
}

// The order's quantity as the document has it.
template <class Quantity> Quantity in_document(const Quantity& quantity, int ordered, DocumentKind kind)
{
    return turns(ordered, kind) ? -quantity : quantity;
}

// The same for a movement of this kind.
template <class Orders> constexpr bool turns(int ordered, std::int32_t kind_of_movement)
{
    return ordered < 0 && kind_of_movement == (Orders::purchases ? DBMV::unload : DBMV::load);
}

// What a movement's row has evaded of the order's row that it names.
struct Moved {
    Dec pieces;
    LireEuro value;
    bool are_all = false;  // that the order still awaited, as a person has said
};

template <class Orders>
Moved moved_by(RecordView<typename Orders::Row> ordered, RecordView<DBRM::Stored> by,
    const std::function<std::int32_t(std::int32_t)>& kind_of_movement)
{
    const int sign = ordered[Orders::ordered].sign();
    const Moved as_moved {pieces_of(by), by[DBRM::quantity].at(by[DBRM::unit_value]),
        static_cast<bool>(by[DBRM::completes_order])};
    const bool is_turned
        = sign < 0 && by[DBRM::quantity].sign() > 0 && turns<Orders>(sign, kind_of_movement(by[DBRM::head]));
    return is_turned ? Moved {-as_moved.pieces, -as_moved.value} : as_moved;
}

// What all movements have evaded of an order's row. Each is added as it was typed, for who has said that two
// shorter rolls are all has said nothing of a third.
template <class Orders> class EvadedRow {
public:
    explicit EvadedRow(RecordView<typename Orders::Row> ordered)
        : ordered(ordered.bytes())
    {
    }

    void add(const Moved& next)
    {
        pieces = pieces + next.pieces;
        all_value = sum(all_value, next.value);
        if (next.are_all)
            ordered.set(Orders::carried_over, evaded_by<Orders>(ordered, std::exchange(pieces, Dec()), true));
    }
    RowQuantity quantity() const { return evaded_by<Orders>(ordered, pieces, false); }
    LireEuro value() const { return all_value; }

private:
    Record<typename Orders::Row> ordered;  // as if all until the last answer were carried over
    Dec pieces;                            // since then
    LireEuro all_value;
};

template <class Rows> void sort_as_typed(Rows& rows_of_movements)
{
    std::ranges::sort(
        rows_of_movements, {}, [](const auto& row) { return std::pair(row[DBRM::head], row[DBRM::row]); });
}

}
