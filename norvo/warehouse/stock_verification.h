// Whether the stock that articles carry is what their movements add up to.
#pragma once

#include "norvo/warehouse/rebuilt_stock.h"

#include <array>
#include <functional>
#include <string_view>

namespace norvo {

struct StockDifference {
    Record<DBMG::Stored> article;  // as it was stored
    std::string warehouse;
    std::array<rules::Stock, 2> rebuilt;  // this year's, and that of the year before

    rules::StockView kept(rules::StockYear year) const { return article[rules::live_stock(year)]; }
    rules::StockView found(rules::StockYear year) const { return rebuilt[static_cast<std::size_t>(year)]; }
    bool in_counters() const;
    bool in_deposits() const;
};

struct StockVerification {
    bool corrects = false;  // quantities that were counted for an inventory stay
    // Before each movement, then in each warehouse before each row and each article; false stops the run.
    std::function<bool()> goes_on = [] { return true; };
    // After the correction, if there is one: `written` says how that went.
    std::function<void(const StockDifference&, Result written)> differs
        = [](const StockDifference&, Result) {};
};

// Both answer how many articles differ. All articles of all warehouses:
Result verifica_giacenze(const StockVerification& verification);
// One of them:
Result verify_stock_of(
    std::string_view article, std::string_view warehouse, const StockVerification& verification);

}
