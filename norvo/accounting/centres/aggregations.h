// Groups of centres for the prints. A row takes a percentage of one centre, or the whole of another group.
#pragma once

#include "kt4/base/error.h"
#include "norvo/cards/makers.h"
#include "rules/decimal.h"

#include <string>
#include <string_view>
#include <vector>

namespace norvo {

struct ListLogic;

struct AggregatedCentre {
    std::string centre;
    rules::Dec percentage;
};

// Adds its centres and those of the aggregations in it, and answers how many; 0 for an unknown code.
Result get_centri_di_costo_from_aggregazione(std::string_view code, std::vector<AggregatedCentre>& centres);
// Whether `code` is `current`, or has it somewhere within.
bool same_aggregazione_exists(std::string_view current, std::string_view code);

std::unique_ptr<CardLogic> new_aggregation();
void aggregations_list(ListLogic& list);
std::int32_t NextCARegNum();  // a proposal: the database gives the number

}
