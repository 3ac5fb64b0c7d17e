/*
 * Shows rows of columns that a source hands over one at a time, and turns keys and clicks into a
 * selected row, scrolling and letters to search by. Rows count from 1; a selection of 0 means
 * none. A row is read when it is measured, painted or asked for, and then kept in a bounded cache
 * until the rows or their source are set anew. A change of rows, source or width first places the
 * bars and shares out the column widths, then asks for a repaint through the redraw callback;
 * painting and clicks use the widths left by that. LBIdle has to be called again and again, or
 * typed letters stay on the screen after their pause.
 */
#include "kt4/forms/list.h"

#include "kt4/base/shares.h"
#include "kt4/base/text.h"
#include "kt4/forms/letters.h"
#include "kt4/forms/list_order.h"
#include "kt4/forms/look.h"
#include "kt4/forms/scroll.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <optional>

using namespace forms;
using platform::Align;
using platform::Event;
using platform::EventKind;
using platform::Key;
using platform::Painter;
using platform::Shown;

// What a handle stands for. The vectors widths and seen use the index of the column in the source,
// not its place on the screen. row_height must be above 0, since visible() divides by it; LBOpen
// sees to that.
struct ListBox {
    platform::Window* window;
    Rect place;
    int row_height;
    int header_height;
    std::function<void(const Rect&)> redraw;

    ListSource source;
    std::map<int, ListRow> read;  // the rows around those that are seen
    int rows = 0;
    // From 1 to rows, or 0 for none. LBNewMax sets it to 0 when the list gets too short for it.
    int selected = 0;
    Letters letters;
    // The letters as last painted. show_letters compares against them, so that unchanged letters
    // cause no repaint.
    std::string letters_shown;
    // Pixels that the columns fill at least, even where the list is narrower; the rest is scrolled
    // to. 0 lets them follow the list.
    int least_width = 0;
    bool descending = false;
    Scroll scroll;                     // from row to row
    Scroll across {Axis::horizontal};  // in pixels
    int foot = 0;                      // the room that its bar takes under the rows

    // Scroll counts from 0, rows from 1.
    int first() const { return scroll.first() + 1; }
    // Whole rows only: 200 pixels with a header of 20 and rows of 18 give 10, and 9 once a foot of
    // 16 is taken off. At least 1, however small the place is.
    int visible() const { return std::max(1, (place.height() - header_height - foot) / row_height); }
    // Without rows this is 0 and first() is 1, so loops from first() to last() do nothing.
    int last() const { return std::min(rows, scroll.first() + visible()); }
    bool is_in_sight(int row) const { return row >= first() && row <= last(); }

    Rect header() const { return {place.top, place.left, place.top + header_height, place.right}; }
    Rect body() const { return {place.top + header_height, place.left, place.bottom, place.right}; }
    // Also answers for rows out of sight, with a place above or below the body. With row 11 first
    // and rows of 18, row 13 begins 36 pixels under the header.
    Rect row_place(int row) const
    {
        const int top = body().top + (row - first()) * row_height;
        return {top, place.left, top + row_height, place.right};
    }
    // Whether the lower bar is needed shows only after the widths are shared, and the bar itself
    // takes room from the rows. So everything is placed without it first, and a second time with
    // it if the columns turn out too wide.
    void lay_out()
    {
        const int first_row = scroll.first();
        const bool shows_selected = is_in_sight(selected);
        foot = 0;
        place_bars();
        if (!across.needed())
            return;
        foot = measure::scroll_bar;
        place_bars();
        // The first pass counted more rows in sight and may have pulled the position back. Of 100
        // rows with 9 in sight the last position is 91, but with 10 in sight it is 90.
        scroll.move_to(first_row);
        if (shows_selected)  // the bar may have come over it
            scroll.show(selected - 1);
    }
    // The order matters: the upright bar decides how much room the columns have, and the shared
    // widths decide how far there is to scroll sideways. The foot must be set before.
    void place_bars()
    {
        const Rect all = body();
        scroll.set({all.top, all.right - measure::scroll_bar, all.bottom - foot, all.right}, visible(), rows);
        const int room = all.width() - (scroll.needed() ? measure::scroll_bar : 0);
        share_widths(room);
        across.set({all.bottom - measure::scroll_bar, all.left, all.bottom, all.left + room}, room,
            std::accumulate(widths.begin(), widths.end(), edge));
    }
    void share_widths(int room);

