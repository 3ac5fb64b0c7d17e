// A sale at the till is invoiced afterwards. Its goods have left already, so the invoice moves none.
#pragma once

#include "norvo/sales/document.h"

namespace norvo {

struct ReceiptName {
    DayNumber date = 0;
    int number = 0;  // or the till's next of that day
    int till = 0;
};

// Adds a row that names the receipt and one for each article sold, at its price without VAT. A refusal
// changes nothing.
Result fattura_da_scontrino(Trade& document, const ReceiptName& name);

}
