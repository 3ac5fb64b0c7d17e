#include "kt4/base/dispenser.h"

#include <new>
#include <numeric>

using Guard = std::lock_guard<Kt2CriticalSection>;

Result Kt2CreateMemDispenser(Kt2MemDispenser& dispenser, std::int32_t count, std::int32_t block_size)
{
    constexpr std::int32_t least = 6;
    if (block_size < least)
        return size_too_small;
    if (count < 0)
        return bad_argument;
    dispenser = {};
    dispenser.block_size = block_size;
    if (count == 0)
        return 0;
    const std::size_t blocks = static_cast<std::size_t>(count);
    dispenser.area.reset(new (std::nothrow) std::byte[blocks * static_cast<std::size_t>(block_size)]());
    if (!dispenser.area)
        return out_of_memory;
    dispenser.handed_out.resize(blocks);
    dispenser.waiting.resize(blocks);
    std::iota(dispenser.waiting.begin(), dispenser.waiting.end(), 0);
    dispenser.free = blocks;
    return 0;
}

void Kt2DestroyMemDispenser(Kt2MemDispenser& dispenser)
{
    dispenser = {};
}

std::int32_t Kt2NumOfMemDispenserFreeBlocks(const Kt2MemDispenser& dispenser)
{
    const Guard guard(queue_section());
    return static_cast<std::int32_t>(dispenser.free);
}

void* Kt2GetMemBlock(Kt2MemDispenser& dispenser)
{
    const Guard guard(queue_section());
    if (dispenser.free == 0)
        return nullptr;
    const std::int32_t place = dispenser.waiting[dispenser.first];
    dispenser.first = (dispenser.first + 1) % dispenser.waiting.size();
    --dispenser.free;
    dispenser.handed_out[place] = true;
    return dispenser.area.get() + std::ptrdiff_t {place} * dispenser.block_size;
}

// The place of a block, or bad_argument.
static std::int32_t place_of(const Kt2MemDispenser& dispenser, const void* address)
{
    const auto start = reinterpret_cast<std::uintptr_t>(dispenser.area.get());
    const std::uintptr_t distance = reinterpret_cast<std::uintptr_t>(address) - start;
    const auto size = static_cast<std::uintptr_t>(dispenser.block_size);
    if (!dispenser.area || distance % size != 0 || distance / size >= dispenser.waiting.size())
        return bad_argument;
    return static_cast<std::int32_t>(distance / size);
}

Result Kt2ReturnMemBlock(Kt2MemDispenser& dispenser, void* block)
{
    const Guard guard(queue_section());
    const std::int32_t place = place_of(dispenser, block);
    if (place < 0 || !dispenser.handed_out[place])
        return bad_argument;
    dispenser.handed_out[place] = false;
    dispenser.waiting[(dispenser.first + dispenser.free) % dispenser.waiting.size()] = place;
    ++dispenser.free;
    return 0;
}

Result Kt2TestMemBlockAddress(const Kt2MemDispenser& dispenser, const void* address)
{
    return std::min(place_of(dispenser, address), 0);
}
