// The page of a VAT settlement: each register by VAT code, then the way to what is to be paid.
#pragma once

#include "layouts/LIQI.h"
#include "norvo/accounting/prints/vat_year.h"
#include "norvo/prints/report.h"

namespace norvo {

using SettlementReport = Report<layouts::LIQI::Stored>;

void print_settlement(SettlementReport& report, const Settlement& settlement);
void print_annual_settlement(SettlementReport& report, const AnnualSettlement& year);

}
