// Dictionaries say of each record file how it is named, how long its records are, what fields they have, and
// which indexes.
//
// A record file has the number of its entry; archives use their four-letter codes.
#pragma once

#include "kt4/base/record.h"
#include "kt4/files/store.h"
#include "kt4/volumes/storage.h"

#include <string>
#include <vector>

// What a record puts into an index. Several keys may go into the same one.
struct DBKey {
    struct Segment {
        std::uint16_t offset = 0;  // in the record
        std::uint16_t length = 0;
        std::uint16_t type = 0;  // an item_type
    };
    Code id = 0;
    int index = 0;  // from 0
    int flags = 0;  // index_flag's
    int type = 0;   // key_type's
    int length = 0;
    std::vector<Segment> segments;
};

struct FDictEntry {
    int length = 0;           // of one record
    bool has_tags = false;    // records know whether they are free, the file whether it was closed well
    bool big_endian = false;  // numbers lie most significant byte first
    std::string pattern;      // the file's name; '*' stands for that of the caller's file
    std::vector<Kt2DataItem> items;
    int cluster_flags = 0;  // of an index file
    int indexes = 0;
    std::vector<DBKey> keys;
};

struct DBDictionary {
    GFASubVolume* volume = nullptr;  // where its record files lie; none: beside the files that callers name
    SRResFile store;
};

// The flags are store_flag's. A dictionary in a container is only read.
Result DBOpenDic(
    DBDictionary& dictionary, GFASubVolume* lies_in, const FileSpec& spec, GFASubVolume* files, int flags);
// An entry that can't be true, such as one with a key outside its records, answers bad_argument.
Result DBLoadFDictEntry(const DBDictionary& dictionary, Code number, FDictEntry& entry);
Result DBWriteFDictEntry(DBDictionary& dictionary, Code number, const FDictEntry& entry);
std::vector<Code> record_files_of(const DBDictionary& dictionary);

// The path of a record file beside the caller's, whose name it takes up.
Result record_file_path(const FDictEntry& entry, FileSpec& path, const FileSpec& beside);
