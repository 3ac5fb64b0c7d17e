// Due dates that somebody has typed on an order hold for the document that delivers it.
#pragma once

#include "norvo/sales/document.h"
#include "records/DBOR.h"

namespace norvo {

// For a totalled document whose due dates have just been worked out. Those of the order of its goods take
// their place, each with its share of what the document asks for at its due dates. They differ where it has
// other goods too, or one of them has passed.
enum class OrderedDates { none, taken, differ };
// Those that were typed on `earlier` come before them: the delivery notes that an invoice is made of, which
// agree on their days, or the draft before its order was corrected.
OrderedDates take_ordered_dates(Document& document, std::span<const Document> earlier = {});
// Whether somebody has typed days on the order. A document of several orders has those of none.
bool has_typed_days(RecordView<DBOR::Stored> order);
// The days that somebody has typed; none where they are as the terms give them.
std::vector<DayNumber> typed_days(const Document& document);
// Its terms leave the day to each document, as "on the agreed day" does, and nobody has typed it: the first
// one that they propose. Else 0.
DayNumber day_in_place_of_typed(const Document& document);

}
