// A delivery note as the message DESADV: who gets what, in which parcel, before the goods arrive.
#pragma once

#include "kt4/base/date.h"
#include "norvo/cards/card_files.h"

#include <span>

// By its internal number. Names what the customer's program would refuse, and then writes nothing.
Result export_ddt(std::int32_t document, norvo::SentFile& sent);

bool date_is_holiday(std::span<const DayNumber> holidays, DayNumber day);

namespace norvo::edi {

// Two days after the note, on a day that somebody works.
DayNumber expected_delivery(DayNumber note, std::span<const DayNumber> holidays);

}
