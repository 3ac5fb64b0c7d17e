// Where the data of a container's file lie: a tree of blocks that hold addresses, 247 each.
#pragma once

#include "kt4/volumes/blocks.h"

namespace volumes {

inline constexpr int data_in_block = block_size - head_size;

// The file's information, in the chunk that it has for itself.
namespace file_word {
inline constexpr int type = 20;
inline constexpr int length = 24;
inline constexpr int kind = 28;
inline constexpr int created = 30;
inline constexpr int modified = 36;
inline constexpr int root = 46;
inline constexpr int data_length = 50;
inline constexpr int always_minus_one = 54;
inline constexpr int covered = 62;
inline constexpr int data_blocks = 66;
inline constexpr int last_leaf = 70;
}

// A block of the tree.
namespace map_word {
inline constexpr int flags = 20;  // 1 = its addresses are those of data blocks
inline constexpr int count = 22;
inline constexpr int span = 24;  // how many data blocks each address covers
inline constexpr int first = 28;
inline constexpr int parent = 32;
inline constexpr int addresses = 36;
}
inline constexpr int most_addresses = 247;

class BlockMap {
public:
    BlockMap(Blocks& of, std::int32_t chunk_of_file)
        : blocks(of)
        , chunk(chunk_of_file)
    {
    }
    Block& file() { return blocks.get(chunk, id("*CHK")); }  // its information

    void create();  // an empty one
    void free();    // with all data; what is damaged stays out of use
    std::int32_t data_blocks() { return file().word(file_word::data_blocks); }
    bool has_true_length();  // one that needs as many blocks as there are
    Block& data(std::int32_t number);
    // Of how many from there on, at most so many, the blocks lie one after the other in the file.
    struct Run {
        std::int32_t address = 0;
        int count = 0;
    };
    Run run(std::int32_t number, std::size_t most);
    Block& add_data();  // at the end

private:
    Block& map(std::int32_t address);  // a block of the tree; leaves when it isn't sound
    const Block& leaf_of(std::int32_t number, int& index);
    void expect_sound_way(const Block& leaf);
    std::int32_t enter(std::int32_t into, std::int32_t address);
    std::int32_t add_level(Block& old);
    bool has_data(std::int32_t address);  // of this file
    void free(std::int32_t address, std::int32_t span, Visited& visited);

    Blocks& blocks;
    std::int32_t chunk;
};

}
