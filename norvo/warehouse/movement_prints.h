// The prints of one stored movement: its rows, and their values by account and VAT code.
#pragma once

#include <cstdint>

namespace norvo {

enum class WithSummary { no, yes };
// Goods that leave for somebody have their delivery note; what they cost stands beside the summary.
void print_one_mv(std::int32_t movement, WithSummary summary);
void print_mv_part(std::int32_t movement);  // the summary alone

}
