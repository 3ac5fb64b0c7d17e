// Memory blocks behind 32-bit tokens, and the byte order of stored numbers.
#pragma once

#include "kt4/base/error.h"

#include <array>
#include <bit>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <type_traits>
#include <utility>

// Names a block; lies in stored rooms of four bytes. 0 is none; the token of a block that is gone finds
// nothing.
struct Handle {
    std::uint32_t token = 0;

    explicit operator bool() const { return token != 0; }
    bool operator==(const Handle&) const = default;
};

// New blocks; none when memory is short.
Handle kt2newhandle(std::int32_t size);
Handle kt2newhandleclear(std::int32_t size);
Handle kt2newhandlecopy(Handle source);
void kt2disposehandle(Handle handle);
// The block that begins at this address.
Handle kt2recoverhandle(const void* data);

std::int32_t kt2gethandlesize(Handle handle);
// The address of a block dies with the next change of its size, locked or not.
Result kt2sethandlesize(Handle handle, std::int32_t size);
Result kt2sethandlesizeclear(Handle handle, std::int32_t size);

// The address of the block's data, or null for a handle without block.
void* kt2lockhandle(Handle handle);
void kt2unlockhandle(Handle handle);
void* kt2lockhandleex(Handle handle, std::int16_t* was_locked);
void kt2unlockhandleex(Handle handle, std::int16_t was_locked);
bool kt2handleislocked(Handle handle);

// The bytes of a block, for as long as its size stays.
std::span<std::byte> handle_bytes(Handle handle);

// Reads a number that is stored least or most significant byte first, at any address.
template <std::integral Number> Number load_little(const void* from)
{
    Number value;
    std::memcpy(&value, from, sizeof value);
    return value;
}

template <std::integral Number> void store_little(void* to, std::type_identity_t<Number> value)
{
    std::memcpy(to, &value, sizeof value);
}

template <std::integral Number> Number swap_bytes(Number value)
{
    auto bytes = std::bit_cast<std::array<std::byte, sizeof(Number)>>(value);
    for (std::size_t i = 0; i < sizeof(Number) / 2; ++i)
        std::swap(bytes[i], bytes[sizeof(Number) - 1 - i]);
    return std::bit_cast<Number>(bytes);
}

template <std::integral Number> Number load_big(const void* from)
{
    return swap_bytes(load_little<Number>(from));
}

template <std::integral Number> void store_big(void* to, std::type_identity_t<Number> value)
{
    store_little<Number>(to, swap_bytes<Number>(value));
}

static_assert(std::endian::native == std::endian::little);
