/*
 * Collects texts, lists, errors, actions, settings and panel options, and writes them, with tables
 * derived from the archives, into a resource file. Dictionary::read and add fill maps that last
 * from call to call, so a text, number or list that two sources give is refused. Dictionary::write
 * packs what is there, largely through TextTable, and hands it to a StoreWriter, so reading and
 * adding must be done before it. StoreWriter works on a draft beside the real file until publish
 * puts it in place, so a refusal halfway leaves the old file as it was.
 */
#include "tools/compiler/dictionary.h"

#include "kt4/base/memory.h"
#include "kt4/base/text.h"
#include "kt4/files/named_table.h"
#include "tools/compiler/conversions.h"
#include "tools/compiler/form.h"

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <functional>
#include <ranges>

namespace compiler {

static constexpr std::string_view unused_text = "(libero)";

// ---- Stores

StoreWriter::StoreWriter(std::string at, Code creator, Code type)
    : path(std::move(at))
    , draft(path + ".new")
{
    check(SRCreateResFile(draft, creator, type, store_flag::replace), "made");
    check(SROpenResFile(file, draft, store_flag::write), "opened");
}

// After publish the draft has its final name, so there is nothing to remove and the error is
// dropped. Without publish this throws the unfinished draft away and leaves the file at path
// alone.
StoreWriter::~StoreWriter()
{
    file = SRResFile();
    std::error_code missing;
    std::filesystem::remove(draft, missing);
}

void StoreWriter::check(Result result, const std::string& what) const
{
    if (result < 0)
        throw Refusal {path + ": the file can't be " + what + " (" + std::to_string(result.code) + ")"};
}

void StoreWriter::add(Code type, std::int32_t id, std::span<const std::byte> data)
{
    check(SRAddResource(file, type, id, data), "written");
}

// The file is closed before it is renamed, so what takes the old file's place is complete. A
// failed rename becomes -1 to go through the same check.
void StoreWriter::publish()
{
    check(SRCloseResFile(file), "saved");
    std::error_code error;
    std::filesystem::rename(draft, path, error);
    check(error ? -1 : 0, "put in its place");
}

// ---- Texts

std::string stored_text(const Node& at, std::string_view text, std::size_t room)
{
    std::string refused;
    // Room is measured after the conversion from UTF-8, so an accented letter counts as one
    // character although it had two bytes in the source.
    std::string stored = from_utf8(text, &refused);
    if (!refused.empty())
        at.refuse("the program's characters have no '" + refused + "'; write it another way");
    if (stored.size() > room)
        at.refuse("this text has " + std::to_string(stored.size()) + " characters, room is for "
            + std::to_string(room));
    return stored;
}

namespace {

// Gathers texts first and packs them at the end, because the size of the table depends on the
// number and total length of the entries. Entries keep the order in which they were added.
class TextTable {
public:
    // Takes the bytes as they are, so the text must already be in the program's characters; the
    // overload below converts it from a node. The closing zero counts in bytes: "abc" takes 4.
    void add(std::int32_t id, std::string_view value)
    {
        entries.emplace_back(id, std::string(value) + '\0');
        bytes += value.size() + 1;
    }
    void add(std::int32_t id, const Node& at) { add(id, stored_text(at, at.text(), 2000)); }

    void write(StoreWriter& store, Code name) const
    {
        const std::size_t places = std::max<std::size_t>(entries.size(), 1);
        std::vector<std::byte> table(table_size(places, bytes));
        check(ATInit(table, static_cast<std::int32_t>(places)));
        for (const auto& [id, value] : entries) {
            // An id that is in the table already doesn't lose the text: it goes in again with -1
            // and keeps its position. Two keys on one field are such a case.
            const Result added = ATAdd(table, id, value);
            check(added == already_exists ? ATAdd(table, -1, value) : added);
        }
        store.add(id("cstr"), static_cast<std::int32_t>(name), table);
    }

private:
    static void check(Result result)
    {
        if (!result.ok())
            throw Refusal {"a table of texts is full"};
    }

