// What calculations know of a company, gathered from its records: the same for windows and for postings.
#pragma once

#include "database/client.h"
#include "records/SYST.h"
#include "rules/settings.h"

namespace database {

// Gives the entry of a table that has the code, or without code the company's own record; false when there is
// none. The settings keep it, to look up discounts.
using CompanyRecords = std::function<bool(Code archive, std::string_view code, RecordBytes record)>;

// Those of the current year.
rules::Settings company_settings(const CompanyRecords& read);

// Last year's first, as long as that isn't closed.
DayNumber first_open_day(RecordView<SYST::Stored> status);

}
