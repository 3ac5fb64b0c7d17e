// A colleague may delete a party or an article under a card that nobody has saved yet.
#pragma once

#include "norvo/cards/card.h"

#include <optional>

namespace norvo {

// Looks at what is new on the card, and refuses the first code that has gone. Without `article` rows may name
// what isn't on file.
std::int32_t refuse_deleted_codes(CardLogic& card, FieldId party, std::optional<FieldId> article);

}
