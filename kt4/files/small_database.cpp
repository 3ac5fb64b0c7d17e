// Stored, every element is a resource of its type and id; the root is ('sdrt', 0). Directories and lists
// begin with 60 bytes that name them, a file is its content alone.
#include "kt4/files/small_database.h"

#include <algorithm>
#include <functional>
#include <ranges>
#include <utility>

static constexpr Code root_resource = id("sdrt");
static constexpr Code directory_type = id("sddr");
static constexpr Code list_type = id("sdql");

static constexpr std::uint16_t plain_kind = 2;
static constexpr std::uint16_t directory_kind = 6;
static constexpr std::uint16_t list_kind = 10;
static constexpr std::uint16_t file_kind = 16;

static constexpr std::size_t header_size = 60;
static constexpr std::size_t entries_start = 62;
static constexpr std::size_t offsets_start = 82;
static constexpr std::size_t longest_name = 31;

static std::int32_t place_of(std::size_t node)
{
    return static_cast<std::int32_t>(node);
}

static const SDBNode* node_at(const SDB& database, std::int32_t reference)
{
    const bool there
        = reference >= 0 && reference < place_of(database.nodes.size()) && database.nodes[reference].kind;
    return there ? &database.nodes[reference] : nullptr;
}

// ---- Finding

std::int32_t SDBGetReference(const SDB& database, Code type, std::int32_t id)
{
    const auto found = std::ranges::find_if(
        database.nodes, [&](const SDBNode& node) { return node.type == type && node.id == id; });
    return found == database.nodes.end() ? not_found : place_of(found - database.nodes.begin());
}

std::int32_t SDBGetReferenceEx(const SDB& database, Code type, std::int32_t id, const SDB** found_in)
{
    const SDB* asked = &database;
    std::int32_t reference = SDBGetReference(*asked, type, id);
    while (reference < 1 && asked->parent) {
        asked = asked->parent;
        reference = SDBGetReference(*asked, type, id);
    }
    if (found_in)
        *found_in = asked;
    return reference;
}

// 0 when it is one of that kind.
static std::int32_t refuse(const SDB& database, std::int32_t reference, std::uint16_t kind)
{
    const SDBNode* node = node_at(database, reference);
    if (node && node->kind == kind)
        return 0;
    if (!node || kind == file_kind)
        return small_database_error::no_such_node;
    return kind == list_kind ? small_database_error::not_a_list : small_database_error::not_a_directory;
}

static std::int32_t refuse_change(const SDB& database, std::int32_t reference, std::uint16_t kind)
{
    const std::int32_t refusal = refuse(database, reference, kind);
    return !refusal && database.nodes[reference].users ? small_database_error::in_use : refusal;
}

static std::int32_t find_entry(const SDB& database, std::int32_t directory,
    const std::function<bool(const SDBEntry&)>& wanted, SDBEntry* entry)
{
    if (const std::int32_t refusal = refuse(database, directory, directory_kind))
        return refusal;
    const auto& entries = database.nodes[directory].entries;
    const auto found = std::ranges::find_if(entries, wanted);
    if (found == entries.end())
        return bad_argument;
    if (entry)
        *entry = *found;
    return place_of(found - entries.begin()) + 1;
}

std::int32_t SDBDirSearchEntry(
    const SDB& database, std::int32_t directory, std::string_view name, SDBEntry* entry)
{
    return find_entry(
        database, directory, [=](const SDBEntry& line) { return line.name == name; }, entry);
}

std::int32_t SDBDirSearchEntryId(
    const SDB& database, std::int32_t directory, Code type, std::int32_t id, SDBEntry* entry)
{
    return find_entry(
        database, directory, [=](const SDBEntry& line) { return line.type == type && line.id == id; }, entry);
}

std::int32_t SDBGSearchFromPath(const SDB& database, std::string_view path, SDBEntry* entry)
{
    if (!path.starts_with('/') || database.nodes.empty())
        return bad_argument;
    std::int32_t directory = 0;
    for (;;) {
        path.remove_prefix(1);
        const std::string_view name = path.substr(0, path.find('/'));
        path.remove_prefix(name.size());
        if (name.empty() || name.size() > longest_name)
            return bad_argument;
        SDBEntry found;
        if (SDBDirSearchEntry(database, directory, name, &found) < 0)
            return not_found;
        const bool is_directory = (found.flags & ~1) == directory_kind;
        if (path.empty() || (path == "/" && is_directory)) {
            if (entry)
                *entry = found;
            return directory;
        }
        if (!is_directory)
            return small_database_error::path_through_element;
        directory = SDBGetReference(database, directory_type, found.id);
        if (directory < 0)
            return directory;
    }
}

