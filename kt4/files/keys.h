// The head of a key as the database hands it out: which record it stands for, and its place in the order.
#pragma once

#include "kt4/base/memory.h"

#include <cstddef>
#include <span>

struct BTENTRY {
    std::int32_t son = 0;  // of the index alone
    std::int32_t reference = 0;
    std::int32_t count = 0;  // from 1; 0 where places aren't counted
};
static_assert(sizeof(BTENTRY) == 12);  // the key's own bytes follow

inline std::int32_t BTGetReference(std::span<const std::byte> entry)
{
    return load_little<std::int32_t>(entry.data() + offsetof(BTENTRY, reference));
}

inline std::int32_t BTGetCount(std::span<const std::byte> entry)
{
    return load_little<std::int32_t>(entry.data() + offsetof(BTENTRY, count));
}
