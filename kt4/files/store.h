// Resource stores: files of typed, numbered pieces of data. The program's texts, windows and layouts come in
// two of them, a person's settings live in a third.
//
// A store opened for writing is replaced as a whole when it closes or is flushed: after a power cut the file
// is the old one or the new one, never a mixture.
#pragma once

#include "kt4/base/dds.h"
#include "kt4/base/error.h"

#include <bit>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>

// Before each resource in the file.
struct SRResHeader {
    Code type = 0;
    std::int32_t id = 0;
    std::int32_t attributes = 0;
    std::int32_t length = 0;
};
static_assert(sizeof(SRResHeader) == 16);

struct SRStore;

struct SRResFile {
    std::unique_ptr<SRStore> store;
    SRResFile();
    ~SRResFile();  // without writing
    SRResFile(SRResFile&&) noexcept;
    SRResFile& operator=(SRResFile&&) noexcept;
};

namespace store_flag {
inline constexpr int read = 1;
inline constexpr int write = 3;
inline constexpr int swapped = 0x20000;  // opening: headers lie most significant byte first
inline constexpr int replace = 1;      // creating: an existing file goes; else it answers file_error::exists
inline constexpr int without_map = 2;  // creating: a resource never replaces its namesake
inline constexpr int create_swapped = 4;
inline constexpr int any = -1;  // type or id: matches every one
}

Result SRCreateResFile(const std::string& path, Code creator, Code type, int flags);
// The same, and opens it for writing. The file appears with the first save, so it never lies there half
// filled.
Result create_store(SRResFile& file, const std::string& path, Code creator, Code type, int flags);
// A file that isn't a sound store answers bad_argument. One program at a time opens a store for writing: the
// next gets file_error::open_for_writing.
Result SROpenResFile(SRResFile& file, const std::string& path, int flags);
Result SRCloseResFile(SRResFile& file);  // writes what changed; the first error wins

// The data of a resource. The span lives until the store changes or closes; empty and not_found when it isn't
// there.
Result SRLoadResource(const SRResFile& file, Code type, std::int32_t id, std::span<const std::byte>& data);
Result SRLoadHandle(const SRResFile& file, Code type, std::int32_t id, Handle& out);
Result SRLoadDDS(const SRResFile& file, Code type, std::int32_t id, DDS& out, bool append);

// Replaces its namesake. The attributes are a word of the caller's.
Result SRStoreResource(
    SRResFile& file, Code type, std::int32_t id, std::int32_t attributes, std::span<const std::byte> data);
inline Result SRAddResource(SRResFile& file, Code type, std::int32_t id, std::span<const std::byte> data)
{
    return SRStoreResource(file, type, id, 0, data);
}
// The same in pieces: the header says how long the data will be, then they follow one after the other.
Result SRAddResourceHeader(SRResFile& file, const SRResHeader& header);
Result SRAppendData(SRResFile& file, std::span<const std::byte> data);
// Writes over data of the same length, and flushes.
Result SRRewriteResource(SRResFile& file, Code type, std::int32_t id, std::span<const std::byte> data);
Result SRDeleteResource(SRResFile& file, Code type, std::int32_t id);

// How the headers of the store lie in the file; the order of numbers in the data is their owner's affair.
std::endian byte_order(const SRResFile& file);

// Saves what changed now instead of at the end.
Result flush_store(SRResFile& file);

// All resources of a type and id, in file order. With `any` the store's own headers come too: 'mapl', 'rmap'
// and 'rdel'.
struct ResourceWalk {
    Code type = 0;
    std::int32_t id = 0;
    std::int32_t next = 0;  // its place in the file
    SRResHeader header;
    std::span<const std::byte> data;
};
ResourceWalk SRFirst(Code type, std::int32_t id);
Result SRNext(const SRResFile& file, ResourceWalk& walk);  // 0: the walk shows the next one; 1: none is left

// Calls the procedure for each of them; a negative answer ends the walk.
using ResourceVisitor
    = std::int32_t (*)(const SRResHeader& header, std::span<const std::byte> data, void* user);
Result SRWalkThru(const SRResFile& file, Code type, std::int32_t id, ResourceVisitor visit, void* user);

// Copies the source's resources into the destination, where they replace their namesakes: all of them, or
// after an error none. The filter is asked with 0 before each (another answer than 0 leaves it out), and told
// with 1 after it.
using JoinFilter = std::function<std::int32_t(int copied, const SRResHeader& header)>;
Result SRJoinResFiles(
    const std::string& destination, const std::string& source, const JoinFilter& filter = {});
