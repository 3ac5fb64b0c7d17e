// Forms as the sources write them: their rows, groups and tabs, and what code relies on.
#include "tools/compiler/form.h"

#include "kt4/base/text.h"

#include <algorithm>
#include <set>
#include <sstream>
#include <utility>

namespace compiler {

// Image fields that the record doesn't store: id: [type, title, {options}]
static std::vector<Field> read_own_fields(const Node& only)
{
    // Options come last because they may set bits, which need the length from the type, and may
    // replace a title given in second place.
    std::vector<Field> fields;
    for (const auto& [name, line] : only.pairs()) {
        const auto parts = line.list();
        if (parts.empty() || parts.size() > 3)
            line.refuse("a field of the form needs [type, title] and may have {options}");
        Field field;
        name_field(field, name);
        field.of_form = true;
        field.type = read_type(parts[0]);
        if (parts.size() > 1)
            field.title = parts[1].text();
        if (parts.size() > 2)
            read_options(parts[2], field);
        fields.push_back(field);
    }
    return fields;
}

// 'with:' gives fields other options in this form: id: {options}
static std::vector<Field> with_options(const Node& form, std::vector<Field> fields)
{
    // The fields came in by value, so the changes hold for this form alone. Options not named here
    // keep what the record gave them, and a field from 'only' can't be reached this way.
    if (const Node with = form.find("with"))
        for (const auto& [name, options] : with.pairs()) {
            const Field* field = find_field(fields, name.text());
            if (!field)
                name.refuse("'" + name.text() + "' is no field of this form's record");
            read_options(options, fields[static_cast<std::size_t>(field - fields.data())]);
        }
    return fields;
}

namespace {

// Hands out fields to the rows of one form and remembers which are gone. One reader must serve all
// parts of a form, so that a field used twice is noticed across them, and hidden() must be asked
// after the last row, since it returns what the rows left over.
class FormReader {
public:
    FormReader(std::vector<Field> record, std::vector<Field> own_fields)
        : stored(std::move(record))
        , own(std::move(own_fields))
    {
    }

    // Rows of ids; among them 'Title: [rows]' begins a group of its own, and 'Title | Days | Share: [rows]'
    // one with headings.
    void read(const Node& list, const std::string& title, bool tab, std::vector<Section>& sections)
    {
        // 'Title | Days | Share' gives the title 'Title' and the headings 'Days' and 'Share'. An
        // empty title leaves both empty.
        std::istringstream titles(title);
        Section& section = sections.emplace_back(Section {.tab = tab});
        std::getline(titles, section.title, '|');
        for (std::string heading; std::getline(titles, heading, '|');)
            section.headings.emplace_back(trim(heading));
        section.title = trim(section.title);
        // Kept as an index because a group inside the list adds to sections, which can move them
        // and leave the reference above dangling.
        const std::size_t own_section = sections.size() - 1;
        for (const Node& line : list.list()) {
            if (line.is_map()) {
                // A group becomes a section behind this one, not inside it, so the result is flat.
                // A list made of groups alone leaves its own section without rows.
                for (const auto& [name, rows] : line.pairs())
                    read(rows, name.text(), false, sections);
                continue;
            }
            // Once a group has been added, back() is that group, and a plain row would land in it
            // instead of here.
            if (sections.size() > own_section + 1)
                line.refuse("rows stand before the groups; move this one up, or into a group");
            sections.back().rows.push_back(row_of(line));
            // The first row decides; later rows may be shorter. Two headings over a first row of
            // one field are refused.
            if (sections.back().headings.size() > sections.back().rows.front().fields.size())
                line.refuse("its group has more headings than this row has fields");
        }
    }

    Row row_of(const Node& line)
    {
        Row row {line, {}};
        for (const std::string& word : line.words())
            row.fields.push_back(take(line, word));
        return row;
    }

    // The form's own fields come first, then the record's, both in the order they were declared.
    // An own field that no row uses must be marked hidden, so none is lost by oversight; a stored
    // one that is neither used nor hidden is simply left out.
    std::vector<Field> hidden() const
    {
        std::vector<Field> result;
        for (const Field& field : own) {
            if (taken.contains(field.id))
                continue;
            if (!field.hidden)
                field.at.refuse(field.name + " stands in no row; add it to one, or mark it {hidden: yes}");
            result.push_back(field);
        }
        for (const Field& field : stored)
            if (field.hidden && !taken.contains(field.id))
                result.push_back(field);
        return result;
    }

private:
    const Field& take(const Node& line, const std::string& word)
    {
        // The form's own fields are searched first, so one of them wins over a stored field with
        // the same name.
        const Field* found = find_field(own, word);
        if (!found) {
            found = find_field(stored, word);
            if (!found)
                line.refuse("the row names '" + word + "', which is neither in 'fields:' nor in 'only:'");
            if (found->keep)
                line.refuse(word + " is marked {keep: yes} and can't stand in a form");
        }
        // The id is compared, not the word, so a field named once by its id and once by its second
        // name still counts as twice.
        if (!taken.insert(found->id).second)
            line.refuse(word + " stands in this form already; remove it from one of the rows");
        return *found;
    }

