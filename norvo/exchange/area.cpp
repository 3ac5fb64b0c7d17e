#include "norvo/exchange/area.h"

#include "norvo/exchange/bills_print.h"
#include "norvo/exchange/presentation.h"

namespace norvo {

static constexpr Command commands[] = {
    panel<BillAssignment>(),
    panel<BillsPrint>(),
    panel<PresentationList>(),
};

Area exchange_area()
{
    return {.commands = commands};
}

}
