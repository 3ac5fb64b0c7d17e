#include "database/passing_files.h"

#include <sqlite3.h>

#include <algorithm>
#include <array>
#include <cstddef>
#include <memory>
#include <new>
#include <span>
#include <vector>

namespace database {

namespace {

// A file of one piece would have to be moved as it grows, and take its memory twice meanwhile.
constexpr std::size_t block_length = 64 * 1024;
using Block = std::array<std::byte, block_length>;

struct PassingFile : sqlite3_file {
    std::vector<std::unique_ptr<Block>> blocks;
    std::size_t size = 0;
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

// What lies there, block by block.
template <class Work>
static void each_part(PassingFile& file, std::size_t at, std::size_t length, const Work& work)
{
    while (length > 0) {
        const std::size_t within = at % block_length;
        const std::size_t part = std::min(length, block_length - within);
        work(std::span(*file.blocks[at / block_length]).subspan(within, part));
        at += part;
        length -= part;
    }
}

static int read(sqlite3_file* file, void* to, int length, sqlite3_int64 at)
{
    PassingFile& passing = self(file);
    const auto begin = std::min(static_cast<std::size_t>(at), passing.size);
    const auto wanted = static_cast<std::size_t>(length);
    auto* next = static_cast<std::byte*>(to);
    const std::size_t there = std::min(wanted, passing.size - begin);
    each_part(
        passing, begin, there, [&](std::span<std::byte> part) { next = std::ranges::copy(part, next).out; });
    std::fill_n(next, wanted - there, std::byte {});
    return there == wanted ? SQLITE_OK : SQLITE_IOERR_SHORT_READ;
}

// What comes to it is blank.
static int resize(PassingFile& file, std::size_t size)
{
    const std::size_t blocks = (size + block_length - 1) / block_length;
    try {
        while (file.blocks.size() < blocks)
            file.blocks.push_back(std::make_unique<Block>());
    } catch (const std::bad_alloc&) {
        return SQLITE_IOERR_NOMEM;
    }
    file.blocks.resize(blocks);
    if (const std::size_t end = std::min(file.size, blocks * block_length); size < end)
        each_part(
            file, size, end - size, [](std::span<std::byte> part) { std::ranges::fill(part, std::byte {}); });
    file.size = size;
    return SQLITE_OK;
}

static int write(sqlite3_file* file, const void* from, int length, sqlite3_int64 at)
{
    PassingFile& passing = self(file);
    const auto begin = static_cast<std::size_t>(at);
    const auto size = static_cast<std::size_t>(length);
    const bool begins_anew = begin == 0 && passing.is_log;  // a long job's memory goes back to the system
    if (begins_anew || begin + size > passing.size)
        if (const int resized = resize(passing, begin + size); resized != SQLITE_OK)
            return resized;
    const auto* next = static_cast<const std::byte*>(from);
    each_part(passing, begin, size, [&](std::span<std::byte> part) {
        std::copy_n(next, part.size(), part.begin());
        next += part.size();
    });
    return SQLITE_OK;
}

static int truncate(sqlite3_file* file, sqlite3_int64 size)
{
    return resize(self(file), static_cast<std::size_t>(size));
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
