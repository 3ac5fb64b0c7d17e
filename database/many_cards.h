// What jobs do to many cards at once.
#pragma once

#include "kt4/base/error.h"

#include <cstdint>
#include <functional>
#include <span>

// As ZRTKillArchFromRecID: heads and rows go, what they posted stays. Many at a time go, and meet each page
// of the keys once. `goes_on` hears of each card before, and may end it. Those before one that can't go are
// gone all the same, unless the caller's transaction takes them back. `gone`: how many are.
Result ZRTKillArchives(Code archive, std::span<const std::int32_t> ids,
    const std::function<bool(std::int32_t id)>& goes_on = {}, std::size_t* gone = nullptr);
