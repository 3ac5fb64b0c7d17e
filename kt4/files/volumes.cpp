#include "kt4/files/volumes.h"

#include <cerrno>
#include <fcntl.h>
#include <memory>
#include <mntent.h>
#include <sys/statvfs.h>
#include <unistd.h>

static std::int64_t in_kb(std::uint64_t blocks, std::uint64_t block_size)
{
    return static_cast<std::int64_t>(blocks * block_size / 1024);
}

// The system mounts much that is neither a disk nor a share.
static bool is_volume(const mntent& mount)
{
    const std::string_view device = mount.mnt_fsname;
    const std::string_view folder = mount.mnt_dir;
    return folder == "/"
        || ((device.starts_with('/') || device.find(":/") != device.npos)
            && FAFileExists(mount.mnt_dir) == 2);
}

static Result describe(const mntent& mount, FAVolumeSearch& search)
{
    struct statvfs about { };
    if (::statvfs(mount.mnt_dir, &about) < 0)
        return code_from_errno(errno);
    search.total_kb = in_kb(about.f_blocks, about.f_frsize);
    search.free_kb = in_kb(about.f_bavail, about.f_frsize);
    search.block_size = static_cast<std::int64_t>(about.f_frsize);
    search.files = static_cast<std::int64_t>(about.f_files - about.f_ffree);
    search.flags = (std::string_view(mount.mnt_dir) == "/" ? volume_flag::start_up : 0)
        | (about.f_flag & ST_RDONLY ? volume_flag::write_protected : 0);
    return FAFindDirectory(mount.mnt_dir, &search.folder);
}

Result FAFindNextVolume(FAVolumeSearch& search)
{
    struct Closer {
        void operator()(std::FILE* mounts) const { ::endmntent(mounts); }
    };
    const std::unique_ptr<std::FILE, Closer> mounts(::setmntent("/proc/self/mounts", "r"));
    if (!mounts)
        return code_from_errno(errno);
    int index = 0;
    while (const mntent* mount = ::getmntent(mounts.get()))
        if (is_volume(*mount) && ++index > search.index) {
            search.index = index;
            return describe(*mount, search);
        }
    return 1;
}

Result FAGetVolumeFreeSpace(const FileSpec& spec, std::int64_t* free_kb, std::int64_t* total_kb)
{
    struct statvfs about { };
    if (::statvfs(FAResolveFileSpec(spec).c_str(), &about) < 0)
        return code_from_errno(errno);
    if (free_kb)
        *free_kb = in_kb(about.f_bavail, about.f_frsize);
    if (total_kb)
        *total_kb = in_kb(about.f_blocks, about.f_frsize);
    return 0;
}

Result FAFlushVolume(const FileSpec& spec)
{
    const int folder = ::open(FAResolveFileSpec(spec).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0)
        return code_from_errno(errno);
    const Result flushed = ::syncfs(folder) < 0 ? code_from_errno(errno) : 0;
    ::close(folder);
    return flushed;
}
