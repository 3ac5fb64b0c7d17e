// Open items as the lists of other programs have them: a line each, with a total or what is left of it, and
// with the day on which it falls due.
#pragma once

#include "database/records.h"
#include "records/DBPA.h"

#include <optional>
#include <span>
#include <vector>

namespace norvo {

// The item of a document that has a line for each instalment. None: they don't tell what falls due when.
std::optional<Record<DBPA::Stored>> item_of_parts(std::span<const std::vector<std::byte>> lines);

// That which is here for the same document; empty: there is none.
std::vector<std::byte> known_item(RecordView<DBPA::Stored> item);

// Works out what the card needs from what the line has. `given` are the fields that it had, and become those
// that the card takes. Answers why the item is refused, or a warning, or 0.
std::int32_t complete_open_item(RecordRef<DBPA::Stored> item, std::vector<Field>& given);

}
