// What somebody has changed in a sheet of a journal entry, typed into its card: what rests on it follows, and
// is refused, by the rules that keys reach.
#pragma once

#include "norvo/accounting/journal_entry.h"
#include "norvo/cards/card_record.h"

#include <vector>

namespace norvo {

struct TypedEntry {
    struct Said {
        std::int32_t code = 0;
        Code field = 0;
    };
    Said refusal = {};                // the entry is as it came then
    std::vector<Said> warnings = {};  // which a person would have been asked about, or cells that don't count
};

JournalEntry entry_in(Card& card);

// To be called once of a card that was read, before it is typed: its rows get the order that the ledger has
// for its reason, each with the place that it has in `own` by now. A sheet may come again when lines were
// added or taken out. 0: it is new.
void find_lines(Card& own, Card& came);

// `came` differs from the stored `own`, and gets what a save at the desk would write: `own` itself where only
// cells have stayed behind that follow from others. What is typed is what differs from `left`: the entry as
// it was when its lines were written, if somebody knows that.
TypedEntry type_changed_entry(Card& own, Card& came, Card* left = nullptr);
// `came` was copied from the lines of `original`. It gets what the card's copy would, with a number of its
// own.
TypedEntry type_copied_entry(Card& original, Card& came);
// Somebody has typed `came` there: what he has left empty is as a new card has it.
TypedEntry type_new_entry(Card& came);

}
