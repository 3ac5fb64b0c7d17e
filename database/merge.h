// One record changed in two places: each keeps what it changed.
#pragma once

#include "database/keys.h"

#include <vector>

namespace database {

// The current record with what differs between `seen`, as the writer read it, and `written`; all three have
// the archive's length. A field is taken as a whole, so a figure is never mixed from two; marks are
// taken one by one. Where no field is
// named, neighbouring bytes that changed on either side belong together.
std::vector<std::byte> merge_changes(
    const Archive& archive, ConstBytes current, ConstBytes seen, ConstBytes written);

// A counter in a shared record: of two raised values the larger stays; one that the writer lowered is his
// wish.
std::int32_t merged_counter(std::int32_t seen, std::int32_t written, std::int32_t current);

}
