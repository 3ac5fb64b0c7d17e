// An order that is fully evaded can go. Its movements and documents stay, and name it no longer.
#pragma once

#include "kt4/base/error.h"

#include <cstdint>

namespace norvo {

// All of it or nothing. Answers 1 when it is gone, 0 when it is no longer fully evaded; refused while
// somebody changes it.
template <class Side> Result purge_order(std::int32_t internal_number);

}
