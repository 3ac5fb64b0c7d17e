// The file is a chain of headers, each followed by its data. The first one links to the map: a list of all
// resources with their places. The map always follows the order of the file, so it is made from the chain
// when a store opens, and a damaged map does no harm.
#include "kt4/files/store.h"

#include "kt4/files/path.h"
#include "kt4/files/replace.h"
#include "kt4/files/store_in_memory.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>
#include <unordered_map>
#include <vector>

static constexpr Code map_link = id("mapl");
static constexpr Code map_header = id("rmap");
static constexpr Code freed = id("rdel");
static constexpr std::int32_t header_size = 16;
static constexpr std::int32_t entry_size = 16;
static constexpr std::int32_t map_step = 1024;

struct MapEntry {
    Code type;
    std::int32_t id;
    std::int32_t offset;
    std::int32_t length;
};

// A file as the system shows it. Its pages come together: the way along the chain meets most of them.
class ShownFile {
public:
    ShownFile() = default;
    ShownFile(const ShownFile&) = delete;
    ShownFile& operator=(const ShownFile&) = delete;
    ~ShownFile()
    {
        if (length > 0)
            ::munmap(place, length);
    }
    Result show(const std::string& path);
    std::span<const std::byte> bytes() const { return {static_cast<const std::byte*>(place), length}; }

private:
    void* place = nullptr;
    std::size_t length = 0;
};

// Sets place and length only when the mapping succeeded, so the destructor unmaps nothing else.
// One call per object: a second would forget the first mapping.
Result ShownFile::show(const std::string& path)
{
    const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
    if (file < 0)
        return code_from_errno(errno);
    struct stat about { };
    Result result = ::fstat(file, &about) < 0 ? Result(code_from_errno(errno)) : Result();
    // An empty file can't be mapped, and offsets in a store are signed 32-bit numbers, so a longer
    // file could not be addressed.
    if (result.ok() && (about.st_size <= 0 || about.st_size > INT32_MAX))
        result = bad_argument;
    if (result.ok()) {
        const auto size = static_cast<std::size_t>(about.st_size);
        void* const shown = ::mmap(nullptr, size, PROT_READ, MAP_PRIVATE | MAP_POPULATE, file, 0);
        if (shown == MAP_FAILED)
            result = code_from_errno(errno);
        else
            place = shown, length = size;
    }
    ::close(file);
    return result;
}

// Of small numbers, whose place among thousands is divided out soonest. The ids of a type stay side by side.
struct HashOfKey {
    // The two halves of the type are folded into 16 bits and the id is added, wrapping at 32 bits.
    // Type 0x00010002 gives 3, so id 5 hashes to 8 and id 6 to 9; id -1 gives 2.
    std::size_t operator()(std::uint64_t key) const
    {
        return static_cast<std::uint16_t>(key >> 32 ^ key >> 48) + static_cast<std::uint32_t>(key);
    }
};

// An open store. Resources are changed in the image, which reaches the disk through save. Offsets
// in the map point at headers, not at data. The map lists live resources and freed rooms; places
// leads from a key to an index in it, so entries are reused but never taken out or moved.
struct SRStore {
    std::string path;
    FileLock lock;
    bool writable = false;
    // Numbers in the file have the high byte first. Must be set before the first header is read or
    // written.
    bool swapped = false;
    bool changed = false;
    // Without a map nothing is freed or replaced: each resource goes to the end, even beside a
    // namesake.
    bool has_map = false;
    Code creator = 0;  // of a new file, until it is there
    Code type = 0;
    std::int32_t map_offset = 0;  // 0 = the map needs a new place
    std::int32_t map_capacity = 0;
    FileImage image;  // the whole file, unless it is shown
    ShownFile shown;
    // A sound store has at least one header, so an empty image means that the file is shown.
    std::span<const std::byte> whole() const { return image.empty() ? shown.bytes() : std::span(image); }
    std::vector<MapEntry> map;
    std::unordered_map<std::uint64_t, std::size_t, HashOfKey> places;  // in the map, by type and id
    // SRAppendData moves both on, piece by piece. An offset rather than a pointer, as the image
    // may move when it grows.
    struct {
        std::int32_t offset = 0;
        std::int32_t length = 0;
    } expected;  // data of the resource whose header came last

