/*
 * Finds and manages a file's data blocks through a tree of map blocks, whose leaves hold the
 * addresses of the data. Reading walks down from the root with leaf_of; adding goes straight to
 * the last leaf, and a full block gets a neighbour that is entered one level up, with a new root
 * when there is no level above. The file's own block keeps the root, the last leaf and the counts,
 * so these must change together with the tree. Freeing walks the whole tree and passes over what
 * is damaged.
 */
#include "kt4/volumes/block_map.h"

namespace volumes {

using namespace map_word;

static std::int32_t address_at(const Block& map, int index)
{
    return map.word(addresses + 4 * index);
}

static bool is_leaf(const Block& map)
{
    return map.half(flags) & 1;
}

// The root bears a marker of its own, so the one to expect depends on the address. The limit on
// the count keeps address_at among the block's addresses, and a leaf must cover exactly one data
// block per address.
Block& BlockMap::map(std::int32_t address)
{
    const bool is_root = address == file().word(file_word::root);
    Block& block = blocks.get(address, is_root ? id("*LSR") : id("*LSA"));
    const std::int32_t covers = block.word(span);
    constexpr std::int32_t most_covered = most_addresses * most_addresses;
    if (block.half(count) > most_addresses || covers < 1 || covers > most_covered
        || (is_leaf(block) && covers != 1))
        leave(volume_error::damaged);
    return block;
}

void BlockMap::create()
{
    // The first block is root and leaf in one: it has the root's marker, but the leaf's flag and
    // span. Word 4 of a block is its own address.
    const Block& root = blocks.add(id("*LSR"));
    Block& leaf = blocks.get(root.word(4));
    leaf.set_half(flags, 1);
    leaf.set_word(span, 1);
    file().set_word(file_word::root, leaf.word(4));
    file().set_word(file_word::data_length, data_in_block);
    file().set_word(file_word::always_minus_one, -1);
    file().set_word(file_word::covered, 0);
    file().set_word(file_word::data_blocks, 0);
    file().set_word(file_word::last_leaf, leaf.word(4));
    blocks.touch(file());
}

// The last block of the way to a data block, and which of its addresses is that one's.
const Block& BlockMap::leaf_of(std::int32_t number, int& index)
{
    const Block* block = &map(file().word(file_word::root));
    std::int64_t within = number;
    for (;;) {
        // If each address here covers 100 data blocks, number 250 takes index 2 and goes on with
        // 50 in the block below. The product is made in 64 bits because span times count may not
        // fit in 32.
        const std::int32_t covers = block->word(span);
        if (within < 0 || within >= std::int64_t {covers} * block->half(count))
            leave(outside_range);
        index = static_cast<int>(within / covers);
        if (is_leaf(*block))
            return *block;
        within %= covers;
        block = &map(address_at(*block, index));
        if (block->word(span) >= covers)  // else it would lead in circles
            leave(volume_error::damaged);
    }
}

bool BlockMap::has_true_length()
{
    const std::int64_t length = file().word(file_word::length);
    // Rounds up: a length of 0 needs no block, and one byte more than data_in_block needs two.
    return length >= 0 && (length + data_in_block - 1) / data_in_block == data_blocks();
}

Block& BlockMap::data(std::int32_t number)
{
    int index = 0;
    const Block& leaf = leaf_of(number, index);
    Block& found = blocks.get(address_at(leaf, index), id("*DAT"));
    // A data block bears its own number, so a map that leads to the wrong block is noticed.
    if (found.word(12) != number)
        leave(volume_error::damaged);
    return found;
}

// Counts how many data blocks lie directly behind each other, starting with this one: addresses at
// 0, 1 and 3 block sizes from the first give 2. A run ends with its leaf even if the next leaf
// continues it, and is never shorter than 1. The data blocks themselves aren't read.
BlockMap::Run BlockMap::run(std::int32_t number, std::size_t most)
{
    int index = 0;
    const Block& leaf = leaf_of(number, index);
    Run run {address_at(leaf, index), 1};
    while (run.count < static_cast<int>(most) && index + run.count < leaf.half(count)
        && address_at(leaf, index + run.count) == run.address + std::int64_t {run.count} * block_size)
        ++run.count;
    // The run has no gaps, so if its first and last blocks are on the volume, those between are
    // too.
    const std::int64_t last = run.address + std::int64_t {run.count - 1} * block_size;
    if (!blocks.holds(run.address) || last > INT32_MAX || !blocks.holds(static_cast<std::int32_t>(last)))
        leave(volume_error::bad_address);
    return run;
}

std::int32_t BlockMap::add_level(Block& old)
{
    Block& root = blocks.add(id("*LSR"));
    root.set_half(count, 1);
    // The old root is full when this is called, so each address of the new one covers all that the
    // old one could hold.
    root.set_word(span, old.word(span) * old.half(count));
    root.set_word(addresses, old.word(4));
    // Only the root may bear *LSR. map chooses the marker by the file's root word, so both have to
    // change before the old block is read again.
    store_big<Code>(old.bytes.data(), id("*LSA"));
    old.set_word(parent, root.word(4));
    blocks.touch(old);
    file().set_word(file_word::root, root.word(4));
    return root.word(4);
}

// Of the first data block that a full one doesn't cover any more.
static std::int32_t number_behind(const Block& full)
{
    return static_cast<std::int32_t>(std::int64_t {full.word(first)} + full.word(span) * most_addresses);
}

// Answers the block that has got the address: a new one beside a full one.
std::int32_t BlockMap::enter(std::int32_t into, std::int32_t address)
{
    Block* block = &map(into);
    if (block->half(count) == most_addresses) {
        const Block& full = *block;
        // A parent of 0 marks the root, which needs a level above it before it can have a
        // neighbour.
        const std::int32_t above = full.word(parent) ? full.word(parent) : add_level(*block);
        block = &blocks.add(id("*LSA"));
        // The block above may be full as well and get a neighbour in turn, so the parent is
        // whichever block took the address, not necessarily `above`.
        block->set_word(parent, enter(above, block->word(4)));
        block->set_half(flags, full.half(flags));
        block->set_word(span, full.word(span));
        block->set_word(first, number_behind(full));
        // Only leaves count here: the full one's data blocks join those covered before the last
        // leaf, and the new one becomes the last.
        if (is_leaf(full)) {
            file().set_word(file_word::covered, file().word(file_word::covered) + most_addresses);
            file().set_word(file_word::last_leaf, block->word(4));
        }
    }
    const int last = block->half(count);
    block->set_word(addresses + 4 * last, address);
    block->set_half(count, last + 1);
    blocks.touch(*block);
    return block->word(4);
}

// The way from a full leaf up to the root, where new blocks will be entered.
void BlockMap::expect_sound_way(const Block& leaf)
{
    // Spans must grow on the way up, so a circle of parents can't keep this going.
    for (const Block* block = &leaf; block->word(parent) != 0;) {
        const Block& above = map(block->word(parent));
        if (above.word(span) <= block->word(span))
            leave(volume_error::damaged);
        block = &above;
    }
}

Block& BlockMap::add_data()
{
    constexpr int most_at_once = 8;
    // Room is made sure of before anything changes. One data block may bring a new map block on
    // each level and a new root.
    blocks.expect_room(most_at_once);
    const std::int32_t number = data_blocks();
    const std::int32_t leaf = file().word(file_word::last_leaf);
    const Block& last = map(leaf);
    // The new number must follow the last leaf's: one that starts at 100 and holds 30 takes number
    // 130 next.
    if (!is_leaf(last) || last.word(first) != number - last.half(count))
        leave(volume_error::damaged);
    // Done before the first block is added, so that damage is found while the file is still
    // unchanged.
    if (last.half(count) == most_addresses)
        expect_sound_way(last);
    Block& data = blocks.add(id("*DAT"));
    data.set_word(12, number);
    data.set_word(16, chunk);  // its owner, until the upper half tells how much is used
    enter(leaf, data.word(4));
    file().set_word(file_word::data_blocks, number + 1);
    blocks.touch(file());
    return data;
}

bool BlockMap::has_data(std::int32_t address)
{
    try {
        const Block& data = blocks.get(address);
        // The lower half of the owner's word still holds the lower 16 bits of the chunk when the
        // upper half has been used for the length. A block that fails the test, or can't be read,
        // isn't taken for this file's.
        return data.marker() == id("*DAT") && data.half(18) == (chunk & 0xFFFF);
    } catch (const LeaveException&) {
        return false;
    }
}

void BlockMap::free(std::int32_t address, std::int32_t below, Visited& visited)
{
    // Marked as visited before it is read, so a damaged map that leads back to a block neither
    // runs in circles nor frees it twice.
    if (!blocks.holds(address) || visited.again(address))
        return;
    // A copy, because the loop trims and frees blocks while it still needs these addresses.
    Block block;
    try {
        block = map(address);
    } catch (const LeaveException&) {
        return;
    }
    const std::int32_t covers = block.word(span);
    // A block below must cover less than the one above it; otherwise its whole branch is left
    // alone.
    if (covers >= below)
        return;
    for (int i = 0; i < block.half(count); ++i) {
        blocks.trim();
        const std::int32_t next = address_at(block, i);
        if (!is_leaf(block))
            free(next, covers, visited);
        else if (blocks.holds(next) && !visited.again(next) && has_data(next))
            blocks.free(next);
    }
    // Last, after all that it leads to.
    blocks.free(address);
}

// INT32_MAX lets a root of any permitted span pass. The root word must stay until the walk ends,
// since map knows the root's marker by it.
void BlockMap::free()
{
    Visited visited;
    if (const std::int32_t root = file().word(file_word::root); root != 0)
        free(root, INT32_MAX, visited);
}

}
