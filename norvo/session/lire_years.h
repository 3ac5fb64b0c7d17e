// Windows ask about lire only where a company still has a year in lire.
#pragma once

#include "norvo/session/company_records.h"
#include "records/SYST.h"
#include "rules/settings.h"

namespace norvo {

inline bool has_lire_years()
{
    constexpr int lire = static_cast<int>(rules::Currency::lire);
    return company_status()[SYST::currency] == lire || company_status()[SYST::previous_year_currency] == lire;
}

}