    std::vector<std::pair<std::int32_t, std::string>> entries;
    std::size_t bytes = 0;
};

}

static void read_texts(const Node& section, std::map<Code, Node>& into)
{
    for (const auto& [name, text] : section.pairs())
        if (const auto [other, fresh] = into.emplace(name.code(), text); !fresh)
            name.refuse(name.text() + " stands at " + other->second.place() + " too; remove one");
}

static void read_numbered(const Node& section, std::map<int, Node>& into)
{
    for (const auto& [number, text] : section.pairs()) {
        // The number leads the key, as in "15 not_in_table", and the name after it plays no part
        // here. Zero and negatives are refused, as write_numbered starts at 1.
        const int place = read_named_number(number).first;
        if (place < 1)
            number.refuse("places count from 1");
        if (const auto [other, fresh] = into.emplace(place, text); !fresh)
            number.refuse("number " + std::to_string(place) + " stands at " + other->second.place()
                + " too; take a free one");
    }
}

void Dictionary::read(const Node& source)
{
    if (const Node section = source.find("texts"))
        read_texts(section, texts);
    if (const Node section = source.find("contexts"))
        read_texts(section, contexts);
    if (const Node section = source.find("errors"))
        read_numbered(section, errors);
    if (const Node section = source.find("warnings"))
        read_numbered(section, warnings);
    if (const Node section = source.find("actions"))
        for (const auto& [name, text] : section.pairs())
            actions.emplace_back(name.code(), text);
    if (const Node section = source.find("lists"))
        for (const auto& [name, entries] : section.pairs()) {
            if (name.code() >> 24 != 'l')
                name.refuse("the id of a list begins with a small l");
            if (lists.contains(name.code()))
                name.refuse("the list " + name.text() + " stands twice; remove one");
            auto& list = lists[name.code()];
            // A map gives its own numbers and may leave gaps; a plain sequence is numbered 1, 2, 3
            // in order.
            if (entries.is_map())
                read_numbered(entries, list);
            else
                for (const Node& entry : entries.list())
                    list.emplace(static_cast<int>(list.size()) + 1, entry);
        }
    if (const Node section = source.find("settings"))
        settings.push_back(section);
}

void Dictionary::add_help(const std::vector<Field>& of_window)
{
    std::ranges::copy_if(
        of_window, std::back_inserter(panel_fields), [](const Field& field) { return !field.help.empty(); });
}

void Dictionary::add(const PanelOptions& panel)
{
    std::ranges::move(panel.fields(), std::back_inserter(panel_fields));
    for (const OptionGroup& group : panel.groups)
        for (const Option& option : group.options) {
            if (option.shape != Option::Shape::choice)
                continue;
            // A choice must have a first field, whose type names the list. The options go to the
            // end of it: if it has entries 1 and 2, the first new one gets 3. A list that doesn't
            // exist yet is created here.
            auto& list = lists[option.fields[0].type.list];
            for (const auto& [name, words] : option.items)
                list.emplace(static_cast<int>(list.size()) + 1, words);
        }
    // An action already named by a source wins over the panel's own name, so the sources have to
    // be read before the panels are added.
    const bool is_named
        = std::ranges::any_of(actions, [&](const auto& one) { return one.first == panel.code; });
    if (panel.at.find("menu") && !is_named)
        actions.emplace_back(panel.code, panel.at["name"]);
}

// Counts stored characters, not UTF-8 bytes. An empty list gives 0, and a list that isn't known
// makes at() throw.
int Dictionary::longest_entry(Code list) const
{
    std::size_t longest = 0;
    for (const auto& [place, text] : lists.at(list))
        longest = std::max(longest, stored_text(text, text.text(), list_entry_room).size());
    return static_cast<int>(longest);
}

// Compares the source text exactly, and of equal entries the lowest number wins, as the map runs
// in order. The function relies on refuse not returning, for there is no value to give after it.
int Dictionary::place_in_list(Code list, const Node& entry) const
{
    const auto known = lists.find(list);
    if (known != lists.end())
        for (const auto& [place, text] : known->second)
            if (text.text() == entry.text())
                return place;
    entry.refuse(
        "the list " + code_text(list) + " has no entry '" + entry.text() + "'; see data/common/lists.yaml");
}

static void write_numbered(
    StoreWriter& store, Code name, const std::map<int, Node>& entries, std::string_view hole)
{
    TextTable table;
    // Position in the table stands for the number, so gaps are filled: with entries 1 and 4, hole
    // goes in at 2 and 3, and next ends at 5. Were they skipped, 4 would land at 2.
    int next = 1;
    for (const auto& [number, text] : entries) {
        for (; next < number; ++next)
            table.add(-1, hole);
        table.add(-1, text);
        ++next;
    }
    table.write(store, name);
}

// ---- What the program must know of stored fields

static void write_layout(StoreWriter& store, const Archive& archive)
{
    // The head holds the number of items at 0 and the record's length at 2; the rest of its 12
    // bytes stays zero. Fields marked keep aren't described, so the count may be smaller than that
    // of archive.fields.
    static constexpr std::size_t head = 12;
    std::vector<Kt2DataItem> items;
    for (const Field& field : archive.fields)
        if (!field.keep)
            items.push_back({field.id, item_type_of(field.type),
                static_cast<std::uint16_t>(field.type.length), static_cast<std::uint16_t>(field.place), 1});
    std::vector<std::byte> layout(head + items.size() * sizeof(Kt2DataItem));
    store_little<std::uint16_t>(layout.data(), static_cast<std::uint16_t>(items.size()));
    store_little<std::uint16_t>(layout.data() + 2, static_cast<std::uint16_t>(archive.length));
    std::memcpy(layout.data() + head, items.data(), items.size() * sizeof(Kt2DataItem));
    store.add(id("zrtc"), static_cast<std::int32_t>(archive.related("ZR")), layout);
}

// How the records of an archive are written as lines of text, and read back. The plain list has what a person
// can type, in the order of the field lines. Cards with rows have lines of their own for head and row, with
// all that is stored; each type of card has its two numbers for them.
class TextColumns {
public:
    // The bytes start as 288 zeros, the fixed places and one class for each of 256 characters;
    // lists are appended after them. A tab ends a field, a carriage return or a vertical tab a
    // record.
    explicit TextColumns(const Archive& archive)
    {
        static constexpr std::byte ends_field {1};
        static constexpr std::byte ends_record {2};
        all[classes + '\t'] = ends_field;
        all[classes + '\r'] = all[classes + '\v'] = ends_record;
        note(main_list, add_list(archive.fields | std::views::filter(std::not_fn(&Field::keep))));
    }

