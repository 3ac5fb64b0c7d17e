// The blocks of an index, for the sources that search, change and check it: how entries lie in them.
#pragma once

#include "kt4/volumes/blocks.h"
#include "kt4/volumes/index.h"

namespace volumes {

inline constexpr int entry_room = block_size - head_size;

// The head of each block: the son left of all its entries, how many keys lie below that, and the bytes used.
inline std::int32_t left_son(const Block& block)
{
    return block.word(8);
}
inline std::int32_t left_count(const Block& block)
{
    return block.word(12);
}
inline int used(const Block& block)
{
    return block.half(16);
}
inline int end_of(const Block& block)
{
    return head_size + used(block);
}
inline void set_left(Block& block, std::int32_t son, std::int32_t count)
{
    block.set_word(8, son);
    block.set_word(12, count);
}

// An entry: the son to its right, its reference, and 1 more than the keys below that son.
inline std::int32_t son_at(const Block& block, int at)
{
    return at == -1 ? left_son(block) : block.word(at);
}
inline std::int32_t count_at(const Block& block, int at)
{
    return block.word(at + 8);
}
inline int size_at(const EntryForm& form, const Block& block, int at)
{
    return form.size(&block.bytes[at]);
}
inline int behind(const EntryForm& form, const Block& block, int at)
{
    return at == -1 ? head_size : at + size_at(form, block, at);
}
int before(const EntryForm& form, const Block& block, int at);  // -1 before the first one

// All keys from this block down.
std::int32_t total(const EntryForm& form, const Block& block);

// ---- Chunks

BTIndexRecord index_record(const Block& chunk, int number);
void set_index_record(Block& chunk, int number, const BTIndexRecord& record);
int number_of_indexes(const Block& chunk);
void set_number_of_indexes(Block& chunk, int count);
BTIndexRecord existing_index(Blocks& blocks, std::int32_t chunk, int number);

EntryForm entry_form(const BTIndexRecord& record, int cluster_flags);

// An index's blocks, the lowest first, without what is damaged. Answers what `visit` stopped it with, or 0.
std::int32_t blocks_below(Blocks& blocks, const EntryForm& form, std::int32_t root, const BlockVisit& visit,
    std::vector<std::int32_t>& addresses);

// ---- The way to a key

// A block of the index, checked when it comes from the disk.
Block& node(const BTIndex& index, std::int32_t address, bool is_root);
inline Block& node(const BTIndex& index, int level)
{
    return node(index, index.path[level].block, level == 0);
}
// The fault of a block's entries, else volume_error::bad_address for one of its sons, or 0.
std::int32_t fault_of(const Blocks& blocks, const EntryForm& form, const Block& block);

enum class Match { key, first_of_equal, exact };
// Stands at the entry, or behind the last one before it.
bool search(BTIndex& index, const std::byte* entry, std::int32_t reference, Match match);
bool move_on(BTIndex& index);

}
