// Looking at the blocks of an index one by one: whether they are sound, and whether their counts are right.
// An index that is open answers volume_error::in_use.
#pragma once

#include "kt4/volumes/index.h"

namespace index_fault {
inline constexpr int marker = 1;
inline constexpr int address = 2;  // its own, that of a son, or one that was met before
inline constexpr int used = 4;     // the length of its entries
inline constexpr int entry = 8;
inline constexpr int count = 16;
}

// Each block comes after those below it, with an index_fault or an error.
Result BTWalkIndex(BTCluster& cluster, std::int32_t chunk, int number, const BlockVisit& visit);

struct IndexReport {
    std::int32_t block = 0;  // the last one looked at
    std::int32_t error = 0;
    Code marker = 0;  // a wrong one
    std::int32_t keys = 0;
};
enum class AfterFault { stop, go_on };

// 0 when all is sound, else the first fault, or a negative error.
Result BTCheckIndex(BTCluster& cluster, std::int32_t chunk, int number, AfterFault after = AfterFault::stop);
Result BTCheckIndexEx(BTCluster& cluster, std::int32_t chunk, int number, AfterFault after,
    IndexReport& report, const BlockVisit& visit = {});
// Puts the counts of a counted index right; others have none. 1 when some were wrong.
Result BTRebuildCount(BTCluster& cluster, std::int32_t chunk, int number);
