/*
 * Writes YAML sources for the prints of archives that have no layout of their own, and wraps them
 * as Nodes as if they had been read from data/. A table gets several sources that compete, from
 * all fields side by side down to one column with the rest in lines beneath. A record gets bands
 * built from the pages and sections of its forms, with titles beside the values. The YAML nodes
 * handed to the helpers are handles to one shared tree, so what a helper adds shows up in the
 * caller's source.
 */
#include "tools/compiler/prints/table_source.h"

#include "kt4/base/text.h"
#include "tools/compiler/form.h"

#include <algorithm>

namespace compiler::prints {

using Fields = std::vector<const Field*>;

// Null counts as not printable, so callers may pass on the result of a lookup that found nothing.
static bool is_printable(const Field* field)
{
    return field && !field->hidden && !field->masked && !field->name.empty() && field->type.kind != Kind::raw
        && field->type.kind != Kind::bits && field->type.length <= static_cast<int>(display::width_mask);
}

// What its card shows, in the card's order; the columns of its list come first.
static Fields printed_fields(const Archive& table)
{
    Fields fields;
    const auto add = [&](const Field* field) {
        // Comparing pointers is enough to find duplicates, as both loops below look the field up
        // in the same table. The pointers lead into that table, which must outlive the list.
        if (is_printable(field) && !field->keep && std::ranges::count(fields, field) == 0)
            fields.push_back(field);
    };
    for (const Code column : table.columns)
        add(table.field(column));
    for (const FormSource& form : table.forms)
        for (const Field& field : form_fields(form))
            add(table.field(field.id));
    return fields;
}

static std::string cells(std::span<const Field* const> fields)
{
    std::string list;
    // A field of more than 100 characters becomes an entry such as "NOTE: {lines: 2}"; the others
    // are just their names.
    for (const Field* field : fields)
        add_to_list(list, field->name + (field->type.length > 100 ? ": {lines: 2}" : ""));
    return "[" + list + "]";
}

// The tag "!" is what yaml-cpp gives a scalar written in quotes, and what Node::is_quoted() looks
// for. Without it a title would read as a plain word.
static YAML::Node quoted(const std::string& text)
{
    YAML::Node node(text);
    node.SetTag("!");
    return node;
}

// What isn't a column stands under them, each value after its title. Its lines are bands of their own, from
// R2VE to R9VE, R0VE and R1VE, so that those without a value aren't printed.
static void add_further_lines(
    YAML::Node bands, std::span<const Field* const> fields, const std::string& ending)
{
    constexpr int line_letters = 110;
    constexpr std::size_t most_bands = 10;
    std::vector<YAML::Node> lines;
    std::string words;
    int used = 0;
    const auto end_line = [&] {
        if (words.empty())
            return;
        YAML::Node cell;
        // More than 110 letters can only come from a field that stands alone, because a line is
        // ended before a further field would take it past the limit. Such a field gets two lines.
        cell[quoted(std::as_const(words))]
            = YAML::Load(used > line_letters ? "{width: 462, lines: 2}" : "{width: 462}");
        lines.push_back(YAML::Load("[]"));
        lines.back().push_back(cell);
        words.clear();
        used = 0;
    };
    for (const Field* field : fields) {
        const int longest = std::max(column_width(*field), field->type.length);
        // A value up to 110 characters counts half, a longer one in full: a title of 8 letters
        // with a value of 30 takes 8 + 15 = 23, with a value of 120 it takes 128 and so a line for
        // itself.
        const int letters
            = static_cast<int>(field->title.size()) + (longest > line_letters ? longest : longest / 2);
        if (used + letters > line_letters)
            end_line();
        used += letters;
        add_to_list(words, field->title + ": {" + field->name + "}", " · ");
    }
    end_line();
    // Rounded up, so that ten bands are enough: 23 lines make (23 + 9) / 10 = 3 for each band, and
    // the last line, i = 22, falls into R9. Without lines this is 0, but then the loop that
    // divides by it doesn't run.
    const std::size_t lines_each = (lines.size() + most_bands - 1) / most_bands;
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const std::string name = "R" + std::to_string((2 + i / lines_each) % 10) + ending;
        if (!bands[name])
            bands[name] = YAML::Load("{x: 50, style: small, lines: []}");
        bands[name]["lines"].push_back(lines[i]);
    }
}

static Node source_of(const Archive& table, const Fields& fields, std::size_t columns, const char* page)
{
    const std::string code = code_text(table.code);
    // DBCF gives the ending CF, and with it the bands HDCF and ROCF; two tables depart from this
    // pattern.
    const std::string ending = table.code == id("TBCR") ? "C3" : code.substr(2);
    const std::string row = "RO" + ending;
    const std::string header = table.code == id("TBTC") ? "HDT1" : "HD" + ending;
    YAML::Node source = YAML::Load("{layout: " + code + ", page: " + page + ", from: [" + code + "], bands: {"
        + header + ": {role: header, headings: " + row + "}, " + row
        + ": {role: body, columns: " + cells(std::span(fields).first(columns)) + "}}}");
    source["title"] = table.name;
    add_further_lines(source["bands"], std::span(fields).subspan(columns), ending);
    return {source, std::make_shared<const std::string>("the print of data/archives/" + code + ".yaml")};
}

