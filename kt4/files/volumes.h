// The disks and shares that are mounted, and the room on them.
#pragma once

#include "kt4/files/path.h"

namespace volume_flag {
inline constexpr int start_up = 0x4000;  // the system starts from it
inline constexpr int write_protected = 0x2800;
}

// A walk over them, beginning with a new record.
struct FAVolumeSearch {
    FileSpec folder;  // where the volume begins
    std::int64_t total_kb = 0;
    std::int64_t free_kb = 0;
    std::int64_t block_size = 0;
    std::int64_t files = 0;
    int flags = 0;
    int index = 0;
};
Result FAFindNextVolume(FAVolumeSearch& search);  // 1 after the last one

// Of the volume where the file lies, or may be made. Outs may be null.
Result FAGetVolumeFreeSpace(const FileSpec& spec, std::int64_t* free_kb, std::int64_t* total_kb);
Result FAFlushVolume(const FileSpec& spec);  // all that was written there is safe on the disk