    // Odd variants are heads, even ones rows: two for each type of card, and two if it has no
    // types. With 3 types there are 6, and variant 5 gets lists[0], variant 6 lists[1].
    void add_variants(const Archive& head, const Archive& row)
    {
        const std::size_t lists[] = {add_list(head.fields), add_list(row.fields)};
        const std::size_t variants = 2 * std::max<std::size_t>(head.types.size(), 1);
        note(variant_count, variants);
        note(variant_table, all.size() - area);
        // A blank stretch of one column's length comes between the noted start of the table and
        // its first entry.
        all.resize(all.size() + column_length);
        for (std::size_t variant = 1; variant <= variants; ++variant) {
            std::byte* const entry = grow(8);
            store_little<std::uint32_t>(entry, static_cast<std::uint32_t>(variant));
            store_little<std::uint32_t>(entry + 4, static_cast<std::uint32_t>(lists[(variant - 1) % 2]));
        }
    }

    std::span<const std::byte> stored() const { return all; }

private:
    static constexpr std::size_t variant_count = 20;
    static constexpr std::size_t variant_table = 24;
    static constexpr std::size_t main_list = 28;
    static constexpr std::size_t classes = 32;  // what each character means when such a file is read
    static constexpr std::size_t area = classes + 256;
    static constexpr std::size_t column_length
        = 42;  // how many steps lead to the field, the steps, a conversion

