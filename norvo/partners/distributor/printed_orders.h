// Orders that go to the distributor when a list of them is printed.
#pragma once

#include "kt4/base/code.h"
#include "kt4/base/error.h"

#include <string>

namespace norvo {

// Into the files that wait; firms without him have nothing to collect.
Result collect_for_distributor(Code archive, std::int32_t order, std::string& about);

}
