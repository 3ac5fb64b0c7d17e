/*
 * Gives the fields and titles of a form their places, in cells across and lines down. A Placer
 * cuts the sections into pages and their rows into lines that fit a column, then sets the groups
 * in one or two columns. Each page starts below the last through the shared `line`, while `right`
 * gathers the farthest pixel. The record is filled after that, since it counts the placed fields,
 * and spread_columns works on the finished result.
 */
#include "tools/compiler/layout.h"

#include "kt4/forms/form_layout.h"
#include "kt4/forms/look.h"
#include "tools/compiler/measure.h"

#include <algorithm>

namespace compiler {

namespace measure = forms::measure;

static constexpr int label_size = 12;
static constexpr int card_labels = 13;     // cells before a card's fields
static constexpr int second_column = 49;   // where a card's second column begins
static constexpr int column_pixels = 415;  // pixels
static constexpr int between_fields = 3;   // cells from the last letter of one to the first of the next

// Rounds up, so that one pixel over a boundary takes a whole cell more.
static int cells(int pixels)
{
    return (pixels + measure::cell - 1) / measure::cell;
}

static int text_right(int column, int width)
{
    return measure::cell * (column + width + 1) - 3 + measure::field_margin;
}

// The dot's room is counted for optional fields too, so making a field required moves nothing.
int label_cells(std::string_view title)
{
    constexpr int after_label = 14;  // room for the dot of a required field
    return title.empty() ? 1 : cells(text_width(title, label_size) + after_label + measure::field_margin);
}

// In letters; a code has its magnifier beside them.
static int box_width(const Field& field)
{
    constexpr int glass = 3;
    constexpr int tick = 1;
    return field.type.kind == Kind::yes_no ? tick : visible_width(field) + (field.type.archive ? glass : 0);
}

static std::uint16_t choice_flag(const FieldType& type)
{
    return type.kind == Kind::yes_no ? forms::field_flag::mark : type.list ? forms::field_flag::combo : 0;
}

forms::FormField form_field(const Field& field)
{
    forms::FormField shown;
    shown.label = field.title;
    shown.edit_length = edit_length(field);
    shown.width = box_width(field);
    shown.flags = static_cast<std::uint16_t>((field.read_only ? forms::field_flag::not_editable : 0)
        | (field.capitals || field.type.archive ? forms::field_flag::capitals : 0)
        | (field.passed ? forms::field_flag::passed : 0) | (field.follows ? forms::field_flag::follows : 0)
        | (field.always ? forms::field_flag::always_check | forms::field_flag::always_call : 0)
        | (field.masked ? forms::field_flag::masked : 0) | choice_flag(field.type));
    shown.check = check_of(field);
    shown.lookup = field.type.archive;
    shown.list = field.type.list;
    shown.required = field.required;
    return shown;
}

// Hidden fields are items without a field.
void fill_record(const FormSource& source, forms::Form& form)
{
    form.items = form_items(source);
    for (const Field& field : form_fields(source))
        form.display.push_back(display_of(field));
    // The stated length is a minimum: with 40 stated and an item of 8 at offset 36, the record
    // takes 44.
    int length = source.length;
    for (const Kt2DataItem& item : form.items)
        length = std::max(length, item.offset + item.length);
    form.record_length = length;
    if (source.rows) {
        form.flags |= forms::form_flag::rows;
        form.rows = source.rows;
        form.visible_rows = source.shown_rows;
        // The length of one row becomes the step, and the record holds all rows, shown or not: 44
        // by 10 rows makes 440.
        form.row_step = length;
        form.record_length = length * source.rows;
    }
    if (source.enter_presses)
        form.flags |= forms::form_flag::enter_presses;
    // With one field to a row the rows are lines of a text, where the caret goes on writing.
    if (!source.rows || form.fields.size() > 1)
        form.flags |= forms::form_flag::selects_all;
}

namespace {

// Serves for one form, as place moves the result out. It refers to the source and its lines point
// at the source's fields, so the source must outlive it.
class Placer {
public:
    // A grid needs 1 cell before its fields, two columns take card_labels whatever the titles, and
    // one column takes the larger of least_labels and its widest label. widest_label reads the
    // member `source`, which must therefore stay declared before `labels`.
    Placer(const FormSource& source, Columns columns, int least_labels)
        : source(source)
        , columns(columns)
        , labels(source.rows                ? 1
                  : columns == Columns::two ? card_labels
                                            : std::max(least_labels, widest_label()))
    {
    }

