/*
 * Turns the stored description of a record file into an FDictEntry and back. A stored entry is a
 * head with fixed places, then the items, then the keys. read_entry takes the head first, because
 * the record length found there is the limit against which the items and key segments are checked.
 * stored_entry writes the same layout and fills in the head last, when the places are known.
 * Numbers follow the byte order of the dictionary's store in both directions, and the other calls
 * open that store, list its entries and make file paths from them.
 */
#include "kt4/volumes/dictionary.h"

#include "kt4/base/text.h"
#include "kt4/files/store_in_memory.h"

#include <algorithm>

namespace {

constexpr Code entry_type = id("fdic");
// Items begin right behind the head, and the place of the keys is counted from here too.
constexpr std::size_t head_length = 116;
constexpr std::size_t name_room = 64;
constexpr int longest_key = 100;

namespace place {
constexpr std::size_t parts = 4;
constexpr std::size_t record_length = 16;
constexpr std::size_t file_flags = 20;
constexpr std::size_t indexes = 32;
constexpr std::size_t keys = 40;  // from the end of the head
constexpr std::size_t keys_length = 44;
constexpr std::size_t name = 52;
}
// The first two are bits of the parts word, the next two of the file flags, and new_index belongs
// to the flags of a key. The value 0x8000 thus means three different things, depending on the word
// it is in.
constexpr int with_items = 0x8000;
constexpr int with_keys = 0x4000;
constexpr int tagged = 1;
constexpr int turned = 0x8000;
constexpr int new_index = 0x8000;

// Numbers one after the other, in the order of the dictionary. Beyond the end there are zeros, and it isn't
// sound any more.
class Reader {
public:
    Reader(std::span<const std::byte> data, std::endian order)
        : rest(data)
        , order(order)
    {
    }
    template <std::integral Number> Number next()
    {
        // Moves on first and then reads the bytes just passed, so the check of the length sits in
        // one place.
        if (!skip(sizeof(Number)))
            return 0;
        const std::byte* const from = rest.data() - sizeof(Number);
        return order == std::endian::big ? load_big<Number>(from) : load_little<Number>(from);
    }
    bool skip(std::size_t length)
    {
        // Once a read has failed, later ones fail too, even short ones that would fit. That lets
        // callers read a whole row of numbers and look at is_sound once at the end.
        is_sound = is_sound && length <= rest.size();
        if (is_sound)
            rest = rest.subspan(length);
        return is_sound;
    }
    std::span<const std::byte> rest;
    bool is_sound = true;

private:
    std::endian order;
};

class Writer {
public:
    explicit Writer(std::endian order)
        : order(order)
    {
    }
    template <std::integral Number> void add(Number value)
    {
        data.resize(data.size() + sizeof(Number));
        put(data.size() - sizeof(Number), value);
    }
    // Writes over bytes that exist already; add makes the room before it calls this.
    template <std::integral Number> void put(std::size_t at, Number value)
    {
        if (order == std::endian::big)
            store_big<Number>(&data[at], value);
        else
            store_little<Number>(&data[at], value);
    }
    std::vector<std::byte> data;

private:
    std::endian order;
};

Reader part_of(std::span<const std::byte> data, std::size_t from, std::endian order)
{
    // A start beyond the end gives an empty Reader, whose first number is 0 and makes it unsound,
    // instead of a span out of range.
    return {data.subspan(std::min(from, data.size())), order};
}

}

// Whether items, groups with their members, lie inside a record, or inside one repetition of their group.
static bool lie_inside(std::span<const Kt2DataItem> items, std::size_t length, int depth = 0)
{
    // Groups can hold groups, so data with deep nesting is refused before the recursion uses up
    // the stack.
    constexpr int deepest = 9;
    if (depth > deepest)
        return false;
    while (!items.empty()) {
        const Kt2DataItem& item = items.front();
        // A group is followed by its members in the same list, and the low bits of its type say
        // how many there are.
        const std::size_t members = item.type & item_type::group ? item.type & item_type::code_mask : 0;
        // An item of length 4 at offset 10, repeated 3 times, ends at 22 and needs a record of at
        // least that. The sum is made in size_t, since two 16-bit numbers multiplied can overflow
        // an int. Members are measured against one repetition of their group, so their offsets
        // count from its beginning.
        if (item.length == 0 || item.offset + std::size_t {item.length} * item.repeat > length
            || members >= items.size() || !lie_inside(items.subspan(1, members), item.length, depth + 1))
            return false;
        items = items.subspan(1 + members);
    }
    return true;
}

