/*
 * Keeps the records of up to 24 indexes in a chunk block, and searches, walks and counts the
 * ordered keys of the block trees whose roots those records name. entry_form turns a record into
 * the layout by which entries are measured and compared. A BTIndex holds its way from the root,
 * one step per level: search, to_first, to_last and find_nth build it anew, move_on and move_back
 * shift it. Walking calls first compare the cluster's change counter with the one the way was
 * built under, and look up the noted key again if it moved. Inner functions break off through
 * leave, inside the guarded public calls.
 */
#include "kt4/volumes/index.h"

#include "kt4/volumes/tree.h"

#include <algorithm>
#include <cstdlib>

namespace volumes {

// ---- Chunks: the owner's 128 bytes, the number of indexes, and a record for each of 24

static constexpr int owners_bytes = 20;
// The parts lie end to end: 20 + 128 = 148 for the count, whose two bytes lead to the records at
// 150. These take 24 * 16 = 384 bytes and end at 534.
static constexpr int owners_length = 128;
static constexpr int index_count = 148;
static constexpr int index_records = 150;
static constexpr int record_size = 16;

static Block& chunk_block(const BTCluster& cluster, std::int32_t chunk)
{
    return live(cluster.blocks).get(chunk, id("*CHK"));
}

// The stored number is cut to 24, so that a damaged count can't widen the range. It tells how many
// indexes exist, not the highest number in use, and it also decides the byte order of the records.
int number_of_indexes(const Block& chunk)
{
    return std::min<int>(chunk.half(index_count), most_indexes);
}

// The records behind the number of indexes lie least significant byte first, also when there are gaps.
template <std::integral Number> static Number stored(const std::byte* from, bool big)
{
    return big ? load_big<Number>(from) : load_little<Number>(from);
}

BTIndexRecord index_record(const Block& chunk, int number)
{
    const std::byte* const record = &chunk.bytes[index_records + number * record_size];
    // With indexes 0 and 5 the count is 2, so record 0 is read most significant byte first and
    // record 5 least significant byte first, though both are in use.
    const bool big = number < number_of_indexes(chunk);
    return {.key_length = std::to_integer<int>(record[0]),
        .key_type = std::to_integer<int>(record[1]),
        .flags = std::to_integer<int>(record[2]),
        .extended_length = stored<std::uint16_t>(record + 4, big),
        .levels = stored<std::uint16_t>(record + 6, big),
        .root = stored<std::int32_t>(record + 8, big),
        .entries = stored<std::int32_t>(record + 12, big)};
}

// Writes in the byte order that the present count asks for, the counterpart of index_record. Key
// length, type and flags have one byte each, so greater values would lose their upper bits.
void set_index_record(Block& chunk, int number, const BTIndexRecord& value)
{
    std::byte* const record = &chunk.bytes[index_records + number * record_size];
    const bool big = number < number_of_indexes(chunk);
    // The store below is little endian, so swapping beforehand yields big endian bytes.
    const auto turned = [big]<class Number>(Number plain) { return big ? swap_bytes(plain) : plain; };
    record[0] = static_cast<std::byte>(value.key_length);
    record[1] = static_cast<std::byte>(value.key_type);
    record[2] = static_cast<std::byte>(value.flags);
    record[3] = record[2];
    store_little<std::uint16_t>(record + 4, turned(static_cast<std::uint16_t>(value.extended_length)));
    store_little<std::uint16_t>(record + 6, turned(static_cast<std::uint16_t>(value.levels)));
    store_little<std::int32_t>(record + 8, turned(value.root));
    store_little<std::int32_t>(record + 12, turned(value.entries));
}

// A new count moves the border between the two byte orders. So the records are read under the old
// count and written back under the new one; setting the count alone would leave the record at the
// border with its numbers turned around.
void set_number_of_indexes(Block& chunk, int count)
{
    std::array<BTIndexRecord, most_indexes> records;
    for (int i = 0; i < most_indexes; ++i)
        records[i] = index_record(chunk, i);
    chunk.set_half(index_count, count);
    for (int i = 0; i < most_indexes; ++i)
        set_index_record(chunk, i, records[i]);
}

// A root of 0 marks a free record, so a number within range can still have no index. The record is
// a copy: changes to it reach the chunk through set_index_record alone.
BTIndexRecord existing_index(Blocks& blocks, std::int32_t chunk, int number)
{
    if (number < 0 || number >= most_indexes)
        leave(outside_range);
    const BTIndexRecord record = index_record(blocks.get(chunk, id("*CHK")), number);
    if (record.root == 0)
        leave(volume_error::no_index);
    return record;
}

// Derives the layout of entries from a record and refuses one whose entries wouldn't fit into
// EntryBytes. A compact key needs a byte for its length: without extended data 112 - 12 - 1 = 99
// bytes remain for its text, with 10 extended bytes 89. Those are also the limits that a compact
// key length of 0 stands for.
EntryForm entry_form(const BTIndexRecord& record, int cluster_flags)
{
    const bool compact
        = record.key_type == key_type::compact || record.key_type == key_type::compact_any_case;
    // Types above the known ones are also ordered by their bytes.
    const bool plain = record.key_type == key_type::unsigned_number || record.key_type == key_type::text
        || record.key_type > key_type::document_number;
    const int extended = record.extended_length == without_extended_data ? 0 : record.extended_length;
    const int room = static_cast<int>(sizeof(EntryBytes) - sizeof(BTENTRY)) - compact - extended;
    const EntryForm form {.key_length = compact && record.key_length == 0 ? room : record.key_length,
        .extended = extended,
        .compact = compact,
        .plain = plain,
        .doubles = (record.flags & index_flag::doubles) != 0,
        .counted = record.flags & index_flag::counted && !(cluster_flags & cluster_flag::without_places),
        .compare = comparison_of(record.key_type)};
    // Extended data alone can use up the room, which makes it negative; that has to be caught as
    // well as a key that is too long.
    if (room < 0 || form.key_length > room)
        leave(volume_error::damaged);
    return form;
}

// ---- Blocks

int before(const EntryForm& form, const Block& block, int at)
{
    int last = -1;
    for (int next = head_size; next < at; next += size_at(form, block, next))
        last = next;
    return last;
}

// Adds the keys below the left son to the count of each entry, which covers the entry's own key
// and those below its son. The sum is unsigned, since counts of a damaged block may overflow and a
// signed overflow is undefined.
std::int32_t total(const EntryForm& form, const Block& block)
{
    auto keys = static_cast<std::uint32_t>(left_count(block));
    for (int at = head_size; at < end_of(block); at += size_at(form, block, at))
        keys += static_cast<std::uint32_t>(count_at(block, at));
    return static_cast<std::int32_t>(keys);
}

// Answers 0 or the fault of a block. A wrong length ends the check at once, as no later entry
// could be located; a wrong son is noted and the check goes on, so that bad_entry outweighs
// bad_address. The left son decides whether this is a leaf, and then no entry may have a son.
std::int32_t fault_of(const Blocks& blocks, const EntryForm& form, const Block& block)
{
    if (used(block) > entry_room)
        return volume_error::bad_entry;
    const bool leaf = left_son(block) == -1;
    std::int32_t fault = leaf || blocks.holds(left_son(block)) ? 0 : volume_error::bad_address;
    int at = head_size;
    while (at < end_of(block)) {
        // The size of a compact entry depends on the byte behind its 12 byte head, so 13 bytes
        // must lie in the block before size_at may read it.
        if (at + 13 > block_size)
            return volume_error::bad_entry;
        const int size = size_at(form, block, at);
        if (size > static_cast<int>(sizeof(EntryBytes)) || at + size > end_of(block))
            return volume_error::bad_entry;
        if (leaf ? block.word(at) != -1 : !blocks.holds(block.word(at)))
            fault = volume_error::bad_address;
        at += size;
    }
    return fault;
}

// Hands out a block of the tree after checking its entries, which the loops over entries rely on
// to stay within it. The root has an id of its own, so is_root must fit the address.
Block& node(const BTIndex& index, std::int32_t address, bool is_root)
{
    Block& block = live(index.blocks).get(address, is_root ? id("*BRO") : id("*BTR"));
    // Stands for the layout under which the block was checked: the same form passes without a
    // second check, another one checks again. The lowest bit keeps the value from being 0.
    const auto form = static_cast<std::uint32_t>(
        1 | index.form.compact << 1 | index.form.key_length << 8 | index.form.extended << 16);
    if (block.checked != form) {
        if (const std::int32_t fault = fault_of(live(index.blocks), index.form, block); fault != 0)
            leave(fault);
        block.checked = form;
    }
    return block;
}

// ---- Searching

static void go_down(BTIndex& index, std::int32_t son, int entry)
{
    // The path has 32 steps. The limit also ends a descent in a damaged file whose sons lead back
    // to a block above them.
    if (++index.level >= static_cast<int>(index.path.size()))
        leave(volume_error::damaged);
    index.path[index.level] = {son, entry};
}

// Starts a new way, before the first entry of the root, and notes the change counter it is valid
// for. Ordinal and place are left to the caller, who must set them once the way is complete.
static void to_root(BTIndex& index)
{
    index.level = 0;
    index.path[0] = {index.root, -1};
    index.steps = 0;
    index.seen = live(index.blocks).changes;
}

static int compare_keys(const EntryForm& form, std::string_view searched, const std::byte* entry)
{
    // Both keys have the form's fixed length here, so one length serves both sides. The keys of
    // compact entries begin with their length byte and go through the form's comparison.
    if (form.plain && !form.compact)
        return std::memcmp(searched.data(), entry + 12, searched.size());
    return form.compare(searched, form.key(entry));
}

// Goes down from the root, keeping in each block the last entry that isn't beyond the key.
// Match::key stops at whichever equal key it meets first, exact also compares references, and
// first_of_equal passes no equal key, so it answers false even when there is one and stands right
// before it. On false the way ends in a leaf, at the gap where the key would belong.
bool search(BTIndex& index, const std::byte* entry, std::int32_t reference, Match match)
{
    const EntryForm& form = index.form;
    const std::string_view key = form.key(entry);
    std::uint32_t passed = 0;  // keys before all those of the block; counts of damaged files may be any
    for (to_root(index);;) {
        const Block& block = node(index, index.level);
        std::uint32_t place = passed;
        std::uint32_t next_place = passed + static_cast<std::uint32_t>(left_count(block));
        int& last = index.path[index.level].entry;
        for (int at = head_size; at < end_of(block); at += size_at(form, block, at)) {
            int order = compare_keys(form, key, &block.bytes[at]);
            // Equal keys are ordered by reference, so the reference decides on which side the
            // search goes on.
            if (order == 0 && match == Match::exact)
                order = reference < block.word(at + 4) ? -1 : reference > block.word(at + 4);
            if (order < 0 || (order == 0 && match == Match::first_of_equal))
                break;
            last = at;
            place = next_place;
            if (order == 0) {
                index.ordinal = static_cast<std::int32_t>(place);
                index.place = BTIndex::Place::at_key;
                return true;
            }
            next_place += static_cast<std::uint32_t>(count_at(block, at));
        }
        const std::int32_t son = son_at(block, last);
        if (son == -1) {
            // In the gap the ordinal is that of the key before it. If the leaf has no smaller key,
            // that key lies in a block above and is number passed - 1, or -1 if there is none.
            index.ordinal = static_cast<std::int32_t>(last == -1 ? passed - 1 : place);
            index.place = BTIndex::Place::behind_key;
            return false;
        }
        // Say the left son has 3 keys and the first root entry counts 3, itself and 2 below. A key
        // behind that entry takes place = 3, so its son starts with passed = 4, and the first key
        // there has ordinal 4.
        passed = last == -1 ? passed : place + 1;
        go_down(index, son, -1);
    }
}

// ---- Walking

static void to_first(BTIndex& index)
{
    to_root(index);
    for (std::int32_t son = left_son(node(index, 0)); son != -1; son = left_son(node(index, index.level)))
        go_down(index, son, -1);
    index.place = BTIndex::Place::first;
    index.ordinal = -1;
}

// In the blocks above the leaf the way keeps their last entry, whose son it went into; in the leaf
// it stands at the end of the entries. move_back can then start from there like from a key.
static void to_last(BTIndex& index)
{
    to_root(index);
    for (;;) {
        const Block& block = node(index, index.level);
        int& entry = index.path[index.level].entry;
        entry = before(index.form, block, end_of(block));
        const std::int32_t son = son_at(block, entry);
        if (son == -1) {
            entry = end_of(block);
            break;
        }
        go_down(index, son, -1);
    }
    index.place = BTIndex::Place::last;
    // The ordinal is one beyond the last key: with 6 entries the last key has 5, and the place
    // becomes 6.
    index.ordinal = index_record(live(index.blocks).get(index.chunk), index.number).entries;
}

// An entry takes at least 13 bytes, 12 of head and one of key, which bounds the keys that the
// blocks of the file can hold. More steps than that in one direction mean that the way runs in a
// circle.
static void count_step(BTIndex& index, int direction)
{
    constexpr int most_in_block = entry_room / 13;
    index.steps += direction;
    if (std::abs(index.steps) > std::int64_t {live(index.blocks).count()} * most_in_block)
        leave(volume_error::damaged);
}

// The next key is the first one below the son behind the current entry, or else the following
// entry, here or in the nearest block above that has one. A place behind a key needs no case of
// its own, since its entry is already the last smaller one. Past the last key the index stands at
// the end, and further calls answer false again.
bool move_on(BTIndex& index)
{
    count_step(index, 1);
    const auto& form = index.form;
    const Block* block = &node(index, index.level);
    const int from = index.path[index.level].entry;
    // At the end of the entries there is no entry whose son could be read.
    for (std::int32_t son = from == end_of(*block) ? -1 : son_at(*block, from); son != -1;
         son = left_son(*block)) {
        go_down(index, son, -1);
        block = &node(index, index.level);
    }
    ++index.ordinal;
    for (;; --index.level) {
        block = &node(index, index.level);
        int& entry = index.path[index.level].entry;
        // An entry at the end must stay there, as nothing can be measured behind it. From -1 the
        // step leads to the first entry.
        entry = entry == end_of(*block) ? entry : behind(form, *block, entry);
        if (entry < end_of(*block)) {
            index.place = BTIndex::Place::at_key;
            return true;
        }
        if (index.level == 0)
            break;
    }
    to_last(index);
    return false;
}

// The previous key is the last one below the son before the current entry, or else the entry
// before, or the one from which the way came down. At the front the index stands before its first
// key and answers false.
static bool move_back(BTIndex& index)
{
    count_step(index, -1);
    const bool behind_key = index.place == BTIndex::Place::behind_key;
    index.place = BTIndex::Place::at_key;
    // In a gap the entry of the way is itself the previous key, and the ordinal is already its
    // own. So nothing moves but the place.
    if (behind_key && index.path[index.level].entry != -1)
        return true;
    // From a key the ordinal drops by one. From a gap at the front of a leaf it stays, since it
    // already belongs to the key that is found further up.
    index.ordinal -= !behind_key;
    for (;;) {
        const Block& block = node(index, index.level);
        int& entry = index.path[index.level].entry;
        if (entry != -1) {
            entry = before(index.form, block, entry);
            // The keys between the entry before and this one lie below that son. Its block is
            // entered from the end, so that the next round takes its last entry.
            if (const std::int32_t son = son_at(block, entry); son != -1) {
                go_down(index, son, -1);
                index.path[index.level].entry = end_of(node(index, index.level));
                continue;
            }
            if (entry != -1)
                return true;
        }
        // An entry of -1 means that the way went into the left son, so nothing smaller lies in
        // that block. The first level with another entry holds the previous key.
        do {
            if (index.level == 0) {
                to_first(index);
                return false;
            }
            --index.level;
        } while (index.path[index.level].entry == -1);
        return true;
    }
}

// Others may have changed the index since: then the way to the same place is found anew.
static void come_back(BTIndex& index)
{
    live(index.blocks).trim();
    // An unchanged counter means that the way still fits the blocks, and the walk goes on without
    // a search.
    if (index.seen == live(index.blocks).changes)
        return;
    // The noted key is searched with its reference. If it has gone, search leaves the way in its
    // gap, from which both directions work.
    if (index.place == BTIndex::Place::first)
        to_first(index);
    else if (index.place == BTIndex::Place::last)
        to_last(index);
    else
        search(index, index.current.data(), BTGetReference(index.current), Match::exact);
}

// Notes the key where the index stands, and hands it out.
static void take(BTIndex& index, EntryBytes& entry)
{
    const Block& block = node(index, index.level);
    const int at = index.path[index.level].entry;
    std::copy_n(block.bytes.begin() + at, size_at(index.form, block, at), index.current.begin());
    store_little<std::int32_t>(index.current.data() + 4, block.word(at + 4));
    // The ordinal counts from 0, the place handed out from 1; 0 says that this index doesn't
    // count.
    store_little<std::int32_t>(index.current.data() + 8, index.form.counted ? index.ordinal + 1 : 0);
    entry = index.current;
}

// Without doubles one search settles it. With doubles the search stops before the first equal key,
// which may be in another block than the gap, so a step forward fetches it and a comparison tells
// whether it really is equal.
static Result find(BTIndex& index, EntryBytes& entry)
{
    live(index.blocks).trim();
    // Noted before the search, so that after a failure the index can come back to the gap of this
    // key.
    index.current = entry;
    bool found = search(index, entry.data(), 0, index.form.doubles ? Match::first_of_equal : Match::key);
    if (index.form.doubles) {
        // The trial step may have moved into another block or to the end. If it met no equal key,
        // the gap is restored, so that the next key is the greater one and isn't skipped.
        const BTIndex before = {.path = index.path, .level = index.level, .ordinal = index.ordinal};
        found = move_on(index)
            && compare_keys(index.form, index.form.key(entry.data()),
                   &node(index, index.level).bytes[index.path[index.level].entry])
                == 0;
        if (!found) {
            index.path = before.path;
            index.level = before.level;
            index.ordinal = before.ordinal;
            index.place = BTIndex::Place::behind_key;
        }
    }
    if (!found)
        return volume_error::no_key;
    take(index, entry);
    return 0;
}

// The reference of the entry counts where doubles are allowed; elsewhere the key alone decides,
// and the entry comes back with the stored reference. On failure the index stays in the gap.
static Result find_exact(BTIndex& index, EntryBytes& entry)
{
    live(index.blocks).trim();
    index.current = entry;
    const Match match = index.form.doubles ? Match::exact : Match::key;
    if (!search(index, entry.data(), BTGetReference(entry), match))
        return volume_error::no_key;
    take(index, entry);
    return 0;
}

// At the end the caller's entry keeps its content.
static Result next(BTIndex& index, EntryBytes& entry)
{
    if (!move_on(index))
        return volume_error::no_more_keys;
    take(index, entry);
    return 0;
}

static Result behind_all_keys(BTIndex& index)
{
    to_last(index);
    return volume_error::no_key;
}

// Skips whole subtrees by their counts instead of walking the keys. With 3 keys in the left son
// and a first entry that counts 3, n = 4 is that entry itself, and n = 5 goes into its son with 4
// passed, where the first key is the fifth. The sums have 64 bits, so that counts of damaged
// blocks can't overflow them.
static Result find_nth(BTIndex& index, std::int32_t n, EntryBytes& entry)
{
    std::int64_t passed = 0;
    for (to_root(index);;) {
        const Block& block = node(index, index.level);
        int& at = index.path[index.level].entry;
        std::int64_t keys = left_count(block);  // below the son that `at` leads to
        while (passed + keys < n) {
            passed += keys;
            at = behind(index.form, block, at);
            if (at >= end_of(block))
                return behind_all_keys(index);
            if (passed + 1 == n) {
                index.place = BTIndex::Place::at_key;
                index.ordinal = n - 1;
                take(index, entry);
                return 0;
            }
            ++passed;
            // The count of an entry includes its own key, which was passed just now.
            keys = std::int64_t {count_at(block, at)} - 1;
        }
        // Reached when the counts promise keys below a son that doesn't exist; the answer is then
        // the same as for an n beyond the last key.
        if (son_at(block, at) == -1)
            return behind_all_keys(index);
        go_down(index, son_at(block, at), -1);
    }
}

}