    SRResHeader header_at(std::int32_t offset) const;
    void write_words(std::int32_t offset, const std::array<std::uint32_t, 4>& words);
    void write_header(std::int32_t offset, const SRResHeader& header);

    Result read_chain();
    Result append_room(std::int32_t size, std::int32_t& offset);
    Result write_map();
    Result save();

    const MapEntry* find(Code type, std::int32_t id) const;
    void add_entry(const MapEntry& entry);
    void free_resource(Code type, std::int32_t id);
    Result place(Code type, std::int32_t id, std::int32_t length, std::int32_t& offset);
};

static std::uint64_t key(Code type, std::int32_t id)
{
    // Without the cast to unsigned, a negative id would spread its sign over the type: -1 must
    // fill the lower half alone.
    return std::uint64_t {type} << 32 | static_cast<std::uint32_t>(id);
}

static bool matches(Code wanted_type, std::int32_t wanted_id, Code type, std::int32_t id)
{
    return (wanted_type == static_cast<Code>(store_flag::any) || wanted_type == type)
        && (wanted_id == store_flag::any || wanted_id == id);
}

SRResHeader SRStore::header_at(std::int32_t offset) const
{
    SRResHeader header;
    // Copied out, as data isn't padded: after a resource of 3 bytes the next header lies at an odd
    // offset.
    std::memcpy(&header, whole().data() + offset, sizeof header);
    if (swapped)
        header = {swap_bytes(header.type), swap_bytes(header.id), swap_bytes(header.attributes),
            swap_bytes(header.length)};
    return header;
}

void SRStore::write_words(std::int32_t offset, const std::array<std::uint32_t, 4>& words)
{
    std::byte* to = image.data() + offset;
    for (const std::uint32_t word : words) {
        store_little<std::uint32_t>(to, swapped ? swap_bytes(word) : word);
        to += sizeof word;
    }
}

void SRStore::write_header(std::int32_t offset, const SRResHeader& header)
{
    write_words(offset, std::bit_cast<std::array<std::uint32_t, 4>>(header));
}

// Every length is checked here, once: all later steps along the chain stay inside the image.
Result SRStore::read_chain()
{
    const auto size = static_cast<std::int64_t>(whole().size());
    if (size < header_size || header_at(0).type != map_link)
        return bad_argument;
    const std::int32_t linked = header_at(0).attributes;
    has_map = linked != 0;
    for (std::int64_t at = 0; at < size;) {
        // Headers and data must fill the file to its last byte; a tail shorter than a header is
        // refused.
        if (size - at < header_size)
            return bad_argument;
        const auto offset = static_cast<std::int32_t>(at);
        const SRResHeader header = header_at(offset);
        // Compared with what is left behind this header. In a file of 1056 bytes, a header at 16
        // may announce up to 1024 bytes.
        if (header.length < 0 || header.length > size - at - header_size)
            return bad_argument;
        // The linked map wins; until it is met, the first one found serves, which helps when the
        // link is wrong.
        if (header.type == map_header && (offset == linked || !map_offset)) {
            has_map = true;
            map_offset = offset;
            map_capacity = header.length;
        }
        // The room of a map that moved carries the map's type in its attributes. It is left out of
        // the list, so place never hands it to a resource.
        const bool old_map = header.type == freed && static_cast<Code>(header.attributes) == map_header;
        if (header.type != map_link && header.type != map_header && !old_map)
            add_entry({header.type, header.id, offset, header.length});
        at += header_size + header.length;
    }
    return 0;
}

Result SRStore::append_room(std::int32_t size, std::int32_t& offset)
{
    // Every offset must fit into 32 signed bits. New bytes are zero; growing may move the image,
    // so pointers and spans into it can't be kept across this call.
    if (image.size() + static_cast<std::size_t>(size) > INT32_MAX)
        return file_error::disk_full;
    offset = static_cast<std::int32_t>(image.size());
    image.resize(image.size() + static_cast<std::size_t>(size), std::byte {});
    return 0;
}

