/*
 * Turns archive, form and common descriptions into the text of C++ headers. fields_header gathers
 * one archive's record, groups and keys in a single Scope, which writes declarations to a stream
 * and refuses a name that is taken; forms and groups get scopes and namespaces of their own. A
 * Scope writes Stored first, because the typed fields, bits and keys after it name that struct as
 * a template argument. names_header needs no Scope and turns numbered or coded entries into
 * constants.
 */
#include "tools/compiler/declarations.h"

#include "kt4/base/text.h"
#include "tools/compiler/form.h"

#include <algorithm>
#include <map>
#include <set>
#include <sstream>

namespace compiler {

// The underscore lets a code that begins with a digit pass the identifier test, so it still reads
// as id(...). Zero and codes with other characters come out as plain numbers.
std::string code_literal(Code code)
{
    const std::string text = code_text(code);
    return code && is_identifier("_" + text) ? "id(\"" + text + "\")" : std::to_string(code);
}

std::string field_literal(const Field& field)
{
    return "{" + code_literal(field.id) + ", " + std::to_string(field.place) + ", "
        + std::to_string(field.type.length) + ", " + std::to_string(item_type_of(field.type)) + "}";
}

// The type follows from the kind, and for integers, times and lists from the length too: up to 4
// bytes fit std::int32_t, longer ones stay bytes. Kinds that aren't named here fall to
// holds::Bytes.
static std::string value_type(const FieldType& type)
{
    switch (type.kind) {
    case Kind::text:
    case Kind::code:
        return "std::string";
    case Kind::integer:
    case Kind::time:
    case Kind::list:
        return type.length <= 4 ? "std::int32_t" : "holds::Bytes";
    case Kind::bits:
        return "holds::Bits";
    case Kind::date:
        return "holds::Date";
    case Kind::quantity:
        return type.in_row ? "rules::RowQuantity" : "rules::Dec";
    case Kind::money:
    case Kind::percent:
    case Kind::decimal:
        return "rules::Dec";
    case Kind::pair:
    case Kind::price:
        return "rules::LireEuro";
    case Kind::yes_no:
        return "bool";
    default:
        return "holds::Bytes";
    }
}

// Neighbours count as one.
static std::vector<std::pair<int, int>> text_extents(std::span<const Field> fields)
{
    // The map puts the fields in order of place, whatever their order in the source, so a look at
    // the last extent is enough. Fields at 10 with 5 bytes and at 15 with 20 become {10, 25}; one
    // at 40 starts a new extent.
    std::map<int, int> by_place;
    for (const Field& field : fields)
        if (item_type_of(field.type) == item_type::text)
            by_place[field.place] = field.type.length;
    std::vector<std::pair<int, int>> extents;
    for (const auto& [place, length] : by_place)
        if (!extents.empty() && extents.back().first + extents.back().second == place)
            extents.back().second += length;
        else
            extents.emplace_back(place, length);
    return extents;
}

static std::string joined(const std::vector<std::string>& texts)
{
    std::string all;
    for (const std::string& text : texts)
        add_to_list(all, text);
    return all;
}

namespace {

// What stands in one namespace; each name once.
class Scope {
public:
    // A field marked as in a group gets no name here, though its text still counts in the extents.
    void record(Code code, int length, bool has_card_header, std::span<const Field> fields)
    {
        std::vector<std::string> texts;
        for (const auto& [place, bytes] : text_extents(fields))
            texts.push_back("{" + std::to_string(place) + ", " + std::to_string(bytes) + "}");
        out << "struct Stored {\n    static constexpr Code code = " << code_literal(code)
            << ";\n    static constexpr std::size_t length = " << length
            << ";\n    static constexpr bool has_card_header = " << (has_card_header ? "true" : "false")
            << ";\n    static constexpr std::array<Extent, " << texts.size() << "> texts {{" << joined(texts)
            << "}};\n};\n\n";
        for (const Field& field : fields)
            if (!field.in_group)
                declare(field);
        declare_series(fields);
    }

