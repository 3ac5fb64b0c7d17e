/*
 * Converts quantities between a row's own unit and pieces by the ratio of the row's two figures.
 * pieces_in() and holding() ask converts() first, then multiply before they divide, so that the
 * ratio itself is never rounded. within() and covering() build on holding() and bring its result
 * down or up to whole units.
 */
#include "rules/row_quantity.h"

#include "rules/money.h"

namespace rules {

LireEuro RowQuantity::at(const LireEuro& price) const
{
    return amount_of(quantity, price);
}

static bool converts(const RowUnit& unit)
{
    // Each of the two is a divisor somewhere below, so neither may be 0.
    return unit.quantity.sign() != 0 && unit.pieces.sign() != 0 && unit.quantity.typed() != unit.pieces;
}

Dec RowUnit::pieces_in(const RowQuantity& part) const
{
    if (!converts(*this))
        return part.typed();
    return part.typed().times(pieces, 6).over(quantity.typed().widened(4), settings().quantity_decimals);
}

Dec RowUnit::all_pieces() const
{
    return converts(*this) ? pieces : quantity.typed();
}

// Records have more room for a figure that doesn't carry zeros behind it.
static Dec shortened(const Dec& figure)
{
    int decimals = figure.decimals();
    while (decimals > settings().quantity_decimals && figure.at(decimals - 1) == figure)
        --decimals;
    return figure.at(decimals);
}

RowQuantity RowUnit::holding(const Dec& of_pieces) const
{
    if (!converts(*this))
        return RowQuantity(of_pieces);
    return RowQuantity(shortened(of_pieces.times(quantity.typed(), 6).over(pieces.widened(7), 6)));
}

RowQuantity RowUnit::covering(const Dec& least) const
{
    return converts(*this) ? RowQuantity(holding(least).typed().at(0, Rounding::up)) : RowQuantity(least);
}

RowQuantity RowUnit::within(const Dec& available, const RowQuantity& part) const
{
    if (pieces_in(part).compare(available) <= 0)
        return part;
    if (available.sign() <= 0)
        return {};
    // Where 2 boxes are 24 pieces, 30 in stock make 2,5 boxes: of 3 asked, 2 leave.
    const Dec possible = holding(available).typed();
    return RowQuantity(converts(*this) ? possible.at(0, Rounding::cut) : possible);
}

}
