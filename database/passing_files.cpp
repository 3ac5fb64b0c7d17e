#include "database/passing_files.h"

#include "database/log_file.h"

#include <sqlite3.h>
#include <sys/mman.h>

#include <algorithm>
#include <bit>
#include <cstddef>
#include <new>

namespace database {

namespace {

// A long job writes hundreds of megabytes, page after page. Memory of the system's own grows without being
// copied, and comes in pages of 2 MB: asked for in small ones it would cost as much as the job's own work. A
// save writes some 300 kB, and finds the room of the one before.
constexpr std::size_t least_room = 1024 * 1024;

struct PassingFile : sqlite3_file {
    std::byte* bytes = nullptr;
    std::size_t room = 0;
    std::size_t size = 0;
    bool is_log = false;  // written from its begin to its end: a write at the begin forgets the rest
};

}

static sqlite3_vfs* disk = nullptr;

static PassingFile& self(sqlite3_file* file)
{
    return *static_cast<PassingFile*>(file);
}

static bool make_room(PassingFile& file, std::size_t room)
{
    void* const bytes = file.bytes
        ? ::mremap(file.bytes, file.room, room, MREMAP_MAYMOVE)
        : ::mmap(nullptr, room, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS, -1, 0);
    if (bytes == MAP_FAILED)
        return false;
    file.bytes = static_cast<std::byte*>(bytes);
    file.room = room;
    if (room > least_room)
        ::madvise(bytes, room, MADV_HUGEPAGE);
    return true;
}

static int close(sqlite3_file* file)
{
    if (self(file).bytes)
        ::munmap(self(file).bytes, self(file).room);
    return SQLITE_OK;
}

static int read(sqlite3_file* file, void* to, int length, sqlite3_int64 at)
{
    const PassingFile& passing = self(file);
    const auto begin = std::min(static_cast<std::size_t>(at), passing.size);
    const auto wanted = static_cast<std::size_t>(length);
    const std::size_t there = std::min(wanted, passing.size - begin);
    std::byte* const end = std::copy_n(passing.bytes + begin, there, static_cast<std::byte*>(to));
    std::fill_n(end, wanted - there, std::byte {});
    return there == wanted ? SQLITE_OK : SQLITE_IOERR_SHORT_READ;
}

static bool has_room(PassingFile& file, std::size_t size)
{
    return size <= file.room || make_room(file, std::max(least_room, std::bit_ceil(size)));
}

static void blank_until(PassingFile& file, std::size_t end)
{
    if (end > file.size)
        std::fill(file.bytes + file.size, file.bytes + end, std::byte {});
}

static int write(sqlite3_file* file, const void* from, int length, sqlite3_int64 at)
{
    PassingFile& passing = self(file);
    const auto begin = static_cast<std::size_t>(at);
    const auto end = begin + static_cast<std::size_t>(length);
    if (begin == 0 && passing.is_log) {
        passing.size = 0;
        if (passing.room > least_room)
            make_room(passing, least_room);  // a long job's memory goes back to the system
    }
    if (!has_room(passing, end))
        return SQLITE_IOERR_NOMEM;
    blank_until(passing, begin);
    std::copy_n(static_cast<const std::byte*>(from), length, passing.bytes + begin);
    passing.size = std::max(passing.size, end);
    return SQLITE_OK;
}

static int truncate(sqlite3_file* file, sqlite3_int64 size)
{
    const auto end = static_cast<std::size_t>(size);
    if (!has_room(self(file), end))
        return SQLITE_IOERR_NOMEM;
    blank_until(self(file), end);
    self(file).size = end;
    return SQLITE_OK;
}

static int size(sqlite3_file* file, sqlite3_int64* size)
{
    *size = static_cast<sqlite3_int64>(self(file).size);
    return SQLITE_OK;
}

// Nobody else sees it, and no power cut leaves it.
static int nothing(sqlite3_file*, int)
{
    return SQLITE_OK;
}

static int is_locked(sqlite3_file*, int* locked)
{
    *locked = 0;
    return SQLITE_OK;
}

static int control(sqlite3_file*, int, void*)
{
    return SQLITE_NOTFOUND;
}

static int no_traits(sqlite3_file*)
{
    return 0;
}

static constexpr sqlite3_io_methods methods {1, close, read, write, truncate, nothing, size, nothing, nothing,
    is_locked, control, no_traits, no_traits, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr};

static int open(sqlite3_vfs*, const char* name, sqlite3_file* place, int flags, int* out_flags)
{
    if (name)
        return (flags & SQLITE_OPEN_WAL) != 0 ? open_log_file(disk, name, place, flags, out_flags)
                                              : disk->xOpen(disk, name, place, flags, out_flags);
    auto* const file = new (place) PassingFile {};
    file->is_log = (flags & SQLITE_OPEN_SUBJOURNAL) != 0;
    file->pMethods = &methods;
    if (out_flags)
        *out_flags = flags;
    return SQLITE_OK;
}

bool keep_passing_files_in_memory()
{
    static sqlite3_vfs files;
    disk = sqlite3_vfs_find(nullptr);
    files = *disk;
    files.iVersion = 1;
    files.zName = "norvo";
    files.szOsFile = std::max(size_of_log_file(*disk), static_cast<int>(sizeof(PassingFile)));
    files.xOpen = open;
    return sqlite3_vfs_register(&files, 1) == SQLITE_OK;
}

}
