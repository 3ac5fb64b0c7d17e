#include "tools/compiler/prints/table_source.h"

#include "tools/compiler/form.h"

#include <algorithm>

namespace compiler::prints {

using Fields = std::vector<const Field*>;

// What its card shows, in the card's order; the columns of its list come first.
static Fields printed_fields(const Archive& table)
{
    Fields fields;
    const auto add = [&](const Field* field) {
        if (field && !field->hidden && !field->keep && !field->masked && !field->name.empty()
            && field->type.kind != Kind::raw && field->type.kind != Kind::bits
            && field->type.length <= static_cast<int>(display::width_mask)
            && std::ranges::count(fields, field) == 0)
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
    for (const Field* field : fields)
        list += (list.empty() ? "" : ", ") + field->name + (field->type.length > 100 ? ": {lines: 2}" : "");
    return "[" + list + "]";
}

static YAML::Node quoted(const std::string& text)
{
    YAML::Node node(text);
    node.SetTag("!");
    return node;
}

// What isn't a column stands under them, each value after its title, in one or more thirds of a line.
static YAML::Node further_lines(std::span<const Field* const> fields)
{
    constexpr int thirds = 3;
    constexpr int third_width = 154;
    constexpr int third_letters = 46;
    YAML::Node lines;
    int used = thirds;
    for (const Field* field : fields) {
        const int letters
            = static_cast<int>(field->title.size()) + std::max(column_width(*field), field->type.length);
        const int needed = 1 + letters / third_letters;
        const int taken = std::min(needed, thirds);
        if ((used += taken) > thirds) {
            lines.push_back(YAML::Node(YAML::NodeType::Sequence));
            used = taken;
        }
        YAML::Node options;
        options["width"] = taken * third_width - 7;
        options["lines"] = needed > thirds ? 2 : 1;
        YAML::Node cell;
        cell[quoted(field->title + ": {" + field->name + "}")] = options;
        lines[lines.size() - 1].push_back(cell);
    }
    YAML::Node blocks = YAML::Load("[{x: 50, style: small}]");
    blocks[0]["lines"] = lines;
    return blocks;
}

static Node source_of(const Archive& table, const Fields& fields, std::size_t columns, const char* page)
{
    const std::string code = code_text(table.code);
    const std::string row = "RO" + code.substr(2);
    YAML::Node source = YAML::Load("{layout: " + code + ", page: " + page + ", from: [" + code
        + "], bands: {HD" + code.substr(2) + ": {role: header, headings: " + row + "}, " + row
        + ": {role: body, columns: " + cells(std::span(fields).first(columns)) + "}}}");
    source["title"] = table.name;
    if (columns < fields.size())
        source["bands"][row]["blocks"] = further_lines(std::span(fields).subspan(columns));
    return {source, std::make_shared<const std::string>("the print of data/archives/" + code + ".yaml")};
}

std::vector<Node> table_sources(const Archive& table)
{
    const Fields fields = printed_fields(table);
    if (fields.empty())
        return {};
    std::vector sources {source_of(table, fields, fields.size(), "portrait"),
        source_of(table, fields, fields.size(), "landscape")};
    for (std::size_t columns = std::clamp<std::size_t>(table.columns.size(), 1, fields.size()); columns > 0;
         --columns)
        sources.push_back(source_of(table, fields, columns, "portrait"));
    return sources;
}

}
