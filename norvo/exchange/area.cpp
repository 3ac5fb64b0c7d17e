#include "norvo/exchange/area.h"

#include "norvo/exchange/balance_sheet_filing.h"
#include "norvo/exchange/bills_print.h"
#include "norvo/exchange/presentation.h"

namespace norvo {

static constexpr Command commands[] = {
    panel<BalanceSheetPanel>(),
    panel<BillAssignment>(),
    panel<BillsPrint>(),
    panel<PresentationList>(),
};

Area exchange_area()
{
    return {.commands = commands};
}

}
