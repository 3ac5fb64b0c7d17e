/*
 * Writes two C++ sources, one with the database's tables for all archives and one with definitions
 * for those that have a card. Both go through the archives twice: first the small arrays named
 * after an archive's code, then one table whose lines refer to them by name. The database's arrays
 * are left out when empty, so the second pass must test for emptiness just as the first did and
 * put {} in their place. The sources are built as text, and a separate step stores a text in a
 * file only if it differs from what is there.
 */
#include "tools/compiler/code.h"

#include "tools/compiler/card_types.h"
#include "tools/compiler/declarations.h"

#include <algorithm>
#include <fstream>
#include <sstream>

namespace compiler {

// Makes a C++ string literal: a quote or a backslash gets a backslash before it, so a"b becomes
// "a\"b". Other characters go through as they are, so the text has to be a single line.
static std::string quoted(const std::string& text)
{
    std::string result = "\"";
    for (const char c : text) {
        if (c == '"' || c == '\\')
            result += '\\';
        result += c;
    }
    return result + '"';
}

// The answers are enumerators of Home, written bare because the source made here has 'using enum
// Home'. A letter not listed means company.
static std::string_view home_name(char home)
{
    switch (home) {
    case 'S':
        return "shared";
    case 'C':
        return "customers";
    case 'A':
        return "articles";
    case 'K':
        return "accounts";
    default:
        return "company";
    }
}

// Enumerators of SegmentKind, bare for the same reason. A letter not listed means code.
static std::string_view kind_name(char kind)
{
    switch (kind) {
    case 'n':
        return "number";
    case 'd':
        return "date";
    case 'f':
        return "folded";
    case 'o':
        return "document";
    case 's':
        return "side";
    default:
        return "code";
    }
}

// "static constexpr Key DBCF_keys[] = {…, …};"
static void write_table(
    std::ostream& out, std::string_view type, const std::string& name, const std::vector<std::string>& values)
{
    // No array is written for an empty list, as C++ has none of length zero. Whoever refers to the
    // name must write {} in that case.
    if (values.empty())
        return;
    out << "static constexpr " << type << " " << name << "[] = {";
    for (const std::string& value : values)
        out << (&value == values.data() ? "" : ", ") << value;
    out << "};\n";
}

static std::string segment_value(const KeyPart& part)
{
    // The values have no names in the source, so their order must be that of the members of
    // Segment.
    return "{" + std::string(kind_name(part.kind)) + ", " + std::to_string(part.place) + ", "
        + std::to_string(part.length) + ", " + std::to_string(part.second_place) + "}";
}

static void write_keys(std::ostream& out, const Archive& archive)
{
    const std::string name = code_text(archive.code);
    std::vector<std::string> keys;
    for (const Key& key : archive.keys) {
        // keys holds the keys finished so far, so the first key of DBCF has its segments in DBCF_1
        // and the second in DBCF_2.
        const std::string segments = name + "_" + std::to_string(keys.size() + 1);
        std::vector<std::string> parts;
        for (const KeyPart& part : key.parts)
            parts.push_back(segment_value(part));
        write_table(out, "Segment", segments, parts);
        // A key without parts has had no array written, so its line gets {} instead of the name.
        keys.push_back(
            "{" + (parts.empty() ? "{}" : segments) + ", " + (key.repeats ? "true" : "false") + "}");
    }
    write_table(out, "Key", name + "_keys", keys);
}

static void write_areas(std::ostream& out, const Archive& archive)
{
    std::vector<std::string> areas;
    for (const Area& area : archive.areas)
        areas.push_back("{" + std::to_string(area.place) + ", " + std::to_string(area.length) + ", "
            + (area.of_warehouse ? "true" : "false") + "}");
    write_table(out, "Area", code_text(archive.code) + "_areas", areas);
}

static void write_references(std::ostream& out, const Archive& archive)
{
    std::vector<std::string> references;
    for (const Reference& reference : archive.references)
        references.push_back(
            "{" + code_literal(reference.archive) + ", " + std::to_string(reference.place) + "}");
    write_table(out, "Reference", code_text(archive.code) + "_references", references);
}

// Those that hold one value each.
static std::vector<Field> fields_by_place(const Archive& archive)
{
    // Works on a copy, so the archive keeps the order of its record. The stable sort leaves fields
    // at the same place in that order, and the output is the same from run to run.
    std::vector<Field> fields = archive.fields;
    std::erase_if(fields, [](const Field& field) { return field.type.kind == Kind::raw; });
    std::ranges::stable_sort(fields, {}, &Field::place);
    return fields;
}

static void write_fields(
    std::ostream& out, const Archive& archive, const char* name, std::span<const Field> listed)
{
    std::vector<std::string> fields;
    for (const Field& field : listed)
        fields.push_back(field_literal(field));
    write_table(out, "Field", code_text(archive.code) + name, fields);
}

// A card's own number too, and that of the card that a row belongs to.
static std::vector<Field> local_fields(const Archive& archive)
{
    std::vector<Field> fields = fields_by_place(archive);
    // A field stays if it is marked local or is an integer of four bytes at place 0. The same
    // integer at place 4 goes, unless it is local.
    std::erase_if(fields, [](const Field& field) {
        return !field.local
            && !(field.place == 0 && field.type.kind == Kind::integer && field.type.length == 4);
    });
    return fields;
}

static std::vector<std::string> places_of_marks(const Archive& archive)
{
    std::vector<std::string> places;
    for (const Field& field : fields_by_place(archive))
        if (field.type.kind == Kind::bits || !field.bits.empty())
            places.push_back(std::to_string(field.place));
    return places;
}

static std::vector<std::string> places_of_pairs(const Archive& archive, Kind kind)
{
    constexpr int both = 16;
    std::vector<std::string> places;
    for (const Field& field : fields_by_place(archive))
        if (field.type.kind == kind && field.type.length == both)
            places.push_back(std::to_string(field.place));
    return places;
}

// What the work of panels stores: who has the right to the panel has that to these changes.
static void write_panel_writers(std::ostream& out, std::span<const PanelOptions> panels)
{
    // One line for each panel, archive and change: a panel that adds to and removes from one
    // archive gets two. A word other than "adds" and "removes" is written as a rewrite.
    std::vector<std::string> writers;
    for (const PanelOptions& panel : panels)
        for (const PanelOptions::Writes& writes : panel.writes)
            for (const std::string& change : writes.changes)
                writers.push_back("{" + code_literal(panel.code) + ", " + code_literal(writes.archive) + ", "
                    + (change == "adds"           ? "Change::add"
                            : change == "removes" ? "Change::remove"
                                                  : "Change::rewrite")
                    + "}");
    write_table(out, "PanelWriter", "writers", writers);
    // Without writers there is no array to name, so the function made here returns an empty span.
    out << "\nstd::span<const PanelWriter> panel_writers()\n{\n    return "
        << (writers.empty() ? "{}" : "writers") << ";\n}\n";
}

std::string database_source(std::span<const Archive> archives, std::span<const PanelOptions> panels)
{
    std::ostringstream out;
    // The two 'using enum' lines are what lets home_name and kind_name answer with bare names.
    out << "// The database's archives. Made from data/archives.\n#include "
           "\"database/archive.h\"\n#include \"database/panel_writers.h\"\n\nnamespace database {\n\nusing "
           "enum Home;\nusing enum SegmentKind;\n\n";
    // All arrays come before the table, because its lines use their names.
    for (const Archive& archive : archives) {
        write_keys(out, archive);
        write_areas(out, archive);
        write_references(out, archive);
        write_fields(out, archive, "_fields", fields_by_place(archive));
        write_table(out, "std::uint16_t", code_text(archive.code) + "_marks", places_of_marks(archive));
        write_fields(out, archive, "_local", local_fields(archive));
        write_table(
            out, "std::uint16_t", code_text(archive.code) + "_amounts", places_of_pairs(archive, Kind::pair));
        write_table(
            out, "std::uint16_t", code_text(archive.code) + "_prices", places_of_pairs(archive, Kind::price));
    }
    out << "\nstatic constexpr Archive table[] = {\n";
    for (const Archive& archive : archives) {
        // Names an archive's array, or gives {} where write_table has left it out. The test passed
        // in must use the same list as the loop above, or the source would name an array that
        // doesn't exist.
        const auto table
            = [&](bool empty, const char* of) { return empty ? "{}" : code_text(archive.code) + of; };
        // The values go by position, so a member added to the database's Archive needs its value
        // at the same place here.
        out << "    {" << code_literal(archive.code) << ", " << archive.number << ", "
            << home_name(archive.home) << ", " << archive.length << ", " << code_literal(archive.rows) << ", "
            << table(archive.keys.empty(), "_keys") << ", " << table(archive.areas.empty(), "_areas") << ", "
            << table(archive.references.empty(), "_references") << ", "
            << table(fields_by_place(archive).empty(), "_fields") << ", "
            << table(places_of_marks(archive).empty(), "_marks") << ", "
            << table(local_fields(archive).empty(), "_local") << ", "
            << table(places_of_pairs(archive, Kind::pair).empty(), "_amounts") << ", "
            << table(places_of_pairs(archive, Kind::price).empty(), "_prices") << ", " << quoted(archive.name)
            << "},\n";
    }
    out << "};\n\nstd::span<const Archive> archives()\n{\n    return table;\n}\n\n";
    write_panel_writers(out, panels);
    out << "\n}\n";
    return out.str();
}

static std::string definition_flags(const Archive& archive)
{
    std::string flags;
    const auto add = [&](std::string_view flag) {
        // The first flag goes without a bar before it: both give "archive_flag::rows |
        // archive_flag::table", none gives "0".
        flags += (flags.empty() ? "archive_flag::" : " | archive_flag::") + std::string(flag);
    };
    if (archive.rows)
        add("rows");
    if (archive.is_table())
        add("table");
    return flags.empty() ? "0" : flags;
}

// Unlike the tables of the database, this array is written whatever the span holds, one field to a
// line, so the span must have at least one.
static void write_fields(std::ostream& out, const std::string& name, std::span<const Field> fields)
{
    out << "static constexpr Field " << name << "[] = {\n";
    for (const Field& field : fields)
        out << "    " << field_literal(field) << ",\n";
    out << "};\n";
}

// Of the detail rows, when the archive has any and somebody has described them.
static std::span<const Field> row_fields(const Archive& archive, std::span<const Archive> archives)
{
    const auto rows = std::ranges::find(archives, archive.rows, &Archive::code);
    // An archive without rows has code 0, which is tested as well so that it can't match another
    // entry. The answer is a view into archives and holds no longer than they do.
    return archive.rows && rows != archives.end() ? std::span<const Field>(rows->fields)
                                                  : std::span<const Field>();
}

std::string definitions_source(std::span<const Archive> archives)
{
    std::ostringstream out;
    out << "// The archives that have cards. Made from data/archives.\n#include "
           "\"norvo/session/definition.h\"\n\n"
           "namespace norvo {\n\n";
    for (const Archive& archive : archives) {
        // The second loop skips the same archives, so that each line of the table finds its
        // arrays.
        if (!archive.has_card())
            continue;
        const std::string name = code_text(archive.code);
        out << "static constexpr std::int32_t " << name << "_forms[] = {";
        for (const FormSource& form : archive.forms)
            out << (&form == archive.forms.data() ? "" : ", ") << form.number;
        out << "};\n";
        // Brings the array ending in _types that the table refers to below.
        out << types_source(archive);
        write_fields(out, name + "_fields", archive.fields);
        // Written only when there are fields; the table asks row_fields again and puts {}
        // otherwise.
        if (const auto fields = row_fields(archive, archives); !fields.empty())
            write_fields(out, name + "_row_fields", fields);
    }
    out << "\nstatic constexpr ArchiveDef table[] = {\n";
    for (const Archive& archive : archives) {
        if (!archive.has_card())
            continue;
        const std::string name = code_text(archive.code);
        // Members are named here, but C++ still wants them in the order in which ArchiveDef
        // declares them.
        out << "    {.code = " << code_literal(archive.code) << ",\n        .name = " << quoted(archive.name)
            << ",\n        .list_member = " << archive.list_member
            << ",\n        .card_member = " << archive.card_member
            << ",\n        .list_window = " << archive.list_window
            << ",\n        .card_window = " << archive.card_window
            << ",\n        .sort_menu = " << archive.sort_menu
            << ",\n        .rows = " << code_literal(archive.rows)
            << ",\n        .flags = " << definition_flags(archive) << ",\n        .forms = " << name
            << "_forms"
            << ",\n        .notes_key_length = " << archive.notes_length
            << ",\n        .notes_key_offset = " << archive.notes_place
            << ",\n        .menu = " << code_literal(archive.menu) << ",\n        .fields = " << name
            << "_fields,\n        .row_fields = "
            << (row_fields(archive, archives).empty() ? "{}" : name + "_row_fields")
            << ",\n        .types = " << name << "_types},\n";
    }
    out << "};\n\nstd::span<const ArchiveDef> archive_definitions()\n{\n    return table;\n}\n\n}\n";
    return out.str();
}

// Leaves a file with the same content alone, so its time stays as it was and a build that goes by
// times doesn't compile it again.
void write_if_changed(const std::string& path, const std::string& text)
{
    // Binary on both sides, so that line ends are compared and written byte for byte. A file that
    // can't be opened leaves the stream failed, which counts as changed and leads to writing it.
    std::ifstream old(path, std::ios::binary);
    std::ostringstream content;
    content << old.rdbuf();
    if (old && content.str() == text)
        return;
    std::ofstream out(path, std::ios::binary | std::ios::trunc);
    out << text;
    // Closed by hand because the last bytes may go out only now. A failure then shows in the test
    // below, while the destructor would pass over it in silence.
    out.close();
    if (!out)
        throw Refusal {path + ": the file can't be written"};
}

}
