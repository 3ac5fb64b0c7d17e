// The card that was read last, for the monitor of support staff.
#pragma once

#include "kt4/base/code.h"

#include <cstdint>

namespace norvo {

struct LastRead {
    Code archive = id("----");
    std::int32_t record = -1;
    std::int32_t rows_read = -1;
    std::int32_t rows_declared = -1;
};

inline LastRead last_card_read;

}
