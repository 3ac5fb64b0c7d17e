// When payment terms fall due, as other programs list it: in their description, or with the days of each
// instalment from the invoice, where our card has those since the instalment before.
#pragma once

#include "norvo/upkeep/list_line.h"
#include "records/TBPG.h"

namespace norvo {

enum class DayColumns { as_on_card, from_invoice };

// The line gets what follows from its description, which may be longer than the card's, and from its days.
// `known` is the stored card, or blank: what it has stays while the list calls it the same and has no days.
// False: they are missing, and a person has to look.
bool complete_payment_days(std::string_view description, RecordRef<TBPG::Stored> terms,
    RecordView<TBPG::Stored> known, ListCells& line, DayColumns columns);

}
