// What jobs do to many cards at once.
#pragma once

#include "kt4/base/error.h"

#include <cstdint>
#include <span>

// As ZRTKillArchFromRecID: heads and rows go, what they posted stays. Each page of the keys is met once for
// all.
Result ZRTKillArchives(Code archive, std::span<const std::int32_t> ids);