using namespace volumes;

// ---- Chunks

Result BTAddChunk(BTCluster& cluster, std::span<const std::byte> information)
{
    return guarded([&] {
        Block& chunk = live(cluster.blocks).add(id("*CHK"));
        const std::size_t length = std::min<std::size_t>(information.size(), owners_length);
        std::copy_n(information.begin(), length, chunk.bytes.begin() + owners_bytes);
        return Result {chunk.word(4)};
    });
}

// The first chunk of the file can't be removed. The block is freed only after its indexes have
// gone; if one is open or the visitor stops, the chunk stays, without those removed until then.
Result BTRemoveChunk(BTCluster& cluster, std::int32_t chunk, const BlockVisit& visit)
{
    return guarded([&] {
        if (chunk == first_chunk)
            return Result {volume_error::no_index};
        const Result removed = BTRemoveIndex(cluster, chunk, -1, visit);
        if (removed == 0)
            live(cluster.blocks).free(chunk);
        return removed;
    });
}

Result BTChunkGetFileInfo(BTCluster& cluster, std::int32_t chunk, std::span<std::byte> information)
{
    return guarded([&] {
        const std::size_t length = std::min<std::size_t>(information.size(), owners_length);
        const Block& block = chunk_block(cluster, chunk);
        // At most 128 bytes are copied; what the caller's buffer has beyond them stays as it was.
        std::copy_n(block.bytes.begin() + owners_bytes, length, information.begin());
        return Result {information.empty() ? bad_argument : 0};
    });
}

