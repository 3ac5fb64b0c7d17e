// Open items as the lists of other programs have them: a line each, with a total or what is left of it, and
// with the day on which it falls due.
#pragma once

#include "database/records.h"
#include "records/DBPA.h"

#include <span>
#include <vector>

namespace norvo {

struct ItemPart {
    std::vector<std::byte> record;
    bool has_balance;  // says what is left, though it be nothing
};

// The item of a document that has a line for each instalment. Answers why it isn't sure what falls due when,
// or 0.
std::int32_t join_parts(std::span<const ItemPart> parts, RecordRef<DBPA::Stored> item);

// That which is here for the same document; empty: there is none.
std::vector<std::byte> known_item(RecordView<DBPA::Stored> item);

// Works out what the card needs from what the line has. `given` are the fields that it had, and become those
// that the card takes. Answers why the item is refused, or a warning, or 0.
std::int32_t complete_open_item(RecordRef<DBPA::Stored> item, std::vector<Field>& given);

}
