/*
 * Builds index entries from records or from single values, and makes, opens and closes the indexes
 * that hold them. Those lie in a cluster of their own beside the record file or in a chunk of the
 * container, and the rest of the code sees just file.index_file and file.chunk. Either
 * DBOpenIndexFile or find_in_container sets these two; open_indexes needs them, and the building
 * of entries needs the open indexes.
 */
#include "kt4/volumes/record_keys.h"

#include "kt4/base/flip.h"
#include "kt4/base/text.h"

#include <algorithm>

static constexpr Code first_id = 1 << 24;  // smaller ones are numbers

// Takes a key's id or the number of its index from 1 on, and answers that number: 3 looks for a
// key whose index is 2. Several keys may share an index; by number the first of them is found.
// `key` may be null.
Result DBGetKeyInfo(const DBRecordFile& file, Code index, DBKey* key)
{
    const auto& keys = file.entry.keys;
    if (keys.empty())
        return not_found;
    const auto found = index < first_id ? std::ranges::find(keys, static_cast<int>(index) - 1, &DBKey::index)
                                        : std::ranges::find(keys, index, &DBKey::id);
    if (found == keys.end())
        return bad_argument;
    if (key)
        *key = *found;
    return found->index + 1;
}

// ---- Keys

static std::string_view segment_of(std::span<const std::byte> record, const DBKey::Segment& segment)
{
    return {reinterpret_cast<const char*>(record.data()) + segment.offset, segment.length};
}

// Here `key` counts the keys themselves, not the indexes as in DBGetKeyInfo; the two differ once
// keys share an index. The segments are joined as they lie in the record, without
// append_key_field.
Result DBBuildKey(const DBRecordFile& file, int key, std::span<const std::byte> record, std::string& bytes)
{
    if (key < 1 || key > std::ssize(file.entry.keys) || std::ssize(record) < file.entry.length)
        return bad_argument;
    bytes.clear();
    for (const DBKey::Segment& segment : file.entry.keys[key - 1].segments)
        bytes += segment_of(record, segment);
    return static_cast<std::int32_t>(bytes.size());
}

// `index` counts from 0. Each key that shares the index gives an entry, but equal ones go in once.
std::vector<EntryBytes> entries_of(
    const DBRecordFile& file, int index, std::span<const std::byte> record, std::int32_t number)
{
    std::vector<EntryBytes> entries;
    std::string bytes;
    for (const DBKey& key : file.entry.keys) {
        if (key.index != index)
            continue;
        bytes.clear();
        for (const DBKey::Segment& segment : key.segments)
            append_key_field(bytes, segment_of(record, segment), segment.type);
        // Zeros first, so that bytes BTSetEntry might leave alone can't make equal entries differ.
        EntryBytes entry {};
        BTSetEntry(file.indexes[index], entry, bytes, number);
        if (std::ranges::find(entries, entry) == entries.end())
            entries.push_back(entry);
    }
    return entries;
}

// True for 0 and when one of the two lowest bits is set: 1, 2 and 5 turn numbers, 4 doesn't.
static bool turns_numbers(int flags)
{
    return flags == 0 || flags & 3;
}

// Fewer values than segments are allowed, more are not. A value that is too long is cut. For a
// text of 6 bytes "ab" gets four spaces, while a missing value becomes six zeros. The entry
// carries the number 0, which no record has.
Result DBBuildKeyEntryExt(const DBRecordFile& file, EntryBytes& entry, int flags, Code index,
    std::initializer_list<std::string_view> values)
{
    DBKey key;
    const Result found = DBGetKeyInfo(file, index, &key);
    if (!found.ok() || values.size() > key.segments.size() || file.indexes.empty())
        return found.ok() ? Result {bad_argument} : found;
    std::string bytes;
    const auto* value = values.begin();
    for (const DBKey::Segment& segment : key.segments) {
        const bool is_text = segment.type == item_type::text;
        std::string field(value == values.end() ? std::string_view() : *value);
        field.resize(segment.length, is_text && value != values.end() ? ' ' : '\0');
        append_key_field(bytes, field, turns_numbers(flags) ? segment.type : item_type::text);
        value += value != values.end();
    }
    entry = {};
    BTSetEntry(file.indexes[found - 1], entry, bytes, 0);
    return 0;
}

Result DBBuildKeyEntry(
    const DBRecordFile& file, EntryBytes& entry, Code index, std::initializer_list<std::string_view> values)
{
    return DBBuildKeyEntryExt(file, entry, 0, index, values);
}

Result DBBuildPartialKeyEntry(
    const DBRecordFile& file, EntryBytes& entry, Code index, std::string_view beginning)
{
    DBKey key;
    const Result found = DBGetKeyInfo(file, index, &key);
    if (!found.ok() || key.segments.empty() || file.indexes.empty())
        return found.ok() ? Result {bad_argument} : found;
    // Takes the beginning as it is, cut to the first segment, and fills up with zeros, not spaces:
    // a text filled with spaces would be a whole field instead of a beginning.
    std::string bytes(beginning.substr(0, key.segments.front().length));
    bytes.resize(sizeof(EntryBytes), '\0');
    entry = {};
    BTSetEntry(file.indexes[found - 1], entry, bytes, 0);
    return 0;
}