// A map that has outgrown its room moves to the end of the file.
Result SRStore::write_map()
{
    const auto needed = static_cast<std::int32_t>(map.size()) * entry_size;
    if (!map_offset || needed > map_capacity) {
        // Rounded up to whole steps, and at least one: 65 entries need 1040 bytes and get 2048,
        // while an empty map gets 1024.
        const std::int32_t capacity = std::max((needed + map_step - 1) / map_step * map_step, map_step);
        std::int32_t offset = 0;
        if (const Result room = append_room(header_size + capacity, offset); !room.ok())
            return room;
        if (map_offset)
            write_header(map_offset, {freed, -1, static_cast<std::int32_t>(map_header), map_capacity});
        map_offset = offset;
        map_capacity = capacity;
    }
    write_header(0, {map_link, -1, map_offset, 0});
    // The attributes count the entries, while the length covers the whole room, so that the chain
    // steps over the unused rest too.
    write_header(map_offset, {map_header, -1, static_cast<std::int32_t>(map.size()), map_capacity});
    std::int32_t at = map_offset + header_size;
    for (const MapEntry& entry : map) {
        write_words(at, std::bit_cast<std::array<std::uint32_t, 4>>(entry));
        at += entry_size;
    }
    return 0;
}

Result SRStore::save()
{
    if (!changed)
        return 0;
    // The map lies in the image, so it must be brought up to date before the image is written.
    if (const Result mapped = has_map ? write_map() : Result {0}; !mapped.ok())
        return mapped;
    const Result saved = replace_file(path, image);
    // Stays set after a failure, so that a later call tries again.
    changed = !saved.ok();
    // Creator and type are set once, after the file exists; type then becomes 0 and later saves
    // skip this.
    if (saved.ok() && type)
        set_file_type(path, creator, std::exchange(type, 0));
    return saved;
}

const MapEntry* SRStore::find(Code type, std::int32_t id) const
{
    // An exact question goes through places; one with an any takes the first match in file order.
    // The pointer can't be kept once the map grows.
    if (type != static_cast<Code>(store_flag::any) && id != store_flag::any) {
        const auto found = places.find(key(type, id));
        return found == places.end() ? nullptr : &map[found->second];
    }
    const auto found = std::ranges::find_if(map, [&](const MapEntry& entry) {
        // Freed entries keep their id, and an any would match them.
        return entry.type != freed && matches(type, id, entry.type, entry.id);
    });
    return found == map.end() ? nullptr : &*found;
}

void SRStore::add_entry(const MapEntry& entry)
{
    // try_emplace keeps the earlier place, so of several namesakes the first in the file is the
    // one found. Freed room is listed without a key.
    if (entry.type != freed)
        places.try_emplace(key(entry.type, entry.id), map.size());
    map.push_back(entry);
}

// All of that name: a damaged file may hold several.
void SRStore::free_resource(Code type, std::int32_t id)
{
    if (!places.erase(key(type, id)))
        return;
    for (MapEntry& entry : map) {
        if (entry.type != type || entry.id != id)
            continue;
        // The header keeps its length, so the chain still leads past the room. The former type
        // moves into the attributes.
        write_header(entry.offset, {freed, id, static_cast<std::int32_t>(type), entry.length});
        entry.type = freed;
    }
}