static bool read_items(Reader data, FDictEntry& entry)
{
    const std::size_t count = data.next<std::uint16_t>();
    // Passes over the record length and the 8 bytes that stored_entry writes after the count.
    data.skip(10);
    // Refuses a count that the data can't hold before any item is added.
    if (count > data.rest.size() / sizeof(Kt2DataItem))
        return false;
    // The braces guarantee that the numbers are read from left to right, in the order they are
    // stored; function arguments wouldn't.
    for (std::size_t i = 0; i < count; ++i)
        entry.items.push_back({data.next<Code>(), data.next<std::uint16_t>(), data.next<std::uint16_t>(),
            data.next<std::uint16_t>(), data.next<std::uint16_t>()});
    return data.is_sound && lie_inside(entry.items, entry.length);
}

static bool read_keys(Reader data, FDictEntry& entry)
{
    const int count = data.next<std::uint16_t>();
    entry.cluster_flags = data.next<std::uint16_t>();
    int indexes = 0;
    for (int i = 0; i < count && data.is_sound; ++i) {
        DBKey key;
        const int segments = data.next<std::uint16_t>();
        key.flags = data.next<std::uint16_t>();
        key.type = data.next<std::uint16_t>();
        key.id = data.next<Code>();
        key.length = data.next<std::uint16_t>();
        // A key with this flag begins an index, and those after it without the flag share it.
        // Flags of 0x8000, 0 and 0x8000 give the indexes 0, 0 and 1.
        indexes += (key.flags & new_index) != 0;
        key.index = indexes - 1;
        for (int j = 0; j < segments && data.is_sound; ++j) {
            const DBKey::Segment segment {
                data.next<std::uint16_t>(), data.next<std::uint16_t>(), data.next<std::uint16_t>()};
            if (segment.offset + segment.length > entry.length)
                return false;
            key.segments.push_back(segment);
        }
        // The first key has to begin an index, otherwise its number would be -1.
        if (indexes == 0 || key.length > longest_key)
            return false;
        entry.keys.push_back(std::move(key));
    }
    // The number of indexes in the head must agree with what the keys add up to, since other code
    // relies on that number without looking at the keys.
    return data.is_sound && indexes == entry.indexes && indexes <= most_indexes;
}

// The entry is replaced before all checks are done, so after an error its contents don't count.
static Result read_entry(std::span<const std::byte> data, std::endian order, FDictEntry& entry)
{
    if (data.size() < head_length)
        return bad_argument;
    const auto word = [&](std::size_t at) { return part_of(data, at, order).next<std::int32_t>(); };
    const int parts = part_of(data, place::parts, order).next<std::uint16_t>();
    entry = {.length = word(place::record_length),
        .has_tags = (word(place::file_flags) & tagged) != 0,
        .big_endian = (word(place::file_flags) & turned) != 0,
        .indexes = word(place::indexes)};
    // A name that fills all 64 bytes has no zero; it then ends with the room itself.
    const auto name = std::span(reinterpret_cast<const char*>(&data[place::name]), name_room);
    entry.pattern.assign(name.begin(), std::ranges::find(name, '\0'));
    // Offsets and lengths of items are stored in 16 bits, and stored_entry writes the record
    // length in 16 bits as well.
    if (entry.length < 1 || entry.length > UINT16_MAX)
        return bad_argument;
    if (parts & with_items && !read_items(part_of(data, head_length, order), entry))
        return bad_argument;
    // As unsigned numbers, negative ones become very large, and with a 64-bit size_t the check
    // below refuses them. In data of 300 bytes 184 follow the head, so keys at 120 may be up to 64
    // long.
    const auto keys = static_cast<std::uint32_t>(word(place::keys));
    const auto keys_length = static_cast<std::uint32_t>(word(place::keys_length));
    // An entry without keys is sound only if it doesn't claim to have indexes.
    if (!(parts & with_keys))
        return entry.indexes == 0 ? Result {0} : Result {bad_argument};
    if (std::size_t {keys} + keys_length > data.size() - head_length)
        return bad_argument;
    const Reader described(data.subspan(head_length + keys, keys_length), order);
    return read_keys(described, entry) ? Result {0} : Result {bad_argument};
}

