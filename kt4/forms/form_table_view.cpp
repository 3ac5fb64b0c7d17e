// Tables as they are seen. One that holds figures (form_flag::figures) has a title instead of lines, numbers
// and grounds.
#include "kt4/base/shares.h"
#include "kt4/forms/form_fit.h"
#include "kt4/forms/form_table.h"

#include <algorithm>
#include <numeric>
#include <ranges>

using namespace forms;
using platform::Painter;

// Lays out, finds and paints the cells of a table. fit_table works out the scroll range, the cell
// margin and the column edges from the form's place; the places of cells, cell_at and the painting
// read these, so it has to run again after the place, the rows or the fields have changed.
// paint_table does so itself, then goes from the titles through the grounds and values of each
// seen row to the active field. Rows count from 1, the scroll position from 0, and column edges
// from the left of the form's place.
static bool is_ruled(const FMDesc& form)
{
    return !(form.definition.flags & form_flag::figures);
}

static int row_height(const FMDesc& form)
{
    return is_ruled(form) ? measure::table_row : measure::figure_row;
}

static Rect header_of(const FMDesc& form)
{
    Rect header = form.place;
    // Leaves one line free above the titles, where paint_header puts the title of the first group.
    if (!is_ruled(form) && !form.definition.groups.empty())
        header.top += measure::figure_row;
    header.bottom = header.top + (is_ruled(form) ? measure::header : measure::figure_row);
    return header;
}

// Whole rows only.
static Rect rows_area(const FMDesc& form)
{
    Rect area = form.place;
    area.top = header_of(form).bottom;
    // The height is already without the titles here. With 107 left and rows of 20, five rows make
    // 100; a place too low for any still gets one row, which then reaches below it.
    area.bottom = area.top + std::max(1, area.height() / row_height(form)) * row_height(form);
    return area;
}

// ---- Columns

static bool holds_text(const FMDesc& form, std::size_t column)
{
    return form.items[column].type == item_type::text;
}

// The longest text takes what is spare; what is missing, all give as far as they can.
static void share_out(FMDesc& form, std::vector<int>& widths, int spare)
{
    // An earlier, narrower layout may have made the margin smaller, so each layout starts from the
    // full one.
    form.cell_margin = measure::cell_margin;
    const auto& fields = form.definition.fields;
    std::size_t longest = 0;
    // Hidden columns and those without text count as 0, so a shown text column of any length goes
    // before them. Of equally long ones the first stays chosen.
    const auto length
        = [&](std::size_t i) { return widths[i] && holds_text(form, i) ? fields[i].edit_length : 0; };
    for (std::size_t i = 0; i < widths.size(); ++i)
        longest = length(i) > length(longest) ? i : longest;
    if (spare >= 0) {
        // Columns of figures keep their widths, and what is spare stays free at the right.
        widths[longest] += is_ruled(form) ? spare : 0;
        return;
    }
    std::vector<int> given;
    // A column can give what it has above its least width; a hidden one has nothing.
    for (std::size_t i = 0; i < widths.size(); ++i)
        given.push_back(widths[i] ? widths[i] - least_column(form.definition, i) : 0);
    const int most = std::accumulate(given.begin(), given.end(), 0);
    // Nothing can be taken, and the margin below is divided by this sum.
    if (most == 0)
        return;
    // If the columns can't give enough, they stay wider together than the place.
    const int taken = std::min(-spare, most);
    add_shares(widths, given, -taken);
    constexpr int air = measure::cell_margin - measure::least_cell_margin;
    // The margin shrinks with the share that was taken, rounded up. With an air of 4 and 30 taken
    // of 100, (120 + 99) / 100 takes 2 off; with all 100 taken the least margin is left.
    form.cell_margin -= (taken * air + most - 1) / most;
}

// Read figures have nothing between them: a long one takes the air before it.
static int air_before(const FMDesc& form, std::size_t column)
{
    const bool is_figure = (form.definition.display[column] & display::alignment_mask) == display::right
        && form.definition.fields[column].flags & field_flag::not_editable;
    // The first shown column has no neighbour whose margin it could use. For column 0 the list
    // before it is empty, which counts as all hidden.
    const bool is_first = std::ranges::all_of(form.definition.fields | std::views::take(column),
        [](const FormField& field) { return field.flags & field_flag::hidden; });
    // Lets the figure reach into the right margin of the column before, up to the least margin
    // from its text. With margins of 6 and at least 2, it may start 10 further left: 4 before its
    // own edge, while the neighbour's text ends 6 before it.
    return is_figure && !is_first ? 2 * measure::cell_margin - measure::least_cell_margin : 0;
}

