// Records lie in the archive's file with a sum of their bytes.
#pragma once

#include "database/keys.h"

namespace database {

std::int32_t sum_of(ConstBytes record);
bool is_whole(ConstBytes record, std::int64_t sum);  // 0 is the sum of records that are older than sums

}
