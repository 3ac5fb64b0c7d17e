// Quantities in the unit of their own row: two boxes here, 24 pieces there. What counts over several rows, or
// beside an article's own figures, is in pieces, the article's first unit.
#pragma once

#include "rules/decimal.h"

namespace rules {

// What the unit of a row holds, by the row's own two figures: 2 boxes are 24 pieces. An article whose
// conversion is changed later doesn't change the rows that exist. A row without one of the figures is counted
// in pieces.
struct RowUnit {
    Dec quantity;
    Dec pieces;

    Dec pieces_in(const Dec& part) const;     // 1 box: 12, with the company's decimals
    Dec holding(const Dec& of_pieces) const;  // 5 pieces: 0,416667 boxes, so that the way back gives 5
    Dec all_pieces() const { return pieces_in(quantity); }
    // As much of a part as so many pieces in stock allow; a box leaves whole or not at all.
    Dec within(const Dec& available, const Dec& part) const;

private:
    bool converts() const;
};

}
