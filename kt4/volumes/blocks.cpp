/*
 * Keeps a file of 1024-byte blocks in memory and on the disk so that a crash costs no more than
 * what came after the last sync point. Blocks are handed out from `slots`, and `touch` lists the
 * changed ones. `write_changed` puts the old content of blocks below `limit` into a second file,
 * the pre-images, before it overwrites them. `commit` empties that file once the main one is
 * synced, and this makes the new state the sync point. `return_to_last_sync` copies what it finds
 * there back, at opening and in `roll_back`. The first block holds the free list and the end, on
 * which all other addresses are checked.
 */
#include "kt4/volumes/blocks.h"

#include "kt4/base/bits.h"
#include "kt4/files/replace.h"
#include "kt4/volumes/pre_images.h"

#include <algorithm>
#include <filesystem>

namespace volumes {

// Words of the first block. A copy of them all, as they were at the last sync point, follows them.
static constexpr int size_of_blocks = 20;
// The head of the list, -1 when it is empty. Each free block holds the address of the next one in
// its word 8.
static constexpr int free_list = 24;
static constexpr int end_of_blocks = 28;
// How long `write_changed` makes the file ahead of need, so that it grows in large steps and not
// block by block.
static constexpr int planned_length = 32;
static constexpr int synced_end = 44;  // least significant byte first, like the id
static constexpr int synced_length = 48;
static constexpr int id_of_sync = 56;
// The 52 bytes from 20 to 71 are repeated here, so the copy of a word lies 52 bytes behind it:
// that of `end_of_blocks`, 28, at 80.
static constexpr int copy = 72;

static constexpr std::int32_t growth = 32 * block_size;
// The last multiple of the block size that an address can hold, 2147482624.
static constexpr std::int32_t highest_end = INT32_MAX / block_size * block_size;
static constexpr std::size_t most_held = 1 << 16;

void leave(std::int32_t code)
{
    Kt2ExcLeave(code, id("btm "));
}

// A negative address is answered before the bits are touched, as it would give an index outside
// them. Otherwise the bits grow as needed: address 10240 is block 10, which takes two bytes.
bool Visited::again(std::int32_t address)
{
    const std::int32_t block = address / block_size;
    const bool known = has(address);
    if (address < 0)
        return known;
    bits.resize(std::max<std::size_t>(bits.size(), block / 8 + 1));
    Kt2BitSet(bits.data(), block);
    return known;
}

// The size is asked before the bit, because the bits reach only as far as the highest block that
// `again` has noted.
bool Visited::has(std::int32_t address) const
{
    const std::int32_t block = address / block_size;
    return address < 0 || (block / 8 < std::ssize(bits) && Kt2BitTest(bits.data(), block));
}

void read_what_can_be(OpenFile& file, std::span<std::byte> to, std::int64_t at)
{
    std::ranges::fill(to, std::byte {});
    if (file.read_at(to, at).ok())
        return;
    // When the whole can't be read at once, each block is tried alone, so that a bad place costs
    // no more than its own 1024 bytes. `to` must hold whole blocks, or the last `subspan` would
    // reach past its end.
    for (std::size_t i = 0; i < to.size(); i += block_size)
        if (const auto block = to.subspan(i, block_size);
            !file.read_at(block, at + static_cast<std::int64_t>(i)).ok())
            std::ranges::fill(block, std::byte {});
}

bool has_blocks(std::span<const std::byte> beginning)
{
    // The first block doesn't count, and a single match is enough: the block at 1024 must begin
    // with an asterisk and have 1024 in its word 4.
    for (std::size_t at = block_size; at + block_size <= beginning.size(); at += block_size)
        if (beginning[at] == std::byte {'*'} && load_big<std::uint32_t>(&beginning[at + 4]) == at)
            return true;
    return false;
}

// ---- Opening and closing

static Result remove_pre_images(const FileSpec& spec)
{
    if (file_system().remove(pre_image_path(spec)) < 0)
        return 0;  // there were none
    // Until the folder is synced, a crash could bring the removed file back, and the next opening
    // would apply its blocks to a file that they don't belong to.
    return file_system().sync_folder(FAResolveFileSpec(spec)) < 0 ? code_from_errno(errno) : 0;
}

// What a crash left there is settled first.
static Result settle_old_file(const FileSpec& spec)
{
    Blocks old;
    // Opening for writing brings back the last sync point, and closing then removes the
    // pre-images. If it can't be opened for another reason than the right to write, there is
    // nothing to settle and the new file may replace it.
    if (const Result opened = old.open(spec, 0); !opened.ok())
        return opened == file_error::open_for_writing ? opened : Result {0};
    return old.close(-1);
}

Result Blocks::create(const FileSpec& spec, Code creator, Code type, Code marker)
{
    const FileSpec place = as_on_disk(spec);
    if (const Result settled = settle_old_file(place); !settled.ok())
        return settled;
    // A new `Block` is all zeros, so its word 4 already holds 0, the address that `get` will
    // expect of it.
    Block first;
    store_big<Code>(first.bytes.data(), marker);
    first.set_word(size_of_blocks, block_size);
    first.set_word(free_list, -1);
    first.set_word(end_of_blocks, first_chunk + block_size);
    // Comes after the last `set_word`, since an opening that finds pre-images puts this copy over
    // the words.
    std::copy_n(first.bytes.begin() + size_of_blocks, copy - size_of_blocks, first.bytes.begin() + copy);
    Block chunk;
    store_big<Code>(chunk.bytes.data(), id("*CHK"));
    chunk.set_word(4, first_chunk);

    NewFile file;
    Result result = file.create(place);
    if (result.ok())
        result = file.append(first.bytes);
    if (result.ok())
        result = file.append(chunk.bytes);
    // It must never meet the pre-images of the one that it replaces, which needs them as long as it is there.
    if (result.ok())
        result = remove_pre_images(place);
    if (result.ok())
        result = file.take_place();
    // The type is set by path, so the new file must have taken its place before.
    if (result.ok())
        set_file_type(place, creator, type);
    return result;
}

Blocks::~Blocks()
{
    const std::lock_guard alone(section());
    // Nothing may be thrown out of a destructor, as that would end the program.
    try {
        ignore(close(-1), "who must know closes it himself");
    } catch (const std::exception&) {
        forget();  // the next opening returns to the last sync point
    } catch (const LeaveException&) {
        forget();
    }
}

Result Blocks::open(const FileSpec& spec, int with)
{
    path = as_on_disk(spec);
    flags = with;
    const FileAccess access = reads_only() ? FileAccess::read_unchanged : FileAccess::write;
    if (const Result opened = open_disk_file(file, path, access); !opened.ok())
        return opened;
    Result ready = return_to_last_sync();
    // A last block that is cut short is let through, a whole missing one isn't: with an end of
    // 10240, a length of 9217 passes and 9216 is damaged.
    if (ready.ok() && !reads_only() && file->length() + block_size <= end)
        ready = volume_error::damaged;  // what is missing would be taken for new
    // Without a file, `close` answers 0 at once, so the destructor has nothing to write after a
    // failed opening.
    if (!ready.ok()) {
        forget();
        file.reset();
        pre_images.reset();
    }
    return ready;
}

// Who only reads finds all else without the first block too, provided that others tell what file it is.
void Blocks::make_up_information()
{
    // Address 0 can be asked for here because `return_to_last_sync` has set `end` to one block
    // before.
    try {
        const Code marker = information().marker();
        if (marker == id("*XJM") || marker == id("*CLU"))
            return;
    } catch (const LeaveException&) {
    }
    std::array<std::byte, enough_of_beginning> beginning {};
    read_what_can_be(*file, beginning, 0);
    if (!has_blocks(beginning))
        return;
    // `slot` gives the place without reading, where `get` would fail again. The end comes from the
    // length, rounded down to whole blocks: 10500 bytes give 10240.
    Block& first = slot(0);
    first.bytes = {};
    store_big<Code>(first.bytes.data(), id("*XJM"));
    first.set_word(size_of_blocks, block_size);
    first.set_word(free_list, -1);
    first.set_word(end_of_blocks,
        static_cast<std::int32_t>(
            std::min<std::int64_t>(file->length() / block_size * block_size, highest_end)));
    std::copy_n(first.bytes.begin() + size_of_blocks, copy - size_of_blocks, first.bytes.begin() + copy);
}

Result Blocks::load_information()
{
    const Block& first = information();
    const Code marker = first.marker();
    const std::int32_t head = first.word(free_list);
    end = first.word(end_of_blocks);
    if (marker != id("*XJM") && marker != id("*CLU"))
        return volume_error::damaged;
    // It only grows, and two other places have it as it was at the last sync point.
    const std::int32_t synced = first.word(copy + end_of_blocks - size_of_blocks);
    // Two witnesses must agree that the end was higher. With an end of 4096, but 8192 both in the
    // copy and in `synced_end`, the word itself is what was damaged.
    const bool was_further
        = synced > end && synced == load_little<std::int32_t>(first.bytes.data() + synced_end);
    // `holds` compares with `end`, so `end` must have been set from the block before the head of
    // the free list can be judged.
    if (first.word(size_of_blocks) != block_size || end % block_size != 0 || end < first_chunk + block_size
        || was_further || (head != -1 && !holds(head))) {
        // Who writes would put new blocks at a wrong end, over those of others, so a doubtful end
        // is refused.
        if (!reads_only())
            return volume_error::damaged;
        // Who only reads may still find all else.
        const std::int64_t all
            = std::min<std::int64_t>(file->length() / block_size * block_size, highest_end);
        end = was_further ? synced : static_cast<std::int32_t>(all);
    }
    // What lies below existed at the sync point and needs a pre-image before it is overwritten;
    // what is added later doesn't.
    limit = end;
    return 0;
}

Result Blocks::close(std::int32_t with_id)
{
    if (!file)
        return 0;
    Result result = reads_only() ? Result {0} : sync(with_id);
    // They go while the file is locked: a moment later another program's may lie there.
    if (pre_images) {
        pre_images.reset();
        // After a failed sync the pre-images stay, because the next opening needs them to get back
        // to the last sync point.
        if (result.ok() && !reads_only() && !(debug & pre_image_debug::keeps_file))
            result = remove_pre_images(path);
    }
    const Result closed = file->close();
    if (result.ok())
        result = closed;
    file.reset();
    forget();
    return result;
}

// Drops changes that weren't written, and every reference to a block that was handed out before is
// dead afterwards. The new value of `changes` tells holders of places in an index to find them
// again.
void Blocks::forget()
{
    slots.clear();
    room.clear();
    spare.clear();
    changed.clear();
    saved.clear();
    end = 0;
    ++changes;
}

// ---- Blocks

bool Blocks::holds(std::int32_t address) const
{
    return address >= 0 && address % block_size == 0 && address < end;
}

// Gives memory for a block without reading it. A spare one still has the bytes of its former
// block, so the caller must fill it. References stay good while more are added, since a deque
// doesn't move its elements at `emplace_back`; only the pointers in `slots` move.
Block& Blocks::slot(std::int32_t address)
{
    const std::size_t number = address / block_size;
    if (number >= slots.size())
        slots.resize(std::max(number + 1, slots.size() * 3 / 2));
    if (slots[number])
        return *slots[number];
    Block* const free = spare.empty() ? &room.emplace_back() : spare.back();
    if (!spare.empty())
        spare.pop_back();
    free->changed = false;
    free->restored = false;
    free->checked = 0;
    return *(slots[number] = free);
}

void Blocks::drop(std::int32_t address)
{
    spare.push_back(std::exchange(slots[address / block_size], nullptr));
}

// What is in memory is taken as it is, as it may be newer than the file. A block from the file
// must be complete and name its own address in word 4.
Block& Blocks::get(std::int32_t address)
{
    if (!holds(address))
        leave(volume_error::bad_address);
    const std::size_t number = address / block_size;
    if (number < slots.size() && slots[number])
        return *slots[number];
    Block& block = slot(address);
    const Result got = file->read_at(block.bytes, address);
    ++reads;
    if (got == block_size && block.word(4) == address)
        return block;
    // The slot was taken before reading. If it stayed, the next `get` would answer with the bad
    // content as if it had been checked.
    drop(address);
    leave(got == block_size ? volume_error::other_address : got.ok() ? volume_error::damaged : got.code);
}

// The bytes may still be those of another block. The caller must also set word 4 before `touch`,
// which takes the address from there.
Block& Blocks::place_of(std::int32_t address)
{
    if (!holds(address))
        leave(volume_error::bad_address);
    return slot(address);
}

Block& Blocks::get(std::int32_t address, Code marker)
{
    Block& block = get(address);
    if (block.marker() != marker)
        leave(volume_error::bad_marker);
    return block;
}

void Blocks::read_raw(std::int32_t address, std::span<std::byte> to)
{
    if (!file)
        leave(bad_argument);
    const std::size_t number = address / block_size;
    // A block in memory goes first, because its changes may not be in the file yet. This works for
    // a request from the start of a block and within it; others go to the file.
    if (address % block_size == 0 && to.size() <= block_size && number < slots.size() && slots[number]) {
        std::copy_n(slots[number]->bytes.begin(), to.size(), to.begin());
        return;
    }
    const Result got = file->read_at(to, address);
    ++reads;
    if (!got.ok() || static_cast<std::size_t>(got) < to.size())
        leave(got.ok() ? volume_error::damaged : got.code);
}

void Blocks::read_run(std::int32_t address, std::span<std::byte> to)
{
    const Result got = file->read_at(to, address);
    expect(got);
    reads += to.size() / block_size;
    std::size_t number = address / block_size;
    // Blocks in memory replace what was read, as they may be newer. A short read matters only for
    // the others: of three blocks with 2048 bytes read, the third must be in memory.
    for (std::size_t at = 0; at < to.size(); at += block_size, ++number)
        if (number < slots.size() && slots[number])
            std::ranges::copy(slots[number]->bytes, to.begin() + at);
        else if (at + block_size > static_cast<std::size_t>(got))
            leave(volume_error::damaged);
}

void Blocks::expect_writable() const
{
    if (!file)
        leave(bad_argument);
    if (reads_only())
        leave(file_error::write_protected);
    // `lost` keeps the failure of a sync, after which every further change is refused with the
    // same code.
    expect(lost);
}

// The flag keeps each address in `changed` once. The address is read from the block itself, so
// word 4 must be set before.
void Blocks::touch(Block& block)
{
    if (!block.changed)
        changed.push_back(block.word(4));
    block.changed = true;
}

// A damaged list is given up: the blocks that it leads to may be somebody's. Leaves it as it is when the
// answer is -1.
std::int32_t Blocks::take_free_block()
{
    Block& first = information();
    const std::int32_t head = first.word(free_list);
    if (head == -1)
        return -1;
    std::int32_t next = -1;
    bool is_free = false;
    // The head must be readable, marked as free, and lead to -1 or to a block that exists. If 5120
    // leads to 9216, the answer is 5120 and 9216 becomes the head.
    try {
        Block& block = get(head, id("*FRE"));
        next = block.word(8);
        is_free = next == -1 || holds(next);
    } catch (const LeaveException&) {
        is_free = false;
    }
    first.set_word(free_list, is_free ? next : -1);
    touch(first);
    return is_free ? head : -1;
}

void Blocks::expect_room(int count)
{
    expect_writable();
    // Room at the end is enough by itself, since `add` turns to it even when the free list is
    // damaged. Otherwise the list must provide all of them: for a count of 3, three free blocks in
    // a row are followed.
    if (end <= highest_end - count * block_size)
        return;
    for (std::int32_t at = information().word(free_list); count > 0; --count)
        if (at == -1)
            leave(volume_error::no_block);
        else
            at = get(at, id("*FRE")).word(8);
}

Block& Blocks::add(Code marker)
{
    expect_writable();
    std::int32_t address = take_free_block();
    if (address == -1) {
        if (end > highest_end - block_size)
            leave(volume_error::no_block);
        address = end;
        end += block_size;
        Block& first = information();
        first.set_word(end_of_blocks, end);
        // When 40960 is the new block's address, 73728 is planned. The minimum is taken before
        // `growth` is added, so that the sum can't pass `highest_end` or overflow.
        if (end > first.word(planned_length))
            first.set_word(planned_length, std::min(address, highest_end - growth) + growth);
        touch(first);
    }
    // `slot` and not `get`, as a block at the end has nothing in the file to read yet.
    Block& block = slot(address);
    block.bytes = {};
    // What was found about the former content says nothing about the new one.
    block.checked = 0;
    store_big<Code>(block.bytes.data(), marker);
    block.set_word(4, address);
    touch(block);
    return block;
}

void Blocks::free(std::int32_t address)
{
    expect_writable();
    Block& first = information();
    Block& block = get(address);
    const std::int32_t head = first.word(free_list);
    if (head == 0)
        leave(general_error(-6));
    // The first block and the first chunk can't be given up, and a block that is freed twice would
    // make the list run in a circle.
    if (address <= first_chunk || block.marker() == id("*FRE"))
        leave(volume_error::damaged);
    block.bytes = {};
    store_big<Code>(block.bytes.data(), id("*FRE"));
    block.set_word(4, address);
    // The freed block goes to the front: with a head of 9216, freeing 5120 makes 5120 the head and
    // lets it lead to 9216.
    block.set_word(8, head);
    touch(block);
    first.set_word(free_list, address);
    touch(first);
}

std::vector<std::int32_t> Blocks::free_blocks()
{
    std::vector<std::int32_t> list;
    Visited visited;
    for (std::int32_t at = information().word(free_list); at != -1; at = get(at, id("*FRE")).word(8)) {
        // Checked before the loop follows the block's word 8, so a list that runs in a circle ends
        // here.
        if (!holds(at) || visited.again(at))
            leave(volume_error::damaged);
        list.push_back(at);
    }
    return list;
}

void Blocks::trim()
{
    if (room.size() - spare.size() < most_held)
        return;
    // Blocks are given back only after their changes are in the file; a failure leaves before any
    // is lost.
    expect(write_changed());
    // The first block stays, because `write_changed` reaches for `slots[0]` directly. Restored
    // ones stay too: the file holds newer content than they do, and reading them again would bring
    // that.
    for (std::size_t i = 1; i < slots.size(); ++i)
        if (slots[i] && !slots[i]->restored)
            spare.push_back(std::exchange(slots[i], nullptr));
}

// ---- Writing

Result Blocks::write_all(std::span<const std::int32_t> sorted)
{
    // Neighbours are gathered into one write of up to 1 MiB. With 2048, 3072 and 8192, the first
    // two go out as 2048 bytes at 2048 and the third alone. The addresses must be ascending, and
    // each block must be in memory.
    constexpr std::size_t most_at_once = 1 << 20;
    std::vector<std::byte> neighbours;
    for (std::size_t i = 0; i < sorted.size(); ++i) {
        const Block& block = *slots[sorted[i] / block_size];
        neighbours.insert(neighbours.end(), block.bytes.begin(), block.bytes.end());
        const std::int64_t behind = std::int64_t {sorted[i]} + block_size;
        if (i + 1 < sorted.size() && sorted[i + 1] == behind && neighbours.size() < most_at_once)
            continue;
        const auto length = static_cast<std::int64_t>(neighbours.size());
        if (const Result written = file->write_at(neighbours, behind - length); !written.ok())
            return written;
        neighbours.clear();
    }
    writes += sorted.size();
    return 0;
}

Result Blocks::write_changed()
{
    if (!lost.ok() || changed.empty())
        return lost;
    std::ranges::sort(changed);
    // The old content must be safe on the disk before the first block is overwritten, or a crash
    // between the two would leave nothing to return to.
    if (const Result safe = save_old_content(); !safe.ok())
        return safe;
    const std::int32_t planned = slots[0]->word(planned_length);
    if (file->length() < planned)
        if (const Result longer = file->truncate(planned); !longer.ok())
            return longer;
    if (const Result written = write_all(changed); !written.ok())
        return written;
    // Reached only when all were written. After a failure the list stays as it is, and the next
    // call writes them again.
    for (const std::int32_t address : changed)
        slots[address / block_size]->changed = false;
    changed.clear();
    return 0;
}

Result Blocks::commit()
{
    // The new content must be on the disk before the pre-images go. Until they are cut off, a
    // crash leads back to the former sync point.
    if (const Result safe = file->sync(); !safe.ok())
        return lost = safe;
    if (debug & pre_image_debug::keeps_contents)
        return 0;
    if (pre_images_end > 0) {
        if (const Result cut = pre_images->truncate(0); !cut.ok())
            return cut;
        if (const Result safe = pre_images->sync(); !safe.ok())
            return lost = safe;
    }
    pre_images_end = 0;
    // From here on each block needs a new pre-image before its next change reaches the file, those
    // added since the last sync point included.
    saved.clear();
    limit = end;
    return 0;
}

Result Blocks::sync(std::int32_t with_id)
{
    if (reads_only() || !lost.ok())
        return reads_only() ? Result {file_error::write_protected} : lost;
    Block& first = information();
    // Even without changes in memory there may be something to commit: `trim` and `flush` can
    // write blocks and leave their pre-images standing.
    if (changed.empty() && pre_images_end == 0 && (with_id == -1 || with_id == sync_id()))
        return 0;
    if (with_id != -1)
        store_little<std::int32_t>(first.bytes.data() + id_of_sync, with_id);
    store_little<std::int32_t>(first.bytes.data() + synced_end, end);
    // `write_changed` will lengthen the file to the planned length, so the greater of the two is
    // what it will have at this sync point.
    const std::int64_t length = std::max<std::int64_t>(file->length(), first.word(planned_length));
    first.set_word(synced_length, static_cast<std::int32_t>(std::min<std::int64_t>(length, INT32_MAX)));
    // `take_up` returns to this copy, so it is made after the id, the end and the length are set.
    std::copy_n(first.bytes.begin() + size_of_blocks, copy - size_of_blocks, first.bytes.begin() + copy);
    touch(first);
    const Result written = write_changed();
    return written.ok() ? commit() : written;
}

Result Blocks::flush()
{
    if (!file)
        return bad_argument;
    if (reads_only())
        return 0;
    // With this flag the content is made durable, but the pre-images stay, so `roll_back` still
    // returns to the last `sync`.
    if (!(flags & cluster_flag::sync_by_call))
        return sync(-1);
    if (const Result written = write_changed(); !written.ok())
        return written;
    const Result safe = file->sync();
    return safe.ok() ? safe : lost = safe;
}

std::int32_t Blocks::sync_id()
{
    return load_little<std::int32_t>(information().bytes.data() + id_of_sync);
}

// ---- What they were at the last sync point

Result Blocks::save_old_content()
{
    std::vector<std::int32_t> due;
    // One bit for each block below `limit`: 8192 are eight blocks, which take two bytes.
    saved.resize(limit / block_size / 8 + 1);
    for (const std::int32_t address : changed)
        if (address < limit && !Kt2BitTest(saved.data(), address / block_size))
            due.push_back(address);
    if (due.empty() || debug & pre_image_debug::saves_nothing)
        return 0;
    if (!pre_images) {
        if (const Result made = open_disk_file(pre_images, pre_image_path(path), FileAccess::create);
            !made.ok())
            return made;
        std::error_code no_rights;  // who may read the one may read the other
        const auto rights = std::filesystem::status(path, no_rights).permissions();
        std::filesystem::permissions(pre_image_path(path), rights, no_rights);
        // The folder is synced so that the new file's name outlasts a crash too; without it the
        // pre-images couldn't be found.
        if (file_system().sync_folder(FAResolveFileSpec(path)) < 0)
            return code_from_errno(errno);
    }
    std::vector<std::byte> batch;
    std::int64_t at = pre_images_end;
    for (const std::int32_t address : due) {
        Block old;
        // Read from the file, since the block in memory already has the changes.
        const Result got = file->read_at(old.bytes, address);
        if (!got.ok())
            return got;
        if (got == block_size && old.word(4) == address) {  // else nobody could read it then either
            make_pre_image(old.bytes);
            batch.insert(batch.end(), old.bytes.begin(), old.bytes.end());
        }
        if (batch.size() < 1 << 20 && address != due.back())
            continue;
        if (const Result written = pre_images->write_at(batch, at); !written.ok()) {
            ignore(pre_images->truncate(pre_images_end), "half a copy before the next ones would spoil them");
            return written;
        }
        at += static_cast<std::int64_t>(batch.size());
        batch.clear();
    }
    if (const Result safe = pre_images->sync(); !safe.ok())
        return lost = safe;
    // The end and the bits move on only after the sync, so an attempt that failed is made again
    // from the same place.
    pre_images_end = at;
    for (const std::int32_t address : due)
        Kt2BitSet(saved.data(), address / block_size);
    return 0;
}

Result Blocks::return_to_last_sync()
{
    // Lets address 0 through `holds`, so that the first block can be read; `load_information` then
    // sets the true end.
    end = block_size;
    if (reads_only())
        make_up_information();
    // In `roll_back` the pre-images may still be open from before. If there is no such file,
    // nothing was overwritten since the last sync point, and the first block is read as it is.
    if (!pre_images) {
        const FileAccess access = reads_only() ? FileAccess::read : FileAccess::write;
        const Result opened = open_disk_file(pre_images, pre_image_path(path), access);
        if (!opened.ok())
            return opened == file_error::not_found ? load_information() : opened;
    }
    PreImages old;
    const Result read = read_pre_images(*pre_images, old);
    return read.ok() ? take_up(old) : read;
}

// Earlier versions changed the first block without a copy. A cut in the next moment must not lose it.
Result Blocks::save_first_block(Block image, std::int64_t at)
{
    make_pre_image(image.bytes);
    const Result written = pre_images->write_at(image.bytes, at);
    return written.ok() ? pre_images->sync() : written;
}

// Nothing is written before all has been found sound. It can be cut off and begun again at any moment.
Result Blocks::take_up(const PreImages& old)
{
    const auto saved_first = old.blocks.find(0);
    if (saved_first != old.blocks.end())
        slot(0) = *saved_first->second;
    Block& first = information();
    const Block on_disk = first;
    // The reverse of what `sync` does: the words go back to their state at the sync point, the end
    // and the free list among them.
    std::copy_n(first.bytes.begin() + copy, copy - size_of_blocks, first.bytes.begin() + size_of_blocks);
    first.restored = true;
    // Sets `end` from the restored words, which the addresses below are then checked against.
    if (const Result sound = load_information(); !sound.ok())
        return sound;
    std::vector<std::int32_t> addresses;
    if (saved_first != old.blocks.end() || first.bytes != on_disk.bytes)
        addresses.push_back(0);
    for (const auto& [address, block] : old.blocks) {
        if (!holds(address))
            return volume_error::damaged;
        if (address == 0)
            continue;
        slot(address) = *block;
        slot(address).restored = true;
        addresses.push_back(address);
    }
    // Who only reads keeps the old blocks in memory, still marked as restored, and leaves the file
    // as it is.
    if (reads_only())
        return 0;
    if (saved_first == old.blocks.end() && !addresses.empty() && addresses[0] == 0)
        if (const Result safe = save_first_block(first, old.end); !safe.ok())
            return safe;
    if (const Result written = write_all(addresses); !written.ok())
        return written;
    const std::int32_t length = first.word(synced_length);
    // Takes off what the file has grown since: with an end of 40960 and a synced length of 73728,
    // a file of 106496 bytes is cut to 73728. A length below the end isn't followed, as it would
    // cut off blocks.
    if (length >= end && length < file->length())
        if (const Result cut = file->truncate(length); !cut.ok())
            return cut;
    // The file now holds the same content, so `trim` may give them back.
    for (const std::int32_t address : addresses)
        slots[address / block_size]->restored = false;
    // `commit` empties the pre-images only if this is above 0, so it must take in what was found
    // there.
    pre_images_end = pre_images->length();
    return commit();
}

Result Blocks::roll_back()
{
    if (reads_only() || !lost.ok())
        return lost;
    const std::pair<std::int32_t, int> directory {first_chunk, 0};
    // Any other open index or file relies on blocks that are about to be forgotten, so only the
    // directory may be open.
    if (std::ranges::any_of(in_use, [&](const auto& open) { return open.first != directory; }))
        return volume_error::in_use;
    forget();
    // It is set before the attempt because that can also end with an exception, which would skip
    // the last line.
    lost = volume_error::damaged;  // unless it succeeds: what is there now must never count as a sync point
    const Result back = return_to_last_sync();
    return lost = back.ok() ? Result {0} : back;
}

}
