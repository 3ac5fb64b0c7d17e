// Steps in the table of a card. A cell goes by its row and the title of its column.
#include "tests/drive/steps.h"
#include "tests/drive/story.h"

#include <algorithm>
#include <sstream>
#include <utility>

namespace drive {

using platform::Key;
using platform::Shown;

// Bounds the loop in go_to_row, so that a table whose caret keeps moving without arriving ends in
// a failed step.
static constexpr int most_keys = 3000;

namespace {

// "3 Quantità"
struct CellName {
    int row = 0;
    std::string column;

    // The row is the number in front, the column all that follows the first space: "3 Valore
    // unitario" gives 3 and "Valore unitario". Without a space, npos + 1 wraps to 0 and the whole
    // name is taken as the column.
    explicit CellName(const std::string& name)
        : row(std::atoi(name.c_str()))
        , column(name.substr(name.find(' ') + 1))
    {
    }
    std::string text() const { return '"' + column + "\" of row " + std::to_string(row); }
};

}

// Looks anew on each call and copies the visible fields that have a row from the front window. The
// pointers found by find_cell and with_caret lead into such a copy: they live as long as it does,
// and those from two copies can't be compared.
static std::vector<Shown> cells_of(Session& session)
{
    const Look look = session.look();
    if (look.windows.empty())
        throw StepFailed {"no window is open"};
    std::vector<Shown> cells = look.windows.front().things;
    std::erase_if(cells,
        [](const Shown& thing) { return thing.kind != Shown::Kind::field || !thing.row || thing.hidden; });
    return cells;
}

// Row 0 stands for any row, which is how go_to_row asks whether the column exists at all.
static const Shown* find_cell(const std::vector<Shown>& cells, int row, const std::string& column)
{
    const auto found = std::ranges::find_if(
        cells, [&](const Shown& cell) { return (!row || cell.row == row) && cell.label == column; });
    return found == cells.end() ? nullptr : &*found;
}

static const Shown* with_caret(const std::vector<Shown>& cells)
{
    const auto found = std::ranges::find_if(cells, &Shown::focused);
    return found == cells.end() ? nullptr : &*found;
}

// Titles are told from left to right.
static std::ptrdiff_t place_of_column(Session& session, const std::string& title)
{
    // Only what isn't a field counts as a title. A title that isn't found gets the number of all
    // things, and so ranks behind those that are.
    const std::vector<Shown> things = session.look().windows.front().things;
    const auto is_title
        = [&](const Shown& thing) { return thing.kind != Shown::Kind::field && thing.value == title; };
    return std::ranges::find_if(things, is_title) - things.begin();
}

// By Tab into the table, then by the arrows and the page keys.
static void go_to_row(Session& session, const CellName& name)
{
    for (int keys = 0, before = 0; keys < most_keys; ++keys) {
        const auto cells = cells_of(session);
        const Shown* caret = with_caret(cells);
        if (!find_cell(cells, 0, name.column))
            throw StepFailed {"no table has the column \"" + name.column + '"'};
        if (caret && caret->row == name.row)
            return;
        // before holds the caret's row at the previous look. If it is the same now, the last key
        // moved nothing, as at the end of a table, and more keys would be in vain. It starts at 0,
        // which no cell has, so the first look in the table never counts as stuck.
        if (caret && std::exchange(before, caret->row) == caret->row)
            break;
        // From row 1 to row 50 the caret goes by pages until 30 rows or fewer are left, from row
        // 20 on, and then by single rows.
        const bool far = caret && std::abs(caret->row - name.row) > 30;
        session.key(!caret              ? Key::tab
                : caret->row < name.row ? (far ? Key::page_down : Key::down)
                                        : (far ? Key::page_up : Key::up));
    }
    throw StepFailed {"no key reaches " + name.text()};
}

// Reaches the row first, then goes sideways by Tab or back Tab, with a new look after each key. It
// gives up when the caret leaves the row, when the cell is no longer seen, or after 40 keys.
static void go_to_cell(Story& story, const std::string& cell)
{
    const CellName name(cell);
    go_to_row(story.running(), name);
    for (int keys = 0; keys < 40; ++keys) {
        const auto cells = cells_of(story.running());
        const Shown* caret = with_caret(cells);
        const Shown* wanted = find_cell(cells, name.row, name.column);
        if (!caret || !wanted || caret->row != name.row)
            break;
        // Comparing addresses is enough, as both point into the same copy of the cells.
        if (caret == wanted)
            return;
        const bool ahead
            = place_of_column(story.running(), name.column) > place_of_column(story.running(), caret->label);
        story.running().key(ahead ? Key::tab : Key::back_tab);
    }
    throw StepFailed {"no key reaches " + name.text()};
}

// Figures have a decimal comma, atof wants a point: "2,5" times 4 gives "10". The stream keeps six
// significant digits, so "1" times a sixth gives "0,166667". A figure must come without separators
// of thousands, because atof stops at the second point.
static std::string times(std::string figure, double factor)
{
    std::ranges::replace(figure, ',', '.');
    std::ostringstream product;
    product << std::atof(figure.c_str()) * factor;
    figure = product.str();
    std::ranges::replace(figure, '.', ',');
    return figure;
}

// A story tells pieces and what one costs; a row in boxes holds fewer of them, each for more.
static std::string in_boxes(
    const Story& story, const std::vector<Shown>& cells, const Shown& cell, const std::string& told)
{
    // With 6 pieces in a box, 12 pieces at 2,5 become 2 boxes at 15, so the amount of the row
    // stays the same. Rows without a "U.m." cell keep what was told. Typing and checking both go
    // through here and so agree.
    if (!story.boxes.pieces || !find_cell(cells, cell.row, "U.m."))
        return told;
    if (cell.label == "Quantità")
        return times(told, 1 / story.boxes.pieces);
    return cell.label == "Prezzo" || cell.label == "Valore unitario" ? times(told, story.boxes.pieces) : told;
}

static void type_at_caret(Story& story, std::string text)
{
    // Without boxes no look is needed: the empty list has no caret, and the text is typed as told.
    const auto cells = story.boxes.pieces ? cells_of(story.running()) : std::vector<Shown>();
    if (const Shown* caret = with_caret(cells)) {
        const std::string row = std::to_string(caret->row);
        // The unit goes in before the quantity, and the caret must come back before the quantity
        // is typed. caret still points into the look taken before these moves, which keeps the row
        // and label that in_boxes needs.
        if (caret->label == "Quantità" && find_cell(cells, caret->row, "U.m.")) {
            go_to_cell(story, row + " U.m.");
            story.type(story.boxes.unit);
            go_to_cell(story, row + " Quantità");
        }
        text = in_boxes(story, cells, *caret, text);
    }
    story.type(text);
}

static void fill_cell(Story& story, const std::string& cell, const std::string& value)
{
    go_to_cell(story, cell);
    // Selects the old text so that typing replaces it. An empty value types nothing, hence the
    // Backspace.
    story.running().letter('A', platform::modifier::command);
    if (value.empty())
        story.running().key(Key::backspace);
    type_at_caret(story, value);
    story.running().key(Key::tab);
}

// The caret moves only when the row isn't seen.
static void expect_cell(Story& story, const std::string& cell, const std::string& value)
{
    const CellName name(cell);
    if (!find_cell(cells_of(story.running()), name.row, name.column))
        go_to_row(story.running(), name);
    // A second look, since go_to_row may have scrolled other rows into view.
    const auto cells = cells_of(story.running());
    const Shown* found = find_cell(cells, name.row, name.column);
    if (!found || found->value != in_boxes(story, cells, *found, value))
        throw StepFailed {name.text() + (found ? " holds \"" + found->value + '"' : " isn't there")};
}

static void expect_caret(Story& story, const std::string& cell)
{
    const CellName name(cell);
    const auto cells = cells_of(story.running());
    const Shown* caret = with_caret(cells);
    if (!caret)
        throw StepFailed {"the caret stands in no table"};
    if (caret->row != name.row || caret->label != name.column)
        throw StepFailed {
            "the caret stands in \"" + caret->label + "\" of row " + std::to_string(caret->row)};
}

// "250: C1 | 0,4": each text is followed by Return.
static void type_rows(Story& story, int count, const std::string& texts)
{
    // In "C1 | 0,4" the first text ends at 2 and the next begins at 5, behind the separator. After
    // the last text, from lies beyond the size and the loop ends. The <= lets an empty text at the
    // end still get its Return.
    for (int row = 0; row < count; ++row)
        for (std::size_t from = 0; from <= texts.size();) {
            const std::size_t end = std::min(texts.find(" | ", from), texts.size());
            type_at_caret(story, texts.substr(from, end - from));
            story.running().key(Key::enter);
            from = end + 3;
        }
}

static const Steps steps {
    {"boxes",
        [](Story& story, const Line& line) {
            // Holds for the steps that follow, until the next "boxes". A value of 0, or one that
            // is no number, goes back to figures as told.
            story.boxes = {line.label, std::atof(line.value.c_str())};
        }},
    {"fill-cell", [](Story& story, const Line& line) { fill_cell(story, line.label, line.value); }},
    {"cell", [](Story& story, const Line& line) { expect_cell(story, line.label, line.value); }},
    {"to-cell", [](Story& story, const Line& line) { go_to_cell(story, line.rest); }},
    {"caret", [](Story& story, const Line& line) { expect_caret(story, line.rest); }},
    {"type-rows",
        [](Story& story, const Line& line) { type_rows(story, std::atoi(line.label.c_str()), line.value); }},
};

}
