/*
 * Turns blocks into saved copies and such copies back into blocks. make_pre_image puts a % in
 * front and 16 bits of a CRC over the low half of an address; restore finds that half again by
 * comparing sums. read_pre_images goes through a file from its start and keeps the first good copy
 * of each block, under the block's word at 4.
 */
#include "kt4/volumes/pre_images.h"

#include "kt4/base/integer.h"
#include "kt4/base/sort.h"

#include <algorithm>

namespace volumes {

static constexpr int check_word = 18;

FileSpec pre_image_path(const FileSpec& spec)
{
    const std::size_t name = spec.rfind('/') + 1;
    return spec.substr(0, name) + "ß" + spec.substr(name);
}

void make_pre_image(std::span<std::byte> block)
{
    // The sum has to come first: it covers the first byte and the half address that the next two
    // lines overwrite.
    const std::uint32_t check = Kt2CRC32(0, block);
    block[0] = std::byte {'%'};
    store_big<std::uint16_t>(block.data() + check_word, static_cast<std::uint16_t>(check));
}

// The check word lies where data blocks keep the low half of an address: one of 64 values, each of which
// changes the sum in its own way.
static const std::array<std::uint16_t, 64>& changes_of_the_sum()
{
    static const auto changes = [] {
        std::array<std::uint16_t, 64> result {};
        Block block;
        const std::uint32_t empty = Kt2CRC32(0, block.bytes);
        for (std::size_t i = 0; i < result.size(); ++i) {
            block.set_half(check_word, static_cast<int>(i) * block_size);
            result[i] = static_cast<std::uint16_t>(Kt2CRC32(0, block.bytes) ^ empty);
        }
        return result;
    }();
    return changes;
}

// Turns a saved copy back into the block; false when it isn't whole.
static bool restore(Block& block)
{
    static constexpr std::string_view kinds = "XJM CLU CHK FRE NUL BRO BTR LSR LSA DAT";
    const std::uint16_t check = block.half(check_word);
    const std::string_view kind(reinterpret_cast<const char*>(block.bytes.data()) + 1, 3);
    const std::size_t known = kinds.find(kind);
    // known % 4 refuses a match across two names: CLU stands at 4, but "JM " at 1.
    if (block.bytes[0] != std::byte {'%'} || known == kinds.npos || known % 4 != 0
        || block.word(4) % block_size != 0)
        return false;
    block.bytes[0] = std::byte {'*'};
    block.set_half(check_word, 0);
    const auto sum = static_cast<std::uint16_t>(Kt2CRC32(0, block.bytes));
    const auto& changes = changes_of_the_sum();
    // Between blocks of one length a CRC is linear under exclusive or, so the difference of both
    // sums depends on the lost half alone. Its place in the table, times block_size, is that half.
    const auto found = std::ranges::find(changes, sum ^ check);
    if (found == changes.end())
        return false;
    block.set_half(check_word, static_cast<int>(found - changes.begin()) * block_size);
    return true;
}

// A sector that the disk never got reads as zeros.
static bool misses_a_sector(const Block& block)
{
    const std::span bytes(block.bytes);
    return is_zero(bytes.first(block_size / 2)) || is_zero(bytes.last(block_size / 2));
}

Result read_pre_images(OpenFile& file, PreImages& images)
{
    bool damaged = false;
    for (std::int64_t at = 0; at + block_size <= file.length(); at += block_size) {
        auto block = std::make_unique<Block>();
        if (const Result got = file.read_at(block->bytes, at); !got.ok())
            return got;
        const bool unwritten = misses_a_sector(*block);
        if (restore(*block)) {
            // A bad copy counts as damage only when a good one follows; bad ones at the end are
            // left out.
            if (damaged)
                return volume_error::damaged;
            images.end = at + block_size;
            images.blocks.try_emplace(block->word(4), std::move(block));  // the oldest counts
        } else if (!unwritten) {
            damaged = true;
        }
    }
    return 0;
}

}