    PlacedForm place()
    {
        // A page runs up to the next section with a tab. With tabs on the second and fourth of
        // four sections, the pages are the first, the second with the third, and the fourth.
        // Beginning at first + 1 passes over the page's own tab.
        for (std::size_t first = 0; first < source.sections.size();) {
            std::size_t next = first + 1;
            while (next < source.sections.size() && !source.sections[next].tab)
                ++next;
            place_page({source.sections.data() + first, next - first});
            first = next;
        }
        fill_record(source, placed.form);
        placed.labels = labels;
        placed.size = {right, source.rows ? forms::form_size(placed.form).height : line * measure::step};
        if (!placed.page_height)
            placed.page_height = placed.size.height;
        return std::move(placed);
    }

private:
    // Fields that go into one line; the first one's label stands at the column's left.
    struct Line {
        std::vector<const Field*> fields;
    };

    // Every row must have a field, and only its first counts. A later one that break_rows moves to
    // a new line gets the same room, and add refuses a title too wide for it.
    int widest_label() const
    {
        int widest = 1;
        for (const Section& section : source.sections)
            for (const Row& row : section.rows)
                widest = std::max(widest, label_cells(row.fields.front().title));
        return widest;
    }

    // A grid has its titles above, and that of a check box ends with the box.
    int column_after(int column, const Field& before, const Field& field) const
    {
        // In a grid a title wider than its box pushes the box right by the difference: after a box
        // of 8 at cell 1, a box of 1 with a title of 6 cells begins at 1 + 8 + 3 + 5 = 17.
        // Elsewhere the title stands between the two boxes.
        if (source.rows)
            return column + box_width(before) + between_fields
                + std::max(0, cells(text_width(field.title, label_size) + 8) - box_width(field));
        if (field.title.empty())
            return column + box_width(before) + between_fields;
        return inner_label(column, before)
            + cells(text_width(field.title, label_size) + 8 + measure::field_margin);
    }

    // place_lines puts a label here and column_after counts the field's place from here, so both
    // must use the same start.
    static int inner_label(int column, const Field& before)
    {
        return cells(text_right(column, box_width(before)) + 12);
    }

    // A code keeps the rest of its line for its name; only repeated ones stand side by side.
    static bool fits_after(const Field& before, const Field& field, int column)
    {
        const bool named = before.type.archive && before.series.empty();
        return !named && text_right(column, box_width(field)) <= column_pixels;
    }

    std::vector<Line> break_rows(const Section& section) const
    {
        std::vector<Line> lines;
        for (const Row& row : section.rows) {
            int column = labels;
            const Field* before = nullptr;
            for (const Field& field : row.fields) {
                const int next = before ? column_after(column, *before, field) : labels;
                // The first field of a row opens a line without a test of its width, so two rows
                // never share one. A grid's row is never broken.
                if (!before || (!source.rows && !fits_after(*before, field, next))) {
                    lines.emplace_back();
                    column = labels;
                } else {
                    column = next;
                }
                lines.back().fields.push_back(&field);
                before = &field;
            }
        }
        return lines;
    }

    struct Group {
        std::string title;
        std::vector<Line> lines;
        std::vector<std::string> headings;
        int height() const { return static_cast<int>(lines.size()) + (title.empty() ? 0 : 1); }
    };

