// What nobody can type any more into a card: an invoice whose entry, open item and paper say the same, an
// order that was delivered, a fee that was remitted. A sheet doesn't change it either.
#pragma once

#include "norvo/cards/card_record.h"

#include <string>
#include <vector>

namespace norvo {

struct LockedCells {
    std::int32_t refused = 0;             // why the whole card can't be changed, or 0
    std::vector<std::string> words = {};  // what the sheet had otherwise, and why it stays
};

// `came` is to take the place of the stored `own`, and gets back what its card locks: fields, rows that can't
// go, and none that can't come. Entries and movements of stock are typed instead, and refused there.
LockedCells keep_locked(const archinfo& archive, Card& own, Card& came);

}