Result BTChunkSetFileInfo(BTCluster& cluster, std::int32_t chunk, std::span<const std::byte> information)
{
    return guarded([&] {
        if (information.empty())
            return Result {bad_argument};
        live(cluster.blocks).expect_writable();
        Block& block = chunk_block(cluster, chunk);
        const std::size_t length = std::min<std::size_t>(information.size(), owners_length);
        // Shorter information replaces the front alone, and the owner's bytes behind it remain.
        std::copy_n(information.begin(), length, block.bytes.begin() + owners_bytes);
        live(cluster.blocks).touch(block);
        return Result {0};
    });
}

Result BTChunkNumIndex(BTCluster& cluster, std::int32_t chunk)
{
    return guarded([&] { return Result {number_of_indexes(chunk_block(cluster, chunk))}; });
}

Result BTChunkIndexInfo(BTCluster& cluster, std::int32_t chunk, int number, BTIndexRecord& record)
{
    return guarded([&] {
        record = existing_index(live(cluster.blocks), chunk, number);
        return Result {0};
    });
}

// ---- Indexes

Result BTAddIndex(BTCluster& cluster, std::int32_t chunk, int number, int flags, int key_type, int key_length,
    int extended_length)
{
    return guarded([&] {
        if (number < 0 || number >= most_indexes)
            return Result {outside_range};
        BTIndexRecord record {.key_length = key_length,
            .key_type = key_type,
            .flags = flags,
            .extended_length = extended_length,
            .levels = 1};
        const EntryForm form = entry_form(record, 0);
        // Keys need at least one byte; for compact ones the length byte is enough.
        if (key_length < 0 || extended_length < 0 || form.compact + form.key_length < 1)
            return Result {bad_argument};
        Block& block = chunk_block(cluster, chunk);
        if (index_record(block, number).root != 0)
            return Result {volume_error::index_exists};
        Block& root = live(cluster.blocks).add(id("*BRO"));
        set_left(root, -1, 0);
        record.root = root.word(4);
        set_number_of_indexes(block, number_of_indexes(block) + 1);
        set_index_record(block, number, record);
        live(cluster.blocks).touch(block);
        return Result {0};
    });
}

