// A movement of stock that somebody has changed in a sheet, or made there of another one's lines, typed into
// its card: what rests on its causal, its party, its day and its articles follows by the rules that keys
// reach.
#pragma once

#include "norvo/cards/card_record.h"

namespace norvo {

enum class SheetMovement { changed, copied, typed };

struct TypedMovement {
    std::int32_t refused = 0;  // 0, or why the card doesn't take it,
    Code field = 0;            // and at which of its fields;
    std::int32_t warning = 0;  // or what a save would ask
};

// Only what differs from `former` is typed. Of one that somebody has `typed` there that is blank, and its
// causal tells of which kind it is. `came` is then what a save at the desk would write; a refusal
// leaves it as it was.
TypedMovement type_movement(SheetMovement as, Card& former, Card& came);

}
