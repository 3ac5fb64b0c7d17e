// What rests on a quantity, an amount or a customer that somebody has changed in the file of a stored card:
// it follows, as when he types them at the desk. Drafts of documents, orders and quotes needn't this, nor do
// journal entries: see typed_changes.h and typed_entries.h.
#pragma once

#include "norvo/cards/card_record.h"

namespace norvo {

// `came` differs from `own`, and is to take its place or was copied from its lines. The card is then as if
// somebody had typed at the desk what the sheet shows: a row's article, quantity, price and so on. What
// nobody types, as the pieces in three boxes, is worked out anew; so is what another customer brings. Rows
// are known by their places. What the books have of a confirmed invoice stays. The same file may come again:
// it then changes nothing more.
void follow_changes(Code archive, Card& own, Card& came);

}
