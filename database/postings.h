// What a card's write works out beside storing it. All of it runs inside the transaction of that write.
#pragma once

#include "database/archive.h"
#include "database/keys.h"

namespace database {

// Rows repeat some of their head's fields, so that their own keys find them by party, date and fiscal year.
void post_head_to_row(const Archive& heads, ConstBytes head, std::span<std::byte> row);

}