// Collects the blocks before changing anything, so the visitor can still stop the work with the
// index whole. The other indexes keep their numbers: removing 0 of 0, 1 and 2 leaves a count of 2,
// and record 2 is rewritten in the other byte order.
static std::int32_t remove_index(BTCluster& cluster, std::int32_t chunk, int number, const BlockVisit& visit)
{
    Blocks& blocks = live(cluster.blocks);
    const BTIndexRecord record = existing_index(blocks, chunk, number);
    if (blocks.in_use.contains({chunk, number}))
        leave(volume_error::in_use);
    std::vector<std::int32_t> below;
    if (const std::int32_t stopped = blocks_below(blocks, entry_form(record, 0), record.root, visit, below);
        stopped != 0)
        return stopped;
    Block& block = chunk_block(cluster, chunk);
    set_index_record(block, number, {});
    set_number_of_indexes(block, number_of_indexes(block) - 1);
    blocks.touch(block);
    for (const std::int32_t address : below)
        blocks.free(address);
    // Ways noted under the old counter are built anew at their next walking step.
    ++blocks.changes;
    return 0;
}

Result BTRemoveIndex(BTCluster& cluster, std::int32_t chunk, int number, const BlockVisit& visit)
{
    return guarded([&] {
        live(cluster.blocks).expect_writable();
        if (number != -1)
            return Result {remove_index(cluster, chunk, number, visit)};
        std::int32_t stopped = 0;
        // Indexes go one after the other. If one is stopped by the visitor or is open, those
        // before it are already gone.
        for (int i = 0; stopped == 0 && i < most_indexes; ++i)
            if (index_record(chunk_block(cluster, chunk), i).root != 0)
                stopped = remove_index(cluster, chunk, i, visit);
        return Result {stopped};
    });
}

