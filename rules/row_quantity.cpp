#include "rules/row_quantity.h"

#include "rules/settings.h"

namespace rules {

bool RowUnit::converts() const
{
    return quantity.sign() != 0 && pieces.sign() != 0 && quantity != pieces;
}

Dec RowUnit::pieces_in(const Dec& part) const
{
    return converts() ? part.times(pieces, 6).over(quantity.widened(4), settings().quantity_decimals) : part;
}

Dec RowUnit::within(const Dec& available, const Dec& part) const
{
    if (pieces_in(part).compare(available) <= 0)
        return part;
    if (available.sign() <= 0)
        return {};
    return converts() ? holding(available).at(0, Rounding::cut) : available;
}

// Records have more room for a figure that doesn't carry zeros behind it.
static Dec shortened(const Dec& figure)
{
    int decimals = figure.decimals();
    while (decimals > settings().quantity_decimals && figure.at(decimals - 1) == figure)
        --decimals;
    return figure.at(decimals);
}

Dec RowUnit::holding(const Dec& of_pieces) const
{
    return converts() ? shortened(of_pieces.times(quantity, 6).over(pieces.widened(7), 6)) : of_pieces;
}

}
