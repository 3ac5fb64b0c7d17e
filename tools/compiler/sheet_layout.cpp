/*
 * Computes where the fields of a table or a strip stand and how large the whole becomes. A table
 * is measured in pixels, column by column, from the first row of its first section. A strip is
 * measured in cells: the widest label and field of each column are found over all rows first, then
 * the room for names beside codes is cut until the strip fits, and then the fields are placed. In
 * both, fill_record() completes the form once its fields are in.
 */
#include "tools/compiler/sheet_layout.h"

#include "kt4/forms/look.h"
#include "tools/compiler/measure.h"

#include <algorithm>

namespace compiler {

namespace measure = forms::measure;

// ---- Tables

static int column_pixels(const Field& field)
{
    constexpr int longest_text = 24;  // more only where there is room to spare
    constexpr int button = 18;
    const bool is_text = item_type_of(field.type) == item_type::text;
    const int letters = field.show ? field.show : std::min(visible_width(field), longest_text);
    const bool wide_letters = is_text && (field.capitals || field.type.archive || letters < longest_text);
    // Short texts, capitals and codes count 8.5 pixels a letter, the rest 7: a plain text of 10
    // letters takes 10 * 17 / 2 = 85, a number of 10 takes 70, and a text at the limit of 24 takes
    // 168. Fields with an archive or a list add their button.
    const int text
        = letters * (wide_letters ? 17 : 14) / 2 + (field.type.archive || field.type.list ? button : 0);
    return std::max(text, text_width(field.title, 12) + 6) + 2 * measure::cell_margin;
}

PlacedForm place_table(const FormSource& source)
{
    PlacedForm placed;
    const bool figures = source.zone != Zone::page;
    int width = figures ? 0 : measure::row_number + measure::scroll_bar;
    for (const Field& field : source.sections.front().rows.front().fields) {
        forms::FormField column = form_field(field);
        // The exclusive or clears the mark, which is known to be set here, and turns the combo
        // flag on where it was off.
        if (column.flags & forms::field_flag::mark)  // a cell says yes or no in words
            column.flags ^= forms::field_flag::mark | forms::field_flag::combo;
        column.column = column_pixels(field);
        width += column.column;
        placed.form.fields.push_back(std::move(column));
    }
    fill_record(source, placed.form);
    constexpr Kt2DisplayItem as_the_company_counts = display::first_class >> 1 | display::round;
    const std::vector<Field> fields = form_fields(source);
    for (std::size_t i = 0; i < fields.size(); ++i)
        placed.form.display[i] |= fields[i].type.kind == Kind::quantity ? as_the_company_counts : 0;
    placed.form.flags |= forms::form_flag::table | (figures ? forms::form_flag::figures : 0);
    if (!source.title.empty())
        placed.form.groups.push_back({source.title, 0, 0, 1});
    // Used for figures alone: 5 shown rows under a title make 5 + 1 + 1 = 7 lines. On a page the
    // height comes from the header and the rows, whatever the title.
    const int lines = source.shown_rows + 1 + !source.title.empty();
    placed.size = {width,
        figures ? lines * measure::figure_row : measure::header + source.shown_rows * measure::table_row};
    placed.page_height = placed.size.height;
    return placed;
}

// ---- Strips

namespace {

// In cells.
struct StripColumn {
    int label = 0;
    int field = 0;  // the widest
    int code = 0;   // the widest that has a name beside it

    // With label 10, field 12 and code 6, a name room of 24 gives 10 + 30 + 4 = 44 cells, and none
    // gives 10 + 12 + 4 = 26. A column without codes doesn't depend on the name room.
    int width(int name_room) const { return label + std::max(field, code ? code + name_room : 0) + 4; }
};

}

static std::vector<StripColumn> strip_columns(const std::vector<Row>& rows)
{
    std::vector<StripColumn> columns;
    for (const Row& row : rows) {
        // Rows may differ in length; the columns grow to the longest row and never shrink.
        columns.resize(std::max(columns.size(), row.fields.size()));
        for (std::size_t i = 0; i < row.fields.size(); ++i) {
            const Field& field = row.fields[i];
            StripColumn& column = columns[i];
            column.label = std::max(column.label, label_cells(field.title));
            column.field = std::max(column.field, form_field(field).width);
            column.code = std::max(column.code, field.type.archive ? form_field(field).width : 0);
        }
    }
    return columns;
}

static int strip_width(const std::vector<StripColumn>& columns, int name_room)
{
    int cells = 0;
    for (const StripColumn& column : columns)
        cells += column.width(name_room);
    // Each column ends with a gap of 4 cells; after the last one a single cell is kept, so columns
    // of 44 and 26 take 67 cells and the ring.
    return (cells - 3) * measure::cell + measure::ring;
}

PlacedForm place_strip(const FormSource& source, int width)
{
    if (source.sections.size() != 1)
        source.at.refuse("over and under a table there is no room for groups; write plain 'rows:'");
    const std::vector<Row>& rows = source.sections.front().rows;
    const auto columns = strip_columns(rows);
    // One name room serves all columns, and it falls a cell at a time, so the largest that fits is
    // found. If the strip is too wide even at 0, the rows themselves must change.
    int name_room = 24;
    while (name_room > 0 && strip_width(columns, name_room) > width)
        --name_room;
    if (strip_width(columns, name_room) > width)
        source.at.refuse(
            "these rows are wider than the window; put fewer fields into each, or lower 'show:'");

    PlacedForm placed;
    int line = source.title.empty() ? 0 : 1;
    for (const Row& row : rows) {
        int left = 0;
        // Advances by the column's width and not by the field's, which keeps fields of different
        // rows under each other.
        for (std::size_t i = 0; i < row.fields.size(); left += columns[i++].width(name_room)) {
            forms::FormField field = form_field(row.fields[i]);
            field.label_column = left;
            field.column = left + columns[i].label;
            field.line = line;
            // Totals are stretched to the widest field of their column, so that their right edges
            // meet.
            field.width = source.zone == Zone::totals ? columns[i].field : field.width;
            placed.form.fields.push_back(std::move(field));
        }
        ++line;
    }
    fill_record(source, placed.form);
    placed.form.flags |= (source.zone != Zone::page ? forms::form_flag::figures : 0)
        | (source.zone == Zone::totals ? forms::form_flag::totals : 0);
    // A single untitled row on a page still gets 2 lines; with a title it has 2 anyway.
    const int least_lines = source.zone == Zone::page ? 2 : 1;  // a refusal stands in the other one
    placed.size = {strip_width(columns, name_room), std::max(line, least_lines) * measure::step};
    if (!source.title.empty())
        placed.form.groups.push_back({source.title, 0, 0, placed.size.width / measure::cell});
    placed.page_height = placed.size.height;
    return placed;
}

}