Result BTOpenIndex(BTIndex& index, BTCluster& cluster, std::int32_t chunk, int number)
{
    return guarded([&] {
        const BTIndexRecord record = existing_index(live(cluster.blocks), chunk, number);
        // The new index is built apart, so a failure leaves the caller's as it was. Its counter is
        // one behind the cluster's, so the first walking step takes the path for outdated and
        // builds it from the front; no call of BTFirstKey is needed.
        BTIndex opened {.blocks = cluster.blocks,
            .chunk = chunk,
            .number = number,
            .root = record.root,
            .form = entry_form(record, cluster.blocks->flags),
            .seen = cluster.blocks->changes - 1};
        opened.open = InUse(cluster.blocks, chunk, number);
        index = std::move(opened);
        return Result {0};
    });
}

void BTCloseIndex(BTIndex& index)
{
    // Emptying the object gives up its blocks and its mark of use, which other indexes also
    // consult, so the lock is held meanwhile.
    const std::lock_guard alone(section());
    index = {};
}

Result BTIndexInfo(BTIndex& index, BTIndexRecord& record)
{
    return guarded([&] {
        // Read from the chunk again, since the numbers of levels and entries may have changed
        // since the index was opened.
        record = existing_index(live(index.blocks), index.chunk, index.number);
        return Result {0};
    });
}

