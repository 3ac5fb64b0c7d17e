// Trees of records of one size, in one block that can be stored as it stands: the records name each other by
// number, from 1.
#pragma once

#include "kt4/base/dds.h"

#include <cstddef>
#include <cstdint>

// Every object begins with these; 0 is none.
struct TRLinks {
    std::int16_t first_son = 0;
    std::int16_t parent = 0;  // -1 for a free slot
    std::int16_t next = 0;    // brother; in a free slot the next free one
    std::int16_t previous = 0;
};
static_assert(sizeof(TRLinks) == 8);

struct TRTree;
using TRRemoveProcedure = void (*)(TRTree& tree, std::int32_t number, std::byte* object);

struct TRTree {
    std::int32_t count = 0;  // the highest number ever given
    std::int32_t freed = 0;
    std::int32_t root = 0;  // the first object at the top
    std::int32_t size = 0;  // of an object
    std::int32_t free_head = 0;
    Buffer store;
    TRRemoveProcedure remove = nullptr;  // told before an object goes
};

namespace tree_place {  // or the brother after which the object comes
inline constexpr std::int32_t first = -1;
inline constexpr std::int32_t last = -0x8000;
}

// An empty tree. Its objects have at least the size of their links.
Result TRNew(TRTree& tree, std::int32_t size, TRRemoveProcedure remove = nullptr);
void TRRelease(TRTree& tree);
// Takes the objects of a stored tree. A damaged image is a bad_argument, and changes nothing.
Result TRSetTreeFromPointer(TRTree& tree, std::span<const std::byte> image);

// ---- Objects: their numbers, or not_found for a number that names none. An object's address holds until the
// next one is added.

std::byte* TRObjectPointer(const TRTree& tree, std::int32_t number);
std::int32_t TRValidObject(const TRTree& tree, std::int32_t number);  // 0 = it is one
std::int32_t TRNewRoot(TRTree& tree, const void* object);             // before the others at the top
std::int32_t TRAddObject(TRTree& tree, std::int32_t parent, std::int32_t place, const void* object);
std::int32_t TRRemoveObject(TRTree& tree, std::int32_t number);  // with all below it
std::int32_t TRRemoveObjectSons(TRTree& tree, std::int32_t number);
std::int32_t TRGetSon(const TRTree& tree, std::int32_t number);   // the first; 0 = none
std::int32_t TRGetNext(const TRTree& tree, std::int32_t number);  // brother; 0 = none
// All objects by number: begins at 0 and goes on with the last answer; -1 = no more.
std::int32_t TRRawBrowse(const TRTree& tree, std::int32_t after);
