// Quantities in the unit of their own row, and what they are in pieces, the article's first unit.
//
//     const RowUnit boxes {row[DBRO::quantity], row[DBRO::fiscal_quantity]};
//     stock = stock - boxes.pieces_in(leaving);
#pragma once

#include "rules/record.h"

namespace rules {

// A quantity in the unit of its own row: two boxes here, 24 pieces there. It has no sum and no comparison.
// What counts over several rows, or beside an article's own figures, is in pieces: a Dec.
class RowQuantity {
public:
    RowQuantity() = default;
    explicit RowQuantity(const Dec& typed)
        : quantity(typed)
    {
    }
    template <std::integral Number>
    RowQuantity(Number typed)
        : quantity(static_cast<std::int64_t>(typed))
    {
    }

    Dec typed() const { return quantity; }     // to be shown or printed beside its unit
    LireEuro at(const LireEuro& price) const;  // the price of that same unit: the row's, never the article's
    int sign() const { return quantity.sign(); }
    RowQuantity operator-() const { return RowQuantity(-quantity); }

private:
    Dec quantity;
};

// What the unit of a row holds, by the row's own two figures: 2 boxes are 24 pieces. An article whose
// conversion is changed later doesn't change the rows that exist. A row without one of the figures is counted
// in pieces.
struct RowUnit {
    RowQuantity quantity;
    Dec pieces;

    Dec pieces_in(const RowQuantity& part) const;  // 1 box: 12, with the company's decimals
    RowQuantity holding(
        const Dec& of_pieces) const;  // 5 pieces: 0,416667 boxes, so that the way back gives 5
    Dec all_pieces() const;           // to the last digit
    // As much of a part as so many pieces in stock allow; a box leaves whole or not at all.
    RowQuantity within(const Dec& available, const RowQuantity& part) const;
    RowQuantity covering(const Dec& least) const;  // as many whole boxes as so many pieces need
};

}

template <> struct stored::As<rules::RowQuantity> {
    using Given = const rules::RowQuantity&;
    static rules::RowQuantity read(ConstPlace place) { return rules::RowQuantity(rules::Dec(place)); }
    static void write(Place place, Given value) { value.typed().store(place); }
};

// For what counts how much was typed, in whatever units.
template <class Of>
constexpr TypedField<Of, rules::Dec> typed(const TypedField<Of, rules::RowQuantity>& field)
{
    return {field};
}