Result BTIndexNumEntries(BTIndex& index)
{
    return guarded(
        [&] { return Result {existing_index(live(index.blocks), index.chunk, index.number).entries}; });
}

// ---- Entries

int BTSetEntry(const BTIndex& index, EntryBytes& entry, std::string_view key, std::int32_t reference)
{
    const EntryForm& form = index.form;
    store_little<std::int32_t>(entry.data() + offsetof(BTENTRY, reference), reference);
    const auto longest = static_cast<std::size_t>(form.key_length);
    key = key.substr(0, longest);
    char* const to = reinterpret_cast<char*>(entry.data()) + sizeof(BTENTRY);
    if (form.compact && key.data()) {
        // For blanks alone the search finds nothing, and npos + 1 wraps to 0, an empty text. "AB"
        // with two blanks behind it becomes the length 2 and the two letters.
        const std::size_t length = key.find_last_not_of(' ') + 1;
        *to = static_cast<char>(length);
        std::copy_n(key.data(), length, to + 1);
    } else if (key.data()) {
        const bool is_text = form.compare == BT_Compare_STRING || form.compare == BT_Compare_NO_CASE;
        std::fill_n(std::ranges::copy(key, to).out, longest - key.size(), is_text ? ' ' : '\0');
    }
    return form.size(entry.data()) - form.extended;
}

