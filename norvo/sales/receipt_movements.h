// What a till has sold and taken back leaves the stock and comes in again.
#pragma once

#include "kt4/base/error.h"

#include <cstdint>

namespace norvo {

// An unload of what a receipt has sold and a load of what it has taken back, by the causals of the fixed
// codes, and the receipt counts as moved. Without a known customer they are the till's. All of it or nothing;
// a receipt that is gone moves none.
Result crea_mv_da_sn(std::int32_t receipt);

}