    void groups(std::span<const Group> all)
    {
        for (const Group& group : all) {
            // Has its own set of names, so a field in the group may be called like one outside it.
            Scope inner;
            inner.record(0, group.length, false, group.fields);
            inner.groups(group.groups);
            out << "\nnamespace " << take(group.at, group.type) << " {\n" << inner.text() << "}\n";
            std::vector<std::string> places;
            // A count of 0 means one part that isn't an array, hence at least one place; a count
            // of 1 makes an array of one. With place 100, length 20 and count 3 the parts stand at
            // 100, 120 and 140.
            for (int i = 0; i < std::max(group.count, 1); ++i)
                places.push_back("{{0, " + std::to_string(group.place + i * group.length) + ", "
                    + std::to_string(group.length) + "}}");
            const std::string type = "TypedField<Stored, holds::Part<" + group.type + "::Stored>>";
            if (group.count)
                declare_array(type, take(group.at, group.name), places);
            else
                out << "inline constexpr " << type << " " << take(group.at, group.name) << " " << places[0]
                    << ";\n";
        }
    }

    void keys(const Archive& archive)
    {
        for (const Key& key : archive.keys) {
            // Skipped keys still hold their number, since the number below comes from the position
            // in archive.keys.
            if (key.parts.empty() || key.word.empty())
                continue;
            std::vector<std::string> types {"Stored"};
            std::vector<std::string> lengths;
            const auto add = [&](const char* type, int length) {
                types.emplace_back(type);
                lengths.push_back(std::to_string(length));
            };
            // An 'o' part stands for three texts in the key. A key of 'o' and an 'n' of 4 bytes
            // gets the lengths 6, 2, 10 and 4, with three std::string and one std::int32_t after
            // Stored.
            for (const KeyPart& part : key.parts)
                if (part.kind == 'o')
                    for (const int length : {6, 2, 10})  // customer, year, number
                        add("std::string", length);
                else if (part.kind == 'n' || part.kind == 's')
                    add("std::int32_t", part.length);
                else
                    add(part.kind == 'd' ? "holds::Date" : "std::string", part.length);
            out << "inline constexpr TypedKey<" << joined(types) << "> " << take(archive.at, key.word) << " {"
                << &key - archive.keys.data() + 1 << ", {" << joined(lengths) << "}};\n";
        }
    }

    std::string text() const { return out.str(); }

private:
    // Names of fields, bits, values, series, groups and keys pass through here and share one set,
    // so a clash is refused at the place of the later one. The reference returned is the argument
    // itself, which must outlive its use.
    const std::string& take(const Node& at, const std::string& name)
    {
        if (!is_identifier(name))
            at.refuse("'" + name + "' can't be a name in the code; take another word");
        if (!names.insert(name).second)
            at.refuse("the name '" + name + "' is taken in this record; take another word");
        return name;
    }

    static std::string typed(const Field& field)
    {
        return "TypedField<Stored, " + value_type(field.type) + ">";
    }

    void declare(const Field& field)
    {
        for (const std::string& name : {field.name, field.second_name})
            if (!name.empty() && (is_identifier(name) || !is_id(name)))
                out << "inline constexpr " << typed(field) << " " << take(field.at, name) << " {"
                    << field_literal(field) << "};" << (field.title.empty() ? "" : "  // " + field.title)
                    << "\n";
        for (const auto& [name, mask] : field.bits)
            out << "inline constexpr Bit<Stored> " << take(field.at, name) << " {" << field_literal(field)
                << ", " << mask << "};\n";
        for (const auto& [name, value] : field.values)
            out << "inline constexpr std::int32_t " << take(field.at, name) << " = " << value << ";\n";
    }

    // Members keep the order of the fields. The array has the type of the first one, so the others
    // are declared with that type too.
    void declare_series(std::span<const Field> fields)
    {
        std::map<std::string, std::vector<const Field*>> series;
        for (const Field& field : fields)
            for (const std::string& name : {field.series, field.second_series})
                if (!name.empty() && !field.in_group)
                    series[name].push_back(&field);
        for (const auto& [name, members] : series) {
            std::vector<std::string> literals;
            for (const Field* member : members)
                literals.push_back("{" + field_literal(*member) + "}");
            declare_array(typed(*members[0]), take(members[0]->at, name), literals);
        }
    }

    void declare_array(
        const std::string& type, const std::string& name, const std::vector<std::string>& values)
    {
        out << "inline constexpr std::array<" << type << ", " << values.size() << "> " << name << " {{"
            << joined(values) << "}};\n";
    }

