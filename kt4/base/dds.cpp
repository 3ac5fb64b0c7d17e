/*
 * Keeps a growing run of bytes in the block of a handle, where length says how many are in use and
 * allocated how many there is room for. DDSStuff, DDSAppend and DDSAlign add through DDSInsert,
 * which lets make_room enlarge the block in steps, while DDSResize sets an exact size. A change of
 * size can move the block, so addresses are taken anew after it and data from the buffer itself is
 * copied before. Many answers are a length or an offset when all went well and an error code
 * otherwise.
 */
#include "kt4/base/dds.h"

#include "kt4/base/text.h"

#include <algorithm>
#include <functional>
#include <vector>

static constexpr std::uint16_t usual_step = 1024;
// From here on a buffer grows by half of its size: a long list that comes one record at a time would be
// copied thousands of times by single steps.
static constexpr std::int32_t long_buffer = 64 * 1024;

// Good only until the block changes its size; ask again after make_room or DDSResize.
static std::byte* address(const DDS& dds)
{
    return handle_bytes(dds.block).data();
}

static bool inside(const DDS& dds, std::int32_t offset, std::int32_t n)
{
    // Subtracts instead of adding offset and n, which could overflow. A negative n passes, so
    // callers deal with that themselves.
    return offset >= 0 && offset <= dds.length && n <= dds.length - offset;
}

// Keeps bytes that come from the buffer itself while the buffer moves.
class SteadySource {
public:
    // Must be made before make_room, while the data still lies where the caller said. Null data
    // stands for zeros.
    SteadySource(const DDS& dds, const void* data, std::int32_t n)
        : from(static_cast<const std::byte*>(data))
    {
        const auto own = handle_bytes(dds.block);
        // Plain comparison of pointers into different blocks has no defined order; std::less_equal
        // gives one.
        const std::less_equal<> not_after;
        if (from && not_after(own.data(), from) && not_after(from, own.data() + own.size())) {
            copy.assign(from, from + n);
            from = copy.data();
        }
    }
    void write(std::byte* to, std::int32_t n) const
    {
        if (from)
            std::copy_n(from, n, to);
        else
            std::fill_n(to, n, std::byte {});
    }

private:
    const std::byte* from;
    std::vector<std::byte> copy;
};

static Result make_room(DDS& dds, std::int32_t n)
{
    // Also ends here for a negative n, which DDSEOLTranslate passes when its text gets shorter.
    if (n <= dds.allocated - dds.length)
        return 0;
    const std::int64_t step = dds.step ? dds.step : usual_step;
    const std::int64_t least = std::int64_t {dds.length} + n;
    const std::int64_t generous
        = dds.allocated < long_buffer ? 0 : dds.allocated + std::int64_t {dds.allocated} / 2;
    // Near the upper limit the extra half is given up, so that growth fails only when the bytes
    // really needed don't fit.
    const std::int64_t wanted = generous > INT32_MAX - step ? least : std::max(least, generous);
    // Rounds up to whole steps: with step 1024, 1000 bytes in use and 100 more, 1100 becomes 2048.
    // A full buffer of 65536 goes to 98304 instead.
    const std::int64_t needed = (wanted + step - 1) / step * step;
    if (needed > INT32_MAX)
        return out_of_memory;
    if (const Result grown = kt2sethandlesizeclear(dds.block, static_cast<std::int32_t>(needed)); !grown.ok())
        return grown;
    dds.allocated = static_cast<std::int32_t>(needed);
    return 0;
}

void DDSInit(DDS& dds)
{
    dds = {};
}

Result DDSCreate(DDS& dds)
{
    return DDSCreatePresize(dds, usual_step, usual_step);
}

// The size only reserves room; the length starts at 0. A step of 0 means the usual one.
Result DDSCreatePresize(DDS& dds, std::int32_t size, std::int32_t step)
{
    if (step < 0 || step > UINT16_MAX)
        return bad_argument;
    dds.step = step ? static_cast<std::uint16_t>(step) : usual_step;
    if (size < 0)
        return bad_argument;
    dds.block = kt2newhandleclear(size);
    dds.allocated = dds.block ? size : 0;
    dds.length = 0;
    dds.flags = 0;
    return dds.block ? Result {0} : Result {out_of_memory};
}

void DDSDispose(DDS& dds)
{
    kt2disposehandle(DDSDisposeAndGiveHandle(dds));
}

// The caller gets the block in its allocated size, which can be more than the data. DDSSize
// answers bad_argument from then on, so ask for the length before.
Handle DDSDisposeAndGiveHandle(DDS& dds)
{
    return std::exchange(dds.block, Handle {});
}

