// One table of blocks: a token is a slot's index and the generation of the block in it, so that the token of
// a disposed block finds nothing. The top bit of a token stays clear: stored rooms may be signed.
#include "kt4/base/memory.h"

#include <algorithm>
#include <deque>
#include <memory>
#include <mutex>
#include <new>
#include <vector>

namespace {

constexpr std::uint32_t index_bits = 20;
constexpr std::uint32_t index_mask = (1u << index_bits) - 1;
constexpr std::uint32_t generation_mask = (1u << (31 - index_bits)) - 1;

struct Block {
    std::unique_ptr<std::byte[]> data;
    std::int32_t size = 0;
    std::uint32_t generation = 1;
    bool used = false;
    bool locked = false;
};

std::mutex table_lock;
std::deque<Block> blocks(1);  // slot 0 is none
std::vector<std::uint32_t> free_slots;

Block* find(Handle handle)
{
    const std::uint32_t index = handle.token & index_mask;
    if (index == 0 || index >= blocks.size())
        return nullptr;
    Block& block = blocks[index];
    return block.used && block.generation == handle.token >> index_bits ? &block : nullptr;
}

std::unique_ptr<std::byte[]> cleared_bytes(std::int32_t size)
{
    return std::unique_ptr<std::byte[]>(new (std::nothrow) std::byte[static_cast<std::size_t>(size) + 1]());
}

}

Handle kt2newhandle(std::int32_t size)
{
    return kt2newhandleclear(size);
}

Handle kt2newhandleclear(std::int32_t size)
{
    if (size < 0)
        return {};
    auto data = cleared_bytes(size);
    if (!data)
        return {};
    const std::lock_guard guard(table_lock);
    std::uint32_t index = 0;
    if (!free_slots.empty()) {
        index = free_slots.back();
        free_slots.pop_back();
    } else if (blocks.size() <= index_mask) {
        index = static_cast<std::uint32_t>(blocks.size());
        blocks.emplace_back();
    } else {
        return {};
    }
    Block& block = blocks[index];
    block.data = std::move(data);
    block.size = size;
    block.used = true;
    block.locked = false;
    return {block.generation << index_bits | index};
}

Handle kt2newhandlecopy(Handle source)
{
    const auto bytes = handle_bytes(source);
    const Handle copy = bytes.data() ? kt2newhandle(static_cast<std::int32_t>(bytes.size())) : Handle {};
    if (copy)
        std::ranges::copy(bytes, handle_bytes(copy).begin());
    return copy;
}

void kt2disposehandle(Handle handle)
{
    const std::lock_guard guard(table_lock);
    Block* block = find(handle);
    if (!block)
        return;
    block->data.reset();
    block->used = false;
    block->generation = block->generation == generation_mask ? 1 : block->generation + 1;
    free_slots.push_back(handle.token & index_mask);
}

Handle kt2recoverhandle(const void* data)
{
    const std::lock_guard guard(table_lock);
    const auto found = std::ranges::find_if(
        blocks, [=](const Block& block) { return block.used && block.data.get() == data; });
    if (found == blocks.end())
        return {};
    return {found->generation << index_bits | static_cast<std::uint32_t>(found - blocks.begin())};
}

std::int32_t kt2gethandlesize(Handle handle)
{
    const std::lock_guard guard(table_lock);
    const Block* block = find(handle);
    return block ? block->size : 0;
}

// The block always moves, so that an address kept too long shows at once.
Result kt2sethandlesizeclear(Handle handle, std::int32_t size)
{
    const std::lock_guard guard(table_lock);
    Block* block = find(handle);
    if (!block || size < 0)
        return bad_argument;
    auto data = cleared_bytes(size);
    if (!data)
        return out_of_memory;
    std::memcpy(data.get(), block->data.get(), static_cast<std::size_t>(std::min(size, block->size)));
    block->data = std::move(data);
    block->size = size;
    return 0;
}

Result kt2sethandlesize(Handle handle, std::int32_t size)
{
    return kt2sethandlesizeclear(handle, size);
}

void* kt2lockhandle(Handle handle)
{
    return kt2lockhandleex(handle, nullptr);
}

void kt2unlockhandle(Handle handle)
{
    kt2unlockhandleex(handle, 0);
}

void* kt2lockhandleex(Handle handle, std::int16_t* was_locked)
{
    const std::lock_guard guard(table_lock);
    Block* block = find(handle);
    if (was_locked)
        *was_locked = block && block->locked;
    if (!block)
        return nullptr;
    block->locked = true;
    return block->data.get();
}

void kt2unlockhandleex(Handle handle, std::int16_t was_locked)
{
    const std::lock_guard guard(table_lock);
    Block* block = find(handle);
    if (block && !was_locked)
        block->locked = false;
}

bool kt2handleislocked(Handle handle)
{
    const std::lock_guard guard(table_lock);
    const Block* block = find(handle);
    return block && block->locked;
}

std::span<std::byte> handle_bytes(Handle handle)
{
    const std::lock_guard guard(table_lock);
    const Block* block = find(handle);
    return block ? std::span(block->data.get(), static_cast<std::size_t>(block->size))
                 : std::span<std::byte> {};
}
