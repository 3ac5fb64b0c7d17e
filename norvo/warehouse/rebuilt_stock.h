// An article's stock worked out anew, from its consolidated stock and the rows of the movements since.
#pragma once

#include "kt4/base/error.h"
#include "rules/stock.h"

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <utility>

namespace norvo {

// It remembers the movements that it has met: make a new one when they may have changed.
class StockRebuilder {
public:
    // Asked before each record of a long walk; false ends it as cancelled.
    using GoesOn = std::function<bool()>;

    // For work on many articles: one walk is quicker than asking for each movement.
    Result read_all_movements(const GoesOn& goes_on);

    // The live stock of one year as it was at the end of a day. The article is the warehouse's.
    Result agg_mg(RecordView<DBMG::Stored> article, rules::Warehouse warehouse, rules::StockYear year,
        rules::Stock& stock, DayNumber last_day = UINT16_MAX);

    // All articles of a warehouse by their codes, each with its stock of this year and of the year before. It
    // walks all rows, then the articles. A failure that `visit` answers ends it.
    using Years = std::array<rules::Stock, 2>;
    Result rebuild_all(rules::Warehouse warehouse, const GoesOn& goes_on,
        const std::function<Result(RecordView<DBMG::Stored>, const Years&)>& visit);

private:
    struct Tally {
        rules::Stock stock;                                  // without what was consolidated
        std::pair<DayNumber, std::int32_t> latest_purchase;  // its day and movement
        bool in_order = true;                                // the purchases: the last costs depend on it
    };
    // Of one year, by article, as codes are stored. Tallies are large: kept apart, they leave the codes close
    // together.
    using Tallies = std::unordered_map<std::string, std::unique_ptr<Tally>>;
    Result count_rows(std::span<const RecordView<DBRM::Stored>> rows, rules::Warehouse warehouse,
        const GoesOn& goes_on, std::array<Tallies, 2>& tallies);
    Result count_all_rows(rules::Warehouse warehouse, const GoesOn& goes_on, std::array<Tallies, 2>& tallies);

    // A row whose movement is gone has none, and counts for nothing.
    Result find_movement(RecordView<DBRM::Stored> row, const rules::Movement*& movement);
    // Adds a row to the stock.
    Result local_UpdateMG(RecordView<DBRM::Stored> row, rules::Stock& stock, rules::Warehouse warehouse);
    void remember(RecordView<DBMV::Stored> head);

    std::unordered_map<std::int32_t, rules::Movement> movements;
    std::map<std::string, rules::Causal> causals;
};

}
