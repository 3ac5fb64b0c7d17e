// A small tree of named elements, held in memory: directories, quick lists (a text or number leads to a
// value) and files (bytes, such as a picture). The data dictionary and every print layout carry one.
//
// An element is known by its type and id. A reference is its place in the tree's memory; 0 is the root.
#pragma once

#include "kt4/files/path.h"
#include "kt4/files/store.h"

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

// How the keys and the values of a quick list are stored. 1 to 250: so many bytes.
namespace list_item {
inline constexpr std::uint8_t text = 0;
inline constexpr std::uint8_t any_length = 251;
inline constexpr std::uint8_t up_to_65535 = 252;
inline constexpr std::uint8_t up_to_255 = 253;
}

struct SDBEntry {  // one line of a directory
    std::uint16_t flags = 0;
    Code type = 0;
    std::int32_t id = 0;
    std::string name;
};

struct SDBNode {
    std::uint16_t kind = 0;  // 0 in a place that is free again
    Code type = 0;
    std::int32_t id = 0;
    std::int32_t parent_id = 0;
    std::string name = {};
    std::vector<SDBEntry> entries = {};  // of a directory
    std::uint8_t key_kind = 0;           // of a quick list
    std::uint8_t data_kind = 0;
    std::vector<std::pair<std::string, std::string>> items = {};
    std::map<std::string, std::int32_t, std::less<>> places = {};  // of the first item with each key, from 1
    std::string content = {};                                      // of a file
};

struct SDB {
    std::vector<SDBNode> nodes;
    const SDB* parent = nullptr;  // asked for what isn't here; it must live longer
};

namespace small_database_error {
inline constexpr std::int32_t not_a_directory = error_code(Package::small_database, -1);
inline constexpr std::int32_t no_such_node = error_code(Package::small_database, -2);
inline constexpr std::int32_t not_a_list = error_code(Package::small_database, -5);
inline constexpr std::int32_t path_through_element = error_code(Package::small_database, -6);
inline constexpr std::int32_t element_exists = general_error(-10);
inline constexpr std::int32_t item_too_long = general_error(-26);
}

void SDBCreate(SDB& database, const SDB* parent = nullptr);  // with an empty root
void SDBDispose(SDB& database);

// Takes the place of what the database held. A missing or damaged part answers an error.
Result SDBLoadFromSR(SDB& database, const SRResFile& file);
Result SDBSaveToSR(const SDB& database, SRResFile& file);
bool SDBCheckFromSR(const SRResFile& file);  // whether one is stored there
// The same with a file of its own.
Result SDBLoad(SDB& database, const FileSpec& spec);
Result SDBSave(const SDB& database, const FileSpec& spec, Code creator, Code type);

// ---- Finding: references, or negative codes

std::int32_t SDBGetReference(const SDB& database, Code type, std::int32_t id);
// Asks the parents too; `found_in` gets the database that has it.
std::int32_t SDBGetReferenceEx(const SDB& database, Code type, std::int32_t id, const SDB** found_in);
// "/Info/CardDesc" answers the reference of Info, and gives the entry CardDesc.
std::int32_t SDBGSearchFromPath(const SDB& database, std::string_view path, SDBEntry* entry);
// The place of a line in a directory, from 1, by its name or by what it names.
std::int32_t SDBDirSearchEntry(
    const SDB& database, std::int32_t directory, std::string_view name, SDBEntry* entry = nullptr);
std::int32_t SDBDirSearchEntryId(
    const SDB& database, std::int32_t directory, Code type, std::int32_t id, SDBEntry* entry = nullptr);
// The place of the first item with that key, from 1, and its value, which lives as long as the list stays.
std::int32_t SDBSearchInQList(
    const SDB& database, std::int32_t list, std::string_view key, std::string_view* value);
std::string_view SDBGetHFile(const SDB& database, std::int32_t file);
Result SDBGetHFileHCopy(const SDB& database, std::int32_t file, Handle& copy);

// ---- Building: references of new elements, or negative codes

std::int32_t SDBNewDir(SDB& database, std::int32_t id, std::int32_t directory, std::string_view name);
std::int32_t SDBNewQList(SDB& database, std::int32_t id, std::int32_t directory, std::string_view name,
    std::uint8_t key_kind, std::uint8_t data_kind);
std::int32_t SDBNewHFile(SDB& database, Code type, std::int32_t id, std::int32_t directory,
    std::string_view name, std::string_view content);
// A line for something that lies elsewhere, before the line at `place` (from 0); -1 = at the end.
Result SDBDirAddEntry(SDB& database, std::int32_t directory, std::int32_t place, const SDBEntry& entry);
Result SDBSetHFile(SDB& database, std::int32_t file, std::string_view content);
Result SDBAddToQList(SDB& database, std::int32_t list, std::string_view key, std::string_view value);
// Takes an element out; what a directory holds goes with it. Its reference serves a new one.
Result SDBRemove(SDB& database, std::int32_t reference);