    // Pixels left free before the first column. The sums of the widths start from it, so that it
    // counts as used room.
    static constexpr int edge = 4;
    std::vector<int> widths;       // of the columns
    std::vector<int> seen;         // the widest text of each among the rows that have been in sight
    std::pair<int, int> measured;  // rows, from the first to the last: they add nothing to it
    // Set by share_widths. While it is false the columns have all they ask for, and fit_to_rows
    // needn't read rows to measure them.
    bool lacks_room = false;
};

// Until LBSetRedraw has given a callback, this does nothing.
static void redraw(ListBox& list, const Rect& place)
{
    if (list.redraw)
        list.redraw(place);
}

// The reference holds until the cache is emptied, which reading another row can do. Use it up
// before the next call for a different row, and don't keep it over LBNewMax or a new source.
static const ListRow& row_at(ListBox& list, int row)
{
    constexpr std::size_t most_kept = 1000;
    const auto found = list.read.find(row);
    if (found != list.read.end())
        return found->second;
    // Emptied as a whole: the rows in sight are soon read again, and a long list scrolled from end
    // to end doesn't pile up in memory.
    if (list.read.size() >= most_kept)
        list.read.clear();
    return list.read.emplace(row, list.source.row ? list.source.row(row) : ListRow {}).first->second;
}

// ---- Columns: as wide as they ask, then the wide ones share what is left. Where room is missing, all first
// give what the rows in sight don't need. Then the wide ones give way, or without wide ones all do; the name
// last. None gives more than half of its width: what is still missing is scrolled to.

static constexpr int wide = 16;  // characters

// Pixels, like the three below: they turn a column's width in characters into room on the screen.
static constexpr int sort_mark = 16;
static constexpr int letter = 8;
static constexpr double digit = 7.5;
static constexpr int padding = 16;

// The title counts too, so a short text never makes the column narrower than its heading. A text
// of 100 under a sorted title of 90 gives 106 + 16 = 122.
static int width_with(const ListColumn& column, int text)
{
    const int title = text_width(column.title, TextRole::title) + (column.sorted ? sort_mark : 0);
    return std::max(text, title) + padding;
}

// A left column of 20 characters asks for 160 + 16 = 176 pixels, a right one of 10 for 75 + 16 =
// 91, a left one of 5 for 45 + 16 = 61, unless the title needs more.
static int asked_width(const ListColumn& column)
{
    constexpr int capital = 9;  // codes are made of them
    const double each = column.right ? digit : column.width < wide ? capital : letter;
    return width_with(column, static_cast<int>(column.width * each));
}

// Half of what was asked, but not under 112 pixels, and a column that asked for less than that
// gives nothing: 300 leads to 150, 176 to 112, 61 to 61.
static int least_of(int asked)
{
    constexpr int narrowest = 12 * letter + padding;
    return std::max(std::min(narrowest, asked), asked / 2);
}

// Applies to growing as well as to shrinking. If no column is wide, each one takes part, so that
// there is always one to take the spare room.
static bool gives_way(const ListColumn& column, const std::vector<ListColumn>& columns)
{
    const auto is_wide = [](const ListColumn& one) { return one.width >= wide; };
    return is_wide(column) || std::ranges::none_of(columns, is_wide);
}

