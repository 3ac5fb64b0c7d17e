// What rests on a quantity, an amount or a customer that somebody has changed in the file of a stored card:
// it follows, as when he types them at the desk.
#pragma once

#include "norvo/cards/card_record.h"

namespace norvo {

// `came` differs from `own`, and is to take its place or was copied from its lines. What nobody types, as the
// pieces in three boxes, is worked out anew, and so is what the file has as it was, while what it rests on
// has changed. What the file itself has changed stays. Rows are known by their places. A confirmed document
// or order keeps its terms and totals, which the books have.
void follow_changes(Code archive, Card& own, Card& came);

}
