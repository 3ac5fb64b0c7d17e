// What somebody has changed of a document, an order or a quote in a sheet, or made there of its lines, typed
// into the card's own forms: all that rests on it follows by the rules that keys reach.
#pragma once

#include "norvo/cards/card_record.h"

#include <string>
#include <vector>

namespace norvo {

enum class SheetCard { changed, copied, typed };

struct TypedCard {
    std::int32_t refused = 0;             // 0, or why the card doesn't take it,
    Code field = 0;                       // and at which of its fields
    std::vector<std::string> asked = {};  // what a person would have decided; all is as the sheet has it
    bool is_of_today = false;             // a copy that can't have its original's day any more
};

// Only what differs from the stored `former` is typed, in the order of the forms: into it, or into a copy
// that begins as the desk's does. Of one that somebody has `typed` there `former` is blank, and each filled
// cell goes into a new card. `came` is then what a save at the desk would write; a refusal leaves it as it
// was.
TypedCard type_card(SheetCard as, const archinfo& archive, Card& former, Card& came);

}