// The column that says what the row is.
static std::size_t name_column(const std::vector<ListColumn>& columns)
{
    const auto first = std::ranges::find_if(
        columns, [](const ListColumn& column) { return !column.right && column.width >= wide; });
    if (first != columns.end())
        return static_cast<std::size_t>(first - columns.begin());
    // No wide text column: the widest one aligned left is the name, the first of equals. If all
    // stand right, or there are no columns, the answer is 0; without columns it must not be used
    // as an index.
    const auto widest = std::ranges::max_element(
        columns, {}, [](const ListColumn& column) { return column.right ? 0 : column.width; });
    return static_cast<std::size_t>(widest - columns.begin());
}

// Raises the widest text of each column by the rows in sight. Rows that were in sight at the last
// call are skipped, so scrolling by one row measures one row.
static void see_rows(ListBox& list)
{
    list.seen.resize(list.source.columns.size());
    const std::size_t name = name_column(list.source.columns);  // in the chosen row it is wider
    const std::pair in_sight(list.first(), list.last());
    // After a reset the old range is 0 to 0. No row has that number, so all rows in sight are
    // measured.
    const auto [first_known, last_known] = std::exchange(list.measured, in_sight);
    for (int row = in_sight.first; row <= in_sight.second; ++row) {
        if (row >= first_known && row <= last_known)
            continue;
        const std::vector<std::string>& cells = row_at(list, row).cells;
        // A row may have fewer cells than there are columns, or more; only those that have both
        // count.
        for (std::size_t i = 0; i < std::min(cells.size(), list.seen.size()); ++i)
            list.seen[i]
                = std::max(list.seen[i], text_width(cells[i], TextRole::value) + (i == name ? letter : 0));
    }
}

// Columns grow with what comes into sight, and never shrink again.
static void fit_to_rows(ListBox& list)
{
    // This comes first, because it settles which rows are in sight and whether room is missing at
    // all.
    list.lay_out();
    if (!list.lacks_room)
        return;
    const std::vector<int> before = list.seen;
    see_rows(list);
    // Wider texts change how the missing room is divided, so the widths are shared once more, but
    // only if something grew.
    if (list.seen != before)
        list.lay_out();
}

// A width at which the list reads well, judged by the rows in sight now. It measures them even
// when no room is missing, and what it finds stays in seen for later layouts.
int LBFairWidth(ListBox& list)
{
    see_rows(list);
    const auto& columns = list.source.columns;
    const std::size_t name = name_column(columns);
    int width = ListBox::edge + measure::scroll_bar + sort_mark;
    for (std::size_t i = 0; i < columns.size(); ++i) {
        const int asked = asked_width(columns[i]);
        const int needed = width_with(columns[i], list.seen[i]);
        // The name keeps at least three quarters of what it asks: 132 of 176. Others that can give
        // way count with no more than their least width, the rest with what their texts and titles
        // need.
        width += i == name                   ? std::max(needed, asked * 3 / 4)  // longer ones may come
            : gives_way(columns[i], columns) ? std::min(needed, least_of(asked))
                                             : needed;
    }
    return width;
}

// Starts from what each column asks for. Spare room goes to the columns that give way, by the
// width they asked for; missing room is taken back in up to three rounds, each taking only what
// the one before left over.
void ListBox::share_widths(int room)
{
    const auto& columns = source.columns;
    const auto shares = [&](std::size_t i) { return gives_way(columns[i], columns); };
    widths.clear();
    for (const ListColumn& column : columns)
        widths.push_back(asked_width(column));
    const std::vector<int> asked = widths;
    const int spare = std::max(room, least_width) - std::accumulate(widths.begin(), widths.end(), edge);
    std::vector<int> parts(columns.size());
    lacks_room = spare < 0;
    if (!lacks_room) {
        for (std::size_t i = 0; i < parts.size(); ++i)
            parts[i] = shares(i) ? asked[i] : 0;
        return add_shares(widths, parts, spare);
    }
    int missing = -spare;
    // One round: part(i) says how much a column could give, with less than 0 meaning nothing. No
    // more is taken than is missing, so once missing is 0 the later rounds change nothing.
    const auto give = [&](auto part) {
        for (std::size_t i = 0; i < parts.size(); ++i)
            parts[i] = std::max(0, part(i));
        const int given = std::min(missing, std::accumulate(parts.begin(), parts.end(), 0));
        add_shares(widths, parts, -given);
        missing -= given;
    };
    const std::size_t name = name_column(columns);
    // Before any row has been measured, nothing is known about what the texts need, and this round
    // is left out.
    if (!seen.empty())
        give([&](std::size_t i) { return asked[i] - width_with(columns[i], seen[i]); });
    // Two wide columns asking for 176 each need 356 with the edge. In a room of 300, with texts
    // that fill both, the other column gives the 56 and becomes 120; the name stays at 176, for
    // nothing is missing in its turn.
    for (const bool of_name : {false, true})
        give([&](std::size_t i) {
            return shares(i) && (i == name) == of_name ? widths[i] - least_of(asked[i]) : 0;
        });
}

