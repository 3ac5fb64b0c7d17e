// What a document type has counted in the two fiscal years that may be open. Numbers begin anew with each,
// but a calendar year can't have two invoices of one number: where the new year begins within it, theirs go
// on.
#pragma once

#include "kt4/base/date.h"
#include "records/TBTD.h"

namespace rules {

bool invoices_go_on(DayNumber years_start);
bool numbers_go_on(RecordView<TBTD::Stored> type, DayNumber years_start);
// Both years take their numbers from one series, until somebody lets this one begin anew.
bool counts_years_together(RecordView<TBTD::Stored> type);

inline constexpr std::int32_t borrows_numbers = -1;  // as its last number: it has those of another type
std::int32_t last_number(RecordView<TBTD::Stored> type, bool of_previous_year);
void set_last_number(Record<TBTD::Stored>& type, bool of_previous_year, std::int32_t number);

// The field that has the day of the last document.
constexpr auto last_date(bool of_previous_year)
{
    return of_previous_year ? TBTD::TDd2 : TBTD::TDd1;
}

}
