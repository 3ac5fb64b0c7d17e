/*
 * Turns the written description of an archive into an Archive and refuses what does not fit
 * together. read_archive has read_record_of build the record, its fields and its keys, and then
 * adds forms, types, card and notes, which look at those fields. Within the record the length
 * comes first, as areas and fields are measured against it, and fields come before the keys and
 * columns that name them. Node::refuse is relied on not to return: the code after it uses what was
 * just found to be missing or wrong.
 */
#include "tools/compiler/archive.h"

#include "tools/compiler/card_types.h"
#include "tools/compiler/form.h"

#include <algorithm>
#include <map>
#include <set>

namespace compiler {

const Field* Archive::field(Code id) const
{
    const auto found = std::ranges::find(fields, id, &Field::id);
    return found == fields.end() ? nullptr : &*found;
}

// The two letters of kind take the place of the first two of the archive's code: "WI" and DBCF
// give WICF. The array of 3 counts the closing zero, so a longer or shorter literal does not
// compile.
Code Archive::related(const char (&kind)[3]) const
{
    return to_code(kind + code_text(code).substr(2));
}

static Field read_field(const Node& name, const Node& line, const std::string& word, int base)
{
    const auto parts = line.list();
    if (parts.size() < 3 || parts.size() > 4)
        line.refuse("a field needs [place, type, title] and may have {options}");
    Field field;
    name_field(field, name, word);
    // Places are written relative to their block; base is where this repetition of it begins, or 0
    // outside a series.
    field.place = base + parts[0].number();
    field.type = read_type(parts[1]);
    field.title = parts[2].text();
    if (parts.size() == 4)
        read_options(parts[3], field);
    return field;
}

static std::string numbered(std::string text, const std::string& number)
{
    // Replaces the first '#' and no other, so a title with two of them can be numbered by an inner
    // and then by an outer block. A text without '#' stays as it is.
    if (const auto at = text.find('#'); at != std::string::npos)
        text.replace(at, 1, number);
    return text;
}

// 'which: [in corso, prec.]' says of each repetition what it is about; '' of the one that a title alone
// means.
static void say_which(const Node& block, int time, Field& field)
{
    const Node which = block.find("which");
    if (!which)
        return;
    const auto names = which.list();
    if (std::ssize(names) != block["count"].number())
        which.refuse("write as many as 'count:' says");
    const std::string name = names[static_cast<std::size_t>(time) - 1].text();
    // time counts from 1. The name is added to what an inner block has already said, with a comma
    // only when both are there.
    field.which += (field.which.empty() || name.empty() ? "" : ", ") + name;
}

// Those that a block says of all its fields.
static void read_marks(const Node& block, Field& field)
{
    // A block can add a mark but not take one away: 'keep: no' leaves a field that is already
    // marked as it is.
    field.keep |= block.find("keep") && block["keep"].yes();
    field.local |= block.find("local") && block["local"].yes();
}

// A block of fields that stands several times in the record; '#' counts the times. An id has room for one
// character: 1 to 9, then 0, a and b. A word gets _1, _2 and so on.
static void read_series(const Node& block, std::vector<Field>& fields)
{
    static constexpr std::string_view in_id = "1234567890ab";
    block.allow({"count", "at", "step", "fields", "keep", "local", "which"});
    const int count = block["count"].number();
    for (int time = 1; time <= count; ++time) {
        // With at 100 and step 20, the third repetition begins at 100 + 2 * 20 = 140, and a field
        // written at 4 in it stands at 144.
        const int base = block["at"].number() + (time - 1) * block["step"].number();
        const std::string number = std::to_string(time);
        for (const auto& [name, line] : block["fields"].pairs()) {
            const std::string written = name.text();
            const bool has_id = is_id(written);
            if (has_id && written.find('#') == std::string::npos)
                name.refuse("a repeated field needs '#' in its id, which counts the repetitions");
            // This has to come before the id is made, since in_id is indexed by the repetition and
            // has just 12 characters.
            if (has_id && count > static_cast<int>(in_id.size()))
                block["count"].refuse("ids are repeated 12 times at most; write a word in place of the id");
            Field field = read_field(name, line,
                has_id ? numbered(written, std::string(1, in_id[time - 1])) : written + '_' + number, base);
            // The written name without its '#' is the same in all repetitions and so ties them
            // together.
            field.series = numbered(written, "");
            // Moves the second name away, so that the repetitions do not all answer to the same
            // one.
            field.second_series = std::exchange(field.second_name, {});
            field.title = numbered(field.title, number);
            say_which(block, time, field);
            read_marks(block, field);
            // The first repetition alone keeps the meanings of bits and values; the later ones
            // carry empty lists.
            if (time > 1) {
                field.bits.clear();
                field.values.clear();
            }
            fields.push_back(field);
        }
    }
}

// Declared here because groups may hold groups: read_group and read_fields call each other.
static void read_fields(const Node& source, std::vector<Field>& fields, std::vector<Group>& groups);

// Its fields are also those of the record around it, as stock_2_quantity.
static Group read_group(const Node& block, std::vector<Field>& around)
{
    block.allow({"name", "group", "count", "at", "step", "keep", "local", "fields", "repeat", "which"});
    // The step is also the length of the group. A count of 0 means that none was written: the
    // group stands once, and its fields get no number in their names.
    Group group {block, block["name"].text(), block["group"].text(), block["at"].number(),
        block["step"].number(), block.find("count") ? block["count"].number() : 0};
    // Places are still relative to the group here. Fields of inner groups are already among
    // group.fields, so the loop below carries them outward too, with one more prefix and offset.
    read_fields(block, group.fields, group.groups);
    for (int time = 1; time <= std::max(group.count, 1); ++time)
        for (Field field : group.fields) {
            // A field that ran past the step would reach into the next repetition.
            if (field.place + field.type.length > group.length)
                field.at.refuse(field.name + " ends beyond the step of its group; mend one of them");
            const std::string number = std::to_string(time);
            name_field(field, field.at, group.name + '_' + (group.count ? number + '_' : "") + field.name);
            field.second_name.clear();
            // For a group at 100 with step 20, a field at 4 in the second repetition lands at 100
            // + 20 + 4 = 124.
            field.place += group.place + (time - 1) * group.length;
            field.title = numbered(field.title, number);
            say_which(block, time, field);
            field.in_group = true;
            read_marks(block, field);
            around.push_back(field);
        }
    return group;
}

static void read_fields(const Node& source, std::vector<Field>& fields, std::vector<Group>& groups)
{
    if (const Node lines = source.find("fields"))
        for (const auto& [name, line] : lines.pairs())
            fields.push_back(read_field(name, line, name.text(), 0));
    if (const Node repeat = source.find("repeat"))
        for (const Node& block : repeat.list()) {
            // A block with a name becomes a Group and also spreads its fields into the record; one
            // without a name leaves nothing but its repeated fields.
            if (block.find("name"))
                groups.push_back(read_group(block, fields));
            else
                read_series(block, fields);
        }
}

static void check_places(const Archive& archive)
{
    std::vector<const Field*> by_place;
    for (const Field& field : archive.fields)
        by_place.push_back(&field);
    // Pointers are sorted, so the fields keep their written order. Once sorted, comparing
    // neighbours is enough to find an overlap: after a field at 40 with length 6, the next may
    // begin at 46 but not at 45. With equal places, the one written later is refused.
    std::ranges::stable_sort(by_place, {}, &Field::place);
    const Field* before = nullptr;
    for (const Field* field : by_place) {
        if (field->place + field->type.length > archive.length)
            field->at.refuse(field->name + " ends at byte "
                + std::to_string(field->place + field->type.length) + ", but the record has only "
                + std::to_string(archive.length) + "; mend the place or the length");
        if (before && before->place + before->type.length > field->place)
            field->at.refuse(field->name + " begins at byte " + std::to_string(field->place) + " inside "
                + before->name + ", which ends at " + std::to_string(before->place + before->type.length)
                + "; mend one of the places");
        before = field;
    }
    std::set<Code> ids;
    for (const Field& field : archive.fields)
        if (!ids.insert(field.id).second)
            field.at.refuse("the field " + field.name + " stands twice; give one of them another id");
}

static char segment_kind(const Field& field)
{
    switch (field.type.kind) {
    case Kind::text:
    case Kind::code:
        return 'c';
    case Kind::date:
        return 'd';
    default:
        return 'n';
    }
}

static const Field& key_field(const Node& at, const Archive& archive, const std::string& name)
{
    const Field* field = archive.field(name);
    if (!field)
        at.refuse("the key names '" + name + "', which is no field of this archive; see its 'fields:'");
    return *field;
}

// "CFCA", "CFCA/6" for its beginning, "RNDA|RNAV" for a record's two entries.
static void add_key_field(const Node& at, const Archive& archive, const std::string& word, Key& key)
{
    // In "CFCA/6" the cut is at 4, which leaves the field CFCA and a length of 6. In "RNDA|RNAV"
    // the second field gives just its place; kind and length are those of the first. Without a
    // cut, substr takes the whole word.
    const std::size_t cut = word.find_first_of("/|");
    const Field& field = key_field(at, archive, word.substr(0, cut));
    KeyPart part {segment_kind(field), field.place, field.type.length};
    if (cut != std::string::npos && word[cut] == '|')
        part.second_place = key_field(at, archive, word.substr(cut + 1)).place;
    else if (cut != std::string::npos)
        part.length = std::atoi(word.c_str() + cut + 1);
    // atoi gives 0 for what is no number, so "CFCA/x" is refused here as well.
    if (part.length < 1 || part.length > field.type.length)
        at.refuse("a key takes 1 to " + std::to_string(field.type.length) + " bytes of " + field.name);
    // The key is named after its first part, so a field that follows "num" or "side" does not name
    // it.
    if (key.parts.empty()) {
        key.field = field.id;
        key.name = field.title;
    }
    key.parts.push_back(part);
}

static Key read_places(const Node& at, const std::string& word, bool first);

// People search and sort by it under that name.
static Key named_by_its_first_field(Key key, const Archive& archive)
{
    // A key written in places has no field name, so the field that begins exactly at its first
    // part lends its own. A key without parts, one that starts inside a field, or one whose field
    // is marked keep stays unnamed.
    const auto field = key.parts.empty()
        ? archive.fields.end()
        : std::ranges::find(archive.fields, key.parts.front().place, &Field::place);
    if (field != archive.fields.end() && !field->keep) {
        key.field = field->id;
        key.name = field->title;
    }
    return key;
}

// "CFDE fold", "CFCA/6", "num", "-", "LORV LOCI repeats", "c26:6+d4:2"
static Key read_key(const Node& at, const Archive& archive, bool first)
{
    if (at.text().find(':') != std::string::npos)
        return named_by_its_first_field(read_places(at, at.text(), first), archive);
    Key key;
    // The first key must be unique unless "repeats" is written; later ones may repeat from the
    // start.
    key.repeats = !first;
    for (const std::string& word : at.words()) {
        // Returns a key without parts, which still takes up its number in the list.
        if (word == "-")
            return key;
        // Words with '/' or '|' are no field by themselves and fall through to the last branch,
        // which takes them apart and refuses unknown names.
        if (archive.field(word))  // also one that is called like the words below
            add_key_field(at, archive, word, key);
        else if (word == "repeats")
            key.repeats = true;
        else if (word == "num")
            key.parts.push_back({'n', 0, 4});
        else if (word == "side")
            key.parts.push_back({'s', 0, 2});
        else if (word == "fold") {
            if (key.parts.empty())
                at.refuse("'fold' follows the field that it speaks of");
            key.parts.back().kind = 'f';
        } else
            add_key_field(at, archive, word, key);
    }
    return key;
}

// A list of keys, or names with their keys.
static void read_keys(const Node& keys, Archive& archive)
{
    if (keys.is_list()) {
        // Keys that the record itself gave are already in the list. These follow them, and the
        // first one here counts as the first key only if there were none.
        for (const Node& key : keys.list())
            archive.keys.push_back(read_key(key, archive, archive.keys.empty()));
        return;
    }
    for (const auto& [name, key] : keys.pairs()) {
        archive.keys.push_back(read_key(key, archive, archive.keys.empty()));
        archive.keys.back().word = name.text();
    }
}

static char read_home(const Node& at)
{
    const std::string home = at.text();
    if (home.size() != 1 || std::string("SCAKP").find(home[0]) == std::string::npos)
        at.refuse("home is S (shared), C (customers), A (articles), K (accounts) or P (each company)");
    return home[0];
}

// "368:6 1464:712": place and length of each.
static void read_areas(const Node& at, bool of_warehouse, Archive& archive)
{
    for (const std::string& word : at.words()) {
        const std::size_t colon = word.find(':');
        // atoi stops at the colon, so "368:6" gives 368 and 6. Without a colon the length is 0,
        // which the check below refuses. An area may end exactly at the record's end but not begin
        // inside the header.
        const Area area {std::atoi(word.c_str()),
            colon == std::string::npos ? 0 : std::atoi(word.c_str() + colon + 1), of_warehouse};
        if (area.place < header_length || area.length < 1 || area.place + area.length > archive.length)
            at.refuse("'" + word + "' is no part of the record; write place and length as in 368:6");
        archive.areas.push_back(area);
    }
}

// "DBCF:38 TBPG:462": the archive and the place of each code that no field describes yet.
static void read_codes(const Node& at, Archive& archive)
{
    for (const std::string& word : at.words()) {
        // A code has four characters, so the colon must be at 4; with it anywhere else the place
        // becomes 0 and is refused.
        const int place = word.find(':') == 4 ? std::atoi(word.c_str() + 5) : 0;
        if (place < 1)
            at.refuse("'" + word + "' is no code of a card; write archive and place as in DBCF:38");
        archive.references.push_back({at, to_code(word.substr(0, 4)), place});
    }
}

static void add_code_fields(Archive& archive)
{
    // Runs after the groups and series have been spread out, so each repetition gives a reference
    // at its own place.
    for (const Field& field : archive.fields) {
        if (field.type.archive)
            archive.references.push_back({field.at, field.type.archive, field.place});
        for (const Code other : field.type.others)
            archive.references.push_back({field.at, other, field.place});
    }
}

// "n0:4 f26:40 - c26:16+c42:30": keys apart by blanks, their parts by +, each as kind, place and length.
// Kinds: n number, d date, c code, f text without regard to capitals, o document; * lets the first key
// repeat, - keeps a number free. A part with two places, as in c8/18:10, gives each record two entries; s0:2
// tells them apart, with 0 and 1.
static Key read_places(const Node& at, const std::string& word, bool first)
{
    Key key;
    key.repeats = !first;
    if (word == "-")
        return key;
    for (std::size_t from = 0; from < word.size();) {
        // At the last part there is no '+', and the end of the word serves instead; from then
        // passes the end and stops the loop.
        std::size_t to = std::min(word.find('+', from), word.size());
        std::string part = word.substr(from, to - from);
        if (part.ends_with('*')) {
            key.repeats = true;
            part.pop_back();
        }
        const std::size_t colon = part.find(':');
        if (part.size() < 4 || colon == std::string::npos
            || std::string("ndcfos").find(part[0]) == std::string::npos)
            at.refuse("'" + part + "' is no part of a key; write kind, place and length as in c26:6");
        const std::size_t slash = part.find('/');
        // For "c8/18:10" the numbers are read from behind the kind, the colon and the slash: place
        // 8, length 10 and second place 18. A second place of 0 means that there is none.
        key.parts.push_back({part[0], std::atoi(part.c_str() + 1), std::atoi(part.c_str() + colon + 1),
            slash == std::string::npos ? 0 : std::atoi(part.c_str() + slash + 1)});
        from = to + 1;
    }
    return key;
}

static void read_record(const Node& record, Archive& archive)
{
    // The length must be known before read_areas, which measures against it.
    archive.length = record["length"].number();
    if (record.pairs().size() == 1)
        return;  // a layout alone
    archive.number = record["number"].number();
    archive.home = read_home(record["home"]);
    if (const Node detail = record.find("detail"))
        archive.rows = detail.code();
    if (const Node company = record.find("company"))
        read_areas(company, false, archive);
    if (const Node warehouse = record.find("warehouse"))
        read_areas(warehouse, true, archive);
    if (const Node codes = record.find("codes"))
        read_codes(codes, archive);
    if (const Node keys = record.find("keys"))
        for (const std::string& word : keys.words())
            archive.keys.push_back(read_places(keys, word, archive.keys.empty()));
}

// A record stands in its keys once, whoever looks at it.
static void check_keys_are_shared(const Archive& archive)
{
    // Two stretches overlap when each begins before the other ends. A part at 366 with length 4
    // ends at 370 and so touches an area at 368 with length 6; one that ends at 368 does not. Such
    // a key would need a different entry for each company or warehouse.
    for (const Key& key : archive.keys)
        for (const KeyPart& part : key.parts)
            for (const Area& area : archive.areas)
                if (part.place < area.place + area.length && area.place < part.place + part.length)
                    archive.at.refuse("a key takes byte " + std::to_string(part.place)
                        + ", which each company or warehouse has for itself");
}

static void read_windows(const Node& source, Archive& archive)
{
    if (const Node member = source.find("member")) {
        member.allow({"list", "card"});
        if (const Node list = member.find("list"))
            archive.list_member = list.number();
        archive.card_member = member["card"].number();
    }
    if (const Node window = source.find("window")) {
        window.allow({"list", "card", "sort", "added"});
        archive.card_window = window["card"].number();
        if (const Node list = window.find("list"))
            archive.list_window = list.number();
        // A card window 12110 goes with the list window 2110. A card without a list passes.
        if (archive.list_window && archive.list_window != archive.card_window - 10000)
            window.refuse("the list window's number is always the card's less 10000: write "
                + std::to_string(archive.card_window - 10000));
        archive.added_letters = window.find("added") ? window["added"].number() : 0;
        archive.sort_menu = window.find("sort") ? window["sort"].number() : 4510;
    }
    if (const Node menu = source.find("menu")) {
        menu.allow({"code", "in", "order"});
        archive.menu = menu["code"].code();
    }
}

Archive read_record_of(const Node& source)
{
    Archive archive;
    archive.at = source;
    archive.code = source["archive"].code();
    archive.name = source["name"].text();
    const Node record = source["record"];
    record.allow({"number", "home", "length", "detail", "company", "warehouse", "codes", "keys"});
    read_record(record, archive);
    read_windows(source, archive);
    read_fields(source, archive.fields, archive.groups);
    check_places(archive);
    add_code_fields(archive);
    if (const Node keys = source.find("keys"))
        read_keys(keys, archive);
    // Waits until the keys of the record and those of 'keys:' are both in the list.
    check_keys_are_shared(archive);
    // Compares with the first key of the whole list, so a field marked as key passes only if that
    // key is named after it.
    for (const Field& field : archive.fields)
        if (field.key && (archive.keys.empty() || archive.keys[0].field != field.id))
            field.at.refuse(field.name
                + " is marked {key: yes}, but cards go by the first of 'keys:', which begins with another "
                  "field");
    if (const Node columns = source.find("columns"))
        for (const Node& column : columns.list()) {
            const Field* field = archive.field(column.text());
            if (!field)
                column.refuse(
                    "the column " + column.text() + " is no field of this archive; see its 'fields:'");
            archive.columns.push_back(field->id);
        }
    return archive;
}

Archive read_archive(const Node& source, const std::string& sources)
{
    Archive archive = read_record_of(source);
    // Forms are read after the record is complete, because they are given the archive with its
    // fields. A name that is neither a form nor in the list is refused, so a misspelt entry does
    // not go unnoticed.
    for (const auto& [name, value] : source.pairs()) {
        const auto words = name.words();
        if (words.size() == 2 && words[0] == "form")
            archive.forms.push_back(read_card_form(value, words[1], archive, sources));
        else if (!std::set<std::string> {"archive", "name", "member", "window", "record", "fields", "repeat",
                     "keys", "columns", "card", "types", "menu", "notes", "help"}
                      .contains(name.text()))
            name.refuse("'" + name.text() + "' means nothing in an archive");
    }
    read_types(source.find("types"), archive);
    archive.card = source.find("card");
    if (const Node notes = source.find("notes")) {
        const Field* field = archive.field(notes.text());
        if (!field)
            notes.refuse("the notes go by " + notes.text() + ", which is no field of this archive");
        archive.notes_length = field->type.length;
        // The place of the notes comes from the first form, where the item with the field's id
        // gives its offset. Without a form or such an item, notes_place keeps its initial value.
        if (!archive.forms.empty())
            for (const Kt2DataItem& item : form_items(archive.forms.front()))
                if (item.id == field->id)
                    archive.notes_place = item.offset;
    }
    return archive;
}

}
