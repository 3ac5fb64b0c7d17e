/*
 * Works out weight and parcels from an article's card and a row's quantity; parcels are reckoned
 * without the sign, which comes back last, so that returns round like sales.
 */
#include "rules/shipping.h"

namespace rules {

Dec weight_of_piece(RecordView<DBMG::Stored> article)
{
    const Dec typed = article[DBMG::weight];
    return typed.sign() == 0 && article[DBMG::unit] == "KG" ? Dec(1) : typed;
}

static Dec pieces_in_box(RecordView<DBMG::Stored> article)
{
    const int packed = article[DBMG::in_packages] ? article[DBMG::package_quantity] : 0;
    return packed > 0 ? Dec(packed) : Dec(article[DBMG::conversion]);
}

Dec parcels_of(RecordView<DBMG::Stored> article, const RowUnit& row)
{
    const Dec box = pieces_in_box(article);
    const Dec typed = row.quantity.typed().absolute(), pieces = row.pieces.absolute();
    // With boxes of 12, 30 loose pieces take 3 boxes; 2.5 typed boxes round up to 3.
    const bool is_loose = typed == pieces && box.compare(Dec(1)) > 0;
    const Dec boxes = is_loose      ? RowUnit {1, box}.covering(pieces).typed()
        : typed.compare(pieces) < 0 ? typed.at(0, Rounding::up)
                                    : pieces;
    const Dec parcels = boxes.times(article[DBMG::parcels], 4);
    return row.pieces.sign() < 0 ? -parcels : parcels;
}

}
