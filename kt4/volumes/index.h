// Indexes: ordered keys, each of which stands for a record. Up to 24 lie in a chunk, a block that also has
// room for 128 bytes of its owner's.
//
// An index is an object, and so is the place in it: two may walk the same one. A place outlives changes: from
// a key that is gone, the next and the previous one are its neighbours. Errors are volume_error's.
#pragma once

#include "kt4/files/key_order.h"
#include "kt4/files/keys.h"
#include "kt4/volumes/cluster.h"

#include <array>
#include <functional>

namespace key_type {
inline constexpr int unsigned_number = 0;
inline constexpr int signed_number = 1;
inline constexpr int text = 2;
inline constexpr int text_any_case = 3;
inline constexpr int compact = 4;  // texts of any length up to 99, without the blanks at their end
inline constexpr int compact_any_case = 5;
inline constexpr int fixed = 6;
inline constexpr int document = 7;
inline constexpr int document_number = 8;
}

namespace index_flag {
inline constexpr int doubles = 1;  // equal keys stand in the order of their references
inline constexpr int counted = 8;  // knows the place of each key
}

inline constexpr int most_indexes = 24;
inline constexpr int without_extended_data = 255;

struct BTIndexRecord {
    int key_length = 0;  // of compact ones the longest text; 0 = as long as there is room
    int key_type = 0;
    int flags = 0;
    int extended_length = 0;  // bytes of the owner's behind each key
    int levels = 0;
    std::int32_t root = 0;  // 0 = there is no such index
    std::int32_t entries = 0;
};

// A BTENTRY, its key, and the owner's bytes. BTGetReference and BTGetCount read its head.
using EntryBytes = std::array<std::byte, 112>;

namespace volumes {

// How the entries of an index are made and compared.
struct EntryForm {
    int key_length = 0;
    int extended = 0;
    bool compact = false;
    bool plain = false;  // their bytes alone decide
    bool doubles = false;
    bool counted = false;
    KeyComparison compare = nullptr;

    int size(const std::byte* entry) const
    {
        return 12 + extended + (compact ? 1 + std::to_integer<int>(entry[12]) : key_length);
    }
    std::string_view key(const std::byte* entry) const
    {
        const auto length = static_cast<std::size_t>(size(entry) - 12 - extended);
        return {reinterpret_cast<const char*>(entry) + 12, length};
    }
};

}

struct BTIndex {
    std::shared_ptr<volumes::Blocks> blocks;
    std::int32_t chunk = 0;
    int number = 0;
    std::int32_t root = 0;
    volumes::EntryForm form;
    volumes::InUse open;

    // Where it stands: at a key, or behind it when that isn't there.
    enum class Place { first, at_key, behind_key, last } place = Place::first;
    struct Step {
        std::int32_t block = 0;
        int entry = -1;  // its offset; -1 = before the first one
    };
    std::array<Step, 32> path;
    int level = 0;
    std::int32_t ordinal = -1;
    std::int64_t steps = 0;  // forward, less those back, on the same way; a damaged index may have no end
    EntryBytes current {};
    std::uint32_t seen = 0;  // the changes of the file that the path knows
};

// Called for a block of an index, with its fault or 0, its content (nothing when it can't be read) and its
// depth from 0. What it answers other than 0 ends the work, and is its answer. It calls nothing of this room.
using BlockVisit = std::function<std::int32_t(
    std::int32_t fault, std::int32_t address, std::span<const std::byte> block, int depth)>;

// ---- Chunks, by the address of their block. The file's first one is volumes::first_chunk.

Result BTAddChunk(BTCluster& cluster, std::span<const std::byte> information);  // answers its address
Result BTRemoveChunk(BTCluster& cluster, std::int32_t chunk, const BlockVisit& visit = {});  // with indexes
Result BTChunkGetFileInfo(BTCluster& cluster, std::int32_t chunk, std::span<std::byte> information);
Result BTChunkSetFileInfo(BTCluster& cluster, std::int32_t chunk, std::span<const std::byte> information);
Result BTChunkNumIndex(BTCluster& cluster, std::int32_t chunk);
Result BTChunkIndexInfo(BTCluster& cluster, std::int32_t chunk, int number, BTIndexRecord& record);

// ---- Indexes

Result BTAddIndex(BTCluster& cluster, std::int32_t chunk, int number, int flags, int key_type, int key_length,
    int extended_length = 0);
// All of them with the number -1. Damaged parts stay in the file, out of use. One that is open answers
// volume_error::in_use. Each block is asked about before those below it, and before anything of its index has
// gone; one with an error stays.
Result BTRemoveIndex(BTCluster& cluster, std::int32_t chunk, int number, const BlockVisit& visit = {});
// It closes with its scope, and stands before its first key.
Result BTOpenIndex(BTIndex& index, BTCluster& cluster, std::int32_t chunk, int number);
inline Result BTDefaultIndex(BTIndex& index, BTCluster& cluster)
{
    return BTOpenIndex(index, cluster, volumes::first_chunk, 0);
}
void BTCloseIndex(BTIndex& index);
Result BTIndexInfo(BTIndex& index, BTIndexRecord& record);
Result BTIndexNumEntries(BTIndex& index);

// ---- Entries. They answer the length of what they wrote.

// Without a key only the reference changes. A short key is filled up: texts with blanks, others with zeros.
int BTSetEntry(const BTIndex& index, EntryBytes& entry, std::string_view key, std::int32_t reference);
int BTSetEntryExt(const BTIndex& index, EntryBytes& entry, std::string_view key, std::int32_t reference,
    std::span<const std::byte> extended);
std::span<const std::byte> BTGetExtendedData(const BTIndex& index, const EntryBytes& entry);
// The key, of compact ones the text alone.
std::string_view BTNormalizeKey(const BTIndex& index, const EntryBytes& entry);

// ---- Searching and walking. A found entry holds its place from 1 on, where keys are counted.

Result BTFirstKey(BTIndex& index);  // before it
Result BTLastKey(BTIndex& index);   // behind it
Result BTNextKey(BTIndex& index, EntryBytes& entry);
Result BTPrevKey(BTIndex& index, EntryBytes& entry);
Result BTFindKey(BTIndex& index, EntryBytes& entry);      // the first of equal ones
Result BTFindExact(BTIndex& index, EntryBytes& entry);    // among equal ones that of the same reference
Result BTFindNextKey(BTIndex& index, EntryBytes& entry);  // the one behind it
Result BTLocateKey(BTIndex& index, EntryBytes& entry);    // or the next greater one
Result BTGetNthKey(BTIndex& index, std::int32_t n, EntryBytes& entry);
Result BTNextNKeys(BTIndex& index, EntryBytes& entry, int count);
// From behind the given entry, or from the first key without one; answers how many there were.
Result BTFindAndLoadNextKeys(BTIndex& index, const EntryBytes* behind, std::span<EntryBytes> entries);

// ---- Changes

// The same key with the same reference changes nothing where doubles are allowed.
Result BTAddKey(BTIndex& index, const EntryBytes& entry);
Result BTDeleteKey(BTIndex& index, const EntryBytes& entry);