// Where a resource goes: over its namesake of the same length, into freed room of exactly its length, or to
// the end.
Result SRStore::place(Code type, std::int32_t id, std::int32_t length, std::int32_t& offset)
{
    if (!has_map) {
        const Result appended = append_room(header_size + length, offset);
        if (appended.ok())
            add_entry({type, id, offset, length});
        return appended;
    }
    if (const auto found = places.find(key(type, id)); found != places.end()) {
        offset = map[found->second].offset;
        // With the same length, header and data are overwritten where they lie, and neither map
        // nor places changes.
        if (map[found->second].length == length)
            return 0;
    }
    // A smaller resource would leave a rest without a header, which would break the chain; hence
    // the exact length.
    const auto room = std::ranges::find_if(
        map, [&](const MapEntry& entry) { return entry.type == freed && entry.length == length; });
    if (room == map.end()) {
        // The old resource is freed only after the new room is granted, so a full store keeps it.
        const Result appended = append_room(header_size + length, offset);
        if (!appended.ok())
            return appended;
        free_resource(type, id);
        add_entry({type, id, offset, length});
        return 0;
    }
    // Freeing changes entries in place and adds none, so `room` still points at its entry.
    free_resource(type, id);
    offset = room->offset;
    *room = {type, id, offset, length};
    places.emplace(key(type, id), room - map.begin());
    return 0;
}

// Defaulted here, where SRStore is a complete type, as destroying the store needs. None of these
// saves: changes that were not flushed or closed are lost with the store.
SRResFile::SRResFile() = default;
SRResFile::~SRResFile() = default;
SRResFile::SRResFile(SRResFile&&) noexcept = default;
SRResFile& SRResFile::operator=(SRResFile&&) noexcept = default;

Result SRCreateResFile(const std::string& path, Code creator, Code type, int flags)
{
    SRResFile file;
    const Result created = create_store(file, path, creator, type, flags);
    return created.ok() ? SRCloseResFile(file) : created;
}

Result create_store(SRResFile& file, const std::string& path, Code creator, Code type, int flags)
{
    auto store = std::make_unique<SRStore>();
    store->path = path;
    // Locked before looking whether the file exists, so that another holder of the lock can't
    // create it in between.
    if (const Result locked = store->lock.take(path); !locked.ok())
        return locked;
    if (!(flags & store_flag::replace) && ::access(path.c_str(), F_OK) == 0)
        return file_error::exists;
    store->creator = creator;
    store->type = type;
    store->writable = true;
    store->changed = true;
    store->swapped = flags & store_flag::create_swapped;
    store->has_map = !(flags & store_flag::without_map);
    // An empty store with a map takes 1056 bytes: the link's header, the map's header and 1024
    // bytes of room. Without a map it takes 16.
    store->image.resize(header_size, std::byte {});
    store->write_header(0, {map_link, -1, 0, 0});
    const Result mapped = store->has_map ? store->write_map() : Result {0};
    file.store = std::move(store);
    return mapped;
}

// The store reaches `file` only when all went well, so a failed opening leaves what `file` held.
Result SROpenResFile(SRResFile& file, const std::string& path, int flags)
{
    auto store = std::make_unique<SRStore>();
    store->path = path;
    store->swapped = flags & store_flag::swapped;
    store->writable = (flags & store_flag::write) == store_flag::write;
    if (::access(path.c_str(), store->writable ? R_OK | W_OK : R_OK) < 0)
        return code_from_errno(errno);
    if (store->writable)
        if (const Result locked = store->lock.take(path); !locked.ok())
            return locked;
    if (const Result read = read_file(path, store->image); !read.ok())
        return read;
    if (const Result sound = store->read_chain(); !sound.ok())
        return sound;
    file.store = std::move(store);
    return 0;
}

// For reading only: it takes no lock, leaves the image empty and expects the low byte first.
Result open_own_store(SRResFile& file, const std::string& path)
{
    auto store = std::make_unique<SRStore>();
    store->path = path;
    if (const Result shown = store->shown.show(path); !shown.ok())
        return shown;
    if (const Result sound = store->read_chain(); !sound.ok())
        return sound;
    file.store = std::move(store);
    return 0;
}

// Works on its own copy of the content, has no path and refuses new resources as write-protected.
Result open_store(SRResFile& file, std::span<const std::byte> content, int flags)
{
    auto store = std::make_unique<SRStore>();
    store->swapped = flags & store_flag::swapped;
    store->image.assign(content.begin(), content.end());
    if (const Result sound = store->read_chain(); !sound.ok())
        return sound;
    file.store = std::move(store);
    return 0;
}