    // Both stay const because take returns references into them.
    const std::vector<Field> stored;
    const std::vector<Field> own;
    std::set<Code> taken;
};

}

// 'image: 120' or 'row: 120' speaks of the whole and is kept with field 0, the sign that
// check_expectations goes by. Other names are ids, each with an offset, a number or both. Nothing
// is compared yet, as the rows' final places aren't known here.
static void read_expectations(const Node& expect, FormSource& form)
{
    for (const auto& [name, value] : expect.pairs()) {
        const std::string what = name.text();
        if (what == "together") {
            for (const Node& group : value.list()) {
                auto& ids = form.together.emplace_back();
                for (const Node& id : group.list())
                    ids.push_back(id.code());
            }
        } else if (what == "image" || what == "row") {
            form.expected.push_back({name, 0, what, value.number()});
        } else {
            for (const auto& [kind, number] : value.pairs()) {
                if (kind.text() != "offset" && kind.text() != "number")
                    kind.refuse("of a field, 'offset' and 'number' can be expected");
                form.expected.push_back({name, name.code(), kind.text(), number.number()});
            }
        }
    }
}

// What every form says of itself.
static FormSource read_place(const Node& at, std::string object)
{
    FormSource form;
    form.at = at;
    form.object = std::move(object);
    form.number = at["id"].number();
    if (const Node tab = at.find("tab"))
        form.tab = tab.text();
    if (const Node title = at.find("title"))
        form.title = title.text();
    // Without 'in' the zone stays as FormSource sets it.
    if (const Node in = at.find("in")) {
        if (in.text() != "foot" && in.text() != "totals")
            in.refuse("a form stands on a page, 'in: foot' or 'in: totals'");
        form.zone = in.text() == "foot" ? Zone::foot : Zone::totals;
    }
    return form;
}

static Field& column_called(const std::string& name, std::vector<Field>& columns, const Node& at)
{
    const Field* column = find_field(columns, name);
    if (!column)
        at.refuse("'" + name + "' is none of the table's columns");
    // find_field gives a const pointer; its distance from the start leads back to the element that
    // may be changed.
    return columns[static_cast<std::size_t>(column - columns.data())];
}

// In a table, required has another use: it marks the columns that count as filled. A source that
// sets it is therefore refused first, before the marks below would make the two impossible to tell
// apart.
static void mark_filled(const Node& table, std::vector<Field>& columns)
{
    const Node filled = table.find("filled");
    for (const Field& column : columns)
        if (column.required)
            column.at.refuse(column.name
                + " is a column of rows, where {required: yes} says nothing: its blanks are refused by "
                  "'saving' in the card's row_rules");
    // Without 'filled' the first column stands in for it, so columns must not be empty; read_table
    // sees to that before it calls.
    for (const std::string& word : filled ? filled.words() : std::vector {columns.front().name})
        column_called(word, columns, filled).required = true;
    if (const Node amounts = table.find("amounts")) {
        for (const std::string& word : amounts.words()) {
            Field& column = column_called(word, columns, amounts);
            // An amount is marked as filled too, and follows sets it apart from the columns named
            // by 'filled'.
            column.required = column.follows = true;
        }
    }
}

// A row is its stored record with the table's own columns behind it, so nothing of the record is lost.
FormSource read_table(const Node& at, std::string object, FormRole role, Layout of)
{
    at.allow({"id", "tab", "in", "title", "only", "with", "table"});
    const Node table = at["table"];
    table.allow({"of", "columns", "filled", "amounts", "shown", "most"});
    FormSource form = read_place(at, std::move(object));
    form.role = role;
    if (role == FormRole::current_row && at.find("only"))
        at["only"].refuse("the table of the rows declares their fields; move these there, {hidden: yes}");
    // Set after read_place, so it overrides whatever 'in' said.
    if (role == FormRole::current_row)
        form.zone = Zone::foot;
    std::vector<Field> own = at.find("only") ? read_own_fields(at["only"]) : std::vector<Field> {};
    form.length = of.length;
    // exchange hands back the old length as the place and stores the new one. Behind a record of
    // 64 bytes, own fields of 8 and 2 bytes get places 64 and 72, and the length becomes 74.
    for (Field& field : own)
        field.place = std::exchange(form.length, form.length + field.type.length);
    std::vector<Field> stored = std::move(of.fields);
    // Hidden by default, so that hidden() later returns each stored field that isn't a column.
    // keep is cleared because take would refuse such a column and the table must hold the record
    // whole. All this comes before 'with', whose options may still change it.
    for (Field& field : stored) {
        field.hidden = true;
        field.keep = field.of_form = false;
    }
    FormReader reader(with_options(at, std::move(stored)), std::move(own));
    Row columns = reader.row_of(table["columns"]);
    if (columns.fields.empty())
        table.refuse("a table needs a column at least");
    mark_filled(table, columns.fields);
    form.sections.push_back({{}, false, {std::move(columns)}});
    // The columns are taken by now; asked earlier, this would list them a second time.
    form.hidden = reader.hidden();
    // The current row is tested first, since its zone is foot and it would otherwise get 2.
    const int usual_rows = role == FormRole::current_row ? 1 : form.zone == Zone::page ? 10 : 2;
    form.shown_rows = table.find("shown") ? table["shown"].number() : usual_rows;
    form.most = table.find("most") ? table["most"].number() : 0;
    return form;
}

FormSource read_form(const Node& at, std::string object, const std::vector<Field>& stored)
{
    at.allow({"id", "page", "tab", "in", "title", "only", "with", "fields", "rows", "tabs", "grid", "expect",
        "enter"});
    FormSource form = read_place(at, std::move(object));
    if (const Node page = at.find("page"))
        form.page = page.text();
    // 'only' and 'fields' mean the same here; where both are given, 'only' is read.
    const Node only = at.find("only") ? at.find("only") : at.find("fields");
    FormReader reader(with_options(at, stored), only ? read_own_fields(only) : std::vector<Field> {});
    if (const Node rows = at.find("rows"))
        reader.read(rows, {}, false, form.sections);
    // Sections follow in a fixed order, rows, tabs, grid, wherever the source puts them, and
    // form_fields numbers the fields by it.
    if (const Node tabs = at.find("tabs"))
        for (const auto& [title, rows] : tabs.pairs())
            reader.read(rows, title.text(), true, form.sections);
    if (const Node grid = at.find("grid")) {
        grid.allow({"rows", "shown", "fields"});
        form.rows = grid["rows"].number();
        form.shown_rows = grid["shown"].number();
        reader.read(grid["fields"], {}, false, form.sections);
    }
    // After rows, tabs and grid, because any of them may still take a field.
    form.hidden = reader.hidden();
    if (const Node enter = at.find("enter"))
        form.enter_presses = enter.yes();
    if (const Node expect = at.find("expect"))
        read_expectations(expect, form);
    return form;
}

// The order is the form's contract with code: rows as written, then hidden fields. form_items
// takes numbers and packed offsets from it, so moving a row shifts what comes after.
std::vector<Field> form_fields(const FormSource& form)
{
    std::vector<Field> fields;
    for (const Section& section : form.sections)
        for (const Row& row : section.rows)
            fields.insert(fields.end(), row.fields.begin(), row.fields.end());
    fields.insert(fields.end(), form.hidden.begin(), form.hidden.end());
    return fields;
}

std::vector<Kt2DataItem> form_items(const FormSource& form)
{
    std::vector<Kt2DataItem> items;
    std::uint16_t offset = 0;
    for (const Field& field : form_fields(form)) {
        const auto length = static_cast<std::uint16_t>(field.type.length);
        // A form of values is packed: lengths 4, 8 and 2 give offsets 0, 4 and 12. Other roles
        // keep each field at its place in the record, whatever the order of the columns.
        if (form.role != FormRole::values)
            offset = static_cast<std::uint16_t>(field.place);
        items.push_back({field.id, item_type_of(field.type), length, offset, 1});
        offset = static_cast<std::uint16_t>(offset + length);
    }
    return items;
}

void check_expectations(const FormSource& form)
{
    const auto items = form_items(form);
    const auto place_of = [&](const Node& at, Code id) {
        // Hidden fields are among the items, so they can be expected as well.
        const auto found = std::ranges::find(items, id, &Kt2DataItem::id);
        if (found == items.end())
            at.refuse(code_text(id) + " is expected here, but stands in no row");
        return found - items.begin();
    };
    // The end of the last item, which in a packed form is the size of the whole: offset 12 and
    // length 2 make 14.
    const int length = items.empty() ? 0 : items.back().offset + items.back().length;
    for (const Expectation& expected : form.expected) {
        int is = length;
        if (expected.field) {
            // Numbers count from 1, so the first item, at place 0, is number 1.
            const auto place = place_of(expected.at, expected.field);
            is = expected.what == "number" ? static_cast<int>(place) + 1
                                           : items[static_cast<std::size_t>(place)].offset;
        }
        if (is != expected.value)
            expected.at.refuse("code relies on " + expected.what + " " + std::to_string(expected.value)
                + ", but it is " + std::to_string(is)
                + "; put the rows back in their order, or change the code first");
    }
    // Neighbours are compared in pairs: items at places 3, 4 and 5 pass, 3 and 5 don't. A group of
    // one id has no pair and isn't looked up at all.
    for (const auto& group : form.together)
        for (std::size_t i = 1; i < group.size(); ++i)
            if (place_of(form.at, group[i]) != place_of(form.at, group[i - 1]) + 1)
                form.at.refuse(code_text(group[i]) + " must follow " + code_text(group[i - 1])
                    + " at once: code reads both");
}

}