// From the left to the right
static std::vector<std::size_t> columns_in_order(const ListBox& list)
{
    std::vector<std::size_t> order;
    for (std::size_t i = 0; i < list.source.columns.size(); ++i) {
        // A negative number turns into a huge index that isn't found, and a column that comes
        // later in the source isn't there yet: both put this one at the end. With -1, -1 and 0 the
        // order is 0, 2, 1.
        const auto before = std::ranges::find(order, static_cast<std::size_t>(list.source.columns[i].behind));
        order.insert(before == order.end() ? before : before + 1, i);
    }
    return order;
}

// Indexed by source column, although laid side by side in the order of the screen. The widths must
// have been shared for the present columns, so change those only together with a layout.
static std::vector<Rect> column_places(const ListBox& list)
{
    std::vector<Rect> places(list.widths.size());
    // Scrolling sideways moves all columns to the left; they may begin before the list's own edge.
    int at = list.place.left + ListBox::edge - list.across.first();
    for (const std::size_t i : columns_in_order(list)) {
        places[i] = {list.place.top, at, list.place.bottom, at + list.widths[i]};
        at += list.widths[i];
    }
    return places;
}

// ---- Painting

static bool is_negative(std::string_view text)
{
    // A lone dash is not a negative number, and neither is a dash before a word: a digit must
    // follow at once.
    return text.size() > 1 && text[0] == '-' && text[1] >= '0' && text[1] <= '9';
}

// True for "0", "0,00" and also for blanks alone, but not for an empty text. "-0,00" is none,
// because of its sign.
static bool is_zero(std::string_view text)
{
    return !text.empty() && text.find_first_not_of("0,. ") == text.npos;
}

static void paint_header(const ListBox& list, Painter& painter, const std::vector<Rect>& columns)
{
    const Rect header = list.header();
    paint_header_ground(painter, header);
    for (std::size_t i = 0; i < columns.size(); ++i) {
        const ListColumn& column = list.source.columns[i];
        // The mark for a column that could be sorted is left out where it would crowd the title.
        // The one for the sorted column is shown in any case, as asked_width counts it in.
        const bool has_room
            = text_width(column.title, TextRole::title) + sort_mark + padding <= columns[i].width();
        paint_header_cell(painter, {header.top, columns[i].left, header.bottom, columns[i].right},
            column.title, column.right ? Align::right : Align::left,
            column.sorted                     ? list.descending ? SortMark::down : SortMark::up
                : column.sortable && has_room ? SortMark::possible
                                              : SortMark::none);
        // Column 0 is always the leftmost, as columns_in_order puts later ones behind another or
        // at the end. So no line is drawn at the list's edge.
        if (i > 0)
            paint_header_divider(painter, header, columns[i].left);
    }
}

