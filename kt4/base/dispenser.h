// Hands out blocks of one size from an area that is allocated once, to any thread.
#pragma once

#include "kt4/base/queue.h"

#include <cstddef>
#include <cstdint>
#include <memory>
#include <vector>

struct Kt2MemDispenser {
    std::int32_t block_size = 0;
    std::unique_ptr<std::byte[]> area;
    std::vector<bool> handed_out;
    // The free blocks in their turn: a ring with room for all.
    std::vector<std::int32_t> waiting;
    std::size_t first = 0;
    std::size_t free = 0;
};

inline constexpr std::int32_t size_too_small = general_error(-18);

// The least size of a block is 6 bytes.
Result Kt2CreateMemDispenser(Kt2MemDispenser& dispenser, std::int32_t count, std::int32_t block_size);
void Kt2DestroyMemDispenser(Kt2MemDispenser& dispenser);
std::int32_t Kt2NumOfMemDispenserFreeBlocks(const Kt2MemDispenser& dispenser);
void* Kt2GetMemBlock(Kt2MemDispenser& dispenser);  // none when all are handed out
// bad_argument for any address that isn't a block's, or a block that is back already.
Result Kt2ReturnMemBlock(Kt2MemDispenser& dispenser, void* block);
Result Kt2TestMemBlockAddress(const Kt2MemDispenser& dispenser, const void* address);
