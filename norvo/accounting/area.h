// The ledger: customers and suppliers, accounts, journal entries, open items, assets, and their prints.
#pragma once

#include "norvo/cards/area.h"

namespace norvo {

Area accounting_area();

}