std::vector<Node> table_sources(const Archive& table)
{
    const Fields fields = printed_fields(table);
    if (fields.empty())
        return {};
    std::vector sources {source_of(table, fields, fields.size(), "portrait"),
        source_of(table, fields, fields.size(), "landscape")};
    // With 4 columns and 9 printable fields this adds four sources, with 4, 3, 2 and 1 columns,
    // after the two that show all 9. The clamp matters where fewer fields are printable than the
    // list has columns, as source_of() must not get more columns than fields. It needs at least
    // one field, hence the early return above.
    for (std::size_t columns = std::clamp<std::size_t>(table.columns.size(), 1, fields.size()); columns > 0;
         --columns)
        sources.push_back(source_of(table, fields, columns, "portrait"));
    return sources;
}

// ---- Records with pages

// Its title, then its fields two in a line, each after its own title. Each row of the form begins a line
// unless it has a single field.
static void add_section(
    YAML::Node blocks, const Archive& record, const Section& section, const std::string& title)
{
    YAML::Node block = YAML::Load("{space: 2}");
    YAML::Node line;
    const auto end_line = [&] {
        if (line.size() > 0)
            block["lines"].push_back(line);
        // reset() lets the name refer to a new node. An assignment would change the node that was
        // just put into the block, since yaml-cpp nodes share their content.
        line.reset();
    };
    for (const Row& row : section.rows) {
        // A row of three fields followed by a row of one gives two lines of two: the single field
        // joins the third. Fields that aren't printable take no place.
        if (row.fields.size() > 1)
            end_line();
        for (const Field& shown : row.fields) {
            const Field* field = record.field(shown.id);
            if (!is_printable(field))
                continue;
            YAML::Node label;
            label[quoted(field->title)] = YAML::Load("{width: 120, style: muted}");
            line.push_back(label);
            line.push_back(YAML::Load("{" + field->name + ": {width: 123, align: left}}"));
            // Label and value are separate entries, so four entries are two fields.
            if (line.size() == 4)
                end_line();
        }
    }
    end_line();
    // A section without a printable field leaves no heading behind.
    if (!block["lines"])
        return;
    YAML::Node heading = YAML::Load("{space: 9, style: strong}");
    heading["line"].push_back(quoted(title));
    blocks.push_back(heading);
    blocks.push_back(block);
}

static YAML::Node band_of(const Archive& record, std::span<const FormSource> pages)
{
    YAML::Node band = YAML::Load("{role: body, blocks: []}");
    for (const FormSource& page : pages)
        for (const Section& section : page.sections)
            add_section(band["blocks"], record, section, section.title.empty() ? page.page : section.title);
    return band;
}

static YAML::Node record_source(
    const Archive& record, const std::string& layout, const std::string& header, const std::string& title)
{
    YAML::Node source = YAML::Load("{layout: " + layout + ", from: [" + code_text(record.code) + "], bands: {"
        + header + ": {role: header}}}");
    source["title"] = title;
    return source;
}

std::vector<Node> record_sources(const Archive& record)
{
    const auto file = std::make_shared<const std::string>(
        "the print of data/archives/" + code_text(record.code) + ".yaml");
    const std::span<const FormSource> pages = record.forms;
    std::vector<Node> sources;
    if (record.code == id("TBXF")) {
        const std::string endings[] = {"CO", "CV", "MA", "FA", "EF", "CE", "AQ", "PO"};
        // The first page becomes layout XFCO with the bands HXCO and RXCO, and so on by position.
        // Pages beyond the eighth get no layout, and a change in the order of the pages moves them
        // to other layouts.
        for (std::size_t i = 0; i < std::min(pages.size(), std::size(endings)); ++i) {
            YAML::Node source = record_source(
                record, "XF" + endings[i], "HX" + endings[i], record.name + " · " + pages[i].page);
            source["bands"]["RX" + endings[i]] = band_of(record, pages.subspan(i, 1));
            sources.emplace_back(source, file);
        }
    } else if (record.code == id("SYST")) {
        // Of 10 pages, 4 go to the first band and 6 to the second.
        const std::size_t first = pages.size() * 2 / 5;  // the first ones are the longest
        YAML::Node source = record_source(record, "STAR", "HDSA", record.name);
        source["bands"]["ROSA"] = band_of(record, pages.first(first));
        source["bands"]["ROS2"] = band_of(record, pages.subspan(first));
        sources.emplace_back(source, file);
    }
    return sources;
}

}
