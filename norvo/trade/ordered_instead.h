// Another article is typed over goods of an order: the parcel held another size, say, that was ordered too.
// Beside the order's goods it would leave that open, and the next delivery would bring it again.
#pragma once

#include "database/records.h"
#include "norvo/trade/article_units.h"
#include "rules/bounds.h"
#include "rules/evasion.h"

#include <optional>

namespace norvo {

struct FormerGoods {
    std::string unit;
    rules::Dec pieces;  // the new quantity may be typed ahead
};

// What comes of the order in their place: no more than is open, in their unit if the article has that.
template <class Orders> struct OrderedInstead {
    Record<typename Orders::Row> row;
    rules::RowQuantity ordered;  // in the order's unit
    std::string unit;
    rules::RowQuantity quantity;
    rules::Units units;  // as they were ordered

    rules::UnitTerms in_unit(const rules::UnitTerms& ordered_terms) const
    {
        return rules::terms_in_unit(ordered_terms, row[Orders::row_unit], unit, units);
    }
};

// `still_open` says how many pieces of an order's row the card may still take.
template <class Orders, class StillOpen>
std::optional<OrderedInstead<Orders>> find_ordered_instead(std::int32_t order,
    RecordView<DBMG::Stored> article, const FormerGoods& former, const StillOpen& still_open)
{
    if (former.pieces.sign() <= 0)
        return {};
    for (const auto& row : scan(Orders::rows_by_head(order))) {
        if (row[Orders::article] != article[DBMG::MGCD])
            continue;
        const rules::Dec open = still_open(row);
        if (open.sign() <= 0)
            continue;
        const rules::Dec pieces = rules::lesser(former.pieces, open);
        const rules::RowUnit as_ordered = rules::unit_of<Orders>(row);
        const std::string ordered_unit = row[Orders::row_unit];
        const rules::Units units = units_of(article, ordered_unit, as_ordered);
        const std::string unit = has_unit(units, former.unit) ? former.unit : article[DBMG::unit];
        const rules::RowQuantity ordered = as_ordered.holding(pieces);
        return OrderedInstead<Orders> {Record<typename Orders::Row>(row.bytes()), ordered, unit,
            unit == ordered_unit ? ordered : rules::quantity_in(unit, pieces, units), units};
    }
    return {};
}

}