    // One empty line parts two groups: titled ones of 3 and 4 lines take 4 + 1 + 5 = 10.
    static int height(std::span<const Group> groups)
    {
        int sum = 0;
        for (const Group& group : groups)
            sum += group.height() + (sum ? 1 : 0);
        return sum;
    }

    // The left column takes groups for as long as it isn't the longer one.
    static std::size_t groups_at_left(std::span<const Group> groups)
    {
        // Keeps the split whose taller column is shortest, the earliest on a tie. For heights 3, 4
        // and 5, all at the left take 14, a split after the first 10 and after the second 8, so
        // two go left.
        std::size_t best = groups.size();
        int shortest = height(groups);
        for (std::size_t left = 1; left < groups.size(); ++left) {
            const int tall = std::max(height(groups.first(left)), height(groups.subspan(left)));
            if (tall < shortest) {
                shortest = tall;
                best = left;
            }
        }
        return best;
    }

    void place_page(std::span<const Section> sections)
    {
        if (line > 0)
            ++line;
        // The bar names the page; its own rows don't repeat that.
        if (sections.front().tab)
            add_title(sections.front().title, 0, line, true, true);
        std::vector<Group> groups;
        for (const Section& section : sections)
            if (!section.rows.empty() || (!section.title.empty() && !section.tab))
                groups.push_back({section.tab ? "" : section.title, break_rows(section), section.headings});
        // The title of a tab takes no line of its own: the rows start on the line it was given.
        const int top = line;
        int bottom = top;
        if (columns == Columns::two && groups.size() == 1 && groups[0].lines.size() > 7) {
            // One long group goes on in the second column.
            const auto half = static_cast<std::ptrdiff_t>((groups[0].lines.size() + 1) / 2);
            std::vector<Line>& lines = groups[0].lines;
            const Group rest {groups[0].title, {lines.begin() + half, lines.end()}, {}};
            lines.erase(lines.begin() + half, lines.end());
            bottom = place_group(groups[0], 0, top, true);
            place_lines(rest, second_column, top + (rest.title.empty() ? 0 : 1));
        } else {
            const std::size_t left = columns == Columns::two ? groups_at_left(groups) : groups.size();
            int at = top;
            for (std::size_t i = 0; i < groups.size(); ++i) {
                if (i == left)
                    at = top;
                else if (i)
                    ++at;
                at = place_group(groups[i], i < left ? 0 : second_column, at, false);
                bottom = std::max(bottom, at);
            }
        }
        line = bottom;
        // Without any tab page_height stays 0, and place then puts the whole height there.
        if (sections.front().tab)
            placed.page_height = std::max(placed.page_height, (bottom - top) * measure::step);
    }

    void add_title(const std::string& title, int column, int at, bool wide, bool tab)
    {
        // spread_columns works out these same ends again to know which titles to widen, so the two
        // must change together.
        const int width = columns == Columns::one ? cells(column_pixels)
            : wide                                ? second_column + cells(column_pixels) - 1
                                                  : cells(column_pixels) - 1;
        placed.form.groups.push_back({title, column, at, width, tab});
        right = std::max(right, (column + width) * measure::cell);
    }

    int place_group(const Group& group, int column, int at, bool wide)
    {
        if (!group.title.empty()) {
            add_title(group.title, column, at, wide, false);
            ++at;
        }
        // Taken before placing, so that heading i stands over the i-th field of this group. There
        // must be as many fields as headings at least.
        const std::size_t first_field = placed.form.fields.size();
        const int end = place_lines(group, column, at);
        for (std::size_t i = 0; i < group.headings.size(); ++i)
            add_heading(group.headings[i], placed.form.fields[first_field + i].column);
        return end;
    }