// Goes through the fields behind the BTENTRY in the order of the segments and turns them in place.
// It stops at the first that would reach past the entry, since an entry may hold less than the
// whole key.
Result DBFlipBTENTRYData(const DBRecordFile& file, Code index, int flags, EntryBytes& entry)
{
    DBKey key;
    const Result found = DBGetKeyInfo(file, index, &key);
    if (!found.ok() || !turns_numbers(flags))
        return found.ok() ? Result {0} : found;
    std::size_t at = sizeof(BTENTRY);
    for (const DBKey::Segment& segment : key.segments) {
        if (at + segment.length > entry.size())
            break;
        if (segment.type == item_type::fixed)
            FlipFixed(&entry[at], segment.length);
        else if (segment.type % 2 != 0)
            FlipBufferInd(&entry[at], segment.length);
        at += segment.length;
    }
    return 0;
}

// ---- Index files

Result index_file_path(FileSpec& path, const FileSpec& record_file)
{
    constexpr std::size_t longest = 251;
    std::string name = FAGetFileName(record_file);
    const bool takes_x
        = FAGetExtensionFromFileName(name).size() == 3 && (name.back() == 'd' || name.back() == 'D');
    if (takes_x)
        name.back() = name.back() == 'd' ? 'x' : 'X';
    else if (name.size() > longest)
        return general_error(-8);
    else
        name += ".idx";
    return FASetFileSpec(path, record_file, name);
}

// spec goes in as the given name and comes out as the path of the index file.
Result DBGetIndexFileSpec(const DBDictionary& dictionary, Code number, FileSpec& spec)
{
    FDictEntry entry;
    FileSpec record_file;
    Result found = DBLoadFDictEntry(dictionary, number, entry);
    if (found.ok() && entry.indexes == 0)
        return not_found;
    if (found.ok())
        found = record_file_path(entry, record_file, spec);
    return found.ok() ? index_file_path(spec, record_file) : found;
}

// Adds an index at the first key that names it and passes over later keys for the same one. New
// numbers have to come in order from 0: with 0, 0, 1, 2, 1 three are added, but a 1 before the
// first 0 would be passed over.
Result add_indexes(BTCluster& cluster, std::int32_t chunk, const FDictEntry& entry)
{
    int next = 0;
    for (const DBKey& key : entry.keys) {
        if (key.index != next)
            continue;
        const Result added = BTAddIndex(cluster, chunk, next++, key.flags, key.type, key.length);
        if (!added.ok())
            return added;
    }
    return 0;
}

static bool lies_in_container(const GFASubVolume* volume)
{
    return volume && GFASubVolumeIsXJ(*volume);
}

Result DBCreateIndexFile(
    const DBDictionary& dictionary, Code number, const FileSpec& index_file, Code creator, Code type)
{
    // In a container the indexes lie in its own cluster, so there is no file to make.
    if (lies_in_container(dictionary.volume))
        return 0;
    FDictEntry entry;
    FileSpec path;
    Result made = DBLoadFDictEntry(dictionary, number, entry);
    if (made.ok())
        made = GFAGetRealFS(dictionary.volume, path, index_file);
    if (made.ok())
        made = BTCreateCluster(path, creator, type, entry.cluster_flags & ~cluster_flag::container);
    BTCluster cluster;
    if (made.ok())
        made = BTOpenCluster(cluster, path, 0);
    if (!made.ok())
        return made;
    const Result added = add_indexes(cluster, volumes::first_chunk, entry);
    const Result closed = BTCloseCluster(cluster);
    return added.ok() ? closed : added;
}

// All or none: after a failure the list is empty, which is what the building of entries tests
// before it uses an index.
Result open_indexes(DBRecordFile& file)
{
    file.indexes = std::vector<BTIndex>(static_cast<std::size_t>(file.entry.indexes));
    for (int i = 0; i < file.entry.indexes; ++i)
        if (const Result opened = BTOpenIndex(file.indexes[i], file.index_file, file.chunk, i);
            !opened.ok()) {
            file.indexes.clear();
            return opened;
        }
    return 0;
}

// When the cluster opens but an index doesn't, the cluster stays in file.index_file until
// DBCloseIndexFile.
Result DBOpenIndexFile(DBRecordFile& file, const FileSpec& index_file, int mode)
{
    FileSpec path;
    Result opened = GFAGetRealFS(file.volume, path, index_file);
    const bool reads = (mode & 3) == file_mode::read;
    if (opened.ok())
        opened = BTOpenCluster(file.index_file, path, reads ? cluster_flag::read_only : 0);
    file.chunk = volumes::first_chunk;
    return opened.ok() ? open_indexes(file) : opened;
}

// The cluster is the container's own, only borrowed here. Both fields are set even when the name
// isn't found, so the answer has to be looked at before open_indexes.
Result find_in_container(DBRecordFile& file, const FileSpec& record_file)
{
    XJDirEntry found;
    const Result known = XJFileInfo(file.volume->container, from_utf8(FAGetFileName(record_file)), found);
    file.index_file = file.volume->container.cluster;
    file.chunk = found.chunk;
    return known;
}

Result DBCloseIndexFile(DBRecordFile& file)
{
    file.indexes.clear();
    // Only a cluster of its own is closed; closing the container's would take it from the others
    // in it. Without a volume a cluster counts as its own, so this has to run before DBCloseFile.
    const bool is_own = file.index_file.blocks && !lies_in_container(file.volume);
    const Result closed = is_own ? BTCloseCluster(file.index_file) : Result {0};
    file.index_file = {};
    return closed;
}
