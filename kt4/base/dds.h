// Growable byte buffers: texts, lists and record sets of any length.
#pragma once

#include "kt4/base/memory.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

// The 16 bytes lie inside stored records; copying them does not copy the block.
struct DDS {
    Handle block;
    std::int32_t allocated = 0;
    std::int32_t length = 0;
    std::uint16_t flags = 0;
    std::uint16_t step = 0;
};
static_assert(sizeof(DDS) == 16);

void DDSInit(DDS& dds);
Result DDSCreate(DDS& dds);
Result DDSCreatePresize(DDS& dds, std::int32_t size, std::int32_t step);
void DDSDispose(DDS& dds);
Handle DDSDisposeAndGiveHandle(DDS& dds);
bool DDSExists(const DDS& dds);

std::int32_t DDSSize(const DDS& dds);
std::int32_t DDSGrossSize(const DDS& dds);         // with the room behind the data
Result DDSChunkSize(DDS& dds, std::int32_t step);  // answers the old step; 0 keeps it
Result DDSSetDataLen(DDS& dds, std::int32_t length);
Result DDSVoid(DDS& dds);
Result DDSResize(DDS& dds, std::int32_t size);
// Adds zeros up to the next multiple of n; answers where they begin.
Result DDSAlign(DDS& dds, std::int32_t n);

// Null data writes zeros.
Result DDSStuff(DDS& dds, const void* data, std::int32_t n);
Result DDSInsert(DDS& dds, std::int32_t offset, const void* data, std::int32_t n);
Result DDSAppend(DDS& dds, const DDS& source);
Result DDSCopy(DDS& dds, const DDS& source);
Result DDSSet(DDS& dds, const void* data, std::int32_t offset, std::int32_t n);
Result DDSClear(DDS& dds, char byte, std::int32_t offset, std::int32_t n);
Result DDSDelete(DDS& dds, std::int32_t offset, std::int32_t n, int give_back);
Result DDSGet(const DDS& dds, void* to, std::int32_t offset, std::int32_t n);
Result DDSAppendChar(DDS& dds, char byte, int no_repeat);
// Changes the line ends of n bytes (below 0: to the end) as EOLTranslate does; answers their new length.
Result DDSEOLTranslate(DDS& dds, std::int32_t offset, std::int32_t n, int flags);

// The offset of the first record of this size, from `start` on, that begins with the key; -1 = none does.
std::int32_t DDSLinearSearch(
    const DDS& dds, std::span<const std::byte> key, std::int32_t record_size, std::int32_t start = 0);

// The address of a byte until the next change, or null outside of the data. The block stays locked until the
// matching call.
std::byte* DDSLock(const DDS& dds, std::int32_t offset);
void DDSUnlock(const DDS& dds);
std::byte* DDSLockEx(const DDS& dds, std::int32_t offset, std::int16_t* was_locked);
void DDSUnlockEx(const DDS& dds, std::int16_t was_locked);

// The bytes in use, until the next change.
std::span<std::byte> dds_bytes(const DDS& dds);
inline std::string_view dds_text(const DDS& dds)
{
    const auto bytes = dds_bytes(dds);
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// A buffer that is there from the start and goes with its scope.
class Buffer : public DDS {
public:
    Buffer() { ignore(DDSCreate(*this), "a buffer without block refuses every write"); }
    ~Buffer() { DDSDispose(*this); }
    Buffer(Buffer&& other) noexcept
        : DDS(std::exchange(static_cast<DDS&>(other), DDS {}))
    {
    }
    Buffer& operator=(Buffer&& other) noexcept
    {
        std::swap(static_cast<DDS&>(*this), static_cast<DDS&>(other));
        return *this;
    }
};
