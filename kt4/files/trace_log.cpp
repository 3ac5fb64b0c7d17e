#include "kt4/files/trace_log.h"

#include "kt4/base/memory.h"
#include "kt4/files/replace.h"

#include <algorithm>
#include <atomic>
#include <bit>
#include <memory>
#include <string>

namespace {

constexpr std::string_view end_of_ring = "___End Buffer___";
constexpr char end_of_notes = '\xA5';

// Who writes reserves his stretch first. Only a dump that runs meanwhile, or a ring that comes round within
// one note, sees half of it.
struct Ring {
    std::unique_ptr<char[]> bytes;
    std::uint32_t length = 0;
    std::atomic<std::uint32_t> next = 0;
    std::atomic<bool> is_on = true;
    std::atomic<std::uint32_t> mask = 0;
    int flags = 0;

    std::atomic_ref<char> at(std::uint32_t place) const
    {
        return std::atomic_ref(bytes[place & (length - 1)]);
    }
    void put(std::uint32_t& place, char c) const { at(place++).store(c, std::memory_order_relaxed); }
} ring;

}

Result Kt4MemLogInit(std::uint32_t length, int flags)
{
    if (!std::has_single_bit(length))
        return 0;
    ring.bytes = std::make_unique<char[]>(length + end_of_ring.size());
    std::ranges::copy(end_of_ring, &ring.bytes[length]);
    ring.length = length;
    ring.next = 0;
    ring.flags = flags;
    return 0;
}

void Kt4MemLogDestroy()
{
    ring.bytes.reset();
}

int Kt4MemLogDisable()
{
    return ring.is_on.exchange(false) ? -1 : 0;
}

int Kt4MemLogEnable()
{
    return ring.is_on.exchange(true) ? -1 : 0;
}

void Kt4MemLogSetMask(std::uint32_t mask)
{
    ring.mask = mask;
}

std::uint32_t Kt4MemLogGetMask()
{
    return ring.mask;
}

const char* Kt4MemLogText(std::string_view text)
{
    if (!ring.bytes || !ring.is_on)
        return nullptr;
    const bool in_lines = ring.flags & trace::lines;
    const auto length = static_cast<std::uint32_t>(text.size()) + 2 + in_lines;
    const std::uint32_t start = ring.next.fetch_add(length);
    std::uint32_t place = start;
    ring.put(place, '<');
    for (const char c : text)
        ring.put(place, c);
    ring.put(place, '>');
    if (in_lines)
        ring.put(place, '\n');
    return &ring.bytes[start & (ring.length - 1)];
}

static char* put_hexadecimal(char* out, std::uint32_t value)
{
    for (int shift = 28; shift >= 0; shift -= 4)
        *out++ = "0123456789abcdef"[value >> shift & 15];
    return out;
}

// "[00000001]CODE 0000000a 0000000b  "
void Kt4MemLog(int category, Code code, std::initializer_list<std::int32_t> values)
{
    constexpr std::size_t most_values = 4;
    if (!ring.bytes || !(ring.mask >> category & 1))
        return;
    char text[64];
    char* out = text;
    *out++ = '[';
    out = put_hexadecimal(out, 1);
    *out++ = ']';
    for (int shift = 24; shift >= 0; shift -= 8)
        *out++ = static_cast<char>(code >> shift);
    const std::size_t count = std::min(values.size(), most_values);
    for (std::size_t i = 0; i < count; ++i) {
        *out++ = ' ';
        out = put_hexadecimal(out, static_cast<std::uint32_t>(values.begin()[i]));
    }
    if (count > 0)
        out = std::fill_n(out, most_values - count, ' ');
    Kt4MemLogText({text, static_cast<std::size_t>(out - text)});
}

// ---- The dump

static char shown(char c)
{
    return static_cast<unsigned char>(c) < ' ' ? '.' : c;
}

static std::string as_text(std::string notes)
{
    std::ranges::transform(notes, notes.begin(), [](char c) { return c == '\n' ? c : shown(c); });
    return notes;
}

// Sixteen bytes a line: their place, eight words, the characters.
static std::string as_listing(std::string_view notes)
{
    constexpr std::size_t width = 16;
    std::string listing;
    for (std::size_t place = 0; place < notes.size(); place += width) {
        const std::string_view line = notes.substr(place, width);
        listing += formatted("  %08X  ", static_cast<std::uint32_t>(place));
        for (std::size_t i = 0; i < width; i += 2)
            listing += i + 1 < line.size() ? formatted("%04X ", load_little<std::uint16_t>(&line[i]))
                                           : std::string(5, ' ');
        listing += ' ';
        for (std::size_t i = 0; i < width; ++i)
            listing += i < line.size() ? shown(line[i]) : ' ';
        listing += '\n';
    }
    return listing;
}

Result Kt4MemLogWriteToFile(const FileSpec& file, TraceForm form)
{
    if (!ring.bytes)
        return 0;
    const bool was_on = ring.is_on.exchange(false);
    std::string notes;
    for (std::uint32_t place = 0; place < ring.length; ++place)
        notes += ring.at(place).load(std::memory_order_relaxed);
    notes[ring.next & (ring.length - 1)] = end_of_notes;
    ring.is_on = was_on;
    const std::string dump = form == TraceForm::text ? as_text(std::move(notes)) : as_listing(notes);
    const Result written = replace_file(file, std::as_bytes(std::span(dump)));
    if (written.ok())
        set_file_type(file, id("Z*ur"), id("TEXT"));
    return written;
}
