// Named tables: lists of texts or small values in one block of memory, which is stored as it stands.
//
// An entry is named by its id (a four-character code) or by its place from 1: a key below 2^24 is a place.
// What finds nothing answers not_found, what gets no table bad_argument.
#pragma once

#include "kt4/files/store.h"

#include <cstdint>
#include <string_view>

// The bytes of a table, wherever they lie.
using ATBlock = std::span<std::byte>;

// A table in a block of its own; the calls below take it as well.
struct ATTable {
    Code owner = 0;  // a loaded table has the type of its resource
    Handle block;

    operator ATBlock() const { return handle_bytes(block); }
};

// Room for so many entries with so many bytes on average.
Result ATNew(ATTable& table, Code owner, std::int32_t bytes_per_entry, std::int32_t capacity);
// A damaged resource answers bad_argument.
Result ATLoad(ATTable& table, const SRResFile& file, Code type, std::int32_t id);
Result ATLength(const SRResFile& file, Code type, std::int32_t id);
void ATUnload(ATTable& table);

Result ATInit(ATBlock block, std::int32_t capacity);  // lays out an empty table; 0 = for 100 entries
constexpr std::size_t table_size(std::size_t capacity, std::size_t bytes)
{
    return 36 + 10 * capacity + bytes;
}
Result ATVoid(ATBlock block);  // takes all entries out
std::int32_t ATGetNumOfEntries(ATBlock block);

std::int32_t AT_n_entry(ATBlock block, std::int32_t key);  // its place
// The bytes of an entry, for as long as the table stays; ATGet leaves out the zero that closes a text. Empty
// when the entry isn't there.
std::string_view ATGetAddress(ATBlock block, std::int32_t key);
std::string_view ATGet(ATBlock block, std::int32_t key);
std::int32_t ATGetName(ATBlock block, std::int32_t place);  // the entry's id; 0 = no such place

// Answers the new entry's place, table_full, or already_exists for an id (or place) that is taken; -1 names
// an entry that is found by its place alone.
Result ATAdd(ATBlock block, std::int32_t id, std::string_view data);
// Answers the place it had; those behind it move up.
Result ATDel(ATBlock block, std::int32_t key);

// Entries that stand for another block.
Result ATAddReference(ATBlock block, std::int32_t id, Handle reference);
Handle ATGetReference(ATBlock block, std::int32_t key);

enum class Letters { exact, any_case };
// The place of the first entry that begins with these bytes; bad_argument when none does.
std::int32_t ATSearchData(ATBlock block, std::string_view data, Letters letters);
