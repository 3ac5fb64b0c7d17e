// Stored, every element is a resource of its type and id; the root is ('sdrt', 0). Directories and lists
// begin with 60 bytes that name them, a file is its content alone.
#include "kt4/files/small_database.h"

#include <algorithm>
#include <functional>
#include <utility>

static constexpr Code root_resource = id("sdrt");
static constexpr Code directory_type = id("sddr");
static constexpr Code list_type = id("sdql");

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

// 0 when it is one.
static std::int32_t refuse_directory(const SDB& database, std::int32_t reference)
{
    const SDBNode* node = node_at(database, reference);
    if (!node)
        return small_database_error::no_such_node;
    return node->kind == directory_kind ? 0 : small_database_error::not_a_directory;
}

static std::int32_t find_entry(const SDB& database, std::int32_t directory,
    const std::function<bool(const SDBEntry&)>& wanted, SDBEntry* entry)
{
    if (const std::int32_t refusal = refuse_directory(database, directory))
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
    const SDBNode* node = node_at(database, list);
    if (!node || node->kind != list_kind)
        return node ? small_database_error::not_a_list : small_database_error::no_such_node;
    const auto found = node->places.find(key);
    if (found == node->places.end())
        return not_found;
    if (value)
        *value = node->items[found->second - 1].second;
    return found->second;
}

std::string_view SDBGetHFile(const SDB& database, std::int32_t file)
{
    const SDBNode* node = node_at(database, file);
    return node ? std::string_view(node->content) : std::string_view {};
}

Result SDBGetHFileHCopy(const SDB& database, std::int32_t file, Handle& copy)
{
    const SDBNode* node = node_at(database, file);
    if (!node || node->kind != file_kind)
        return small_database_error::no_such_node;
    copy = kt2newhandle(place_of(node->content.size()));
    if (!copy)
        return out_of_memory;
    std::ranges::copy(std::as_bytes(std::span(node->content)), handle_bytes(copy).begin());
    return kt2gethandlesize(copy);
}

// ---- Building

void SDBCreate(SDB& database, const SDB* parent)
{
    database.nodes.assign(1, {.kind = directory_kind, .type = directory_type, .id = 1});
    database.parent = parent;
}

void SDBDispose(SDB& database)
{
    database = {};
}

