// The movements that bring the stock of the session's warehouse to what was counted.
#pragma once

#include "kt4/base/error.h"
#include "norvo/warehouse/counted_lots.h"
#include "norvo/warehouse/jobs/some_codes.h"
#include "records/TBXF.h"
#include "rules/stock_count.h"

#include <span>
#include <string>
#include <vector>

namespace norvo {

struct CountDifference {
    std::string article;
    rules::StockCount count;
    rules::Dec surplus;  // below 0 a shortage
    // All lots of the article, with the first of its differences, where they were counted, too.
    std::vector<CountedLot> lots = {};

    bool is_none() const;
};

// Whoever forgets the date when he types a count gives it later. What has left since he typed it has changed
// the count, and is none of an earlier day's.
void date_count(
    rules::StockCount& count, DayNumber day, const std::string& article, const rules::DepositKinds& kinds);

// By how much counts up to that day have corrected an article, from this movement on.
rules::Dec corrected_since(std::int32_t movement, DayNumber day, const std::string& article,
    rules::Deposits deposits, const rules::DepositKinds& kinds);

// Of a company with these codes, for its loads or unloads; blank where none suits the deposit.
std::string causal_of_corrections(RecordView<TBXF::Stored> codes, const std::string& deposit, int kind);

// 0, or the warning why nothing can be posted on that day.
std::int32_t adjustment_obstacle(DayNumber day, rules::Deposits deposits);

struct LeftToPerson {
    SomeCodes without_lots;  // articles whose lots leave a choice
    SomeCodes changed;       // since the differences were read: their counts still wait
};

// Loads the surpluses and unloads the shortages, each on the day of its count and in the first of its
// deposits, and takes the counts as done: all, or none. A difference that is another by now, as a colleague
// has moved the goods or counted again, stays as it is. Answers how many articles it has corrected.
Result agg_genera_mv(std::span<const CountDifference> differences, LeftToPerson& left);

}
