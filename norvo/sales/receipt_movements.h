// What a till has sold and taken back leaves the stock and comes in again.
#pragma once

#include "kt4/base/date.h"
#include "kt4/base/error.h"
#include "rules/receipt.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

namespace norvo {

// An unload of what a receipt has sold and a load of what it has taken back, by the causals of the till's
// card or else of the fixed codes, and the receipt counts as moved. Without a known customer they are the
// till's. All of it or nothing; a receipt that is gone moves none. `movements_final` tells of one whose goods
// stay where they are, by `stock_is_final`: it counts as moved all the same.
//
// Who knows which of its goods have been moved before calls `move` for the others alone: that answers the
// movement's number, or 0 where none of them is an article that is kept in stock.
using TillRows = std::vector<rules::ReceiptRow>;
using MoveOnce = std::function<Result(
    bool taken_back, const TillRows& goods, const std::function<Result(const TillRows&)>& move)>;
Result crea_mv_da_sn(std::int32_t receipt, const MoveOnce& once = {});

bool is_causal_of_tills(const std::string& causal);
bool stock_is_final(DayNumber date);  // its stock cards were printed for good, or its year is closed

}
