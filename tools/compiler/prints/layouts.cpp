/*
 * Compiles YAML sources into page layouts, gathers them in `built`, and writes them out as
 * resources of the store and as C++ headers. `read` has to run first, since the other two methods
 * just walk what it gathered. It compiles the files under layouts first, then sources made from
 * tables, then those made from records; the last two skip a code that is already in `built`, so a
 * file wins over a made layout. Refusals are caught for each piece of work, so one bad source does
 * not stop the next.
 */
#include "tools/compiler/prints/layouts.h"

#include "kt4/printing/serial_printer.h"
#include "kt4/printing/stored_layout.h"
#include "tools/compiler/code.h"
#include "tools/compiler/declarations.h"
#include "tools/compiler/prints/modules.h"
#include "tools/compiler/prints/printers.h"
#include "tools/compiler/prints/table_source.h"

#include <filesystem>

namespace compiler {

using namespace prints;
using printing::PageLayout;

static constexpr const char* head_file = "layouts/page-head.yaml";
static constexpr const char* printers_file = "layouts/character-printers.yaml";

// True when the key holds `other`. A missing key counts as `usual`, and a third word is refused.
static bool chosen(const Node& source, const char* key, const std::string& usual, const std::string& other)
{
    const Node given = source.find(key);
    if (given && given.text() != usual && given.text() != other)
        given.refuse(std::string(key) + " is " + usual + " or " + other);
    return given && given.text() == other;
}

// A page has room for its header, its footer and any other band.
static void check_heights(std::span<const Band> bands, int height)
{
    // The tallest header at 0 and the tallest footer at 1: the comparison with Role::footer serves
    // as the index.
    int around[2] = {0, 0};
    for (const Band& band : bands)
        if (band.role == Role::header || band.role == Role::footer)
            around[band.role == Role::footer] = std::max(around[band.role == Role::footer], band.height);
    for (const Band& band : bands) {
        const bool between = band.role != Role::header && band.role != Role::footer && !band.top;
        const int top = band.top.value_or(0);
        // A band in the flow must fit between the tallest header and footer, while one with a top
        // is measured from there. A negative top counts from the foot: on a height of 760, a band
        // 120 high at -100 needs 120 + 660 = 780 and is 20 points too high.
        const int needed = band.height + (between ? around[0] + around[1] : top < 0 ? height + top : top);
        if (needed > height)
            band.at.refuse(
                "this band is " + std::to_string(needed - height) + " points too high for the page");
    }
}

static Code first_with(std::span<const Band> bands, Role role)
{
    const auto found = std::ranges::find(bands, role, &Band::role);
    // 0 stands for a layout without a band in this role.
    return found == bands.end() ? 0 : found->id;
}

// The widest band decides for the whole layout: up to 80 characters need no flag, 81 to 96 the
// narrow pitch, 97 and more the narrowest.
static std::int32_t pitch_for(std::span<const Band> bands)
{
    int widest = 0;
    for (const Band& band : bands)
        widest = std::max(widest, widest_line(band));
    return widest > 96 ? printing::layout_flag::narrowest_pitch
        : widest > 80  ? printing::layout_flag::narrow_pitch
                       : 0;
}

// On paper each quantity stands beside its unit: there it is a figure like any other.
static std::vector<Field> as_figures(std::span<const Field> values)
{
    std::vector<Field> figures(values.begin(), values.end());
    for (Field& figure : figures)
        figure.type.in_row = false;
    return figures;
}

static std::string header_of(const Node& source, std::span<const Field> values, std::span<const Band> bands)
{
    const Code code = source["layout"].code();
    const std::string name = code_text(code);
    // The values lie one after the other, so the end of the last is the length of the record.
    const int length = values.empty() ? 0 : values.back().place + values.back().type.length;
    std::string text = "// Made from data/layouts/" + name
        + ".yaml.\n#pragma once\n\n#include \"norvo/prints/band.h\"\n\nnamespace layouts::" + name + " {\n\n"
        + record_declarations(code, length, as_figures(values))
        + "\ninline constexpr norvo::LayoutName<Stored> layout;\n";
    for (const Band& band : bands) {
        if (find_field(values, code_text(band.id)))
            band.at.refuse("a field is called " + code_text(band.id) + " too; give the band another name");
        text += "inline constexpr norvo::BandName<Stored> " + code_text(band.id) + " {"
            + code_literal(band.id) + "};\n";
    }
    return text + "\n}\n";
}

// `values` is a copy on purpose: reading the source adds fields to it, and the caller hands the
// same empty set to the next layout.
static PageLayout compile(const Node& source, const Node& head, Values values, std::string& header)
{
    constexpr Size upright {595, 840};
    source.allow({"layout", "also", "title", "version", "page", "size", "decimals", "margin", "from",
        "fields", "bands"});
    const bool landscape = chosen(source, "page", "portrait", "landscape");
    PageLayout layout {.kind = PageLayout::own_kind,
        .version = source.find("version") ? source["version"].number() : 1,
        .name = source["title"].text(),
        .flags = printing::layout_flag::body_between | (landscape ? printing::layout_flag::landscape : 0),
        .margin = source.find("margin") ? source["margin"].number() : 40};
    stored_text(source["title"], layout.name, 63);
    // With the usual margin of 40 this is 595 - 80 = 515 points upright and 840 - 80 = 760 in
    // landscape.
    layout.width = (landscape ? upright.height : upright.width) - 2 * layout.margin;

    values.read(source);
    const bool own_decimals = chosen(source, "decimals", "all", "own");
    // Reaches the fields that `values.read` has just added. It must come before the modules are
    // made, because the look of an amount depends on it there.
    for (Field& field : values.fields)
        field.own_decimals = own_decimals;
    Bands placing(
        source["bands"], head, values, layout.width, chosen(source, "size", "plain", "small") ? 7.5 : 8.5);
    const std::vector<Band> bands = placing.place();
    check_heights(bands, (landscape ? upright.width : upright.height) - 2 * layout.margin);
    // Checked after placing, because a field of an archive joins the record when it is first
    // named. Beyond this limit the 16-bit places and lengths of the data items would wrap.
    if (values.length > UINT16_MAX)
        source.refuse("the fields take more than 65535 bytes");

    // A span needs its elements side by side, which a deque does not promise, so the fields are
    // copied. `own` is the front of the same list, and places agree in both.
    const std::vector<Field> all(values.fields.begin(), values.fields.end());
    const auto own = std::span(all).first(placing.own_values);
    for (const Band& band : bands)
        layout.modules.push_back(module_of(band, band.has_head || band.heads_group ? std::span(all) : own));
    layout.header = first_with(bands, Role::header);
    layout.footer = first_with(bands, Role::footer);
    layout.body = first_with(bands, Role::body);
    layout.flags |= pitch_for(bands);
    header = header_of(source, own, bands);
    return layout;
}

// Tries the sources in order and answers the first that compiles. A refusal is passed on just from
// the last one, and a table without sources gives no layout. The address tells which source is
// last, so the loop must go by reference.
static std::optional<PageLayout> compile_table(const Archive& table, const Node& head, const Values& values)
{
    const std::vector<Node> sources = table_sources(table);
    for (const Node& source : sources) {
        try {
            std::string header;
            return compile(source, head, values, header);
        } catch (const Refusal&) {
            if (&source == &sources.back())
                throw;
        }
    }
    return {};
}

std::vector<std::string> Layouts::read(
    const std::string& sources, std::span<const Archive> archives, const Dictionary& dictionary)
{
    std::vector<std::string> refusals;
    const auto attempt = [&](const auto& work) {
        try {
            work();
        } catch (const Refusal& refusal) {
            refusals.push_back(refusal.message);
        }
    };
    // Each layout is compiled with the page head, so without it nothing else is tried.
    Node head;
    attempt([&] { head = read_source(sources, head_file); });
    if (!head)
        return refusals;
    const Values values(archives, dictionary);
    for (const std::string& file : source_files(sources, "layouts"))
        if (file == printers_file)
            attempt([&] { printers = read_printers(read_source(sources, file)); });
        else if (file != head_file)
            attempt([&] {
                const Node source = read_source(sources, file);
                Built one {source["layout"].code()};
                // The header names its source file from the code alone, so the two must agree.
                if ("layouts/" + code_text(one.id) + ".yaml" != file)
                    source.refuse("this file must be called " + code_text(one.id) + ".yaml");
                one.layout = compile(source, head, values, one.header);
                // These codes get a copy of the layout but no header. The copies must be made
                // before `one` is moved away.
                if (const Node others = source.find("also"))
                    for (const Node& other : others.list())
                        built.push_back({other.code(), one.layout});
                built.push_back(std::move(one));
            });
    for (const Archive& table : archives)
        if (table.is_table() && table.has_card() && !table.has_pages()
            && std::ranges::count(built, table.code, &Built::id) == 0)
            attempt([&] {
                if (auto layout = compile_table(table, head, values))
                    built.push_back({table.code, std::move(*layout)});
            });
    for (const Archive& record : archives)
        attempt([&] {
            std::string header;
            for (const Node& source : record_sources(record))
                if (const Code code = source["layout"].code();
                    std::ranges::count(built, code, &Built::id) == 0)
                    built.push_back({code, compile(source, head, values, header)});
        });
    return refusals;
}

// Bands of different layouts may have one name, so their resources are counted.
void Layouts::store(StoreWriter& store) const
{
    for (const auto& [number, description] : printers)
        store.add(printing::printer_resource, number, description);
    // Numbers run on through all layouts: if the first has three bands it takes 1 to 3, and the
    // second starts at 4. Each layout is stored with the numbers of its own modules.
    Code next = 1;
    for (const Built& one : built) {
        std::vector<Code> numbers;
        for (const printing::Module& module : one.layout.modules) {
            store.add(printing::module_resource, static_cast<std::int32_t>(next), stored_module(module));
            numbers.push_back(next++);
        }
        store.add(
            printing::layout_resource, static_cast<std::int32_t>(one.id), stored_layout(one.layout, numbers));
    }
}

void Layouts::write_headers(const std::string& folder) const
{
    std::filesystem::create_directories(folder);
    // Layouts made from tables or records, and those under `also`, have an empty header and are
    // passed over.
    for (const Built& one : built)
        if (!one.header.empty())
            write_if_changed(folder + "/" + code_text(one.id) + ".h", one.header);
}

}