    std::ostringstream out;
    // Taken from the start: fields_header declares code and record_length in the same namespace,
    // and record declares Stored.
    std::set<std::string> names {"code", "record_length", "Stored"};
};

}

std::string record_declarations(Code code, int length, std::span<const Field> fields)
{
    Scope scope;
    scope.record(code, length, false, fields);
    return scope.text();
}

std::string form_declarations(const FormSource& form, const Archive& archive)
{
    const auto items = form_items(form);
    std::vector<Field> fields = form_fields(form);
    int length = 0;
    // Items and fields run in parallel, so places are set by index and before anything is erased.
    // The length covers the fields that are dropped too: with one at 0 of 6 bytes and one at 6 of
    // 40, the record has 46 even if just the second stays.
    for (std::size_t i = 0; i < fields.size(); ++i) {
        fields[i].place = items[i].offset;
        length = std::max(length, fields[i].place + fields[i].type.length);
    }
    std::erase_if(fields, [&](const Field& field) { return !field.of_form || archive.field(field.id); });
    if (fields.empty())
        return {};
    return "\n// In the form alone\nnamespace " + form.object + " {\n"
        + record_declarations(0, length, fields) + "}\n";
}

std::string fields_header(const Archive& archive)
{
    const std::string name = code_text(archive.code);
    Scope scope;
    scope.record(archive.code, archive.length, archive.length >= header_length, archive.fields);
    scope.groups(archive.groups);
    scope.keys(archive);
    std::string fields = scope.text();
    for (const FormSource& form : archive.forms)
        fields += form_declarations(form, archive);
    // Looked for in the finished text, forms included, because value_type decides field by field
    // whether that type is needed.
    const bool has_row_quantities = fields.find("rules::RowQuantity") != std::string::npos;
    std::ostringstream out;
    out << "// " << archive.name << ". Made from data/archives/" << name << ".yaml.\n"
        << "#pragma once\n\n#include \"rules/" << (has_row_quantities ? "row_quantity.h" : "record.h")
        << "\"\n\nnamespace " << name << " {\n\n"
        << "inline constexpr Code code = " << code_literal(archive.code) << ";\n"
        << "inline constexpr std::size_t record_length = " << archive.length << ";\n\n"
        << fields << "\n}\n";
    return out.str();
}

// Of lines that begin "15 not_in_table:"; the constant is `base + sign * 15`.
static std::string named_numbers(const std::string& space, const Node& section, int base, int sign)
{
    if (!section || !section.is_map())
        return {};
    std::string lines;
    // With base -2000 and sign -1, "15 not_in_table" gives -2015; with 0 and 1, as for lists, it
    // gives 15. Entries without a name get no constant.
    for (const auto& [key, text] : section.pairs())
        if (const auto [number, name] = read_named_number(key); !name.empty())
            lines += "inline constexpr std::int32_t " + name + " = " + std::to_string(base + sign * number)
                + ";  // " + text.text() + "\n";
    return lines.empty() ? lines : "\nnamespace " + space + " {\n" + lines + "}\n";
}

static std::string named_texts(const Node& section)
{
    std::string lines;
    // An id that can't be a C++ name gets no constant.
    for (const auto& [key, text] : section.pairs())
        if (is_id(key.text()) && is_identifier(key.text()))
            lines += "inline constexpr std::uint32_t " + key.text() + " = " + std::to_string(key.code())
                + ";\n";
    return "\nnamespace text_id {\n" + lines + "}\n";
}

std::string names_header(const Node& source)
{
    std::string text
        = "// Made from the file of this name in data/common.\n#pragma once\n\n#include <cstdint>\n";
    text += named_numbers("refusal", source.find("errors"), -2000, -1);
    text += named_numbers("warning", source.find("warnings"), -4000, -1);
    if (const Node texts = source.find("texts"))
        text += named_texts(texts);
    // A list given as a plain sequence yields nothing, as named_numbers takes maps alone.
    if (const Node lists = source.find("lists"))
        for (const auto& [name, entries] : lists.pairs())
            text += named_numbers(name.text(), entries, 0, 1);
    return text;
}

}