Result SRCloseResFile(SRResFile& file)
{
    // The store goes even when saving failed; to be able to try again, call flush_store first.
    const Result saved = flush_store(file);
    file.store.reset();
    return saved;
}

Result flush_store(SRResFile& file)
{
    return file.store ? file.store->save() : Result {bad_argument};
}

// The span looks into the store: closing it or adding a resource may leave the span dangling.
Result SRLoadResource(const SRResFile& file, Code type, std::int32_t id, std::span<const std::byte>& data)
{
    data = {};
    if (!file.store)
        return bad_argument;
    const MapEntry* entry = file.store->find(type, id);
    if (!entry)
        return not_found;
    data = file.store->whole().subspan(entry->offset + header_size, entry->length);
    return 0;
}

Result SRLoadHandle(const SRResFile& file, Code type, std::int32_t id, Handle& out)
{
    out = {};
    std::span<const std::byte> data;
    if (const Result found = SRLoadResource(file, type, id, data); !found.ok())
        return found;
    out = kt2newhandle(static_cast<std::int32_t>(data.size()));
    std::ranges::copy(data.first(handle_bytes(out).size()), handle_bytes(out).begin());
    return out ? Result {0} : Result {out_of_memory};
}

Result SRLoadDDS(const SRResFile& file, Code type, std::int32_t id, DDS& out, bool append)
{
    // Emptied before the search, so without `append` a missing resource leaves `out` empty.
    if (const Result emptied = append ? Result {0} : DDSVoid(out); !emptied.ok())
        return emptied;
    std::span<const std::byte> data;
    if (const Result found = SRLoadResource(file, type, id, data); !found.ok())
        return found;
    const Result added = DDSStuff(out, data.data(), static_cast<std::int32_t>(data.size()));
    return added.ok() ? Result {0} : added;
}

// Whether the store itself keeps such headers.
static bool is_own(Code type)
{
    return type == map_link || type == map_header || type == freed;
}

static Result for_writing(SRResFile& file, Code type)
{
    if (!file.store || is_own(type))
        return bad_argument;
    return file.store->writable ? Result {0} : Result {file_error::write_protected};
}

// Makes room and writes the header; the data follows through SRAppendData. Until then reused room
// still holds its old bytes, and new room zeros.
Result SRAddResourceHeader(SRResFile& file, const SRResHeader& header)
{
    if (const Result allowed = for_writing(file, header.type); !allowed.ok())
        return allowed;
    if (header.length < 0)
        return bad_argument;
    // Keeps the sum of header and data in SRStore::place from overflowing.
    if (header.length > INT32_MAX - header_size)
        return file_error::disk_full;
    SRStore& store = *file.store;
    std::int32_t offset = 0;
    store.changed = true;
    if (const Result placed = store.place(header.type, header.id, header.length, offset); !placed.ok())
        return placed;
    store.write_header(offset, header);
    store.expected = {offset + header_size, header.length};
    return 0;
}

Result SRAppendData(SRResFile& file, std::span<const std::byte> data)
{
    // More than the header announced is refused. After a header of 100 bytes and a piece of 60, 40
    // are left, so another 60 fails and changes nothing.
    if (!file.store || data.size() > static_cast<std::size_t>(file.store->expected.length))
        return bad_argument;
    auto& [offset, length] = file.store->expected;
    std::ranges::copy(data, file.store->image.begin() + offset);
    offset += static_cast<std::int32_t>(data.size());
    length -= static_cast<std::int32_t>(data.size());
    file.store->changed = true;
    return 0;
}

Result SRStoreResource(
    SRResFile& file, Code type, std::int32_t id, std::int32_t attributes, std::span<const std::byte> data)
{
    if (data.size() > INT32_MAX)
        return file_error::disk_full;
    const std::vector<std::byte> body(
        data.begin(), data.end());  // the data may lie in the image, which moves
    const SRResHeader header {type, id, attributes, static_cast<std::int32_t>(body.size())};
    const Result placed = SRAddResourceHeader(file, header);
    return placed.ok() ? SRAppendData(file, body) : placed;
}

