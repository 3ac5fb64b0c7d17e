// A balance sheet as the XBRL 2.1 instance that the business register takes.
#pragma once

#include "norvo/accounting/prints/balance_sheet.h"
#include "records/TBUT.h"

namespace norvo {

// The whole file, in ISO-8859-1. A line without an element's name, or an amount of zero, gives no fact. After
// a forced print each fact says which line it came from, and no taxonomy accepts the file.
std::string xbrl_instance(const FinancialStatement& statement, RecordView<TBUT::Stored> company);

// The first line whose element has a name that XML can't hold; none when all are good.
const rules::SheetLine* line_with_bad_element(const FinancialStatement& statement);

}
