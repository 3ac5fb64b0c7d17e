#include "database/passing_files.h"

#include <sqlite3.h>

#include <algorithm>
#include <cstddef>
#include <new>
#include <vector>

namespace database {

namespace {

struct PassingFile : sqlite3_file {
    std::vector<std::byte> bytes;
    bool is_log = false;  // written from its begin to its end: a write at the begin forgets the rest
};

}

static sqlite3_vfs* disk = nullptr;

static PassingFile& self(sqlite3_file* file)
{
    return *static_cast<PassingFile*>(file);
}

static int close(sqlite3_file* file)
{
    self(file).~PassingFile();
    return SQLITE_OK;
}

static int read(sqlite3_file* file, void* to, int length, sqlite3_int64 at)
{
    const auto& bytes = self(file).bytes;
    const auto size = static_cast<sqlite3_int64>(bytes.size());
    const sqlite3_int64 there = std::clamp<sqlite3_int64>(size - at, 0, length);
    auto* const end = std::copy_n(bytes.begin() + std::min(at, size), there, static_cast<std::byte*>(to));
    std::fill_n(end, length - there, std::byte {});
    return there == length ? SQLITE_OK : SQLITE_IOERR_SHORT_READ;
}

static int resize(PassingFile& file, sqlite3_int64 size)
{
    try {
        file.bytes.resize(static_cast<std::size_t>(size));
        return SQLITE_OK;
    } catch (const std::bad_alloc&) {
        return SQLITE_IOERR_NOMEM;
    }
}

static int write(sqlite3_file* file, const void* from, int length, sqlite3_int64 at)
{
    PassingFile& passing = self(file);
    if (at == 0 && passing.is_log)
        passing.bytes = std::vector<std::byte>();  // a long job's memory goes back to the system
    if (const auto size = static_cast<sqlite3_int64>(passing.bytes.size()); at + length > size)
        if (const int resized = resize(passing, at + length); resized != SQLITE_OK)
            return resized;
    std::copy_n(static_cast<const std::byte*>(from), length, passing.bytes.begin() + at);
    return SQLITE_OK;
}

static int truncate(sqlite3_file* file, sqlite3_int64 size)
{
    return resize(self(file), size);
}

static int size(sqlite3_file* file, sqlite3_int64* size)
{
    *size = static_cast<sqlite3_int64>(self(file).bytes.size());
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
        return disk->xOpen(disk, name, place, flags, out_flags);
    place->pMethods = nullptr;
    try {
        auto* const file = new (place) PassingFile {};
        file->is_log = (flags & SQLITE_OPEN_SUBJOURNAL) != 0;
        file->pMethods = &methods;
    } catch (const std::bad_alloc&) {
        return SQLITE_NOMEM;
    }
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
    files.szOsFile = std::max(disk->szOsFile, static_cast<int>(sizeof(PassingFile)));
    files.xOpen = open;
    return sqlite3_vfs_register(&files, 1) == SQLITE_OK;
}

}