// Puts new bytes of the same length into an existing resource, keeps its attributes and saves at
// once.
Result SRRewriteResource(SRResFile& file, Code type, std::int32_t id, std::span<const std::byte> data)
{
    if (const Result allowed = for_writing(file, type); !allowed.ok())
        return allowed;
    const MapEntry* entry = file.store->find(type, id);
    if (!entry)
        return not_found;
    if (data.size() != static_cast<std::size_t>(entry->length))
        return bad_argument;
    // The data may come from the image itself and overlap, which memmove allows.
    std::memmove(file.store->image.data() + entry->offset + header_size, data.data(), data.size());
    file.store->changed = true;
    return file.store->save();
}

Result SRDeleteResource(SRResFile& file, Code type, std::int32_t id)
{
    if (const Result allowed = for_writing(file, type); !allowed.ok())
        return allowed;
    SRStore& store = *file.store;
    if (!store.has_map || !store.places.contains(key(type, id)))
        return not_found;
    // The bytes stay and the file doesn't shrink; the room waits for a resource of exactly its
    // length.
    store.free_resource(type, id);
    store.changed = true;
    return 0;
}

ResourceWalk SRFirst(Code type, std::int32_t id)
{
    return {.type = type, .id = id};
}

Result SRNext(const SRResFile& file, ResourceWalk& walk)
{
    if (!file.store)
        return bad_argument;
    const SRStore& store = *file.store;
    // The walk keeps an offset, so it can go on after the image moved, and it also meets resources
    // appended meanwhile.
    while (static_cast<std::size_t>(walk.next) < store.whole().size()) {
        walk.header = store.header_at(walk.next);
        walk.data = store.whole().subspan(walk.next + header_size, walk.header.length);
        // Moved on before the comparison, so the next call starts behind this header. With an any
        // as type, the store's own headers are met too.
        walk.next += header_size + walk.header.length;
        if (matches(walk.type, walk.id, walk.header.type, walk.header.id))
            return 0;
    }
    return 1;
}

Result SRWalkThru(const SRResFile& file, Code type, std::int32_t id, ResourceVisitor visit, void* user)
{
    ResourceWalk walk = SRFirst(type, id);
    Result next = 0;
    // A visitor's error ends the walk and is passed on; the end of the chain, which SRNext answers
    // with 1, becomes 0.
    while ((next = SRNext(file, walk)) == 0)
        if (const Result answer = visit(walk.header, walk.data, user); !answer.ok())
            return answer;
    return next.ok() ? Result {0} : next;
}

static Result join(SRResFile& to, const SRResFile& from, const JoinFilter& filter)
{
    ResourceWalk walk = SRFirst(static_cast<Code>(store_flag::any), store_flag::any);
    while (SRNext(from, walk) == 0) {
        const auto& [type, id, attributes, length] = walk.header;
        // Called with 0, the filter refuses a resource by any answer but 0. Called with 1, it
        // learns that the resource was stored, and its answer is ignored.
        if (is_own(type) || (filter && filter(0, walk.header) != 0))
            continue;
        // In a destination with a map this replaces a namesake; without one it adds another behind
        // it.
        if (const Result stored = SRStoreResource(to, type, id, attributes, walk.data); !stored.ok())
            return stored;
        if (filter)
            filter(1, walk.header);
    }
    return 0;
}

Result SRJoinResFiles(const std::string& destination, const std::string& source, const JoinFilter& filter)
{
    SRResFile to;
    SRResFile from;
    if (const Result opened = SROpenResFile(to, destination, store_flag::write); !opened.ok())
        return opened;
    if (const Result opened = SROpenResFile(from, source, store_flag::read); !opened.ok())
        return opened;
    // When joining fails, `to` goes without being saved, and the destination on disk keeps its old
    // content.
    const Result joined = join(to, from, filter);
    return joined.ok() ? SRCloseResFile(to) : joined;
}

std::endian byte_order(const SRResFile& file)
{
    return file.store && file.store->swapped ? std::endian::big : std::endian::little;
}
