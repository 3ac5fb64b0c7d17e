// What rests on a quantity, an amount or a customer that somebody has changed in the file of a stored card:
// it follows, as when he types them at the desk.
#pragma once

#include "norvo/cards/card_record.h"

namespace norvo {

// `came` is to take the place of `own`. A field that it has as `own` does, while what it rests on has
// changed, is worked out anew; what the file itself has changed stays. Rows are known by their places. A
// confirmed document or order keeps its terms and totals, which the books have.
void follow_changes(Code archive, Card& own, Card& came);

}