// Zeros stand back, and so does what comes before the name, but for amounts.
static CellTone tone_of(const ListBox& list, const std::vector<Rect>& columns, std::size_t column,
    const ListRow& row, bool selected)
{
    const std::size_t name = name_column(list.source.columns);
    const bool zero = list.source.columns[column].right && is_zero(row.cells[column]);
    // A comma in a right column makes an amount: before the name "12,50" keeps its full tone,
    // while "12" is muted.
    const bool is_amount
        = list.source.columns[column].right && row.cells[column].find(',') != std::string::npos;
    // The tests go by rank. The tone of the whole row wins over a negative number, that one over
    // muting, even in a greyed row, and only what is left can be strong.
    if (row.tone == RowTone::alarming || row.tone == RowTone::good)
        return row.tone == RowTone::good ? CellTone::good : CellTone::alarming;
    if (list.source.columns[column].right && is_negative(row.cells[column]))
        return CellTone::alarming;
    if (row.tone == RowTone::greyed || zero || (columns[column].left < columns[name].left && !is_amount))
        return CellTone::muted;
    return selected && column == name ? CellTone::strong : CellTone::plain;
}

// The cells from left to right with one space between them; empty ones leave no double space: "a",
// "" and "b" give "a b".
static std::string text_of(const ListBox& list, const ListRow& row)
{
    std::string text;
    for (const std::size_t i : columns_in_order(list))
        if (i < row.cells.size())
            text += (text.empty() || row.cells[i].empty() ? "" : " ") + row.cells[i];
    return text;
}

static void paint_row(
    ListBox& list, Painter& painter, int row, const std::vector<Rect>& columns, bool focused)
{
    const bool selected = row == list.selected;
    const Rect place = list.row_place(row);
    RowState state = row % 2 ? RowState::plain : RowState::zebra;
    if (selected)
        state = focused ? RowState::selected : RowState::selected_behind;
    paint_row_ground(painter, place, state);

    const ListRow& data = row_at(list, row);
    for (std::size_t i = 0; i < std::min(columns.size(), data.cells.size()); ++i) {
        const ListColumn& column = list.source.columns[i];
        const std::string& text = data.cells[i];
        const Rect cell {place.top, columns[i].left, place.bottom, columns[i].right};
        // In a tick column "sì" is ticked and any other text is not. An empty cell gets no box at
        // all.
        if (column.ticks && !text.empty())
            paint_cell_tick(painter, cell, text == "sì");
        else
            paint_cell(painter, cell, text, column.right ? Align::right : Align::left,
                tone_of(list, columns, i, data, selected), state);
    }
    // Describes the row in words and states beside the painting, with its text in the order of the
    // screen.
    painter.tell({.kind = Shown::Kind::row,
        .value = text_of(list, data),
        .place = place,
        .row = row,
        .rows = list.rows,
        .focused = selected && focused,
        .enabled = data.tone != RowTone::greyed,
        .pressed = selected});
}

// They stand at the bottom, but never on the row that they have found.
static Rect room_of_letters(const ListBox& list)
{
    Rect rows = list.body();
    const Rect found = list.row_place(list.selected);
    // A found row that reaches into the lowest strip, where the letters would stand, pushes them
    // up to end at its top.
    if (found.bottom > rows.bottom - measure::scroll_bar - measure::button)
        rows.bottom = found.top;
    return rows;
}

void LBPaint(ListBox& list, Painter& painter, bool focused)
{
    const Rect clip = painter.clip().common(list.place);
    // Leaves before the clip is pushed, so that each push below has its pop.
    if (clip.empty())
        return;
    painter.push_clip(list.place);
    paint_window_ground(painter, clip);
    const std::vector<Rect> columns = column_places(list);
    // A repaint of one row, as LBSelect asks for, reads and paints just the rows that touch it.
    for (int row = list.first(); row <= list.last(); ++row)
        if (list.row_place(row).touches(clip))
            paint_row(list, painter, row, columns, focused);
    if (list.rows == 0 && !list.source.empty.empty()) {
        const int middle = (list.body().top + list.body().bottom) / 2;
        paint_text(painter, {middle - 10, list.place.left, middle + 10, list.place.right}, list.source.empty,
            TextRole::muted, Align::centre);
    }
    if (list.header_height > 0 && list.header().touches(clip))
        paint_header(list, painter, columns);
    paint_scroll_bar(painter, list.scroll.thumb());
    paint_scroll_bar(painter, list.across.thumb());
    // Painted last, to lie over rows and bars.
    if (!list.letters_shown.empty())
        paint_typed_letters(painter, room_of_letters(list), list.letters_shown);
    painter.pop_clip();
}