bool DDSExists(const DDS& dds)
{
    return static_cast<bool>(dds.block);
}

std::int32_t DDSSize(const DDS& dds)
{
    return dds.block ? dds.length : bad_argument;
}

std::int32_t DDSGrossSize(const DDS& dds)
{
    return dds.block ? dds.allocated : bad_argument;
}

Result DDSChunkSize(DDS& dds, std::int32_t step)
{
    if (step < 0 || step > UINT16_MAX)
        return bad_argument;
    // Answers the step used so far; 0 only asks for it and changes nothing.
    return std::exchange(dds.step, step ? static_cast<std::uint16_t>(step) : dds.step);
}

// Moves and clears nothing: bytes that a greater length takes in count as they stand. Answers the
// length before.
Result DDSSetDataLen(DDS& dds, std::int32_t length)
{
    if (!dds.block || length < 0 || length > dds.allocated)
        return bad_argument;
    return std::exchange(dds.length, length);
}

// Gives up the room as well as the data, but keeps the step.
Result DDSVoid(DDS& dds)
{
    const Result emptied = DDSResize(dds, 0);
    return emptied.ok() ? Result {0} : emptied;
}

Result DDSResize(DDS& dds, std::int32_t size)
{
    if (!dds.block)
        return bad_argument;
    if (size != dds.allocated) {
        if (const Result resized = kt2sethandlesizeclear(dds.block, size); !resized.ok())
            return resized;
        dds.allocated = size;
        // A smaller block cuts off the end of the data; a larger one leaves the length alone.
        dds.length = std::min(dds.length, size);
    }
    return dds.length;
}

Result DDSAlign(DDS& dds, std::int32_t n)
{
    if (!dds.block || n < 1)
        return bad_argument;
    const std::int32_t over = dds.length % n;
    // Both ways answer the length before filling: 10 bytes aligned to 4 become 12, and the answer
    // is 10.
    return over ? DDSStuff(dds, nullptr, n - over) : Result {dds.length};
}

// Answers the offset where the new bytes begin, so that the caller can find them after the block
// has moved.
Result DDSStuff(DDS& dds, const void* data, std::int32_t n)
{
    const std::int32_t at = dds.length;
    const Result inserted = DDSInsert(dds, at, data, n);
    return inserted.ok() ? Result {at} : inserted;
}

Result DDSInsert(DDS& dds, std::int32_t offset, const void* data, std::int32_t n)
{
    if (!dds.block || n < 0)
        return bad_argument;
    // A negative offset means the end.
    const std::int32_t at = offset < 0 ? dds.length : offset;
    if (at > dds.length)
        return outside_range;
    if (n == 0)
        return 0;
    const SteadySource source(dds, data, n);
    if (const Result room = make_room(dds, n); !room.ok())
        return room;
    std::byte* bytes = address(dds);
    // From the back, since the bytes move up over their own old places.
    std::copy_backward(bytes + at, bytes + dds.length, bytes + dds.length + n);
    source.write(bytes + at, n);
    dds.length += n;
    return 0;
}

Result DDSAppend(DDS& dds, const DDS& source)
{
    if (!source.block)
        return bad_argument;
    // The source may be the same buffer, which then doubles: its length is passed as a value and
    // SteadySource keeps its bytes.
    return DDSStuff(dds, address(source), source.length);
}

Result DDSCopy(DDS& dds, const DDS& source)
{
    // Emptying the destination would also destroy a source that shares its block.
    if (&dds == &source || (dds.block && dds.block == source.block))
        return 0;
    if (!source.block)
        return bad_argument;
    if (const Result emptied = DDSVoid(dds); !emptied.ok())
        return emptied;
    return DDSAppend(dds, source);
}

// Writes over bytes in use and doesn't lengthen the data; null writes zeros.
Result DDSSet(DDS& dds, const void* data, std::int32_t offset, std::int32_t n)
{
    if (!dds.block)
        return bad_argument;
    if (!inside(dds, offset, n))
        return outside_range;
    if (n > 0)
        SteadySource(dds, data, n).write(address(dds) + offset, n);
    return 0;
}

Result DDSClear(DDS& dds, char byte, std::int32_t offset, std::int32_t n)
{
    // Lets DDSSet check the range, and puts the byte over its zeros afterwards.
    const Result cleared = DDSSet(dds, nullptr, offset, n);
    if (cleared.ok() && n > 0)
        std::fill_n(address(dds) + offset, n, static_cast<std::byte>(byte));
    return cleared;
}