static int needed_width(FMDesc& form, std::size_t column)
{
    const Kt2DataItem& item = form.items[column];
    const int title = text_width(form.definition.fields[column].label, TextRole::label);
    int figure = 0;
    // Measures the rows in view, not the whole source, so a column's width can change as the table
    // scrolls. The scroll range has to be set before.
    for (int row = form.scroll.first() + 1; is_row_seen(form, row) && row <= form.source->count(); ++row) {
        const auto value = form.source->record(row).subspan(item.offset, item.length);
        figure
            = std::max(figure, text_width(text_of(form, static_cast<int>(column), value), TextRole::value));
    }
    // A title has to fit between the margins, while a figure may also use the air before it.
    return std::max(title, figure - air_before(form, column)) + 2 * measure::cell_margin;
}

// What columns lack, those with room to spare give.
static void lend_room(std::vector<int>& widths, const std::vector<int>& needed)
{
    std::vector<int> missing;
    std::vector<int> free;
    for (std::size_t i = 0; i < widths.size(); ++i) {
        // A hidden column, of width 0, neither lacks room nor has any to give.
        const int spare = widths[i] ? widths[i] - needed[i] : 0;
        missing.push_back(std::max(0, -spare));
        free.push_back(std::max(0, spare));
    }
    // The smaller sum limits the loan, and the same amount is added and taken, so the table keeps
    // its width. If two columns lack 10 and 5 and the others have 12 free, 12 is lent.
    const int lent = std::min(
        std::accumulate(missing.begin(), missing.end(), 0), std::accumulate(free.begin(), free.end(), 0));
    add_shares(widths, missing, lent);
    add_shares(widths, free, -lent);
}

// First all figures are whole, then they stand apart.
static void fit_figures(FMDesc& form, std::vector<int>& widths)
{
    std::vector<int> needed;
    for (std::size_t i = 0; i < widths.size(); ++i)
        needed.push_back(needed_width(form, i));
    lend_room(widths, needed);
    // The second round asks for a little more in each column. One gives only what it has above
    // this larger need, so no figure made whole in the first round is cut again.
    for (int& width : needed)
        width += measure::least_cell_margin;
    lend_room(widths, needed);
}

void forms::fit_table(FMDesc& form)
{
    const Rect area = rows_area(form);
    // Comes before the widths: whether the bar is needed decides how much room there is, and
    // needed_width asks which rows are seen.
    form.scroll.set({area.top, area.right - measure::scroll_bar, area.bottom, area.right},
        area.height() / row_height(form), last_row(form));
    std::vector<int> widths;
    for (const FormField& field : form.definition.fields)
        widths.push_back(field.flags & field_flag::hidden ? 0 : field.column);
    const bool has_boxes = std::ranges::any_of(form.definition.fields,
        [](const FormField& field) { return !(field.flags & field_flag::not_editable); });
    // Without row numbers the first edge lies one margin left of the form, so that the text after
    // this margin starts flush with it. Cells to type in have a frame, which needs some room of
    // its own there.
    const int left = is_ruled(form) ? measure::row_number
                                    : (has_boxes ? measure::field_margin : 0) - measure::cell_margin;
    const int right = area.width() - (form.scroll.needed() ? measure::scroll_bar : 0);
    if (!widths.empty())
        share_out(form, widths, right - std::accumulate(widths.begin(), widths.end(), left));
    // Works on the widths as shared out, and has to read records, so there must be a source.
    if (!is_ruled(form) && form.source)
        fit_figures(form, widths);
    // There is one edge more than columns, and a hidden column has the same edge twice: from 30,
    // widths of 100, 0 and 50 give 30, 130, 130, 180.
    form.edges = {left};
    for (const int width : widths)
        form.edges.push_back(form.edges.back() + width);
}

static Rect row_place(const FMDesc& form, int row)
{
    Rect place = rows_area(form);
    // With a scroll position of 2, row 3 is the first one seen and lies at the top. Rows out of
    // view get a place outside the area; nothing is cut here.
    place.top += (row - 1 - form.scroll.first()) * row_height(form);
    place.bottom = place.top + row_height(form);
    return place;
}

static Rect in_column(const FMDesc& form, Rect place, int item)
{
    const auto column = static_cast<std::size_t>(item);
    return {place.top, form.place.left + form.edges[column], place.bottom,
        form.place.left + form.edges[column + 1]};
}

Rect forms::cell_text_place(const FMDesc& form, Cell cell)
{
    return in_column(form, row_place(form, cell.row), cell.item).inset(form.cell_margin, 1);
}

Rect forms::with_rows_around(const FMDesc& form, Rect cell)
{
    const int row = row_height(form);
    // Three rows above and two below. The upper limit is the form's place, not the rows, which
    // lets the titles in.
    cell.top = std::max(form.place.top, cell.top - 3 * row);
    cell.bottom = std::min(rows_area(form).bottom, cell.bottom + 2 * row);
    return cell;
}

bool forms::is_row_seen(const FMDesc& form, int row)
{
    // At position 4 with ten rows shown, these are rows 5 to 14, whether or not the source has
    // that many.
    return row > form.scroll.first() && row <= form.scroll.first() + form.scroll.shown();
}