static std::int32_t add_node(SDB& database, SDBNode node, std::int32_t directory)
{
    if (const std::int32_t refusal = refuse_directory(database, directory))
        return refusal;
    if (SDBGetReference(database, node.type, node.id) >= 0)
        return small_database_error::element_exists;
    node.name.resize(std::min(node.name.size(), longest_name));
    node.parent_id = database.nodes[directory].id;
    database.nodes[directory].entries.push_back({node.kind, node.type, node.id, node.name});
    auto place = std::ranges::find(database.nodes, 0, &SDBNode::kind);
    if (place == database.nodes.end())
        place = database.nodes.insert(place, SDBNode {});
    *place = std::move(node);
    return place_of(place - database.nodes.begin());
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

std::int32_t SDBNewHFile(SDB& database, Code type, std::int32_t id, std::int32_t directory,
    std::string_view name, std::string_view content)
{
    return add_node(database,
        {.kind = file_kind,
            .type = type,
            .id = id,
            .name = std::string(name),
            .content = std::string(content)},
        directory);
}

Result SDBDirAddEntry(SDB& database, std::int32_t directory, std::int32_t place, const SDBEntry& entry)
{
    if (const std::int32_t refusal = refuse_directory(database, directory))
        return refusal;
    if (place < -1 || entry.name.size() > longest_name)
        return bad_argument;
    auto& entries = database.nodes[directory].entries;
    const bool last = place < 0 || place > place_of(entries.size());
    const auto line = entries.insert(last ? entries.end() : entries.begin() + place, entry);
    line->flags &= ~6;  // those of elements
    return 0;
}

Result SDBSetHFile(SDB& database, std::int32_t file, std::string_view content)
{
    const SDBNode* node = node_at(database, file);
    if (!node || node->kind != file_kind)
        return small_database_error::no_such_node;
    database.nodes[file].content = content;
    return file;
}

Result SDBRemove(SDB& database, std::int32_t reference)
{
    const SDBNode* node = node_at(database, reference);
    if (!node || reference == 0)
        return node ? bad_argument : small_database_error::no_such_node;
    const SDBNode gone = std::exchange(database.nodes[reference], {});
    for (const SDBEntry& entry : gone.entries)
        ignore(SDBRemove(database, SDBGetReference(database, entry.type, entry.id)),
            "a line may name something outside of the database");
    for (SDBNode& directory : database.nodes)
        std::erase_if(directory.entries,
            [&](const SDBEntry& entry) { return entry.type == gone.type && entry.id == gone.id; });
    return 0;
}

static void add_item(SDBNode& list, std::string_view key, std::string_view value)
{
    list.items.emplace_back(key, value);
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
    const SDBNode* node = node_at(database, list);
    if (!node || node->kind != list_kind)
        return node ? small_database_error::not_a_list : small_database_error::no_such_node;
    if (!fits(key, node->key_kind) || !fits(value, node->data_kind))
        return small_database_error::item_too_long;
    add_item(database.nodes[list], key, value);
    return 0;
}

// ---- Storing

template <std::integral Number> static void append(std::string& out, std::type_identity_t<Number> value)
{
    char bytes[sizeof value];
    store_little<Number>(bytes, value);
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

// A line for an element that isn't there would keep the whole database from being read again.
static std::string stored_entries(const SDB& database, const SDBNode& directory)
{
    std::vector<SDBEntry> entries = directory.entries;
    std::erase_if(entries, [&](const SDBEntry& entry) {
        return is_element(entry) && SDBGetReference(database, entry.type, entry.id) < 0;
    });
    std::string body;
    append<std::uint16_t>(body, static_cast<std::uint16_t>(entries.size()));
    for (const SDBEntry& entry : entries) {
        const std::size_t length = entry.name.size() + 1;
        body += static_cast<char>((entry.flags & ~1) | (length & 1));
        body += static_cast<char>(length);
        append<Code>(body, entry.type);
        append<std::int32_t>(body, entry.id);
        body += entry.name;
        body.append(1 + (length & 1), '\0');
    }
    return body;
}

// The items lie in reverse: the first one ends the block, and its offset counts from there.
static std::string stored_items(const SDBNode& list)
{
    std::vector<std::string> items;
    std::uint32_t used = 0;
    std::string offsets;
    for (const auto& [key, value] : list.items) {
        std::string& item = items.emplace_back();
        append_item(item, key, list.key_kind);
        append_item(item, value, list.data_kind);
        used += static_cast<std::uint32_t>(item.size());
        append<std::uint32_t>(offsets, used);
    }
    std::string body;
    append<std::uint32_t>(body, static_cast<std::uint32_t>(items.size()));
    body += {'\0', static_cast<char>(list.key_kind), static_cast<char>(list.data_kind), '\0', '\0', '\0'};
    append<std::uint32_t>(body, 0);
    append<std::uint32_t>(body, used);
    append<std::uint32_t>(body, 0);
    body += offsets;
    for (auto item = items.rbegin(); item != items.rend(); ++item)
        body += *item;
    return body;
}

static std::string stored(const SDB& database, const SDBNode& node)
{
    if (node.kind == file_kind)
        return node.content;
    const std::string body
        = node.kind == directory_kind ? stored_entries(database, node) : stored_items(node);
    const auto length = static_cast<std::int32_t>(header_size + body.size());
    std::string block;
    append<std::uint32_t>(block, node.kind);
    block += node.name;
    block.resize(36);
    append<Code>(block, node.type);
    for (const std::int32_t number : {node.id, node.parent_id, length, length, 0})
        append<std::int32_t>(block, number);
    return block + body;
}

Result SDBSaveToSR(const SDB& database, SRResFile& file)
{
    for (const SDBNode& node : database.nodes) {
        if (!node.kind)
            continue;
        const bool root = &node == &database.nodes.front();
        const std::string block = stored(database, node);
        const Result saved = SRAddResource(
            file, root ? root_resource : node.type, root ? 0 : node.id, std::as_bytes(std::span(block)));
        if (!saved.ok())
            return saved;
    }
    return 0;
}

template <std::integral Number> static Number number_at(std::string_view block, std::size_t at)
{
    return load_little<Number>(block.data() + at);
}

static Result read_entries(SDBNode& directory, std::string_view block)
{
    if (block.size() < entries_start)
        return bad_argument;
    const int count = number_at<std::uint16_t>(block, header_size);
    std::string_view rest = block.substr(entries_start);
    for (int i = 0; i < count; ++i) {
        if (rest.size() < 10)
            return bad_argument;
        const auto flags = static_cast<unsigned char>(rest[0]);
        const std::size_t length = static_cast<unsigned char>(rest[1]);
        const std::size_t end = 10 + length + (flags & 1);
        if (length < 1 || end > rest.size())
            return bad_argument;
        directory.entries.push_back({static_cast<std::uint16_t>(flags & ~1), number_at<Code>(rest, 2),
            number_at<std::int32_t>(rest, 6), std::string(rest.substr(10, length - 1))});
        rest.remove_prefix(end);
    }
    return 0;
}

static Result read_items(SDBNode& list, std::string_view block)
{
    if (block.size() < offsets_start)
        return bad_argument;
    const std::size_t count = number_at<std::uint32_t>(block, 60);
    if (count > (block.size() - offsets_start) / 4)
        return bad_argument;
    list.key_kind = static_cast<std::uint8_t>(block[65]);
    list.data_kind = static_cast<std::uint8_t>(block[66]);
    for (std::size_t i = 0; i < count; ++i) {
        const std::size_t offset = number_at<std::uint32_t>(block, offsets_start + 4 * i);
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

static Result read_node(const SRResFile& file, Code type, std::int32_t id, SDBNode& node)
{
    std::span<const std::byte> data;
    if (const Result found = SRLoadResource(file, type, id, data); !found.ok())
        return found;
    const std::string_view block(reinterpret_cast<const char*>(data.data()), data.size());
    if (node.kind == file_kind) {
        node.content = block;
        return 0;
    }
    if (block.size() < header_size)
        return bad_argument;
    node.parent_id = number_at<std::int32_t>(block, 44);
    return node.kind == directory_kind ? read_entries(node, block) : read_items(node, block);
}

Result SDBLoadFromSR(SDB& database, const SRResFile& file)
{
    SDB loaded;
    SDBCreate(loaded, database.parent);
    if (const Result read = read_node(file, root_resource, 0, loaded.nodes[0]); !read.ok())
        return read;
    // Elements join at the end, and directories among them are gone through in their turn.
    for (std::size_t i = 0; i < loaded.nodes.size(); ++i) {
        const std::vector<SDBEntry> entries = loaded.nodes[i].entries;
        for (const SDBEntry& entry : entries) {
            if (!is_element(entry))
                continue;
            if (SDBGetReference(loaded, entry.type, entry.id) >= 0)
                return small_database_error::element_exists;
            SDBNode node {.kind = entry.flags, .type = entry.type, .id = entry.id, .name = entry.name};
            if (const Result read = read_node(file, entry.type, entry.id, node); !read.ok())
                return read;
            loaded.nodes.push_back(std::move(node));
        }
    }
    database = std::move(loaded);
    return 0;
}

bool SDBCheckFromSR(const SRResFile& file)
{
    std::span<const std::byte> root;
    return SRLoadResource(file, root_resource, 0, root).ok();
}

Result SDBLoad(SDB& database, const FileSpec& spec)
{
    SRResFile file;
    const Result opened = SROpenResFile(file, spec, store_flag::read);
    return opened.ok() ? SDBLoadFromSR(database, file) : opened;
}

Result SDBSave(const SDB& database, const FileSpec& spec, Code creator, Code type)
{
    SRResFile file;
    if (const Result created = create_store(file, spec, creator, type, store_flag::replace); !created.ok())
        return created;
    const Result saved = SDBSaveToSR(database, file);
    return saved.ok() ? SRCloseResFile(file) : saved;
}
