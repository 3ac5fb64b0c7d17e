// The two steps from one fiscal year to the next: the new one is opened beside the old, and later the old one
// is closed.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/error.h"
#include "norvo/prints/range.h"

namespace norvo {

// It begins the day after, and ends a year later: on the last day of its month where this one does.
Range<DayNumber> year_after(DayNumber last_day);

// The step that is due, all or nothing. Afterwards the session works on the current year. The person has been
// told what came of it, and of a failure too; `before_telling` a success, it may go to another year.
Result partenza_chiusura_esercizio(void (*before_telling)() = nullptr);

}