// The owner's bytes follow the key directly, so with compact keys their offset depends on the
// text, and the key must be written first. If fewer bytes are given than the index has, the rest
// keeps its old content, yet the answer includes the full length.
int BTSetEntryExt(const BTIndex& index, EntryBytes& entry, std::string_view key, std::int32_t reference,
    std::span<const std::byte> extended)
{
    const int size = BTSetEntry(index, entry, key, reference);
    const std::size_t length = std::min<std::size_t>(extended.size(), index.form.extended);
    std::copy_n(extended.begin(), length, entry.begin() + size);
    return size + index.form.extended;
}

// The span points into the caller's entry and lasts no longer than it does.
std::span<const std::byte> BTGetExtendedData(const BTIndex& index, const EntryBytes& entry)
{
    return std::span(entry).subspan(index.form.size(entry.data()) - index.form.extended, index.form.extended);
}

// Skips the length byte of compact keys. Other texts keep the blanks they were filled up with, and
// the view points into the caller's entry.
std::string_view BTNormalizeKey(const BTIndex& index, const EntryBytes& entry)
{
    return index.form.key(entry.data()).substr(index.form.compact);
}

// ---- Searching and walking

Result BTFirstKey(BTIndex& index)
{
    return guarded([&] {
        to_first(index);
        return Result {0};
    });
}

