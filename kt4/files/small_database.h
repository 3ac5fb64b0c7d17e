// A small tree of named elements, held in memory: directories, quick lists (a text or number leads to a
// value) and files (bytes, such as a picture). The data dictionary and every print layout carry one.
//
// An element is known by its type and id. A reference is its place in the tree's memory; 0 is the root.
#pragma once

#include "kt4/files/path.h"
#include "kt4/files/store.h"

#include <bit>
#include <cstdint>
#include <deque>
#include <map>
#include <string>
#include <string_view>
#include <utility>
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

struct SDBItem {  // one line of a quick list
    std::string key;
    std::string value;
};

class SDBBlock {  // the bytes of a file or a plain node, freed with it
public:
    explicit SDBBlock(Handle block = {})
        : handle(block)
    {
    }
    SDBBlock(SDBBlock&& other) noexcept
        : handle(std::exchange(other.handle, {}))
    {
    }
    SDBBlock& operator=(SDBBlock&& other) noexcept
    {
        std::swap(handle, other.handle);
        return *this;
    }
    ~SDBBlock() { kt2disposehandle(handle); }

    Handle handle;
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
    std::vector<SDBItem> items = {};
    std::map<std::string, std::int32_t, std::less<>> places = {};  // of the first item with each key, from 1
    SDBBlock content = SDBBlock();                                 // of a file or a plain node
    int users = 0;                                                 // who opened it and didn't close it yet
};

struct SDB {
    std::deque<SDBNode> nodes;
    const SDB* parent = nullptr;  // asked for what isn't here; it must live longer
};

namespace small_database_error {
inline constexpr std::int32_t not_a_directory = error_code(Package::small_database, -1);
inline constexpr std::int32_t no_such_node = error_code(Package::small_database, -2);
inline constexpr std::int32_t not_open = error_code(Package::small_database, -3);
inline constexpr std::int32_t in_use = error_code(Package::small_database, -4);
inline constexpr std::int32_t not_a_list = error_code(Package::small_database, -5);
inline constexpr std::int32_t path_through_element = error_code(Package::small_database, -6);
inline constexpr std::int32_t element_exists = general_error(-10);
inline constexpr std::int32_t before_first = general_error(-20);
inline constexpr std::int32_t after_last = general_error(-21);
inline constexpr std::int32_t item_too_long = general_error(-26);
}

void SDBCreate(SDB& database);  // with an empty root
void SDBCreateEx(SDB& database, const SDB* parent);
void SDBVoid(SDB& database);  // leaves the root, empty, and the parent
void SDBDispose(SDB& database);
bool SDBIsValid(const SDB& database);  // created and not disposed of

// Takes the place of what the database held. A missing or damaged part answers an error.
Result SDBLoadFromSR(SDB& database, const SRResFile& file);
Result SDBLoadFromSREx(SDB& database, const SRResFile& file, std::endian order);
// Numbers are stored in the byte order of the file.
Result SDBSaveToSR(const SDB& database, SRResFile& file);
// A directory alone, or after all that it holds.
enum class SDBDepth { alone, with_contents };
Result SDBSaveDirToSR(const SDB& database, SRResFile& file, std::int32_t directory, SDBDepth depth);
Result SDBCheckFromSR(const SRResFile& file);  // not_found when none is stored there
// The same with a file of its own.
Result SDBLoad(SDB& database, const FileSpec& spec);
Result SDBLoadEx(SDB& database, const FileSpec& spec, int open_flags, std::endian order);
Result SDBSave(const SDB& database, const FileSpec& spec, Code creator, Code type);
Result SDBCheck(const FileSpec& spec, int open_flags);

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
// The key or the value of an item, counted from 1; answers its length.
enum class SDBPart { key, value };
std::int32_t SDBQListGetByIndex(
    const SDB& database, std::int32_t list, std::int32_t index, SDBPart part, std::string_view& item);
std::string_view SDBGetHFile(const SDB& database, std::int32_t file);
Result SDBGetHFileHCopy(const SDB& database, std::int32_t file, Handle& copy);
// The block itself, which stays the database's.
std::int32_t SDBGetHFileHandle(const SDB& database, std::int32_t file, Handle& block);

// ---- Walking, line by line and both ways
//
// A step answers the place of the line, from 1, and copies it into the cursor; past the ends it answers
// before_first or after_last, and the next step back finds the outermost line again.

template <class Line> struct SDBCursor {
    std::int32_t reference = 0;
    std::int32_t position = 0;
    Line line = {};
};
using SDBDirCursor = SDBCursor<SDBEntry>;
using SDBQListCursor = SDBCursor<SDBItem>;
enum class SDBStart { before_first, after_last };

Result SDBDirStartEnum(const SDB& database, SDBDirCursor& cursor, std::int32_t directory, SDBStart start);
std::int32_t SDBDirNextEnum(const SDB& database, SDBDirCursor& cursor);
std::int32_t SDBDirPrevEnum(const SDB& database, SDBDirCursor& cursor);
Result SDBQListStartEnum(const SDB& database, SDBQListCursor& cursor, std::int32_t list, SDBStart start);
std::int32_t SDBQListNextEnum(const SDB& database, SDBQListCursor& cursor);
std::int32_t SDBQListPrevEnum(const SDB& database, SDBQListCursor& cursor);

// ---- Opening: an open element is neither replaced, extended nor disposed of; that answers in_use

// Null when there is none. The bytes of its content may be changed in place.
const SDBNode* SDBOpenNode(SDB& database, std::int32_t reference);
// Disposing takes out this element alone. What a directory held stays, and so does the line that names the
// element, but that is not stored.
enum class SDBClosing { keep, dispose };
Result SDBCloseNode(SDB& database, std::int32_t reference, SDBClosing closing = SDBClosing::keep);
std::int32_t SDBGetUsers(const SDB& database, std::int32_t reference);

// ---- Building: references of new elements, or negative codes

std::int32_t SDBNewDir(SDB& database, std::int32_t id, std::int32_t directory, std::string_view name);
std::int32_t SDBNewQList(SDB& database, std::int32_t id, std::int32_t directory, std::string_view name,
    std::uint8_t key_kind, std::uint8_t data_kind);
std::int32_t SDBNewHFile(SDB& database, Code type, std::int32_t id, std::int32_t directory,
    std::string_view name, std::string_view content);
// The block becomes the database's, even when it is refused.
std::int32_t SDBNewHFileHandle(
    SDB& database, Code type, std::int32_t id, std::int32_t directory, std::string_view name, Handle block);
// A plain node: stored, but listed in no directory, and so not loaded again.
std::int32_t SDBNewNode(SDB& database, Code type, std::int32_t id, std::int32_t parent, std::string_view name,
    std::string_view content);
// A line for something that lies elsewhere, before the line at `place` (from 0); -1 = at the end.
Result SDBDirAddEntry(SDB& database, std::int32_t directory, std::int32_t place, const SDBEntry& entry);
Result SDBSetHFile(SDB& database, std::int32_t file, std::string_view content);
Result SDBSetHFileHCopy(SDB& database, std::int32_t file, Handle source);  // answers the length
// The block becomes the database's, unless it is refused.
Result SDBSetHFileHandle(SDB& database, std::int32_t file, Handle block);
Result SDBAddToQList(SDB& database, std::int32_t list, std::string_view key, std::string_view value);
