// One access to the files of a volume, which is a folder or a container. Record files and their indexes lie
// in either.
//
// A file's name is what follows the last '/' or ':' of its path; without a volume the whole path counts.
#pragma once

#include "kt4/volumes/container.h"
#include "kt4/volumes/open_file.h"

struct GFASubVolume {
    XJContainer container;  // open, or else the folder counts
    FileSpec folder;
};

inline constexpr std::int32_t not_a_container = general_error(-22);  // a file that is none
inline constexpr std::int32_t only_in_containers = general_error(-15);

enum class VolumeKind { folder, container };
Result GFACreateSubVolume(const FileSpec& spec, VolumeKind kind, Code creator, Code type);
// 0 for a folder, 1 for a container. The flags are a container's.
Result GFAOpenSubVolume(GFASubVolume& volume, const FileSpec& spec, int flags);
Result GFAOpenSubVolumeFromFile(
    GFASubVolume& volume, const FileSpec& spec, int flags);  // or the file's folder
bool is_container(const FileSpec& spec);                     // also one that can't be opened now
Result GFACloseSubVolume(GFASubVolume& volume);
inline bool GFASubVolumeIsXJ(const GFASubVolume& volume)
{
    return volume.container.cluster.blocks != nullptr;
}

Result GFAFlushSubVolume(GFASubVolume& volume);
// Of a container; a folder answers only_in_containers.
Result GFASubVolumeIsDirty(GFASubVolume& volume);
Result GFASyncSubVolume(GFASubVolume& volume, std::int32_t sync_id);
Result GFAUnsyncSubVolume(GFASubVolume& volume);
Result GFAGetSubVolumeSyncID(GFASubVolume& volume, std::int32_t& id);  // 0 in a folder

// The path of a file outside containers.
Result GFAGetRealFS(const GFASubVolume* volume, FileSpec& real, const FileSpec& spec);

// The flags are copy_flag's; kind and creation count in containers alone.
Result GFACopyFileToSubVol(GFASubVolume* volume, const FileSpec& inside, const FileSpec& outside, int kind,
    Code type, int flags, const CopyProgress& progress = {});
Result GFACopyFileFromSubVol(GFASubVolume* volume, const FileSpec& outside, const FileSpec& inside,
    Code creator, Code type, int flags, const CopyProgress& progress = {});

// ---- Files. One closes with its scope; who writes calls GFAClose, which says whether all has arrived.

struct GFAFile {
    std::unique_ptr<OpenFile> file;
    std::int64_t position = 0;
    std::int32_t last_error = 0;
    bool in_container = false;
};

Result GFACreate(GFASubVolume* volume, const FileSpec& spec, Code creator, Code type);
Result GFADelete(GFASubVolume* volume, const FileSpec& spec);
Result GFAOpen(
    GFAFile& file, GFASubVolume* volume, const FileSpec& spec, int mode);  // file_mode::read or read_write
Result GFAClose(GFAFile& file);
Result GFAFlush(GFAFile& file);
inline std::int32_t GFAError(const GFAFile& file)
{
    return file.last_error;
}

Result GFASetPos(GFAFile& file, From from, std::int64_t offset);
inline std::int64_t GFAGetPos(const GFAFile& file)
{
    return file.position;
}
std::int64_t GFAGetEof(GFAFile& file);
// How many bytes went; fewer than asked set GFAError.
std::int32_t GFARead(GFAFile& file, std::span<std::byte> to, From from = From::here, std::int64_t offset = 0);
std::int32_t GFAWrite(
    GFAFile& file, std::span<const std::byte> data, From from = From::here, std::int64_t offset = 0);
// All of them, or an error.
Result GFAAtomicRead(GFAFile& file, std::span<std::byte> to, From from = From::here, std::int64_t offset = 0);
Result GFAAtomicWrite(
    GFAFile& file, std::span<const std::byte> data, From from = From::here, std::int64_t offset = 0);