Result BTLastKey(BTIndex& index)
{
    return guarded([&] {
        to_last(index);
        return Result {0};
    });
}

Result BTNextKey(BTIndex& index, EntryBytes& entry)
{
    return guarded([&] {
        come_back(index);
        return next(index, entry);
    });
}

Result BTPrevKey(BTIndex& index, EntryBytes& entry)
{
    return guarded([&] {
        come_back(index);
        if (!move_back(index))
            return Result {volume_error::no_more_keys};
        take(index, entry);
        return Result {0};
    });
}

Result BTFindKey(BTIndex& index, EntryBytes& entry)
{
    return guarded([&] { return find(index, entry); });
}

Result BTFindExact(BTIndex& index, EntryBytes& entry)
{
    return guarded([&] { return find_exact(index, entry); });
}

// The key itself must be there: if it has gone, the answer is no_key and not its successor.
Result BTFindNextKey(BTIndex& index, EntryBytes& entry)
{
    return guarded([&] {
        const Result found = find_exact(index, entry);
        return found.ok() ? next(index, entry) : found;
    });
}

// Relies on find leaving the index in the gap of a missing key, where one step forward gives the
// next greater one. Beyond the last key the answer is no_more_keys.
Result BTLocateKey(BTIndex& index, EntryBytes& entry)
{
    return guarded([&] {
        const Result found = find(index, entry);
        return found == volume_error::no_key ? next(index, entry) : found;
    });
}

Result BTGetNthKey(BTIndex& index, std::int32_t n, EntryBytes& entry)
{
    return guarded([&] {
        live(index.blocks).trim();
        // Without counts in the entries there is nothing to skip by. An n below 1 leaves the index
        // where it stood, one that is too great moves it to the end.
        if (!index.form.counted)
            return Result {bad_argument};
        return n < 1 ? Result {volume_error::no_key} : find_nth(index, n, entry);
    });
}

Result BTNextNKeys(BTIndex& index, EntryBytes& entry, int count)
{
    return guarded([&] {
        come_back(index);
        Result moved = 0;
        // Each step overwrites the entry. With three keys left and a count of 5 it ends up holding
        // the third, and the answer is no_more_keys; a count of 0 or less changes nothing in it.
        while (moved.ok() && count-- > 0)
            moved = next(index, entry);
        return moved;
    });
}

Result BTFindAndLoadNextKeys(BTIndex& index, const EntryBytes* behind, std::span<EntryBytes> entries)
{
    return guarded([&] {
        if (behind) {
            // A copy, since the search writes the key it found into its entry.
            EntryBytes entry = *behind;
            if (const Result found = find_exact(index, entry); !found.ok())
                return found;
        } else {
            to_first(index);
        }
        std::int32_t loaded = 0;
        // The room is checked before the step, so no key is passed without being handed out, and a
        // later call can go on from the last one. Fewer keys than there is room for mean that the
        // end was reached.
        while (loaded < std::ssize(entries) && next(index, entries[loaded]).ok())
            ++loaded;
        return Result {loaded};
    });
}