std::int32_t SDBSearchInQList(
    const SDB& database, std::int32_t list, std::string_view key, std::string_view* value)
{
    if (const std::int32_t refusal = refuse(database, list, list_kind))
        return refusal;
    const SDBNode& node = database.nodes[list];
    const auto found = node.places.find(key);
    if (found == node.places.end())
        return not_found;
    if (value)
        *value = node.items[found->second - 1].value;
    return found->second;
}

std::int32_t SDBQListGetByIndex(
    const SDB& database, std::int32_t list, std::int32_t index, SDBPart part, std::string_view& item)
{
    if (const std::int32_t refusal = refuse(database, list, list_kind))
        return refusal;
    const auto& items = database.nodes[list].items;
    if (index < 1 || index > place_of(items.size()))
        return outside_range;
    item = part == SDBPart::key ? items[index - 1].key : items[index - 1].value;
    return place_of(item.size());
}

static std::string_view text_of(Handle block)
{
    const auto bytes = handle_bytes(block);
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

static Handle block_of(std::string_view text)
{
    const Handle block = kt2newhandle(place_of(text.size()));
    if (block)
        std::ranges::copy(std::as_bytes(std::span(text)), handle_bytes(block).begin());
    return block;
}

std::string_view SDBGetHFile(const SDB& database, std::int32_t file)
{
    const SDBNode* node = node_at(database, file);
    return node ? text_of(node->content.handle) : std::string_view {};
}

Result SDBGetHFileHCopy(const SDB& database, std::int32_t file, Handle& copy)
{
    if (const std::int32_t refusal = refuse(database, file, file_kind))
        return refusal;
    copy = kt2newhandlecopy(database.nodes[file].content.handle);
    return copy ? kt2gethandlesize(copy) : out_of_memory;
}

std::int32_t SDBGetHFileHandle(const SDB& database, std::int32_t file, Handle& block)
{
    if (const std::int32_t refusal = refuse(database, file, file_kind))
        return refusal;
    block = database.nodes[file].content.handle;
    return file;
}

// ---- Walking

template <class Line> struct Lines {  // of one kind of node
    std::uint16_t kind;
    std::vector<Line> SDBNode::*of;
};
static constexpr Lines<SDBEntry> entries {directory_kind, &SDBNode::entries};
static constexpr Lines<SDBItem> items {list_kind, &SDBNode::items};

template <class Line>
static std::int32_t start(const SDB& database, const Lines<Line>& lines, SDBCursor<Line>& cursor,
    std::int32_t reference, SDBStart at)
{
    if (const std::int32_t refusal = refuse(database, reference, lines.kind))
        return refusal;
    const std::int32_t count = place_of((database.nodes[reference].*lines.of).size());
    cursor = {reference, at == SDBStart::after_last ? count + 1 : 0};
    return 0;
}

template <class Line>
static std::int32_t step(const SDB& database, const Lines<Line>& lines, SDBCursor<Line>& cursor, int by)
{
    if (const std::int32_t refusal = refuse(database, cursor.reference, lines.kind))
        return refusal;
    const std::vector<Line>& all = database.nodes[cursor.reference].*lines.of;
    const std::int32_t end = place_of(all.size()) + 1;
    cursor.position = std::clamp(cursor.position + by, 0, end);
    if (cursor.position == 0)
        return small_database_error::before_first;
    if (cursor.position == end)
        return small_database_error::after_last;
    cursor.line = all[cursor.position - 1];
    return cursor.position;
}

Result SDBDirStartEnum(const SDB& database, SDBDirCursor& cursor, std::int32_t directory, SDBStart at)
{
    return start(database, entries, cursor, directory, at);
}

std::int32_t SDBDirNextEnum(const SDB& database, SDBDirCursor& cursor)
{
    return step(database, entries, cursor, 1);
}

std::int32_t SDBDirPrevEnum(const SDB& database, SDBDirCursor& cursor)
{
    return step(database, entries, cursor, -1);
}

Result SDBQListStartEnum(const SDB& database, SDBQListCursor& cursor, std::int32_t list, SDBStart at)
{
    return start(database, items, cursor, list, at);
}

std::int32_t SDBQListNextEnum(const SDB& database, SDBQListCursor& cursor)
{
    return step(database, items, cursor, 1);
}

std::int32_t SDBQListPrevEnum(const SDB& database, SDBQListCursor& cursor)
{
    return step(database, items, cursor, -1);
}

// ---- Opening

const SDBNode* SDBOpenNode(SDB& database, std::int32_t reference)
{
    if (!node_at(database, reference))
        return nullptr;
    ++database.nodes[reference].users;
    return &database.nodes[reference];
}

Result SDBCloseNode(SDB& database, std::int32_t reference, SDBClosing closing)
{
    const std::int32_t users = SDBGetUsers(database, reference);
    if (users < 1)
        return users ? users : small_database_error::not_open;
    if (closing == SDBClosing::dispose && (reference == 0 || users > 1))
        return reference == 0 ? bad_argument : small_database_error::in_use;
    --database.nodes[reference].users;
    if (closing == SDBClosing::dispose)
        database.nodes[reference] = {};
    return 0;
}

std::int32_t SDBGetUsers(const SDB& database, std::int32_t reference)
{
    const SDBNode* node = node_at(database, reference);
    return node ? node->users : small_database_error::no_such_node;
}

// ---- Building

void SDBCreate(SDB& database)
{
    SDBCreateEx(database, nullptr);
}

void SDBCreateEx(SDB& database, const SDB* parent)
{
    SDBVoid(database);
    database.parent = parent;
}

void SDBVoid(SDB& database)
{
    database.nodes.clear();
    database.nodes.push_back({.kind = directory_kind, .type = directory_type, .id = 1});
}

void SDBDispose(SDB& database)
{
    database = {};
}

bool SDBIsValid(const SDB& database)
{
    return !database.nodes.empty();
}

static std::int32_t add_node(SDB& database, SDBNode node, std::int32_t directory)
{
    const bool listed = node.kind != plain_kind;
    if (!node_at(database, directory))
        return small_database_error::no_such_node;
    if (const std::int32_t refusal = listed ? refuse_change(database, directory, directory_kind) : 0)
        return refusal;
    if (SDBGetReference(database, node.type, node.id) >= 0)
        return small_database_error::element_exists;
    node.name.resize(std::min(node.name.size(), longest_name));
    node.parent_id = database.nodes[directory].id;
    if (listed)
        database.nodes[directory].entries.push_back({node.kind, node.type, node.id, node.name});
    const auto free = std::ranges::find(database.nodes, 0, &SDBNode::kind);
    const std::int32_t place = place_of(free - database.nodes.begin());
    if (free == database.nodes.end())
        database.nodes.emplace_back();
    database.nodes[place] = std::move(node);
    return place;
}

std::int32_t SDBNewDir(SDB& database, std::int32_t id, std::int32_t directory, std::string_view name)
{
    return add_node(database,
        {.kind = directory_kind, .type = directory_type, .id = id, .name = std::string(name)}, directory);
}

std::int32_t SDBNewQList(SDB& database, std::int32_t id, std::int32_t directory, std::string_view name,
    std::uint8_t key_kind, std::uint8_t data_kind)
{
    return add_node(database,
        {.kind = list_kind,
            .type = list_type,
            .id = id,
            .name = std::string(name),
            .key_kind = key_kind,
            .data_kind = data_kind},
        directory);
}

static std::int32_t add_block(SDB& database, std::uint16_t kind, Code type, std::int32_t id,
    std::int32_t directory, std::string_view name, SDBBlock content)
{
    if (!content.handle)
        return out_of_memory;
    return add_node(database,
        {.kind = kind, .type = type, .id = id, .name = std::string(name), .content = std::move(content)},
        directory);
}

std::int32_t SDBNewHFile(SDB& database, Code type, std::int32_t id, std::int32_t directory,
    std::string_view name, std::string_view content)
{
    return SDBNewHFileHandle(database, type, id, directory, name, block_of(content));
}

std::int32_t SDBNewHFileHandle(
    SDB& database, Code type, std::int32_t id, std::int32_t directory, std::string_view name, Handle block)
{
    return add_block(database, file_kind, type, id, directory, name, SDBBlock(block));
}

std::int32_t SDBNewNode(SDB& database, Code type, std::int32_t id, std::int32_t parent, std::string_view name,
    std::string_view content)
{
    return add_block(database, plain_kind, type, id, parent, name, SDBBlock(block_of(content)));
}

Result SDBDirAddEntry(SDB& database, std::int32_t directory, std::int32_t place, const SDBEntry& entry)
{
    if (const std::int32_t refusal = refuse_change(database, directory, directory_kind))
        return refusal;
    if (place < -1 || entry.name.size() > longest_name)
        return bad_argument;
    auto& entries = database.nodes[directory].entries;
    const bool last = place < 0 || place > place_of(entries.size());
    const auto line = entries.insert(last ? entries.end() : entries.begin() + place, entry);
    line->flags &= ~6;  // those of elements
    return 0;
}

static Result set_copy(SDB& database, std::int32_t file, SDBBlock copy)
{
    const Result set = SDBSetHFileHandle(database, file, copy.handle);
    if (set.ok())
        copy.handle = {};
    return set;
}

Result SDBSetHFile(SDB& database, std::int32_t file, std::string_view content)
{
    return set_copy(database, file, SDBBlock(block_of(content)));
}

Result SDBSetHFileHCopy(SDB& database, std::int32_t file, Handle source)
{
    const Result set = set_copy(database, file, SDBBlock(kt2newhandlecopy(source)));
    return set.ok() ? Result {place_of(SDBGetHFile(database, file).size())} : set;
}

Result SDBSetHFileHandle(SDB& database, std::int32_t file, Handle block)
{
    if (const std::int32_t refusal = refuse_change(database, file, file_kind))
        return refusal;
    if (!block)
        return out_of_memory;
    SDBBlock& content = database.nodes[file].content;
    if (content.handle != block)
        content = SDBBlock(block);
    return file;
}

static void add_item(SDBNode& list, std::string_view key, std::string_view value)
{
    list.items.push_back({std::string(key), std::string(value)});
    list.places.try_emplace(std::string(key), place_of(list.items.size()));
}

static bool fits(std::string_view item, std::uint8_t kind)
{
    if (kind == list_item::text)
        return item.find('\0') == item.npos;
    if (kind <= 250)
        return item.size() == kind;
    const std::size_t longest = kind == list_item::any_length ? INT32_MAX : kind % 2 == 0 ? 65535 : 255;
    return item.size() <= longest;
}

Result SDBAddToQList(SDB& database, std::int32_t list, std::string_view key, std::string_view value)
{
    if (const std::int32_t refusal = refuse_change(database, list, list_kind))
        return refusal;
    SDBNode& node = database.nodes[list];
    if (!fits(key, node.key_kind) || !fits(value, node.data_kind))
        return small_database_error::item_too_long;
    add_item(node, key, value);
    return 0;
}

// ---- Storing

template <std::integral Number>
static void append(std::string& out, std::type_identity_t<Number> value, std::endian order)
{
    char bytes[sizeof value];
    store_little<Number>(bytes, order == std::endian::little ? value : swap_bytes<Number>(value));
    out.append(bytes, sizeof bytes);
}

// How many bytes before an item say its length: none for texts and fixed lengths.
static std::size_t prefix_size(std::uint8_t kind)
{
    return kind <= 250 ? 0 : kind == list_item::any_length ? 4 : kind % 2 == 0 ? 2 : 1;
}

static void append_item(std::string& out, std::string_view item, std::uint8_t kind)
{
    for (std::size_t i = prefix_size(kind); i > 0; --i)
        out += static_cast<char>(item.size() >> 8 * (i - 1));
    out += item;
    if (kind == list_item::text)
        out += '\0';
}

// Takes an item off the front of the bytes.
static bool take_item(std::string_view& bytes, std::uint8_t kind, std::string_view& item)
{
    const std::size_t prefix = prefix_size(kind);
    if (bytes.size() < prefix)
        return false;
    std::size_t length = kind == list_item::text ? bytes.find('\0') : prefix ? 0 : kind;
    for (const char byte : bytes.substr(0, prefix))
        length = length << 8 | static_cast<unsigned char>(byte);
    const std::size_t end = prefix + length + (kind == list_item::text);
    if (length > bytes.size() || end > bytes.size())
        return false;
    item = bytes.substr(prefix, length);
    bytes.remove_prefix(end);
    return true;
}

static bool is_element(const SDBEntry& entry)
{
    return entry.flags == directory_kind || entry.flags == list_kind || entry.flags == file_kind;
}

static std::int32_t element_of(const SDB& database, const SDBEntry& entry)
{
    const std::int32_t element = SDBGetReference(database, entry.type, entry.id);
    return element >= 0 && database.nodes[element].kind == entry.flags ? element : not_found;
}

// A line for an element that isn't there would keep the whole database from being read again.
static std::string stored_entries(const SDB& database, const SDBNode& directory, std::endian order)
{
    std::vector<SDBEntry> entries = directory.entries;
    std::erase_if(
        entries, [&](const SDBEntry& entry) { return is_element(entry) && element_of(database, entry) < 0; });
    std::string body;
    append<std::uint16_t>(body, static_cast<std::uint16_t>(entries.size()), order);
    for (const SDBEntry& entry : entries) {
        const std::size_t length = entry.name.size() + 1;
        body += static_cast<char>((entry.flags & ~1) | (length & 1));
        body += static_cast<char>(length);
        append<Code>(body, entry.type, order);
        append<std::int32_t>(body, entry.id, order);
        body += entry.name;
        body.append(1 + (length & 1), '\0');
    }
    return body;
}

// The items lie in reverse: the first one ends the block, and its offset counts from there.
static std::string stored_items(const SDBNode& list, std::endian order)
{
    std::vector<std::string> items;
    std::uint32_t used = 0;
    std::string offsets;
    for (const auto& [key, value] : list.items) {
        std::string& item = items.emplace_back();
        append_item(item, key, list.key_kind);
        append_item(item, value, list.data_kind);
        used += static_cast<std::uint32_t>(item.size());
        append<std::uint32_t>(offsets, used, order);
    }
    std::string body;
    append<std::uint32_t>(body, static_cast<std::uint32_t>(items.size()), order);
    body += {'\0', static_cast<char>(list.key_kind), static_cast<char>(list.data_kind), '\0', '\0', '\0'};
    append<std::uint32_t>(body, 0, order);
    append<std::uint32_t>(body, used, order);
    append<std::uint32_t>(body, 0, order);
    body += offsets;
    for (auto item = items.rbegin(); item != items.rend(); ++item)
        body += *item;
    return body;
}

static std::string stored(const SDB& database, const SDBNode& node, std::endian order)
{
    const std::string body = node.kind == directory_kind ? stored_entries(database, node, order)
        : node.kind == list_kind                         ? stored_items(node, order)
                                                         : std::string(text_of(node.content.handle));
    if (node.kind == file_kind)
        return body;
    const auto length = static_cast<std::int32_t>(header_size + body.size());
    std::string block;
    append<std::uint32_t>(block, node.kind, order);
    block += node.name;
    block.resize(36);
    append<Code>(block, node.type, order);
    for (const std::int32_t number : {node.id, node.parent_id, length, length, 0})
        append<std::int32_t>(block, number, order);
    return block + body;
}

static Result save_node(const SDB& database, std::int32_t reference, SRResFile& file)
{
    const SDBNode& node = database.nodes[reference];
    const std::string block = stored(database, node, byte_order(file));
    return SRAddResource(file, reference ? node.type : root_resource, reference ? node.id : 0,
        std::as_bytes(std::span(block)));
}

Result SDBSaveToSR(const SDB& database, SRResFile& file)
{
    for (std::int32_t node = 0; node < place_of(database.nodes.size()); ++node) {
        if (!node_at(database, node))
            continue;
        if (const Result saved = save_node(database, node, file); !saved.ok())
            return saved;
    }
    return 0;
}

Result SDBSaveDirToSR(const SDB& database, SRResFile& file, std::int32_t directory, SDBDepth depth)
{
    if (const std::int32_t refusal = refuse(database, directory, directory_kind))
        return refusal;
    std::vector<std::int32_t> found {directory};
    for (std::size_t i = 0; depth == SDBDepth::with_contents && i < found.size(); ++i) {
        for (const SDBEntry& entry : database.nodes[found[i]].entries) {
            const std::int32_t element = is_element(entry) ? element_of(database, entry) : not_found;
            if (element >= 0 && std::ranges::find(found, element) == found.end())
                found.push_back(element);
        }
    }
    for (const std::int32_t element : found | std::views::reverse)
        if (const Result saved = save_node(database, element, file); !saved.ok())
            return saved;
    return 0;
}

template <std::integral Number>
static Number number_at(std::string_view block, std::size_t at, std::endian order)
{
    return order == std::endian::little ? load_little<Number>(block.data() + at)
                                        : load_big<Number>(block.data() + at);
}

static Result read_entries(SDBNode& directory, std::string_view block, std::endian order)
{
    if (block.size() < entries_start)
        return bad_argument;
    const int count = number_at<std::uint16_t>(block, header_size, order);
    std::string_view rest = block.substr(entries_start);
    for (int i = 0; i < count; ++i) {
        if (rest.size() < 10)
            return bad_argument;
        const auto flags = static_cast<unsigned char>(rest[0]);
        const std::size_t length = static_cast<unsigned char>(rest[1]);
        const std::size_t end = 10 + length + (flags & 1);
        if (length < 1 || end > rest.size())
            return bad_argument;
        directory.entries.push_back({static_cast<std::uint16_t>(flags & ~1), number_at<Code>(rest, 2, order),
            number_at<std::int32_t>(rest, 6, order), std::string(rest.substr(10, length - 1))});
        rest.remove_prefix(end);
    }
    return 0;
}

static Result read_items(SDBNode& list, std::string_view block, std::endian order)
{
    if (block.size() < offsets_start)
        return bad_argument;
    const std::size_t count = number_at<std::uint32_t>(block, 60, order);
    if (count > (block.size() - offsets_start) / 4)
        return bad_argument;
    list.key_kind = static_cast<std::uint8_t>(block[65]);
    list.data_kind = static_cast<std::uint8_t>(block[66]);
    for (std::size_t i = 0; i < count; ++i) {
        const std::size_t offset = number_at<std::uint32_t>(block, offsets_start + 4 * i, order);
        if (offset > block.size())
            return bad_argument;
        std::string_view bytes = block.substr(block.size() - offset);
        std::string_view key;
        std::string_view value;
        if (!take_item(bytes, list.key_kind, key) || !take_item(bytes, list.data_kind, value))
            return bad_argument;
        add_item(list, key, value);
    }
    return 0;
}

static Result read_node(const SRResFile& file, Code type, std::int32_t id, SDBNode& node, std::endian order)
{
    std::span<const std::byte> data;
    if (const Result found = SRLoadResource(file, type, id, data); !found.ok())
        return found;
    const std::string_view block(reinterpret_cast<const char*>(data.data()), data.size());
    if (node.kind == file_kind) {
        node.content = SDBBlock(block_of(block));
        return node.content.handle ? 0 : out_of_memory;
    }
    if (block.size() < header_size)
        return bad_argument;
    node.parent_id = number_at<std::int32_t>(block, 44, order);
    return node.kind == directory_kind ? read_entries(node, block, order) : read_items(node, block, order);
}

Result SDBLoadFromSR(SDB& database, const SRResFile& file)
{
    return SDBLoadFromSREx(database, file, std::endian::little);
}

Result SDBLoadFromSREx(SDB& database, const SRResFile& file, std::endian order)
{
    SDB loaded;
    SDBCreateEx(loaded, database.parent);
    if (const Result read = read_node(file, root_resource, 0, loaded.nodes[0], order); !read.ok())
        return read;
    // Elements join at the end, and directories among them are gone through in their turn.
    for (std::size_t i = 0; i < loaded.nodes.size(); ++i) {
        const std::vector<SDBEntry> entries = loaded.nodes[i].entries;
        for (const SDBEntry& entry : entries) {
            // An element made anew after its namesake was disposed of has two lines.
            if (!is_element(entry) || SDBGetReference(loaded, entry.type, entry.id) >= 0)
                continue;
            SDBNode node {.kind = entry.flags, .type = entry.type, .id = entry.id, .name = entry.name};
            if (const Result read = read_node(file, entry.type, entry.id, node, order); !read.ok())
                return read;
            loaded.nodes.push_back(std::move(node));
        }
    }
    database = std::move(loaded);
    return 0;
}

Result SDBCheckFromSR(const SRResFile& file)
{
    std::span<const std::byte> root;
    return SRLoadResource(file, root_resource, 0, root);
}

Result SDBLoad(SDB& database, const FileSpec& spec)
{
    return SDBLoadEx(database, spec, store_flag::read, std::endian::little);
}

Result SDBLoadEx(SDB& database, const FileSpec& spec, int open_flags, std::endian order)
{
    SRResFile file;
    const Result opened = SROpenResFile(file, spec, open_flags);
    return opened.ok() ? SDBLoadFromSREx(database, file, order) : opened;
}

Result SDBCheck(const FileSpec& spec, int open_flags)
{
    SRResFile file;
    const Result opened = SROpenResFile(file, spec, open_flags);
    return opened.ok() ? SDBCheckFromSR(file) : opened;
}

Result SDBSave(const SDB& database, const FileSpec& spec, Code creator, Code type)
{
    SRResFile file;
    if (const Result created = create_store(file, spec, creator, type, store_flag::replace); !created.ok())
        return created;
    const Result saved = SDBSaveToSR(database, file);
    return saved.ok() ? SRCloseResFile(file) : saved;
}
