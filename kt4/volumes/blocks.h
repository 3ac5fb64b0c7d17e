// The blocks of an open cluster, for the sources of this room: in memory, on the disk, and as they were at
// the last sync point.
#pragma once

#include "kt4/base/memory.h"
#include "kt4/volumes/cluster.h"
#include "kt4/volumes/open_file.h"

#include <array>
#include <deque>
#include <map>
#include <memory>
#include <new>
#include <span>
#include <string>
#include <vector>

namespace volumes {

inline constexpr std::int32_t block_size = 1024;
inline constexpr std::int32_t head_size = 20;  // marker, own address, and three words of each kind

struct Block {
    std::array<std::byte, block_size> bytes {};
    bool changed = false;
    bool restored = false;      // the file itself holds what was written after the last sync point
    std::uint32_t checked = 0;  // for which entries; see Tree

    Code marker() const { return load_big<Code>(bytes.data()); }
    std::int32_t word(int at) const { return load_big<std::int32_t>(bytes.data() + at); }
    std::uint16_t half(int at) const { return load_big<std::uint16_t>(bytes.data() + at); }
    // Whoever sets something calls Blocks::touch.
    void set_word(int at, std::int32_t value) { store_big<std::int32_t>(bytes.data() + at, value); }
    void set_half(int at, int value)
    {
        store_big<std::uint16_t>(bytes.data() + at, static_cast<std::uint16_t>(value));
    }
};

// Which of these blocks were met before: damaged files lead in circles. An address below 0, which none can
// have, counts as met.
class Visited {
public:
    bool again(std::int32_t address);  // notes it, and says whether it was known
    bool has(std::int32_t address) const;

private:
    std::vector<std::uint8_t> bits;
};

struct PreImages;

// Whole blocks; of a bad place on the disk zeros come.
void read_what_can_be(OpenFile& file, std::span<std::byte> to, std::int64_t at);

// Whether blocks behind the first one say where they lie, as in no other file. A bad page of the disk takes
// several.
inline constexpr std::size_t enough_of_beginning = 16 * block_size;
bool has_blocks(std::span<const std::byte> beginning);

// An open file of blocks. Its calls leave with a LeaveException when they fail, unless they answer a Result;
// `guarded` catches it. A block stays where it is until the next `trim`.
class Blocks {
public:
    Blocks() = default;
    ~Blocks();
    Blocks(const Blocks&) = delete;
    Blocks& operator=(const Blocks&) = delete;

    static Result create(const FileSpec& spec, Code creator, Code type, Code marker);
    Result open(const FileSpec& spec, int flags);

    Block& get(std::int32_t address);
    Block& get(std::int32_t address, Code marker);
    // To be written over as a whole: what lies there may be damaged.
    Block& place_of(std::int32_t address);
    bool holds(std::int32_t address) const;  // an address of a block, and below the end
    std::int32_t count() const { return end / block_size; }
    void touch(Block& block);
    // As the block lies there, whatever it is.
    void read_raw(std::int32_t address, std::span<std::byte> to);
    // Several that lie one after the other; who reads a lot needs them only once.
    void read_run(std::int32_t address, std::span<std::byte> to);

    // Leaves unless so many new blocks can be had: called before a change begins, so that none ends half
    // done.
    void expect_room(int count);
    Block& add(Code marker);  // an empty one
    void free(std::int32_t address);
    std::vector<std::int32_t> free_blocks();  // leaves when their list is damaged

    // Gives memory back. Called where nobody holds a block.
    void trim();

    Result flush();                     // all is in the file; a sync point too, unless those come by call
    Result sync(std::int32_t sync_id);  // -1 keeps the id of the last one
    Result roll_back();                 // to the last sync point
    Result close(std::int32_t sync_id);
    bool is_changed() const { return !changed.empty(); }
    std::int32_t sync_id();
    void expect_writable() const;

    int flags = 0;
    int debug = 0;              // pre_image_debug's
    std::uint32_t changes = 0;  // grows with every change of an index: places in it must be found anew
    std::map<std::pair<std::int32_t, int>, int> in_use;  // open indexes by chunk and number, files by chunk
    std::uint64_t reads = 0;
    std::uint64_t writes = 0;

private:
    Block& slot(std::int32_t address);
    void drop(std::int32_t address);
    Block& information() { return get(0); }
    void make_up_information();
    Result load_information();
    std::int32_t take_free_block();
    Result write_changed();
    Result write_all(std::span<const std::int32_t> sorted);
    Result commit();
    void forget();

    bool reads_only() const { return flags & 0x1000; }
    Result return_to_last_sync();
    Result take_up(const PreImages& saved);
    Result save_first_block(Block image, std::int64_t at);
    Result save_old_content();

    FileSpec path;
    std::unique_ptr<OpenFile> file;
    std::vector<Block*> slots;  // by their number in the file
    std::deque<Block> room;     // for all of them
    std::vector<Block*> spare;
    std::int32_t end = 0;  // where the next new block goes
    std::vector<std::int32_t> changed;
    Result lost;  // what the disk has forgotten can't be written again

    std::unique_ptr<OpenFile> pre_images;
    std::int64_t pre_images_end = 0;
    std::int32_t limit = 0;           // blocks from here on didn't exist at the last sync point
    std::vector<std::uint8_t> saved;  // of those before it
};

bool is_started();

// Runs a call of the room: alone, and with its failure as the answer.
template <class Work> Result guarded(const Work& work)
{
    const std::lock_guard alone(section());
    if (!is_started())
        return volume_error::not_started;
    try {
        return work();
    } catch (const LeaveException& left) {
        return left.code;
    } catch (const std::bad_alloc&) {
        return out_of_memory;
    }
}

[[noreturn]] void leave(std::int32_t code);
inline Blocks& live(const std::shared_ptr<Blocks>& blocks)
{
    if (!blocks)
        leave(bad_argument);
    return *blocks;
}
inline void expect(Result result)
{
    if (!result.ok())
        leave(result);
}

}
