// A card that lines of a person's file have brought, which have brought another one since they were
// corrected.
#pragma once

#include "kt4/base/code.h"

#include <cstdint>
#include <string>

namespace norvo {

struct FormerCard {
    std::int32_t number = 0;
    std::string sum;  // that it had when it came. With another one somebody or something has used it since
};

std::string sum_of_card(
    Code archive, std::int32_t number);  // with its rows, as it is stored; empty: it isn't

}
