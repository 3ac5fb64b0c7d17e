// The movements that bring the stock of the session's warehouse to what was counted.
#pragma once

#include "database/filed.h"
#include "kt4/base/error.h"
#include "rules/stock.h"

#include <span>
#include <string>

namespace norvo {

struct CountDifference {
    std::string article;
    rules::Dec surplus;  // below 0 a shortage
};

class InventoryAdjustment {
public:
    InventoryAdjustment(DayNumber date, rules::Deposits counted);  // it posts to the first of them

    std::int32_t obstacle() const;  // 0, or the warning why nothing can be posted
    // Loads the surpluses and unloads the shortages: all, or none.
    Result agg_genera_mv(std::span<const CountDifference> differences) const;

private:
    Record<DBMV::Stored> createmv_head(int kind) const;
    Result write_movements(int kind, std::span<const CountDifference> differences) const;

    const DayNumber date;
    const std::string deposit;
    std::string surplus_causal;  // empty when none suits the deposit
    std::string shortage_causal;
};

}