static std::vector<std::byte> stored_entry(const FDictEntry& entry, std::endian order)
{
    Writer data(order);
    // Leaves the head as zeros for now; the values that depend on the rest are put in at the end.
    data.data.resize(head_length);
    data.add<std::uint16_t>(static_cast<std::uint16_t>(entry.items.size()));
    data.add<std::uint16_t>(static_cast<std::uint16_t>(entry.length));
    data.add<std::int64_t>(0);  // where it lies in memory
    for (const Kt2DataItem& item : entry.items) {
        data.add(item.id);
        for (const std::uint16_t word : {item.type, item.length, item.offset, item.repeat})
            data.add(word);
    }
    // Without items this is 128, 116 for the head and 12 for the empty list, and the head gets 12.
    const std::size_t keys = data.data.size();
    data.add(static_cast<std::uint16_t>(entry.keys.size()));
    data.add(static_cast<std::uint16_t>(entry.cluster_flags));
    int index = -1;
    for (const DBKey& key : entry.keys) {
        data.add(static_cast<std::uint16_t>(key.segments.size()));
        // The exchange gives the index of the key before. If it is the same, 0 is written, so only
        // the first key of an index stores its flags. Starting from -1 makes the first key begin
        // an index, and keys of one index have to stand together.
        data.add(static_cast<std::uint16_t>(
            std::exchange(index, key.index) == key.index ? 0 : new_index | key.flags));
        data.add(static_cast<std::uint16_t>(key.type));
        data.add(key.id);
        data.add(static_cast<std::uint16_t>(key.length));
        for (const auto& [offset, length, type] : key.segments)
            for (const std::uint16_t word : {offset, length, type})
                data.add(word);
    }
    const std::size_t end = data.data.size();
    // Both bits are set even for empty lists; reading then finds counts of 0.
    data.put(place::parts, static_cast<std::uint16_t>(with_items | with_keys));
    data.put(place::record_length, entry.length);
    data.put(place::file_flags, (entry.has_tags ? tagged : 0) | (entry.big_endian ? turned : 0));
    data.put(place::indexes, entry.indexes);
    data.put(place::keys, static_cast<std::int32_t>(keys - head_length));
    data.put(place::keys_length, static_cast<std::int32_t>(end - keys));
    // The bytes behind the name are still zeros and end it, as DBWriteFDictEntry lets through
    // fewer than 64 characters.
    std::ranges::copy(std::as_bytes(std::span(entry.pattern)), &data.data[place::name]);
    // These 8 bytes for each index lie behind the keys and aren't part of keys_length.
    data.data.resize(end + entry.indexes * 8);  // room for the open indexes
    return std::move(data.data);
}

Result DBOpenDic(
    DBDictionary& dictionary, GFASubVolume* lies_in, const FileSpec& spec, GFASubVolume* files, int flags)
{
    // Two volumes play a part: lies_in is where the dictionary itself is, files is where its
    // record files are looked for.
    dictionary.volume = files;
    // Outside a container the dictionary is an ordinary file that the store can open by its path.
    // Inside one there is no such path, so the whole content is read and opened from memory.
    if (!lies_in || !GFASubVolumeIsXJ(*lies_in)) {
        FileSpec path;
        const Result found = GFAGetRealFS(lies_in, path, spec);
        return found.ok() ? SROpenResFile(dictionary.store, path, flags) : found;
    }
    GFAFile file;
    if (const Result opened = GFAOpen(file, lies_in, spec, file_mode::read); !opened.ok())
        return opened;
    std::vector<std::byte> content(static_cast<std::size_t>(GFAGetEof(file)));
    const Result read = GFAAtomicRead(file, content);
    return read.ok() ? open_store(dictionary.store, content, flags) : read;
}

Result DBLoadFDictEntry(const DBDictionary& dictionary, Code number, FDictEntry& entry)
{
    std::span<const std::byte> data;
    const Result found
        = SRLoadResource(dictionary.store, entry_type, static_cast<std::int32_t>(number), data);
    // What the entry keeps is copied out of data, so it doesn't depend on the loaded resource
    // afterwards.
    return found.ok() ? read_entry(data, byte_order(dictionary.store), entry) : found;
}

Result DBWriteFDictEntry(DBDictionary& dictionary, Code number, const FDictEntry& entry)
{
    // One byte of the room has to stay free for the zero that ends the name.
    if (entry.pattern.size() >= name_room)
        return outside_range;
    return SRAddResource(dictionary.store, entry_type, static_cast<std::int32_t>(number),
        stored_entry(entry, byte_order(dictionary.store)));
}

std::vector<Code> record_files_of(const DBDictionary& dictionary)
{
    std::vector<Code> numbers;
    ResourceWalk walk = SRFirst(entry_type, store_flag::any);
    // Ends at the first answer other than 0 and gives the numbers found up to there.
    while (SRNext(dictionary.store, walk) == 0)
        numbers.push_back(static_cast<Code>(walk.header.id));
    return numbers;
}

Result record_file_path(const FDictEntry& entry, FileSpec& path, const FileSpec& beside)
{
    constexpr std::size_t longest = 255;
    std::string name = to_utf8(entry.pattern);
    // A pattern of *.dat beside a file named Stock gives Stock.dat. Only the first star is
    // replaced, and a pattern without one is the name as it stands.
    if (const std::size_t star = name.find('*'); star != std::string::npos)
        name.replace(star, 1, FAGetFileName(beside));
    // Checked after the star is replaced, since the inserted name can make it too long; the limit
    // counts bytes of UTF-8, not characters.
    return name.size() > longest ? Result {outside_range} : FASetFileSpec(path, beside, name);
}
