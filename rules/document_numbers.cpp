/*
 * Tells from the year's start and a type's two counters whether both years share one series, and
 * reads or writes the counters to match.
 */
#include "rules/document_numbers.h"

#include "rules/document_kind.h"
#include "rules/settings.h"

namespace rules {

bool invoices_go_on(DayNumber years_start)
{
    const CalendarDate start = calendar_date(years_start);
    // A year from 1 July goes on; one from 1 January, or without a start, doesn't.
    return years_start != 0 && (start.month != 1 || start.day != 1);
}

bool numbers_go_on(RecordView<TBTD::Stored> type, DayNumber years_start)
{
    return invoices_go_on(years_start) && is_posted_to_the_ledger(kind_of(type));
}

bool counts_years_together(RecordView<TBTD::Stored> type)
{
    return numbers_go_on(type, settings().this_year.start) && type[TBTD::TDu2] >= 0
        && type[TBTD::TDu1] >= type[TBTD::TDu2];
}

std::int32_t last_number(RecordView<TBTD::Stored> type, bool of_previous_year)
{
    return type[of_previous_year && !counts_years_together(type) ? TBTD::TDu2 : TBTD::TDu1];
}

void set_last_number(Record<TBTD::Stored>& type, bool of_previous_year, std::int32_t number)
{
    // Asked before either counter is written, since the answer depends on both.
    const bool together = counts_years_together(type);
    if (together || of_previous_year)
        type.set(TBTD::TDu2, number);
    if (together || !of_previous_year)
        type.set(TBTD::TDu1, number);
}

}
