// The choice among the orders that are confirmed and not fully evaded.
#pragma once

#include "records/DBOR.h"

#include <optional>

namespace norvo {

// Of one customer, or of all without a code. Says so when there are none.
std::optional<Record<DBOR::Stored>> choose_open_order(std::string_view customer);

}
