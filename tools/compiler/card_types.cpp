/*
 * Turns the YAML description of a card into forms and types, and writes those types out as C++
 * tables. Which columns a form gets depends on its 'table:' entry, and a form for the current row
 * borrows them from a table of rows read before it. The types are read after the forms, because
 * they refer to forms by their index in the archive. Each type gets its pages and object codes
 * first and is checked before it is stored. Writing the tables needs the finished archive and
 * leaves it unchanged.
 */
#include "tools/compiler/card_types.h"

#include "tools/compiler/declarations.h"
#include "tools/compiler/form.h"

#include <algorithm>
#include <filesystem>
#include <ranges>
#include <set>
#include <sstream>

namespace compiler {

// ---- Forms

static Layout layout_of_rows(const Node& of, const Archive& archive, const std::string& sources)
{
    if (of.code() != archive.rows)
        of.refuse("a card has the rows of one archive; name that one with 'detail:' in its record");
    const std::string file = "archives/" + code_text(archive.rows) + ".yaml";
    if (!std::filesystem::exists(sources + "/" + file))
        of.refuse("there is no record " + of.text() + "; see data/archives");
    // The record of the rows is read from its source on the spot, so the form doesn't depend on
    // that archive having been loaded earlier.
    const Archive rows = read_record_of(read_source(sources, file));
    return {rows.length, rows.fields};
}

// Searches backwards, so that with several tables of rows the nearest one gives its columns. The
// last line has no return after it: refuse doesn't come back.
static Layout rows_before(const Node& at, const Archive& archive)
{
    for (const FormSource& form : archive.forms | std::views::reverse)
        if (form.role == FormRole::rows)
            return {form.length, form_fields(form)};
    at.refuse("no table of the card's rows stands before this form; move it behind that one");
}

// Four cases: without 'table:' the form shows the archive's own fields, a table without 'of:'
// starts from an empty layout, 'of: row' takes the columns of the rows before it, and any other
// name must be that of the archive's rows.
FormSource read_card_form(
    const Node& at, std::string object, const Archive& archive, const std::string& sources)
{
    const Node table = at.find("table");
    if (!table)
        return read_form(at, std::move(object), archive.fields);
    const Node of = table.find("of");
    if (!of)
        return read_table(at, std::move(object), FormRole::table, {});
    if (of.text() == "row")
        return read_table(at, std::move(object), FormRole::current_row, rows_before(of, archive));
    return read_table(at, std::move(object), FormRole::rows, layout_of_rows(of, archive, sources));
}

// ---- Types

static std::size_t form_named(const Node& name, const Archive& archive)
{
    const auto found = std::ranges::find(archive.forms, name.text(), &FormSource::object);
    if (found == archive.forms.end())
        name.refuse("there is no 'form " + name.text() + ":' in this archive");
    // An index stays right when the vector of forms grows, which a pointer would not.
    return static_cast<std::size_t>(found - archive.forms.begin());
}

// A form that several types have stands in the window once for each.
static Code object_of(const Archive& archive, std::size_t form)
{
    std::string name = archive.forms[form].object;
    // The type being added isn't in archive.types yet, so the size is its index. A form that an
    // earlier type has already gets that type number as its first letter: "abcd" stays so in the
    // first type and becomes "2bcd" in the second.
    for (const CardType& type : archive.types)
        if (std::ranges::count(type.forms, form, &CardType::Member::form))
            name[0] = static_cast<char>('1' + archive.types.size());
    return to_code(name);
}

// The type must have a form, since the first one is looked at without a test.
static void check_type(const CardType& type, const Archive& archive)
{
    const FormSource& first = archive.forms[type.forms.front().form];
    if (first.role != FormRole::values || first.zone != Zone::page)
        first.at.refuse("a card begins with a form of its own fields; put that one first");
    std::set<Code> shown;
    int tables_of_rows = 0;
    for (const CardType::Member& member : type.forms) {
        const FormSource& form = archive.forms[member.form];
        // The comparison adds 0 or 1, so the sum is also how many tables of rows have come so far.
        // The next check relies on this to refuse a current row that stands before its table.
        if ((tables_of_rows += form.role == FormRole::rows) > 1)
            form.at.refuse("a card has one table of its rows; write 'types:' for cards of several kinds");
        if (form.role == FormRole::current_row && tables_of_rows == 0)
            form.at.refuse("no table of the card's rows stands before this form in its type");
        if (form.role != FormRole::values)
            continue;
        // Only the card's own values are compared; a column of a table may have the same id as one
        // of them.
        for (const Field& field : form_fields(form))
            if (!shown.insert(field.id).second)
                form.at.refuse(field.name + " stands in another form of this card; remove one");
    }
}

static void add_type(Archive& archive, std::string name, const std::vector<std::size_t>& forms)
{
    CardType type {std::move(name)};
    for (const std::size_t form : forms) {
        const FormSource& source = archive.forms[form];
        // A named tab opens a page, and forms without one join the page before. With forms tabbed
        // "A", untabbed, tabbed "B" and one in the foot, the pages are "A" and "B" and the forms
        // get 1, 1, 2 and 0, where 0 means outside the pages.
        if (type.pages.empty() || (source.zone == Zone::page && !source.tab.empty()))
            type.pages.push_back(source.tab);
        const int page = source.zone == Zone::page ? static_cast<int>(type.pages.size()) : 0;
        type.forms.push_back({form, object_of(archive, form), page});
    }
    // A single page needs no name, as it gets no tabs.
    if (type.pages.size() > 1 && type.pages[0].empty())
        archive.forms[forms[0]].at.refuse("this card has several pages; name the first one with 'tab:'");
    // Storing comes last, because object_of takes the size of archive.types as the index of this
    // type.
    check_type(type, archive);
    archive.types.push_back(std::move(type));
}

void read_types(const Node& types, Archive& archive)
{
    // object_of writes a type's number as one digit, so nine is the most it can tell apart.
    constexpr std::size_t most_types = 9;
    if (archive.forms.empty())
        return;
    // Such an archive gets one unnamed type with its first form alone, whatever 'types:' holds.
    if (archive.has_pages())
        return add_type(archive, {}, {0});
    // What none of them shows is among the card's values all the same.
    if (archive.has_several_forms())
        for (FormSource& form : archive.forms)
            if (form.role == FormRole::values)
                std::erase_if(form.hidden, [](const Field& field) { return !field.of_form; });
    if (!types) {
        std::vector<std::size_t> all;
        for (std::size_t form = 0; form < archive.forms.size(); ++form)
            all.push_back(form);
        return add_type(archive, {}, all);
    }
    for (const auto& [name, names] : types.pairs()) {
        std::vector<std::size_t> forms;
        for (const Node& form : names.list())
            forms.push_back(form_named(form, archive));
        // Tested before adding: the ninth type comes when eight are stored and passes, the tenth
        // is refused.
        if (forms.empty() || archive.types.size() == most_types)
            name.refuse("an archive has nine types at most, each with a form at least");
        add_type(archive, name.text(), forms);
    }
}

// ---- What the program knows of them

static std::vector<Field> unshown_fields(const CardType& type, const Archive& archive)
{
    // Begins with all fields and strikes out those marked keep and those that a form of this type
    // shows, so each type gets a list of its own.
    std::vector<Field> fields = archive.fields;
    std::erase_if(fields, std::mem_fn(&Field::keep));
    for (const CardType::Member& member : type.forms)
        if (const FormSource& form = archive.forms[member.form]; form.role == FormRole::values)
            for (const Field& shown : form_fields(form))
                std::erase_if(fields, [&](const Field& field) { return field.id == shown.id; });
    return archive.has_pages() ? std::vector<Field>() : fields;
}

// Answers how the table is named.
static std::string write_fields(std::ostream& out, const std::string& name, std::span<const Field> fields)
{
    // C++ has no arrays without elements, so nothing is written and the answer is an empty
    // initializer.
    if (fields.empty())
        return "{}";
    out << "static constexpr Field " << name << "[] = {\n";
    for (const Field& field : fields)
        out << "    " << field_literal(field) << ",\n";
    out << "};\n";
    return name;
}

static std::string_view role_name(FormRole role)
{
    // The order must be that of the enumerators in FormRole, whose value is the index, and the
    // spelling theirs too, as the names go into C++ source.
    static constexpr std::string_view names[] = {"values", "rows", "current_row", "table"};
    return names[static_cast<int>(role)];
}

// Answers the type's line in the table of types.
static std::string write_type(
    std::ostream& out, const std::string& name, const CardType& type, const Archive& archive)
{
    int page_of_rows = 0;  // more of the current row is seen only with them
    out << "static constexpr CardForm " << name << "_forms[] = {\n";
    for (const CardType::Member& member : type.forms) {
        const FormSource& form = archive.forms[member.form];
        // check_type has made sure that the rows come before the current row, so this page is
        // known when that form's line is written. With the rows on page 2, a current row in the
        // foot is written with 2 instead of its own 0.
        if (form.role == FormRole::rows)
            page_of_rows = member.page;
        out << "    {" << code_literal(member.object) << ", " << form.number
            << ", FormRole::" << role_name(form.role) << ", "
            << (form.role == FormRole::current_row ? page_of_rows : member.page) << ", " << form.most
            << "},\n";
    }
    out << "};\n";
    // Written only now that the array of forms is closed, since both go to the same stream.
    const std::string unshown = write_fields(out, name + "_unshown", unshown_fields(type, archive));
    return "{" + name + "_forms, " + unshown + "}";
}

std::string types_source(const Archive& archive)
{
    const std::string name = code_text(archive.code);
    std::ostringstream out;
    // The lines are gathered apart while write_type puts the arrays they name into out, because
    // C++ wants those declared before the table.
    std::string lines;
    for (std::size_t i = 0; i < archive.types.size(); ++i)
        lines += "    " + write_type(out, name + "_" + std::to_string(i + 1), archive.types[i], archive)
            + ",\n";
    out << "static constexpr CardType " << name << "_types[] = {\n" << lines << "};\n";
    return out.str();
}

}
