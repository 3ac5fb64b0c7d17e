// Rows that were ordered below zero: goods that are to come back, or a rebate. Beside goods that leave they
// stand below zero, as they were ordered; in what does nothing but take back, above.
#pragma once

#include "records/DBMV.h"
#include "rules/document_kind.h"
#include "rules/evasion.h"

#include <functional>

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

    Moved& operator+=(const Moved& other)
    {
        pieces = pieces + other.pieces;
        value = sum(value, other.value);
        are_all |= other.are_all;
        return *this;
    }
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

}
