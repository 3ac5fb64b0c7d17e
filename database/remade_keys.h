// The keys of an archive made anew from its records, when the file holds others.
#pragma once

#include "kt4/base/code.h"
#include "kt4/base/error.h"

#include <cstdint>
#include <functional>
#include <vector>

namespace database {

// A record that is damaged, or whose key another one has.
struct KeyFault {
    std::int32_t record = 0;
    std::int32_t reason = 0;
};

// Of the open archive: those that a company has, from 1, or with 0 those of all. Nobody else may be in it.
// Each record is told once it was read. What can't be right is added to `faults`; after a failure all is as
// before.
Result remake_keys(
    Code archive, std::int32_t company, const std::function<void()>& one_done, std::vector<KeyFault>& faults);

}