// ---- Rows

ListHandle LBOpen(platform::Window& window, Rect place, int row_height, int header_height)
{
    auto list = std::make_shared<ListBox>();
    list->window = &window;
    list->place = place;
    // 0 or less means the usual height, which keeps visible() from dividing by zero.
    list->row_height = row_height > 0 ? row_height : measure::row;
    list->header_height = std::max(0, header_height);
    list->lay_out();
    return list;
}

void LBSetRedraw(ListBox& list, std::function<void(const Rect&)> redraw)
{
    list.redraw = std::move(redraw);
}

// Gives back the old source, so that a caller can put it in place again. The number of rows and
// the selection stay as they were: call LBNewMax if the new source has another number.
ListSource LBSetDisplayProc(ListBox& list, ListSource source)
{
    std::swap(list.source, source);
    list.read.clear();
    // These belong to the old columns. Kept, they would give the new ones widths of texts that are
    // no longer shown.
    list.seen.clear();
    list.measured = {};
    list.lay_out();
    redraw(list, list.place);
    return source;
}

static void show_other_rows(ListBox& list)
{
    fit_to_rows(list);
    redraw(list, list.place);
}

// Widths are fitted and the list repainted only if it had to scroll. Row 0 is no row and is passed
// over.
static void bring_to_view(ListBox& list, int row)
{
    if (row > 0 && list.scroll.show(row - 1))
        show_other_rows(list);
}

// A list that only moves keeps its rows in sight, even if the selected one was scrolled away. With
// a new size the selected row is brought back. A repaint is asked for only if that scrolls;
// otherwise it is the caller's part.
void LBSize(ListBox& list, Rect place)
{
    const bool only_moved = place.width() == list.place.width() && place.height() == list.place.height();
    list.place = place;
    fit_to_rows(list);
    if (!only_moved)
        bring_to_view(list, list.selected);
}

void LBNewWidth(ListBox& list, int width)
{
    list.least_width = width;
    list.lay_out();
    redraw(list, list.place);
}

// Also the way to say that the contents are new. Rows already read are dropped and those in sight
// measured again, while the widest texts known so far are kept, so that columns don't jump.
void LBNewMax(ListBox& list, int rows)
{
    list.rows = std::max(0, rows);
    list.read.clear();
    list.measured = {};
    if (list.selected > list.rows)
        list.selected = 0;
    show_other_rows(list);
}

// Turns the mark in the header only; the order of the rows is the source's business.
void LBShowDescending(ListBox& list, bool descending)
{
    if (std::exchange(list.descending, descending) != descending)
        redraw(list, list.place);
}

void LBHaschanged(ListBox& list)
{
    LBNewMax(list, list.rows);
}

// The buffer's block may go before the list does: then its rows are empty.
static ListRow row_of(const DDS& rows, std::int32_t size, int row)
{
    const auto from = static_cast<std::size_t>(row - 1) * static_cast<std::size_t>(size);
    const std::string_view all = DDSExists(rows) ? dds_text(rows) : std::string_view();
    // A start beyond the end is moved to it, since substr would throw; the row is then empty. Of a
    // record only the text before its first zero byte counts.
    const std::string_view record = all.substr(std::min(from, all.size()), static_cast<std::size_t>(size));
    return {.cells = {to_utf8(trim_end(record.substr(0, record.find('\0'))))}};
}

