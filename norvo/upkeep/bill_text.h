// Bills as the lists of other programs have them: a line each, with an amount that the card only works out.
#pragma once

#include "database/records.h"
#include "records/DBEF.h"

#include <span>
#include <vector>

namespace norvo {

enum class ListOf { norvo, another_program };

// Gives each document of the bill its instalment. `given` are the fields that the line had, and become those
// that the card takes. Answers why the bill is refused, or a warning, or 0.
std::int32_t complete_bill(RecordRef<DBEF::Stored> bill, std::vector<Field>& given, ListOf list);

// That which is here for the same instalment; empty: there is none.
std::vector<std::byte> known_bill(RecordView<DBEF::Stored> bill);

// Of a bill that is here its card only works out the amount: one that the list has changed becomes that of
// its one document. `given` has this instalment, too. False: the amount can't be taken.
bool take_amount(RecordRef<DBEF::Stored> bill, RecordView<DBEF::Stored> card, std::span<const Field> given);

}
