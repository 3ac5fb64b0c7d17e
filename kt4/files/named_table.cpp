// The block: 36 bytes that say how it is filled, one slot of 10 bytes for each entry (id, place of its data,
// their length), then the data. Slots of deleted entries lie at the end of the slots and keep their data's
// room, until an entry finds no slot that was never used.
#include "kt4/files/named_table.h"

#include "kt4/base/text.h"

#include <algorithm>
#include <cstring>

static constexpr std::int32_t header_size = table_size(0, 0);
static constexpr std::int32_t slot_size = table_size(1, 0) - header_size;
static constexpr std::uint32_t first_id = 1 << 24;  // smaller keys are places

// Where the words of the header lie.
enum Word : int {
    block_size = 8,
    live_entries = 12,
    capacity = 16,
    data_start = 20,
    data_used = 24,
    data_room = 28,
    freed_slots = 32
};

static std::int32_t get(ATBlock block, Word word)
{
    return load_little<std::int32_t>(block.data() + word);
}

static void set(ATBlock block, Word word, std::int32_t value)
{
    store_little<std::int32_t>(block.data() + word, value);
}

static std::byte* slot(ATBlock block, std::int32_t place)
{
    return block.data() + header_size + (place - 1) * slot_size;
}

static std::int32_t kept_length(const std::byte* entry)
{
    return load_little<std::uint16_t>(entry + 8);
}

static bool is_table(ATBlock block)
{
    return block.size() >= header_size;
}

static bool sound(ATBlock block)
{
    if (!is_table(block))
        return false;
    const std::int64_t slots = get(block, capacity);
    const std::int64_t start = header_size + slots * slot_size;
    const std::int64_t room = static_cast<std::int64_t>(block.size()) - start;
    const std::int64_t used = get(block, data_used);
    const std::int64_t count = get(block, live_entries);
    const std::int64_t freed = get(block, freed_slots);
    if (slots < 0 || room < 0 || get(block, data_start) != start || get(block, data_room) > room || used < 0
        || used > room || count < 0 || freed < 0 || count + freed > slots)
        return false;
    for (std::int32_t place = 1; place <= slots; ++place) {
        const bool never_used = place > count && place <= slots - freed;
        const std::int64_t offset = load_little<std::int32_t>(slot(block, place) + 4);
        if (!never_used && (offset < 0 || offset + kept_length(slot(block, place)) > room))
            return false;
    }
    return true;
}

Result ATNew(ATTable& table, Code owner, std::int32_t bytes_per_entry, std::int32_t capacity)
{
    const std::int64_t size
        = header_size + std::int64_t {capacity} * (std::int64_t {bytes_per_entry} + slot_size);
    if (bytes_per_entry < 0 || capacity < 0)
        return bad_argument;
    table = {owner, size > INT32_MAX ? Handle {} : kt2newhandleclear(static_cast<std::int32_t>(size))};
    if (!table.block)
        return out_of_memory;
    const Result laid_out = ATInit(table, capacity);
    if (!laid_out.ok())
        ATUnload(table);
    return laid_out;
}

Result ATLoad(ATTable& table, const SRResFile& file, Code type, std::int32_t id)
{
    table.owner = type;
    if (const Result loaded = SRLoadHandle(file, type, id, table.block); !loaded.ok())
        return loaded;
    if (sound(table))
        return 0;
    ATUnload(table);
    return bad_argument;
}

Result ATLength(const SRResFile& file, Code type, std::int32_t id)
{
    std::span<const std::byte> data;
    const Result found = SRLoadResource(file, type, id, data);
    return found.ok() ? Result(static_cast<std::int32_t>(data.size())) : found;
}

void ATUnload(ATTable& table)
{
    kt2disposehandle(std::exchange(table.block, Handle {}));
}

Result ATInit(ATBlock block, std::int32_t entries)
{
    const std::int64_t slots = entries ? entries : 100;
    const std::int64_t start = header_size + slots * slot_size;
    if (slots < 0 || !is_table(block) || block.size() > INT32_MAX
        || start > static_cast<std::int64_t>(block.size()))
        return bad_argument;
    std::fill_n(block.begin(), header_size, std::byte {0});
    set(block, block_size, static_cast<std::int32_t>(block.size()));
    set(block, capacity, static_cast<std::int32_t>(slots));
    return ATVoid(block);
}

Result ATVoid(ATBlock block)
{
    if (!is_table(block))
        return bad_argument;
    const std::int32_t start = header_size + get(block, capacity) * slot_size;
    set(block, live_entries, 0);
    set(block, freed_slots, 0);
    set(block, data_used, 0);
    set(block, data_start, start);
    set(block, data_room, get(block, block_size) - start);
    return 0;
}

std::int32_t ATGetNumOfEntries(ATBlock block)
{
    return is_table(block) ? get(block, live_entries) : bad_argument;
}

