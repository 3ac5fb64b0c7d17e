// The Tiny Encryption Algorithm over buffers of any length, as devices speak it. It hides nothing from who is
// determined: passwords are hashed, and lines to other machines encrypted, elsewhere.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string_view>

using CRPKey = std::array<std::uint32_t, 4>;

namespace cipher {
inline constexpr int cycles = 0xFF;         // of a count: how many on each block
inline constexpr int whole_blocks = 0x100;  // the last one is filled up to 8 bytes
}

void CRPSetKey(CRPKey& key, std::string_view text);  // its first 16 characters

// Both answer the length of the output, which is `length`, or with whole_blocks the next multiple of 8: so
// much room both buffers need. Without an output the input is changed where it lies.
std::int32_t CRPEncipher(void* output, void* input, std::int32_t length, const CRPKey& key, int count);
std::int32_t CRPDecipher(void* output, std::int32_t length, void* input, const CRPKey& key, int count);

// One block of 8 bytes.
void CRP_TEAencipher(std::byte* block, const CRPKey& key, int cycles);
void CRP_TEAdecipher(std::byte* block, const CRPKey& key, int cycles);