Result DDSDelete(DDS& dds, std::int32_t offset, std::int32_t n, int give_back)
{
    if (!dds.block)
        return bad_argument;
    if (!inside(dds, offset, n))
        return outside_range;
    if (n < 1)
        return 0;
    std::byte* bytes = address(dds);
    std::copy(bytes + offset + n, bytes + dds.length, bytes + offset);
    dds.length -= n;
    const std::int32_t free = dds.allocated - dds.length;
    // Room of up to one step stays, ready for the next insertion.
    if (!give_back || free <= dds.step)
        return 0;
    // Gives back whole steps: with 4096 allocated, step 1024 and 1000 bytes left, 3096 are free,
    // 3072 go and 1024 remain.
    const Result resized = DDSResize(dds, dds.allocated - (free - free % dds.step));
    return resized.ok() ? Result {0} : resized;
}

Result DDSGet(const DDS& dds, void* to, std::int32_t offset, std::int32_t n)
{
    if (!dds.block || !to || n < 1 || !inside(dds, offset, n))
        return outside_range;
    std::copy_n(address(dds) + offset, n, static_cast<std::byte*>(to));
    // The offset after the bytes read, ready for the next call.
    return offset + n;
}

Result DDSAppendChar(DDS& dds, char byte, int no_repeat)
{
    if (!dds.block)
        return bad_argument;
    // Answers the length whether or not the byte was added.
    if (no_repeat && dds_text(dds).ends_with(byte))
        return dds.length;
    if (dds.length == dds.allocated) {
        if (dds.allocated == INT32_MAX)
            return out_of_memory;
        // Grows by a single byte, not by a step as make_room does, so a buffer filled this way
        // stays exactly full.
        if (const Result grown = DDSResize(dds, dds.allocated + 1); !grown.ok())
            return grown;
    }
    address(dds)[dds.length] = static_cast<std::byte>(byte);
    return ++dds.length;
}

Result DDSEOLTranslate(DDS& dds, std::int32_t offset, std::int32_t n, int flags)
{
    if (!dds.block || offset < 0 || offset > dds.length)
        return bad_argument;
    const std::int32_t rest = dds.length - offset;
    const std::int32_t range = n < 0 || n > rest ? rest : n;
    // A text of its own, so the buffer can move and shift while it waits.
    const std::string translated = EOLTranslate(dds_text(dds).substr(offset, range), flags);
    const auto length = static_cast<std::int32_t>(translated.size());
    if (const Result room = make_room(dds, length - range); !room.ok())
        return room;
    std::byte* bytes = address(dds);
    // The bytes after the range move first, or a longer text would overwrite them. When 20 bytes
    // at offset 10 become 22, the rest goes from 30 to 32.
    std::memmove(bytes + offset + length, bytes + offset + range, rest - range);
    std::memcpy(bytes + offset, translated.data(), length);
    dds.length += length - range;
    return length;
}

std::int32_t DDSLinearSearch(
    const DDS& dds, std::span<const std::byte> key, std::int32_t record_size, std::int32_t start)
{
    if (start < 0 || record_size < 1 || std::ssize(key) > record_size)
        return -1;
    const auto bytes = dds_bytes(dds);
    // Compares the key with the start of each record and passes over an incomplete one at the end.
    // The answer is an offset, not a record's number: the third record of 8 bytes is at 16. 64
    // bits keep the sum from overflowing.
    for (std::int64_t offset = start; offset + record_size <= std::ssize(bytes); offset += record_size)
        if (std::ranges::equal(key, bytes.subspan(offset, key.size())))
            return static_cast<std::int32_t>(offset);
    return -1;
}

std::byte* DDSLock(const DDS& dds, std::int32_t offset)
{
    return DDSLockEx(dds, offset, nullptr);
}

void DDSUnlock(const DDS& dds)
{
    kt2unlockhandle(dds.block);
}

std::byte* DDSLockEx(const DDS& dds, std::int32_t offset, std::int16_t* was_locked)
{
    // An offset right at the end is accepted. A null answer means that nothing was locked, so no
    // unlocking belongs to it.
    if (!dds.block || !inside(dds, offset, 0))
        return nullptr;
    return static_cast<std::byte*>(kt2lockhandleex(dds.block, was_locked)) + offset;
}

void DDSUnlockEx(const DDS& dds, std::int16_t was_locked)
{
    kt2unlockhandleex(dds.block, was_locked);
}

std::span<std::byte> dds_bytes(const DDS& dds)
{
    const auto block = handle_bytes(dds.block);
    // Only the bytes in use, not the spare room. A negative length counts as 0, since as an
    // unsigned size it would be huge.
    return block.first(std::min<std::size_t>(block.size(), std::max(dds.length, 0)));
}
