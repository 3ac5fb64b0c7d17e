// Containers: one file that holds many, each under its name, with its data, its indexes, or both. Earlier
// installations kept a whole company in one.
//
// Names are texts of the program's character set, up to 99 characters; letter case doesn't count. What a
// container's flags are, and how it comes back after a crash, says kt4/volumes/cluster.h; XJSync makes the
// point that it returns to.
#pragma once

#include "kt4/base/date.h"
#include "kt4/files/file.h"
#include "kt4/volumes/index.h"

#include <map>

// Closes with its scope; who writes calls XJClose, which says whether all has arrived.
struct XJContainer {
    BTCluster cluster;
    BTIndex directory;
    // The chunks of its files by name, where the directory is damaged; see find_files.
    std::map<std::string, std::int32_t, std::less<>> found;
};

struct XJFileDirInfo {
    Code type = 0;
    std::int32_t length = 0;
    int kind = 0;
    Kt2DateTime created;
    Kt2DateTime modified;
    std::int32_t data_root = 0;  // 0 = it has indexes alone
};

struct XJDirEntry {
    static constexpr std::int32_t no_chunk = -1;  // only its name was found

    std::string name;
    std::int32_t chunk = 0;  // the address of the file's chunk
    XJFileDirInfo info;
    bool damaged = false;  // there is no more than its name
};

Result XJStart();  // 1 when it starts or ends the room now, 0 when it was so already
Result XJEnd();

Result XJCreate(const FileSpec& spec, Code creator, Code type);  // replaces an old file
// Who only reads may open one whose directory can't be read: find_files looks for what it held.
Result XJOpen(XJContainer& container, const FileSpec& spec, int flags);
Result XJFlush(XJContainer& container);
Result XJSync(XJContainer& container, std::int32_t sync_id = -1);
Result XJIsDirty(XJContainer& container);
Result XJGetSyncID(XJContainer& container, std::int32_t& id);
Result XJRecoveryToLastSync(XJContainer& container);  // no file may be open
Result XJClose(XJContainer& container);
std::int32_t XJSuspendControls(XJContainer& container);
void XJResumeControls(XJContainer& container, std::int32_t state);

// ---- The directory, in the order of names

Result XJDirStartWalk(XJContainer& container);
Result XJDirNext(XJContainer& container, XJDirEntry& entry);  // volume_error::no_more_keys after the last one
Result XJFileInfo(XJContainer& container, std::string_view name, XJDirEntry& entry);
XJDirEntry directory_entry(XJContainer& container, std::string_view name, std::int32_t chunk);

// An existing name answers volume_error::name_exists.
Result XJCreateFile(XJContainer& container, std::string_view name, int kind, Code type);
Result XJCreateIndexFile(XJContainer& container, std::string_view name, Code type);
// Both answer volume_error::in_use for a file that is open.
Result XJDeleteFile(XJContainer& container, std::string_view name);
Result XJVoidFileData(XJContainer& container, std::string_view name);

// ---- Files. They close with their scope: what they hold belongs to the container, which writes it.

struct XJFile {
    std::shared_ptr<volumes::Blocks> blocks;
    std::int32_t chunk = 0;
    int mode = 0;
    std::int64_t position = 0;
    std::int32_t last_error = 0;
    volumes::InUse open;
};

Result XJOpenFile(XJFile& file, XJContainer& container, std::string_view name, int mode);
Result XJOpenIndexFile(XJFile& file, XJContainer& container, std::string_view name, int mode);
void XJCloseFile(XJFile& file);
Result XJFlushFile(XJFile& file);  // with the whole container

// They answer how many bytes went, and set XJFileError when it was fewer; at a file's end that is
// file_error::end_of_file, or 0 where its last block is full. Writing behind the end fills up with zeros.
std::int32_t XJReadFile(
    XJFile& file, std::span<std::byte> to, From from = From::here, std::int64_t offset = 0);
std::int32_t XJWriteFile(
    XJFile& file, std::span<const std::byte> data, From from = From::here, std::int64_t offset = 0);
inline std::int32_t XJFileError(const XJFile& file)
{
    return file.last_error;
}
Result XJSetFilePos(XJFile& file, From from, std::int64_t offset);  // not behind the end
inline std::int64_t XJGetFilePos(const XJFile& file)
{
    return file.position;
}
std::int64_t XJGetFileEof(XJFile& file);
Result XJSetFileEof(XJFile& file, std::int64_t length);  // 0, or longer than it is: zeros fill it up

// ---- Indexes of a file

Result XJAddIndex(XJFile& file, int number, int flags, int key_type, int key_length, int extended_length = 0);
Result XJOpenIndex(XJFile& file, BTIndex& index, int number);
Result XJRemoveOpenFileIndex(XJFile& file, int number);  // -1 = all
// `visit` is asked as BTRemoveIndex says.
Result XJRemoveFileIndexEx(
    XJContainer& container, std::string_view name, int number, const BlockVisit& visit);
inline Result XJRemoveFileIndex(XJContainer& container, std::string_view name, int number)
{
    return XJRemoveFileIndexEx(container, name, number, {});
}
Result XJFileIndexInfo(XJContainer& container, std::string_view name, int number, BTIndexRecord& record);

// The indexes of a file as they are when the walk starts, by the address of its chunk.
struct XJIndexWalk {
    int number = 0;  // of the current one, from 1, where XJAddIndex counts from 0
    BTIndexRecord index;
    std::vector<BTIndexRecord> all = {};
};
inline constexpr std::int32_t no_more_indexes = 32000;
Result XJIndexStartWalk(XJContainer& container, XJIndexWalk& walk, std::int32_t chunk);  // how many there are
Result XJIndexNext(XJIndexWalk& walk);  // its number, or no_more_indexes

// ---- Whole files in and out

namespace copy_flag {
inline constexpr int replace = 0x1000;
inline constexpr int create = 0x8000;  // copying in
}
// Stopped by the progress, they answer stopped_by_caller. What comes out appears only when it is whole; a
// file whose length can't be true answers volume_error::damaged.
Result XJCopyFromExtFile(XJContainer& container, std::string_view name, const FileSpec& from, int kind,
    Code type, int flags, const CopyProgress& progress = {});
Result XJCopyToExtFile(XJContainer& container, const FileSpec& to, std::string_view name, Code creator,
    Code type, int flags, const CopyProgress& progress = {});

// One block as it lies in the file.
Result XJReadRawBlock(XJContainer& container, std::span<std::byte> block, std::int32_t address);
