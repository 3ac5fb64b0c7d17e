// What a job of the warehouse couldn't read or write goes into the archive's log of internal errors.
#pragma once

#include "kt4/base/code.h"
#include "kt4/base/error.h"

#include <string_view>

namespace norvo {

enum class FailedAt {
    price_variation = -20007,
    code_variation = -20008,
    folding_rows = -20044,
    deleting_movements = -20045,
    fifo_value = -20104,
    counted_quantity = -20107,
};

// A success or a stop isn't logged. Call it after a Transaction that is undone, or the line goes with it.
void log_failure(Code archive, Result result, FailedAt place, std::string_view card = {});

}