Cell forms::cell_at(const FMDesc& form, Point at)
{
    const Rect area = rows_area(form);
    // Row 0 tells the caller that no cell is there; without two edges there is no column to find.
    if (!area.holds(at) || form.edges.size() < 2)
        return {};
    // Leaving out the outer edges gives a point left of the columns to the first and one right of
    // them to the last. Between equal edges the search goes past a hidden column: with 30, 130,
    // 130, 180, x = 130 finds the 180 and so column 2.
    const auto right = std::upper_bound(form.edges.begin() + 1, form.edges.end() - 1, at.x - form.place.left);
    return {form.scroll.first() + (at.y - area.top) / row_height(form) + 1,
        static_cast<int>(right - form.edges.begin()) - 1};
}

// ---- Painting

static std::vector<int> shown_columns(const FMDesc& form)
{
    std::vector<int> items;
    for (int item = 0; item < std::ssize(form.definition.fields); ++item)
        if (!(field_at(form, item)->flags & field_flag::hidden))
            items.push_back(item);
    return items;
}

static void paint_header(FMDesc& form, Painter& painter)
{
    const Rect header = header_of(form);
    if (is_ruled(form))
        paint_header_ground(painter, header);
    else if (!form.definition.groups.empty())
        paint_text(painter, {form.place.top, header.left, header.top, header.right},
            form.definition.groups[0].title, TextRole::title);
    for (const int item : shown_columns(form)) {
        const Rect place = in_column(form, header, item);
        const FieldLook look = look_of(form, item);
        // The difference is zero with full margins and negative once share_out has made them
        // smaller; the place then grows at both sides by what the margins lost.
        if (is_ruled(form))
            paint_header_cell(painter, place.inset(form.cell_margin - measure::cell_margin, 0), look.label,
                look.align, SortMark::none);
        else
            paint_text(painter, place.inset(form.cell_margin, 1), look.label, TextRole::label, look.align);
    }
}

static void paint_grounds(FMDesc& form, Painter& painter, int row)
{
    const Rect place = row_place(form, row);
    // With no field active, an empty row after the records isn't marked as the current one.
    const bool current = row == current_row(form) && (form.active >= 0 || row <= form.source->count());
    // Rows after the last one are passed as 0, not by their number, but still get their ground.
    paint_table_row(painter, place, row <= last_row(form) ? row : 0, current);
    for (const int item : shown_columns(form))
        paint_table_cell(painter, in_column(form, place, item),
            !current && field_at(form, item)->flags & field_flag::not_editable);
}

bool forms::is_full_of_signs(std::string_view text)
{
    // A single "#" may be a value and doesn't count. "## #" does, "##5" doesn't.
    return text.starts_with("##") && text.find_first_not_of("# ") == text.npos;
}

static void paint_values(FMDesc& form, Painter& painter, int row)
{
    const std::span<const std::byte> record = form.source->record(row);
    for (const int item : shown_columns(form)) {
        // The cell with the caret shows what is being typed, not the record; paint_table draws it
        // at the end.
        if (row == current_row(form) && item == form.active)
            continue;
        const Kt2DataItem& column = form.items[static_cast<std::size_t>(item)];
        const std::span<const std::byte> value = record.subspan(column.offset, column.length);
        const FormField& field = *field_at(form, item);
        FieldLook look;
        look.place = cell_text_place(form, {row, item});
        look.align = look_of(form, item).align;
        look.label = field.label;
        look.row = row;
        // Beyond the form and the field, the source can lock a single cell of a single row.
        look.locked = form.lock || field.flags & field_flag::not_editable
            || !form.source->takes_caret(row, column.id) || form.source->lock_of(row, column.id);
        if (!is_ruled(form))
            look.place.left -= air_before(form, static_cast<std::size_t>(item));
        look.frame = !is_ruled(form) && !look.locked ? FieldFrame::box
            : form.source->counts(row)               ? FieldFrame::none
                                                     : FieldFrame::faint;
        // A row after the last record is one still to be filled, so it shows nothing whatever its
        // bytes hold.
        look.text = row <= form.source->count() ? text_of(form, item, value) : "";
        if (is_full_of_signs(look.text))
            look.text = "#";
        paint_field(painter, look);
    }
}

void forms::paint_table(FMDesc& form, Painter& painter)
{
    // Records may have come or gone since the last painting, and everything below reads the edges
    // and the scroll range.
    fit_table(form);
    paint_header(form, painter);
    if (!form.source)
        return;
    // Empty rows down to the end of the area get a ground in a ruled table, but values stop at the
    // last row.
    for (int row = form.scroll.first() + 1; is_row_seen(form, row); ++row) {
        if (is_ruled(form))
            paint_grounds(form, painter, row);
        if (row <= last_row(form))
            paint_values(form, painter, row);
    }
    // Comes after all other cells, so that none of them is painted over its frame.
    if (is_seen(form, form.active))
        paint_item(form, painter, form.active);
}
