// What a till has sold and taken back leaves the stock and comes in again.
#pragma once

#include "kt4/base/error.h"

#include <cstdint>
#include <functional>

namespace norvo {

// An unload of what a receipt has sold and a load of what it has taken back, by the causals of the fixed
// codes, and the receipt counts as moved. Without a known customer they are the till's. All of it or nothing;
// a receipt that is gone moves none. `movements_final` tells of one whose goods stay where they are, as its
// day has final stock cards: it counts as moved all the same.
//
// Who knows whether a movement has been made before calls `move` only where it hasn't: that answers its
// number, or 0 without goods.
using MoveOnce = std::function<Result(bool taken_back, const std::function<Result()>& move)>;
Result crea_mv_da_sn(std::int32_t receipt, const MoveOnce& once = {});

}