// Refuses a size that is not above 0 before dividing by it, and a buffer that isn't made of whole
// rows. In both cases the list stays as it was.
Result LBSetDDS(ListBox& list, const DDS& rows, std::int32_t row_size)
{
    if (row_size <= 0)
        return bad_argument;
    if (DDSSize(rows) % row_size)
        return outside_range;
    // Columns that a source has set are kept; otherwise one column takes the whole record.
    if (list.source.columns.empty())
        list.source.columns = {{.width = row_size}};
    list.source.row = [rows, row_size](int row) { return row_of(rows, row_size, row); };
    LBNewMax(list, DDSSize(rows) / row_size);
    return 0;
}

// A row outside the list selects none. The list scrolls first, so that the test below sees where
// the old and the new row stand now.
void LBSelect(ListBox& list, int row)
{
    const int old = std::exchange(list.selected, row >= 1 && row <= list.rows ? row : 0);
    bring_to_view(list, list.selected);
    for (const int changed : {old, list.selected})
        if (list.is_in_sight(changed))
            redraw(list, list.row_place(changed));
}

int LBWhich(const ListBox& list)
{
    return list.selected;
}

std::string LBString(ListBox& list, int row)
{
    return row >= 1 && row <= list.rows ? text_of(list, row_at(list, row)) : std::string();
}

bool LBScroll(ListBox& list, int rows)
{
    const bool moved = list.scroll.move_by(rows);
    if (moved)
        show_other_rows(list);
    return moved;
}

// Keeps the reader's place while rows change, if the selected row is out of sight. The change may
// select that row again and so scroll to it; this goes back. With the selected row in sight, or
// none, the change has the last word.
void LBStay(ListBox& list, const std::function<void()>& change)
{
    const int first = list.first();
    const int chosen = list.selected;
    const int rows = list.rows;
    const bool is_away = chosen != 0 && !list.is_in_sight(chosen);
    change();
    // From row 101 on, with row 20 selected: 5 more rows and a selection of 25 mean that all came
    // before it, so the list shows 106 on. A selection of 23 leaves it at 101.
    const int added = list.rows - rows;
    const bool all_before = list.selected - chosen == added;  // else the chosen row may have gone elsewhere
    if (is_away && list.selected != 0)
        LBScroll(list, first + (all_before ? added : 0) - list.first());
}

static void show_letters(ListBox& list, const std::string& letters)
{
    if (std::exchange(list.letters_shown, letters) != letters)
        redraw(list, list.place);
}

void LBIdle(ListBox& list)
{
    if (list.scroll.idle() || list.across.idle())
        show_other_rows(list);
    // Letters count as empty once their pause has passed, though their text is still there.
    if (list.letters.empty())
        show_letters(list, {});
}

// ---- Keys and clicks

static ListAnswer select_by_key(ListBox& list, int row)
{
    // For an empty list both bounds are 0, as clamp needs a lower one that isn't above the upper.
    // Otherwise going up from row 1, or from none, ends at row 1.
    row = std::clamp(row, std::min(1, list.rows), list.rows);
    // A selected row that was scrolled away is not unused: the key brings it back to view.
    if (row == list.selected && (row == 0 || list.is_in_sight(row)))
        return ListAnswer::unused;
    LBSelect(list, row);
    return ListAnswer::moved;
}

static ListAnswer follow_letters(ListBox& list)
{
    // A copy, since the callback may do things to the list that change the letters.
    const std::string letters = list.letters.text();
    show_letters(list, letters);
    list.source.letters_typed(letters);
    return ListAnswer::moved;
}

static ListAnswer type_letters(ListBox& list, const Event& event)
{
    // A space can't begin a search and is left to others, but within typed letters it counts.
    if (!list.source.letters_typed || (event.text == " " && list.letters.empty()))
        return ListAnswer::unused;
    list.letters.add(event.text);
    return follow_letters(list);
}

static ListAnswer move_sideways(ListBox& list, int way)
{
    constexpr int step = 10 * letter;
    if (!list.across.move_by(way * step))
        return ListAnswer::unused;
    redraw(list, list.place);
    return ListAnswer::moved;
}

