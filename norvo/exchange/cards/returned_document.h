// A confirmed document that was lost here with the archive, and has come back from the other installation:
// what its confirmation had made beside it was kept here alone.
#pragma once

#include "kt4/base/error.h"

#include <cstdint>
#include <vector>

namespace norvo {

// Its bills, what a reseller's order says of it, and its entry where entries don't come back too. A document
// that can't be posted any more says so when somebody saves it, and offers it again.
Result make_again_what_it_had(std::int32_t document, std::vector<std::int32_t>& warnings);

}