    // It takes its part of the last title's line.
    void add_heading(const std::string& title, int column)
    {
        // Headings must come from left to right, after a title, for each cuts the one before. A
        // title of 52 cells at 0, cut at cell 20, keeps 19 and an empty cell follows; the heading
        // gets the other 32.
        forms::FormGroup& before = placed.form.groups.back();
        const int end = before.column + before.columns;
        before.columns = column - 1 - before.column;
        placed.form.groups.push_back({title, column, before.line, end - column, false});
    }

    // Where two fields make a line, the second stands below that of the lines whose titles begin there too.
    int second_field(const Group& group, const Line& pair) const
    {
        const auto is_pair = [this](const Line& one) {
            return !source.rows && one.fields.size() == 2 && !one.fields[1]->title.empty();
        };
        const auto label = [this](const Line& one) { return inner_label(labels, *one.fields[0]); };
        const auto alone
            = [this](const Line& one) { return column_after(labels, *one.fields[0], *one.fields[1]); };
        // Pairs that alone would have their second field at 30 and 33 both put it at 33, but one
        // whose box would pass column_pixels there stays at 30. Each line asks for itself, with
        // the width of its own field.
        int column = alone(pair);
        for (const Line& other : group.lines) {
            if (is_pair(pair) && is_pair(other) && label(other) == label(pair)
                && text_right(alone(other), box_width(*pair.fields[1])) <= column_pixels)
                column = std::max(column, alone(other));
        }
        return column;
    }

    int place_lines(const Group& group, int column, int at)
    {
        for (const Line& fields : group.lines) {
            const Field* before = nullptr;
            // Counted from the column's left edge; `column` is added only when a field is placed,
            // so both columns align by the same rules.
            int where = labels;
            for (const Field* field : fields.fields) {
                const int label = before ? inner_label(where, *before) : 0;
                if (before)
                    where = before == fields.fields[0] ? second_field(group, fields)
                                                       : column_after(where, *before, *field);
                add(*field, column + label, column + where, at);
                before = field;
            }
            ++at;
        }
        return at;
    }

    void add(const Field& field, int label, int column, int at)
    {
        if (columns == Columns::two && visible_width(field) > widest_in_card)
            field.at.refuse("a column of a card shows 31 letters at most; lower 'show:'");
        forms::FormField shown = form_field(field);
        shown.label_column = label;
        shown.column = column;
        shown.line = at;
        placed.form.fields.push_back(shown);
        const int room = (column - label) * measure::cell - measure::field_margin - 4;
        if (!source.rows && !field.title.empty() && text_width(field.title, label_size) > room)
            field.at.refuse(
                "the title '" + field.title + "' is wider than its room before the field; shorten it");
        right = std::max(right, text_right(column, box_width(field)));
    }

    const FormSource& source;
    const Columns columns;
    const int labels;  // cells before the fields of a column
    PlacedForm placed;
    int line = 0;
    int right = 0;
};

}

PlacedForm place_form(const FormSource& source, Columns columns, int labels)
{
    return Placer(source, columns, labels).place();
}

void spread_columns(PlacedForm& placed, int width)
{
    const int first_end = cells(column_pixels) - 1;
    const int second_end = second_column + first_end;
    // Each column gets half the spare cells, rounded down: 11 give 5. With fewer than 2, or a
    // narrower window, nothing moves.
    const int more = (width / measure::cell - second_end) / 2;  // for each
    if (more <= 0)
        return;
    // An edge moves by what was added before it: with 5 for each column, a title over both grows
    // by 10 and one over the left by 5.
    const auto moved = [&](int at) {
        return at + (at >= second_end ? 2 * more : at >= first_end ? more : 0);
    };
    for (forms::FormField& field : placed.form.fields)
        if (field.label_column >= second_column) {
            field.label_column += more;
            field.column += more;
        }
    for (forms::FormGroup& group : placed.form.groups) {
        // The width comes first, as it needs the old column that the next line overwrites.
        group.columns = moved(group.column + group.columns) - moved(group.column);
        group.column = moved(group.column);
    }
}

}
