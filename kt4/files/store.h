// Resource stores: files of typed, numbered pieces of data. The program's texts, windows and layouts come in
// two of them, a person's settings live in a third.
//
// A store opened for writing is replaced as a whole when it closes or is flushed: after a power cut the file
// is the old one or the new one, never a mixture.
#pragma once

#include "kt4/base/dds.h"
#include "kt4/base/error.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>

// Before each resource in the file.
struct ResourceHeader {
    Code type = 0;
    std::int32_t id = 0;
    std::int32_t attributes = 0;
    std::int32_t length = 0;
};
static_assert(sizeof(ResourceHeader) == 16);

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
inline constexpr int replace = 1;  // creating: an existing file goes first
inline constexpr int any = -1;     // type or id: matches every one
}

Result SRCreateResFile(const std::string& path, Code creator, Code type, int flags);
Result SROpenResFile(SRResFile& file, const std::string& path, int flags);
Result SRCloseResFile(SRResFile& file);  // writes what changed; the first error wins

// The data of a resource. The span lives until the store changes or closes; empty and not_found when it isn't
// there.
Result find_resource(const SRResFile& file, Code type, std::int32_t id, std::span<const std::byte>& data);
Result SRLoadHandle(const SRResFile& file, Code type, std::int32_t id, Handle& out);
Result SRLoadDDS(const SRResFile& file, Code type, std::int32_t id, DDS& out, bool append);

Result SRAddResource(
    SRResFile& file, Code type, std::int32_t id, std::span<const std::byte> data);  // replaces its namesake
Result SRRewriteResource(
    SRResFile& file, Code type, std::int32_t id, std::span<const std::byte> data);  // and flushes
Result SRDeleteResource(SRResFile& file, Code type, std::int32_t id);

// Calls the procedure for every resource of that type and id, in file order; a negative answer ends the walk.
using ResourceVisitor
    = std::int32_t (*)(const ResourceHeader& header, std::span<const std::byte> data, void* user);
Result SRWalkThru(const SRResFile& file, Code type, std::int32_t id, ResourceVisitor visit, void* user);