ListAnswer LBKey(ListBox& list, const Event& event)
{
    // Comes before the letters are touched, so a shortcut doesn't end a search.
    if (event.modifiers & (platform::modifier::command | platform::modifier::option))
        return ListAnswer::unused;
    if (event.key == Key::character)
        return type_letters(list, event);
    // With its last letter taken back, the search ends: the key goes on below, where the letters
    // are hidden, and is answered as unused.
    if (event.key == Key::backspace && list.letters.take_back() && !list.letters.text().empty())
        return follow_letters(list);
    list.letters.clear();
    show_letters(list, {});
    // One row less than is in sight, so that a page overlaps the one before: with 10 in sight,
    // page down goes from row 5 to 14.
    const int page = std::max(1, list.visible() - 1);
    const bool to_the_end = event.modifiers & platform::modifier::shift;
    switch (event.key) {
    case Key::up:
        return select_by_key(list, to_the_end ? 1 : list.selected - 1);
    case Key::down:
        return select_by_key(list, to_the_end ? list.rows : list.selected + 1);
    case Key::page_up:
        return select_by_key(list, list.selected - page);
    case Key::page_down:
        return select_by_key(list, list.selected + page);
    case Key::left:
    case Key::right:
        return move_sideways(list, event.key == Key::left ? -1 : 1);
    case Key::home:
        return select_by_key(list, 1);
    case Key::end:
        return select_by_key(list, list.rows);
    case Key::enter:
    case Key::keypad_enter:
        return list.selected ? ListAnswer::chosen : ListAnswer::unused;
    default:
        return ListAnswer::unused;
    }
}

// The places of the columns reach over the whole height of the list, so the caller must have made
// sure that the point is in the header. The callback gets the index in the source.
static void click_title(ListBox& list, Point at)
{
    const std::vector<Rect> columns = column_places(list);
    for (std::size_t i = 0; i < columns.size(); ++i)
        if (columns[i].holds(at) && list.source.columns[i].sortable && list.source.title_clicked)
            return list.source.title_clicked(static_cast<int>(i));
}

static ListAnswer click_row(ListBox& list, const Event& event)
{
    // The point must not lie above the body, which LBClick checks. Below the last row, or in a
    // strip too low for a whole row, nothing is hit.
    const int row = list.first() + (event.at.y - list.body().top) / list.row_height;
    if (row > list.last())
        return ListAnswer::unused;
    const bool again = row == list.selected;
    // Shift and a click on the selected row is the way to select none with the mouse.
    if (again && event.modifiers & platform::modifier::shift) {
        LBSelect(list, 0);
        return ListAnswer::moved;
    }
    LBSelect(list, row);
    const std::vector<Rect> columns = column_places(list);
    for (std::size_t i = 0; i < columns.size(); ++i) {
        // A tick is reported after its row is selected, and never answers chosen, so that quick
        // clicks on it don't open the row.
        if (columns[i].holds(event.at) && list.source.columns[i].ticks && list.source.tick_clicked) {
            list.source.tick_clicked(row, static_cast<int>(i));
            return ListAnswer::moved;
        }
    }
    // The first click of two selects and answers moved; the second finds the row selected and
    // answers chosen.
    return again && event.clicks == 2 ? ListAnswer::chosen : ListAnswer::moved;
}

ListAnswer LBClick(ListBox& list, const Event& event)
{
    list.letters.clear();
    const std::pair before(list.first(), list.across.first());
    // The bars come first, as they lie over the body: a click they use must not select the row
    // beneath.
    const bool scrolls = list.scroll.click(event) || list.across.click(event);
    // Compares positions, as a click can be meant for a bar without moving it.
    if (std::pair(list.first(), list.across.first()) != before)
        show_other_rows(list);
    if (scrolls || event.kind != EventKind::mouse_down || !list.place.holds(event.at))
        return ListAnswer::unused;
    if (!list.header().holds(event.at))
        return click_row(list, event);
    click_title(list, event.at);
    return ListAnswer::unused;
}