    // The new bytes are zero. The pointer holds until the next growth, which may move the vector,
    // so callers fill the piece before they ask for another.
    std::byte* grow(std::size_t length)
    {
        all.resize(all.size() + length);
        return all.data() + all.size() - length;
    }
    // The address is taken in here, after the argument has been worked out, so note(main_list,
    // add_list(...)) writes to the vector as it is after growing.
    void note(std::size_t place, std::size_t value)
    {
        store_little<std::uint32_t>(&all[place], static_cast<std::uint32_t>(value));
    }
    // Returns the list's offset from area, so the first one gets 0. A column is 4 bytes for the
    // number of steps, 36 for the steps and 2 for the conversion; a zeroed one, with no steps,
    // ends the list.
    std::size_t add_list(auto&& fields)
    {
        const std::size_t place = all.size() - area;
        for (const Field& field : fields) {
            std::byte* const column = grow(column_length);
            store_little<std::int32_t>(column, 1);
            store_little<Code>(column + 4, field.id);
            if (has_two_currencies(field.type))
                store_little<std::uint16_t>(
                    column + 40, static_cast<std::uint16_t>(display_of(field) >> display::conversion_shift));
        }
        grow(column_length);  // ends it
        return place;
    }

    std::vector<std::byte> all = std::vector<std::byte>(area);
};

static void write_text_columns(StoreWriter& store, const Archive& archive, std::span<const Archive> archives)
{
    TextColumns columns(archive);
    // The rows code is tested as well as the search result, so an archive without rows gets the
    // plain list alone, and so does one whose rows aren't among archives.
    if (const auto rows = std::ranges::find(archives, archive.rows, &Archive::code);
        archive.rows && rows != archives.end())
        columns.add_variants(archive, *rows);
    store.add(id("iems"), static_cast<std::int32_t>(archive.related("IM")), columns.stored());
}

// "!7s0Ragione sociale": all searches, what is typed, no restriction.
static void write_keys(StoreWriter& store, const Archive& archive)
{
    if (archive.keys.empty())
        return;
    TextTable table;
    for (const Key& key : archive.keys) {
        const Field* field = key.field ? archive.field(key.field) : nullptr;
        // A key without a field of this archive still takes a position, so that the ones after it
        // keep their number.
        if (!field) {
            table.add(-1, "");
            continue;
        }
        // An integer key called Codice gives "!2b0Codice", and a date key begins with "!2d0";
        // other kinds begin with "!7s0".
        const char kind = field->type.kind == Kind::integer ? 'b'
            : field->type.kind == Kind::date                ? 'd'
                                                            : 's';
        const bool text = kind == 's';
        table.add(static_cast<std::int32_t>(key.field),
            std::string(text ? "!7" : "!2") + kind + '0' + stored_text(field->at, key.name, 40));
    }
    table.write(store, archive.related("KS"));
}

static constexpr std::size_t longest_title = 31;

// The group of a card that holds the field.
static std::string group_of(const Archive& archive, const Field& field)
{
    // The first match wins, in the order of forms, sections and rows; a field that no form shows
    // gives an empty text.
    for (const FormSource& form : archive.forms)
        for (const Section& section : form.sections)
            for (const Row& row : section.rows)
                if (std::ranges::find(row.fields, field.id, &Field::id) != row.fields.end())
                    return section.title;
    return {};
}

// Outside the card a title that it has twice says the second time where: "Indirizzo (Destinazione)".
// Of fields with one title all say which they are, or none where one has no room for it.
static std::string title_in_lists(const Archive& archive, const Field& field)
{
    // The field must belong to the archive, so the search finds at least the field itself. The
    // first field with a title keeps it bare unless it has a which; later ones take their which
    // or, failing that, the group of the card, if there is room.
    const auto first = std::ranges::find(archive.fields, field.title, &Field::title);
    const bool repeats = first->id != field.id && !field.title.empty();
    const std::string group = !field.which.empty() ? field.which : repeats ? group_of(archive, field) : "";
    const auto in_group = [&](const std::string& name) { return field.title + " (" + name + ')'; };
    // The brackets and the space cost 3, so a title of 9 characters leaves 19 for the name:
    // "Indirizzo (Destinazione)" has 24 and fits.
    const auto has_room
        = [&](const std::string& name) { return from_utf8(in_group(name)).size() <= longest_title; };
    const bool all_have_room = std::ranges::all_of(archive.fields,
        [&](const Field& other) { return other.title != field.title || has_room(other.which); });
    return group.empty() || !has_room(group) || !all_have_room ? field.title : in_group(group);
}

// Of each field: the width of its list column, how its value is shown, its title.
static void write_descriptions(StoreWriter& store, std::span<const Archive> archives)
{
    std::map<Code, const Field*> known;
    TextTable table;
    for (const Archive& archive : archives)
        for (const Field& field : archive.fields) {
            // An id that several archives share is written once, from the first archive that has
            // it, and the titles must agree. Width, display and the addition in brackets come from
            // that first field too.
            if (const auto [other, fresh] = known.emplace(field.id, &field); !fresh) {
                if (other->second->title != field.title)
                    field.at.refuse(field.name + " is called '" + other->second->title + "' at "
                        + other->second->at.place() + "; use that title, or another id");
                continue;
            }
            std::string value(8, '\0');
            store_little<std::int32_t>(value.data(), column_width(field));
            store_little<Kt2DisplayItem>(value.data() + 4, display_of(field));
            table.add(static_cast<std::int32_t>(field.id),
                value + stored_text(field.at, title_in_lists(archive, field), longest_title));
        }
    table.write(store, id("DESC"));
}

// Of the fields of forms: the line of help, and the archives after the first that know the field's codes.
static void write_field_words(
    StoreWriter& store, std::span<const Archive> archives, std::vector<Field> fields)
{
    constexpr int longest = 110;  // letters that fit under a card
    std::map<Code, Field> known;
    TextTable help;
    TextTable lookups;
    // fields is a copy, so the forms' fields can join it without changing the Dictionary. Those
    // handed in come first and are the ones that later duplicates are compared with.
    for (const Archive& archive : archives)
        for (const FormSource& form : archive.forms)
            std::ranges::move(form_fields(form), std::back_inserter(fields));
    for (const Field& field : fields) {
        if (const auto [same, fresh] = known.emplace(field.id, field); !fresh) {
            if (same->second.help != field.help || same->second.type.others != field.type.others)
                field.at.refuse(field.name + " has other help or other archives at " + same->second.at.place()
                    + "; write the same here, or take another id");
            continue;
        }
        const auto name = static_cast<std::int32_t>(field.id);
        if (!field.help.empty())
            help.add(name, stored_text(field.at, field.help, longest));
        // The codes follow one another without a separator.
        std::string others;
        for (const Code other : field.type.others)
            others += code_text(other);
        if (!others.empty())
            lookups.add(name, others);
    }
    help.write(store, id("HELP"));
    lookups.write(store, id("LOOK"));
}

// The columns that lists begin with: 96 archives of 8 bytes, then 512 columns of 40.
static void write_columns(StoreWriter& store, std::span<const Archive> archives)
{
    static constexpr std::int32_t version = 0x10019;
    static constexpr std::size_t most_archives = 96;
    static constexpr std::size_t most_columns = 512;
    static constexpr std::size_t column_length = 40;
    // 4 + 768 + 20480 makes 21252 bytes, with the columns from 772 on. The size is fixed, and what
    // isn't used stays zero.
    std::vector<std::byte> all(4 + most_archives * 8 + most_columns * column_length);
    store_little<std::int32_t>(all.data(), version);
    std::byte* entry = all.data() + 4;
    std::byte* const columns = entry + most_archives * 8;
    std::size_t next = 0;
    std::size_t count = 0;
    for (const Archive& archive : archives) {
        if (archive.columns.empty())
            continue;
        // Tested before the archive is written, so entry and columns stay within the buffer.
        // Archives without columns don't count.
        if (++count > most_archives || next + archive.columns.size() > most_columns)
            archive.at.refuse("the lists have too many columns in all; take some away");
        store_little<Code>(entry, archive.code);
        store_little<std::uint16_t>(entry + 4, static_cast<std::uint16_t>(next));
        store_little<std::uint16_t>(entry + 6, static_cast<std::uint16_t>(archive.columns.size()));
        entry += 8;
        for (const Code column : archive.columns) {
            std::byte* const at = columns + column_length * next++;
            store_little<std::int32_t>(at, 1);
            store_little<Code>(at + 4, column);
        }
    }
    store.add(id("SHIX"), 1, all);
}

// ---- Settings: records of fixed length that begin as 'values:' says

static void write_settings(StoreWriter& store, const Node& section)
{
    for (const auto& [name, source] : section.pairs()) {
        source.allow({"length", "values"});
        std::vector<std::byte> record(static_cast<std::size_t>(source["length"].number()));
        for (const auto& [place, value] : source["values"].pairs()) {
            const auto parts = value.list();
            const auto at = static_cast<std::size_t>(place.number());
            if (parts.size() != 2 || (parts[0].number() != 2 && parts[0].number() != 4))
                value.refuse("a setting needs [bytes, value], with 2 or 4 bytes");
            const auto bytes = static_cast<std::size_t>(parts[0].number());
            // A value of 4 bytes at place 6 needs a length of 10 or more, so with 8 it is refused.
            if (at + bytes > record.size())
                place.refuse("the record ends before this place");
            const std::int32_t number = parts[1].number();
            // Copies the first bytes of number, which on a little-endian machine are its low ones;
            // with 2 the upper half is dropped.
            std::memcpy(record.data() + at, &number, bytes);
        }
        store.add(name.code(), 1, record);
    }
}

void Dictionary::write(StoreWriter& store, std::span<const Archive> archives) const
{
    TextTable messages;
    for (const auto& [name, text] : texts)
        messages.add(static_cast<std::int32_t>(name), text);
    std::map<std::string, Code> cards;  // by name, as who gives rights looks for them
    for (const Archive& archive : archives) {
        if (!archive.has_card())
            continue;
        const std::string name = stored_text(archive.at, archive.name, 63);
        // A text that a source gives for the same code takes precedence over the archive's name.
        if (!texts.contains(archive.code))
            messages.add(static_cast<std::int32_t>(archive.code), name);
        if (!cards.emplace(name, archive.code).second)
            archive.at.refuse(
                "another archive is called '" + archive.name + "' too; users couldn't tell them apart");
    }
    TextTable rights;
    // Cards come first, sorted by name; actions follow in the order they were collected.
    for (const auto& [name, code] : cards)
        rights.add(static_cast<std::int32_t>(code), name);
    for (const auto& [name, text] : actions)
        rights.add(static_cast<std::int32_t>(name), text);
    messages.write(store, id("VARS"));
    rights.write(store, id("ACTS"));
    TextTable meanings;
    for (const auto& [name, text] : contexts)
        meanings.add(static_cast<std::int32_t>(name), text);
    meanings.write(store, id("CTXT"));
    write_numbered(store, id("FMER"), errors, unused_text);
    write_numbered(store, id("FMWA"), warnings, unused_text);
    for (const auto& [name, entries] : lists)
        write_numbered(store, name, entries, "");
    for (const Archive& archive : archives) {
        if (archive.fields.empty())
            continue;
        write_layout(store, archive);
        write_keys(store, archive);
        write_text_columns(store, archive, archives);
    }
    write_descriptions(store, archives);
    write_field_words(store, archives, panel_fields);
    write_columns(store, archives);
    for (const Node& section : settings)
        write_settings(store, section);
    // Comes last, since a conversion enters the pool when a field first asks for it, and the span
    // must not be held across such a request.
    store.add(id("pool"), 0, conversion_pool());
}

}
