// A day outside the fiscal year that the session works on: what is saved with it counts in this year all the
// same.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/error.h"
#include "norvo/cards/card.h"
#include "norvo/prints/range.h"

namespace norvo {

struct Refusal;

// Before a save: says in which year `what` will count, and the way to the other one. 0 when the day in the
// card's field `date` is of this year, is the one that the card was read with, or the person agrees.
std::int32_t ask_about_year(CardLogic& card, std::string_view what, FieldId date, DayNumber date_as_read);

DayNumber first_open_day();  // last year's first, as long as that isn't closed
// Of a print of the journal: the entries of a closed year are in its copy. 0 when the day is blank, too.
std::int32_t refuse_closed_day(DayNumber first);

// The refusal of a day before the session's year: it names the way to the other one only while that is open.
Result refuse_earlier_day(DayNumber date);
// Refuses a day of the other year that is open: what is of that day stands there. 0 when it is blank, too.
Result check_year(DayNumber date);
// The same for both ends of a print's period.
Refusal check_period_in_year(const Range<DayNumber>& period);

bool year_has_begun();            // the session's year, which may be opened before its first day
std::int32_t refuse_later_day();  // than today

}
