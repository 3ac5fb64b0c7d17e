// The block: 36 bytes that say how it is filled, one slot of 10 bytes for each entry (id, place of its data,
// their length), then the data.
#include "kt4/files/named_table.h"

#include "kt4/base/text.h"

#include <algorithm>
#include <cstring>

static constexpr std::int32_t header_size = 36;
static constexpr std::int32_t slot_size = 10;
static constexpr std::uint32_t first_id = 1 << 24;  // smaller keys are places

// Where the words of the header lie.
enum : int {
    block_size = 8,
    live_entries = 12,
    capacity = 16,
    data_start = 20,
    data_used = 24,
    data_room = 28,
    freed_slots = 32
};

static std::int32_t word(std::span<const std::byte> block, int at)
{
    return load_little<std::int32_t>(block.data() + at);
}

static std::byte* slot(std::span<std::byte> block, std::int32_t place)
{
    return block.data() + header_size + (place - 1) * slot_size;
}

static std::string_view data_of(std::span<std::byte> block, std::int32_t place)
{
    const std::byte* entry = slot(block, place);
    const auto length = load_little<std::uint16_t>(entry + 8);
    const std::byte* data = block.data() + word(block, data_start) + load_little<std::int32_t>(entry + 4);
    return {reinterpret_cast<const char*>(data), length};
}

static bool sound(std::span<std::byte> block)
{
    const auto size = static_cast<std::int64_t>(block.size());
    if (size < header_size)
        return false;
    const std::int64_t slots = word(block, capacity);
    const std::int64_t start = header_size + slots * slot_size;
    const std::int64_t used = word(block, data_used);
    const std::int64_t count = word(block, live_entries);
    if (slots < 0 || start > size || word(block, data_start) != start || used < 0 || used > size - start
        || count < 0 || count > slots)
        return false;
    for (std::int32_t place = 1; place <= count; ++place) {
        const std::int64_t offset = load_little<std::int32_t>(slot(block, place) + 4);
        const std::int64_t length = load_little<std::uint16_t>(slot(block, place) + 8);
        if (offset < 0 || offset + length > size - start)
            return false;
    }
    return true;
}

static std::int32_t place_of(std::span<std::byte> block, std::int32_t key)
{
    const std::int32_t count = block.empty() ? 0 : word(block, live_entries);
    if (static_cast<std::uint32_t>(key) < first_id)
        return key >= 1 && key <= count ? key : not_found;
    for (std::int32_t place = 1; place <= count; ++place)
        if (load_little<std::int32_t>(slot(block, place)) == key)
            return place;
    return not_found;
}

Result ATOpen(const SRResFile& file, Code type, std::int32_t id, NamedTable& table)
{
    if (const Result loaded = SRLoadHandle(file, type, id, table.block); !loaded.ok())
        return loaded;
    if (sound(handle_bytes(table.block)))
        return 0;
    ATClose(table);
    return bad_argument;
}

Result ATCreate(NamedTable& table)
{
    table.block = kt2newhandleclear(header_size);
    if (!table.block)
        return out_of_memory;
    std::byte* block = handle_bytes(table.block).data();
    store_little<std::int32_t>(block + block_size, header_size);
    store_little<std::int32_t>(block + data_start, header_size);
    return 0;
}

void ATClose(NamedTable& table)
{
    kt2disposehandle(std::exchange(table.block, Handle {}));
}

std::int32_t ATCount(const NamedTable& table)
{
    const auto block = handle_bytes(table.block);
    return block.empty() ? 0 : word(block, live_entries);
}

std::string_view ATGet(const NamedTable& table, std::int32_t id_or_place)
{
    const auto block = handle_bytes(table.block);
    const std::int32_t place = place_of(block, id_or_place);
    if (place < 0)
        return {};
    std::string_view value = data_of(block, place);
    if (value.ends_with('\0'))
        value.remove_suffix(1);
    return value;
}

std::int32_t ATGetName(const NamedTable& table, std::int32_t place)
{
    return place >= 1 && place <= ATCount(table)
        ? load_little<std::int32_t>(slot(handle_bytes(table.block), place))
        : 0;
}

Result ATAdd(NamedTable& table, std::int32_t id, std::string_view value)
{
    auto block = handle_bytes(table.block);
    if (block.empty() || value.size() >= UINT16_MAX)
        return bad_argument;
    if (id != -1 && place_of(block, id) > 0)
        return already_exists;
    const std::string text(value);  // it may lie in the block, which moves
    const auto length = static_cast<std::int32_t>(text.size()) + 1;
    const std::int32_t place = word(block, live_entries) + 1;
    const std::int32_t used = word(block, data_used);
    const std::int32_t start = word(block, data_start) + slot_size;
    if (INT32_MAX - start - used < length)
        return table_full;
    const std::int32_t size = start + used + length;
    if (const Result grown
        = kt2sethandlesizeclear(table.block, std::max<std::int32_t>(size, block.size() + slot_size));
        !grown.ok())
        return grown;
    block = handle_bytes(table.block);
    std::byte* entry = slot(block, place);
    std::memmove(entry + slot_size, entry, start - slot_size + used - (entry - block.data()));
    store_little<std::int32_t>(entry, id);
    store_little<std::int32_t>(entry + 4, used);
    store_little<std::uint16_t>(entry + 8, static_cast<std::uint16_t>(length));
    std::memcpy(block.data() + start + used, text.c_str(), length);
    store_little<std::int32_t>(block.data() + block_size, static_cast<std::int32_t>(block.size()));
    store_little<std::int32_t>(block.data() + live_entries, place);
    store_little<std::int32_t>(block.data() + capacity, word(block, capacity) + 1);
    store_little<std::int32_t>(block.data() + data_start, start);
    store_little<std::int32_t>(block.data() + data_used, used + length);
    store_little<std::int32_t>(block.data() + data_room, static_cast<std::int32_t>(block.size()) - start);
    return place;
}

std::int32_t ATSearchData(const NamedTable& table, std::string_view text)
{
    const std::int32_t count = ATCount(table);
    for (std::int32_t place = 1; place <= count; ++place) {
        const std::string_view value = ATGet(table, place);
        if (value.size() >= text.size() && strnicmp(value, text, text.size()) == 0)
            return place;
    }
    return not_found;
}
