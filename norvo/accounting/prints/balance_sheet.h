// The statutory balance sheet on paper. Its panel and its XBRL file are in norvo/exchange.
#pragma once

#include "norvo/prints/options.h"
#include "panels/STCE.h"
#include "rules/balance_sheet_lines.h"
#include "rules/settings.h"

#include <optional>

namespace norvo {

// What was printed.
struct FinancialStatement {
    rules::FiscalYear current;  // it ends with the day of the balances
    rules::FiscalYear previous;
    bool rounded = true;
    bool forced = false;  // the print was
    std::vector<rules::SheetLine> lines;
};

// False when the fixed codes or the options lack an item that rounding needs; the person has been told.
bool balance_sheet_can_be_made(const STCE::Options& wanted);
// Nothing unless all its pages went out.
std::optional<FinancialStatement> print_balance_sheet(const STCE::Options& wanted);

}
