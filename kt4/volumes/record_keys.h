// How records become keys of their file's indexes, and where those lie: in a folder in a file beside the
// record file, in a container with the file itself.
#pragma once

#include "kt4/volumes/record_file.h"

#include <initializer_list>

// An index is named by its number from 1, or by the letters of one of its keys.

Result DBGetKeyInfo(const DBRecordFile& file, Code index, DBKey* key = nullptr);  // answers its number

// The entries that a record has in an index, each once; the number is from 0.
std::vector<EntryBytes> entries_of(
    const DBRecordFile& file, int index, std::span<const std::byte> record, std::int32_t number);

// The bytes of a key as they lie in the record; keys count from 1 over all indexes.
Result DBBuildKey(const DBRecordFile& file, int key, std::span<const std::byte> record, std::string& bytes);

// Entries to search by. Each value fills a segment of the key: texts are filled up with blanks, numbers are
// the bytes that a record holds. Segments without a value are zeros.
Result DBBuildKeyEntry(
    const DBRecordFile& file, EntryBytes& entry, Code index, std::initializer_list<std::string_view> values);
// With flags other than 0 to 3 the numbers are in the order of keys already.
Result DBBuildKeyEntryExt(const DBRecordFile& file, EntryBytes& entry, int flags, Code index,
    std::initializer_list<std::string_view> values);
Result DBBuildPartialKeyEntry(
    const DBRecordFile& file, EntryBytes& entry, Code index, std::string_view beginning);
// Turns the numbers of a found key to the order that records have.
Result DBFlipBTENTRYData(const DBRecordFile& file, Code index, int flags, EntryBytes& entry);

// ---- Index files

// The path of the index file, from that which record_file_path gives.
Result index_file_path(FileSpec& path, const FileSpec& record_file);
Result DBGetIndexFileSpec(const DBDictionary& dictionary, Code number, FileSpec& spec);
// An empty one; in a container there is none.
Result DBCreateIndexFile(
    const DBDictionary& dictionary, Code number, const FileSpec& index_file, Code creator = 0, Code type = 0);
Result DBOpenIndexFile(DBRecordFile& file, const FileSpec& index_file, int mode);
Result DBCloseIndexFile(DBRecordFile& file);

// Where the indexes of a file in a container lie.
Result find_in_container(DBRecordFile& file, const FileSpec& record_file);
Result add_indexes(BTCluster& cluster, std::int32_t chunk, const FDictEntry& entry);
Result open_indexes(DBRecordFile& file);
