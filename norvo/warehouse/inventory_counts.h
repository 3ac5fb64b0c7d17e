// The window in which the counted quantities of a physical inventory are typed.
#pragma once

#include "norvo/warehouse/prints/article_selection.h"
#include "rules/stock_count.h"

namespace norvo {

enum class CountProposal { last_count, stock };

inline constexpr std::int32_t counts_stored = 1;
// Nothing is written until the window is confirmed, and then all at once, as counts of that day: it answers
// `counts_stored`.
Result aggiorna(
    const ArticleSelection& selection, rules::Deposits deposits, CountProposal proposal, DayNumber day);

// Why goods can't be counted as of this day, or a warning, or 0.
std::int32_t check_day_of_count(DayNumber day);

// A group names also those of its deposits that are counted by themselves.
std::string deposits_in_words(rules::Deposits deposits);

}
