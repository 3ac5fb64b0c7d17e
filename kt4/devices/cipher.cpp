#include "kt4/devices/cipher.h"

#include "kt4/base/memory.h"

#include <algorithm>
#include <cstring>

static constexpr std::uint32_t delta = 0x9E3779B9;
static constexpr std::int32_t block_length = 8;
static constexpr std::byte rest_mask {0x5A};

using Block = std::array<std::byte, block_length>;

void CRPSetKey(CRPKey& key, std::string_view text)
{
    std::array<char, sizeof(CRPKey)> bytes {};
    std::copy_n(text.begin(), std::min(text.size(), bytes.size()), bytes.begin());
    for (std::size_t i = 0; i < key.size(); ++i)
        key[i] = load_big<std::uint32_t>(&bytes[4 * i]);
}

static std::uint32_t mixed(std::uint32_t other, std::uint32_t sum, std::uint32_t a, std::uint32_t b)
{
    return ((other << 4) + a) ^ (other + sum) ^ ((other >> 5) + b);
}

void CRP_TEAencipher(std::byte* block, const CRPKey& key, int cycles)
{
    auto y = load_big<std::uint32_t>(block);
    auto z = load_big<std::uint32_t>(block + 4);
    std::uint32_t sum = 0;
    while (cycles-- > 0) {
        sum += delta;
        y += mixed(z, sum, key[0], key[1]);
        z += mixed(y, sum, key[2], key[3]);
    }
    store_big<std::uint32_t>(block, y);
    store_big<std::uint32_t>(block + 4, z);
}

void CRP_TEAdecipher(std::byte* block, const CRPKey& key, int cycles)
{
    auto y = load_big<std::uint32_t>(block);
    auto z = load_big<std::uint32_t>(block + 4);
    std::uint32_t sum = delta * static_cast<std::uint32_t>(cycles);
    while (cycles-- > 0) {
        z -= mixed(y, sum, key[2], key[3]);
        y -= mixed(z, sum, key[0], key[1]);
        sum -= delta;
    }
    store_big<std::uint32_t>(block, y);
    store_big<std::uint32_t>(block + 4, z);
}

enum class Direction { encipher, decipher };

static std::int32_t convert(
    std::byte* out, std::byte* in, std::int32_t length, const CRPKey& key, int count, Direction direction)
{
    const std::int32_t rest = length % block_length;
    const bool fills = count & cipher::whole_blocks && rest > 0;
    const std::int32_t whole = length - rest;
    const std::int32_t output_length = fills ? whole + block_length : length;
    if (!in)
        return output_length;
    if (!out)
        out = in;
    const auto turn = [&](Block& block) {
        (direction == Direction::encipher ? CRP_TEAencipher : CRP_TEAdecipher)(
            block.data(), key, count & cipher::cycles);
    };
    Block enciphered {};  // the last one
    Block block;
    for (std::int32_t place = 0; place < whole; place += block_length) {
        std::memcpy(block.data(), in + place, block_length);
        if (direction == Direction::decipher)
            enciphered = block;
        turn(block);
        if (direction == Direction::encipher)
            enciphered = block;
        std::memcpy(out + place, block.data(), block_length);
    }
    if (fills) {
        block = {};
        const bool deciphers = direction == Direction::decipher;
        std::memcpy(block.data(), in + whole, deciphers ? block_length : rest);
        turn(block);
        std::memcpy(out + whole, block.data(), deciphers ? rest : block_length);
    } else {
        for (std::int32_t i = 0; i < rest; ++i)
            out[whole + i] = in[whole + i] ^ enciphered[i] ^ rest_mask;
    }
    return output_length;
}

std::int32_t CRPEncipher(void* output, void* input, std::int32_t length, const CRPKey& key, int count)
{
    return convert(static_cast<std::byte*>(output), static_cast<std::byte*>(input), length, key, count,
        Direction::encipher);
}

std::int32_t CRPDecipher(void* output, std::int32_t length, void* input, const CRPKey& key, int count)
{
    return convert(static_cast<std::byte*>(output), static_cast<std::byte*>(input), length, key, count,
        Direction::decipher);
}