std::int32_t AT_n_entry(ATBlock block, std::int32_t key)
{
    const std::int32_t count = ATGetNumOfEntries(block);
    if (count < 0)
        return count;
    if (static_cast<std::uint32_t>(key) < first_id)
        return key >= 1 && key <= count ? key : not_found;
    for (std::int32_t place = 1; place <= count; ++place)
        if (load_little<std::int32_t>(slot(block, place)) == key)
            return place;
    return not_found;
}

std::string_view ATGetAddress(ATBlock block, std::int32_t key)
{
    const std::int32_t place = AT_n_entry(block, key);
    if (place < 0 || kept_length(slot(block, place)) == 0)  // a reference has no data either
        return {};
    const std::byte* entry = slot(block, place);
    const std::byte* data = block.data() + get(block, data_start) + load_little<std::int32_t>(entry + 4);
    return {reinterpret_cast<const char*>(data), static_cast<std::size_t>(kept_length(entry))};
}

std::string_view ATGet(ATBlock block, std::int32_t key)
{
    std::string_view text = ATGetAddress(block, key);
    if (text.ends_with('\0'))
        text.remove_suffix(1);
    return text;
}

std::int32_t ATGetName(ATBlock block, std::int32_t place)
{
    return place >= 1 && place <= ATGetNumOfEntries(block) ? load_little<std::int32_t>(slot(block, place))
                                                           : 0;
}

static Result room_for_entry(ATBlock block, std::int32_t id)
{
    if (!is_table(block))
        return bad_argument;
    if (id != -1 && AT_n_entry(block, id) > 0)
        return already_exists;
    return get(block, live_entries) < get(block, capacity) ? 0 : table_full;
}

// Gives the slot behind the last entry a room of that length.
static Result take_room(ATBlock block, std::int32_t length)
{
    const std::int32_t place = get(block, live_entries) + 1;
    const std::int32_t freed = get(block, freed_slots);
    const std::int32_t used = get(block, data_used);
    std::byte* entry = slot(block, place);
    if (place + freed <= get(block, capacity)) {
        if (length > get(block, data_room) - used)
            return table_full;
        store_little<std::int32_t>(entry + 4, used);
        set(block, data_used, used + length);
        return 0;
    }
    for (std::int32_t free = place; free < place + freed; ++free)
        if (std::byte* kept = slot(block, free); kept_length(kept) >= length) {
            if (kept != entry)
                std::swap_ranges(kept, kept + slot_size, entry);
            set(block, freed_slots, freed - 1);
            return 0;
        }
    return table_full;
}

static Result enter(ATBlock block, std::int32_t id, std::size_t length)
{
    const std::int32_t place = get(block, live_entries) + 1;
    store_little<std::int32_t>(slot(block, place), id);
    store_little<std::uint16_t>(slot(block, place) + 8, static_cast<std::uint16_t>(length));
    set(block, live_entries, place);
    return place;
}

Result ATAdd(ATBlock block, std::int32_t id, std::string_view data)
{
    if (data.size() > UINT16_MAX)
        return bad_argument;
    if (const Result free = room_for_entry(block, id); !free.ok())
        return free;
    if (const Result taken = take_room(block, static_cast<std::int32_t>(data.size())); !taken.ok())
        return taken;
    const Result place = enter(block, id, data.size());
    const auto offset = load_little<std::int32_t>(slot(block, place) + 4);
    if (!data.empty())
        std::memmove(block.data() + get(block, data_start) + offset, data.data(), data.size());
    return place;
}

Result ATDel(ATBlock block, std::int32_t key)
{
    const std::int32_t place = AT_n_entry(block, key);
    if (place < 0)
        return place;
    const std::int32_t count = get(block, live_entries);
    const std::int32_t freed = get(block, freed_slots);
    std::byte* last = slot(block, count);
    std::rotate(slot(block, place), slot(block, place + 1), last + slot_size);
    store_little<std::int32_t>(last, 0);
    std::memmove(slot(block, get(block, capacity) - freed), last, slot_size);
    set(block, live_entries, count - 1);
    set(block, freed_slots, freed + 1);
    return place;
}

Result ATAddReference(ATBlock block, std::int32_t id, Handle reference)
{
    const Result free = room_for_entry(block, id);
    if (!free.ok())
        return free == already_exists ? Result {bad_argument} : free;
    if (const Result taken = take_room(block, 0); !taken.ok())
        return taken;
    const Result place = enter(block, id, 0);
    store_little<std::uint32_t>(slot(block, place) + 4, reference.token);
    return place;
}

Handle ATGetReference(ATBlock block, std::int32_t key)
{
    const std::int32_t place = AT_n_entry(block, key);
    return place < 0 ? Handle {} : Handle {load_little<std::uint32_t>(slot(block, place) + 4)};
}

std::int32_t ATSearchData(ATBlock block, std::string_view data, Letters letters)
{
    const std::int32_t count = ATGetNumOfEntries(block);
    for (std::int32_t place = 1; place <= count; ++place) {
        const std::string_view entry = ATGetAddress(block, place);
        if (entry.size() < data.size())
            continue;
        if (entry.starts_with(data)
            || (letters == Letters::any_case && strnicmp(entry, data, data.size()) == 0))
            return place;
    }
    return bad_argument;
}
