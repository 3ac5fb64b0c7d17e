// Looking at a container from outside its normal use: whether it is sound, and what can still be had from one
// that isn't.
#pragma once

#include "kt4/volumes/container.h"
#include "kt4/volumes/index_check.h"
#include "kt4/volumes/open_file.h"

namespace block_problem {
inline constexpr int root_address = 4;
inline constexpr int marker = 32;
inline constexpr int address = 64;  // its own, or that of its parent
inline constexpr int number = 128;  // it isn't the one that belongs here
inline constexpr int flags = 512;
inline constexpr int count = 1024;
inline constexpr int unreadable = 2048;
}

struct XJCheckReport {
    std::int32_t depth = 0;
    std::int32_t block = 0;
    std::int32_t problems = 0;
    std::int32_t error = 0;
    Code expected = 0;
    Code found = 0;  // '*DAT' for data, else a block of the tree that leads to them
};

// Told of each block; true ends the walk, which answers stopped_by_caller.
using XJCheckVisit = std::function<bool(const XJCheckReport& report)>;

// Of a file's data and the way to them. The first damaged block ends it with volume_error::damaged, unless it
// goes on: then the visit alone hears of faults.
Result XJCheckFileData(XJContainer& container, std::string_view name, AfterFault after, XJCheckReport& report,
    const XJCheckVisit& visit = {});
Result XJCheckFileDataByRoot(XJContainer& container, std::int32_t root, AfterFault after,
    XJCheckReport& report, const XJCheckVisit& visit = {});

// Whether its chunk can be read; the visit gets the number of each index that it has.
Result XJCheckFileStructure(XJContainer& container, std::string_view name, XJDirEntry& entry,
    const std::function<bool(int number)>& visit = {});
// Puts the counts of all its indexes right; volume_error::wrong_counts says that some weren't. The file must
// be closed.
Result XJFileRebuildCount(XJContainer& container, std::string_view name);

// All of that for the whole container; besides, no block may belong to two owners. A fault names the file, or
// nothing when it lies in the directory. No file may be open. Progress counts blocks.
Result check_container(XJContainer& container, std::string& damaged_file, const CopyProgress& progress = {});

// Every file that can still be found. When part of the directory is lost it answers volume_error::damaged:
// files of that part come without their names, names that lead nowhere without a chunk, and the others are
// opened by what was found from then on.
Result find_files(XJContainer& container, std::vector<XJDirEntry>& files);

// Copies an open file into another open one; answers an error, and counts the bytes.
Result XJExtractFile(XJFile& file, OpenFile& to, std::int64_t& count, const CopyProgress& progress = {});

// Collects the data of a file from a container whose structure can't be trusted, block by block, by the
// address of its chunk; what is missing becomes zeros. Blocks say only in part whose they are: those of files
// that are still sound must be left out. Counts the blocks.
Result XJRecoverFile(OpenFile& damaged, OpenFile& to, std::int32_t chunk, std::int32_t& count,
    const std::function<bool(std::int32_t address, std::int32_t number)>& belongs_to_another = {},
    const CopyProgress& progress = {});

// What a salvaged file lacks, from one place in it to another.
struct FileGap {
    static constexpr std::int64_t unknown_end = INT64_MAX;  // nobody knows how long the file was

    std::int64_t from = 0;
    std::int64_t to = 0;
};

// Which blocks still hang together with their files: gathered once, however many files are salvaged.
class BlockOwners {
public:
    Result gather(
        XJContainer& container, std::span<const XJDirEntry> files, const CopyProgress& progress = {});
    bool is_of_another(std::int32_t address, std::int32_t chunk) const;

private:
    std::vector<std::int32_t> chunks;  // of each block
};

// The same for one of the files that were found, as it was at the last sync point. It gets its length back
// where that can be true.
Result salvage_file(XJContainer& container, const BlockOwners& owners, const XJDirEntry& entry, OpenFile& to,
    std::vector<FileGap>& gaps, const CopyProgress& progress = {});
