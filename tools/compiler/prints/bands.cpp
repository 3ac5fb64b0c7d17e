/*
 * Turns the sources of a layout's bands into cells, rules and columns with their places in points.
 * `place` asks `band` for each name in source order; `band` places a band when it is first wanted,
 * so one may stand under columns that are written further down. `place_band` hands a Block to
 * `place_block`, which walks the parts downwards through `place_line`, `place_headings` and
 * `place_blocks`, with `Block::y` carrying the height reached so far. The page head comes last,
 * when the bands' own values are complete. Source that can't be placed is refused at its own node.
 */
#include "tools/compiler/prints/bands.h"

#include "kt4/base/shares.h"
#include "kt4/printing/layout.h"

#include <algorithm>
#include <numeric>

namespace compiler::prints {

static constexpr int gap = 7;          // between two cells
static constexpr int table_inset = 3;  // rules pass their columns
static constexpr int row_padding = 2;  // over and under the lines of a row
// Points that one character takes when a place on paper becomes a column of a character printer:
// 90 points from the left is column 20.
static constexpr double character_width = 4.5;

// A part of a band whose lines stand one under the other.
struct Bands::Block {
    int left = 0;
    int width = 0;
    int y = 0;  // of the next line
    // What each cell of the block starts from: `read_look` puts style and side here, and
    // `read_cell` copies it before the cell's own options apply.
    Cell model;
    bool labels = false;
    // The band whose columns these lines stand under. It points into `placed`, or to the band now
    // being built once that has its `columns:`. Blocks inside don't inherit it.
    const Band* under = nullptr;
    // Set for the outermost block of a band alone. The thin rule that columns bring, and the inset
    // of titles and totals, depend on it.
    bool is_band = false;
};

// ---- Sharing out a line

static int sum(const std::vector<int>& numbers)
{
    return std::accumulate(numbers.begin(), numbers.end(), 0);
}

static int longest_word(const std::string& title, const Style& style)
{
    int longest = 0;
    // A heading breaks at spaces, so no column may be narrower than its longest word. The last
    // word ends at `title.size()`, which puts `from` one past it and ends the loop; an empty title
    // gives 0.
    for (std::size_t from = 0; from < title.size();) {
        const std::size_t end = std::min(title.find(' ', from), title.size());
        longest = std::max(longest, words_width(title.substr(from, end - from), style));
        from = end + 1;
    }
    return longest;
}

// A heading takes two lines at most.
static Room room_with_title(const Cell& cell, const Style& heading)
{
    Room room = room_of(cell);
    const int whole = words_width(cell.title, heading);
    // Half the width would do only if the title broke evenly over two lines; 6/10 leaves room for
    // an uneven break. A title 100 points wide asks for at least 60.
    room.least = std::max({room.least, longest_word(cell.title, heading), whole * 6 / 10});
    room.natural = std::max({room.natural, room.least, whole});
    return room;
}

// Who takes the spare width: the long texts; without any all columns, or the last text of another line. What
// stands alone has the whole line, unless it has a `width:`.
static std::vector<int> growth(std::span<const Cell> cells, std::span<const Room> rooms, bool is_columns)
{
    std::vector<int> weights;
    for (std::size_t i = 0; i < cells.size(); ++i) {
        const bool long_column = is_columns && !cells[i].is_figure() && cells[i].letters >= long_text;
        // The weight is the natural width, so a text that wants 120 points counts twice as much as
        // one that wants 60. `letters:` makes `room_of` answer without `grows`, which is why long
        // columns are looked for here as well.
        weights.push_back(rooms[i].grows || long_column ? rooms[i].natural : 0);
    }
    if (sum(weights) > 0)
        return weights;
    // Nobody has a long text. In a table each column without a given width weighs 1; in another
    // line just one cell does, the last text or, failing that, the first cell even if it is a
    // figure. When all widths are given, the weights stay 0.
    for (std::size_t i = cells.size(); i-- > 0;) {
        const bool given = cells[i].width || (cells[i].letters && cells.size() > 1);
        if (!given && (is_columns || !cells[i].is_figure() || i == 0)) {
            weights[i] = 1;
            if (!is_columns)
                break;
        }
    }
    return weights;
}

static void share_out(
    std::span<Cell> cells, std::span<const Room> rooms, int left, int right, bool is_columns)
{
    const int room = right - left - gap * (static_cast<int>(cells.size()) - 1);
    std::vector<int> widths;
    std::vector<int> slack;
    for (const Room& asked : rooms) {
        widths.push_back(asked.least);
        slack.push_back(asked.natural - asked.least);
    }
    // The least widths must fit, or there is nothing to share. Past this point the room left over
    // is 0 or more, which the two steps below count on.
    if (const int lack = sum(widths) - room; lack > 0)
        cells.back().at.refuse("this line is " + std::to_string(lack)
            + " points too wide; take `page: landscape` or `size: small`, move a cell to another line, or "
              "give a "
              "text fewer `letters:` or more `lines:`");
    // First the cells grow from least towards natural, then what is left goes by `growth`. With
    // 200 points of room, least widths 30 and 40 and natural ones 50 and 60, the first step gives
    // out 40 and the second has 90 to share.
    add_shares(widths, slack, std::min(sum(slack), room - sum(widths)));
    add_shares(widths, growth(cells, rooms, is_columns), room - sum(widths));
    // Spare width remains when no cell could take it, as with given widths. A line that begins and
    // ends with right-aligned cells is then pushed to the right edge; columns keep their left
    // edge.
    if (cells.front().side == Side::right && cells.back().side == Side::right && !is_columns)
        left += room - sum(widths);
    for (std::size_t i = 0; i < cells.size(); ++i) {
        cells[i].box.left = left;
        cells[i].box.right = left + widths[i];
        left += widths[i] + gap;
    }
}

// The form for lines that aren't tables. `stand_under` calls it for the cells between two columns,
// and there may be none, while the other form needs a last cell to refuse at.
static void share_out(std::span<Cell> cells, int left, int right)
{
    if (cells.empty())
        return;
    std::vector<Room> rooms;
    for (const Cell& cell : cells)
        rooms.push_back(room_of(cell));
    share_out(cells, rooms, left, right, false);
}

static const Cell* column_named(const Band& over, const std::string& name)
{
    const auto found = std::ranges::find(over.columns, name, &Cell::name);
    // Quoted words have an empty name, among the columns too; without the first test each of them
    // would stand under the first column of words.
    return name.empty() || found == over.columns.end() ? nullptr : &*found;
}

// Its own, or that of the first of its series: vat2 stands under vat1.
static const Cell* column_for(const Band& over, const Cell& cell)
{
    const Cell* own = column_named(over, cell.name);
    // A cell with a name was read as one field or a value such as `page`, so its first piece
    // exists, though its field may be null.
    const Field* field = cell.name.empty() ? nullptr : cell.pieces[0].field;
    return own || !field || field->series.empty() ? own : column_named(over, field->series + "1");
}

static const Cell& column_of(const Band& over, const std::string& name, const Node& at)
{
    const Cell* column = column_named(over, name);
    if (!column)
        at.refuse(code_text(over.id) + " has no column '" + name + "'");
    return *column;
}

// Cells that have a column stand in it; the others share the room between them.
static void stand_under(std::span<Cell> cells, const Band& over)
{
    // `left` is where free room begins and `free_from` the first cell not yet placed. Both move on
    // with each cell that finds a column, so the cells in between are shared out as soon as the
    // next column is known.
    int left = over.columns.front().box.left;
    std::size_t free_from = 0;
    for (std::size_t i = 0; i < cells.size(); ++i) {
        Cell& cell = cells[i];
        const Cell* first = cell.first_column.empty() ? column_for(over, cell)
                                                      : &column_of(over, cell.first_column, cell.at);
        if (!first)
            continue;
        const Cell& last = cell.last_column.empty() ? *first : column_of(over, cell.last_column, cell.at);
        // A column that begins before the free room, or a `to:` that ends before its `at:`, would
        // give boxes that run backwards or over each other.
        if (first->box.left < left || last.box.right < first->box.right)
            cell.at.refuse("the cells must come in the order of the columns of " + code_text(over.id));
        share_out(cells.subspan(free_from, i - free_from), left, first->box.left - gap);
        // Only left and right are known here; `set_heights` fills in top and bottom.
        cell.box = {0, first->box.left, 0, last.box.right};
        // A cell under its own column may need more than the column has, say in a larger style.
        // One that `at:` sends to another column is refused instead.
        if (const int lack = room_of(cell).least - cell.box.width();
            lack > 0 && first != column_for(over, cell))
            cell.at.refuse("this cell is " + std::to_string(lack)
                + " points wider than its column; let it reach `to:` another, or give it fewer `letters:`");
        cell.column = first->column;
        // From the first character of the first column to the last of the last one: columns that
        // begin at 10 and 30, the latter 12 characters long, give 32.
        cell.characters = last.column + last.characters - first->column;
        left = cell.box.right + gap;
        free_from = i + 1;
    }
    share_out(cells.subspan(free_from), left, over.columns.back().box.right);
}

static int column_at(int x)
{
    return static_cast<int>(x / character_width);
}

// Gives a line outside tables its character places straight from its box: 10 to 55 points become
// column 2 with 10 characters. The least is 1, as `count_characters` takes 0 to mean not yet
// counted.
static void place_as_on_paper(std::span<Cell> cells)
{
    for (Cell& cell : cells) {
        cell.is_placed = true;
        cell.column = column_at(cell.box.left);
        cell.characters = std::max(1, column_at(cell.box.right) - cell.column);
    }
}

// On character printers each cell of a table has all its characters, so lines grow wider than on paper.
static void count_characters(std::span<Cell> cells, bool is_columns)
{
    int next = is_columns ? column_at(cells.front().box.left) : 0;
    for (Cell& cell : cells) {
        // Cells that stand under columns or were placed as on paper have their count already. What
        // remains are the columns themselves and the free cells of a line under columns.
        if (!cell.characters) {
            for (const Piece& piece : cell.pieces)
                cell.characters += characters_of(piece);
            if (is_columns)
                cell.characters = std::max(cell.characters, static_cast<int>(cell.title.size()));
            // Columns follow each other with one blank between, whatever their place on paper. A
            // free cell keeps its paper place unless the cell before it reaches further, and then
            // moves right.
            cell.column = is_columns ? next : std::max(next, column_at(cell.box.left));
        }
        next = cell.column + cell.characters + 1;
    }
}

// ---- Lines

static int height_of(const Cell& cell)
{
    // A given `height:` comes first, then the usual height of a bar code or picture; only text is
    // measured by its lines.
    constexpr int barcode = 30;
    return cell.height              ? cell.height
        : cell.drawn != Drawn::text ? barcode
                                    : cell.lines * cell.style.line_height();
}

// Texts of different sizes share their baseline. Answers the line's bottom.
static int set_heights(std::span<Cell> cells, int top)
{
    const double largest
        = std::ranges::max(cells, {}, [](const Cell& cell) { return cell.style.size; }).style.size;
    int bottom = top;
    for (Cell& cell : cells) {
        // The baseline lies about 0.93 of the size below the top, so smaller text begins lower:
        // size 8 beside size 14 moves down 6 points.
        cell.box.top = top + static_cast<int>((largest - cell.style.size) * 0.93 + 0.5);
        cell.box.bottom = cell.box.top + height_of(cell);
        bottom = std::max(bottom, cell.box.bottom);
    }
    return bottom;
}

// The words are the title, or the value named by `heading:`, while box and character place are
// those of the cell, so a caption stands right over what it names. The heights are copied too, and
// `set_heights` replaces them.
static Cell caption_of(const Cell& cell, const Style& style)
{
    Cell caption = words_cell(cell.at, cell.title, style, cell.side);
    if (!cell.heading.empty())
        caption.pieces = cell.heading;
    caption.box = cell.box;
    caption.column = cell.column;
    caption.characters = cell.characters;
    caption.is_placed = cell.is_placed;
    return caption;
}

void Bands::place_line(Band& band, const Node& source, Block& block, bool is_columns)
{
    std::vector<Cell> cells;
    for (const Node& cell : source.list()) {
        // Reading a cell may add fields to `values`, since a name that is not there yet is fetched
        // from a lending archive.
        cells.push_back(read_cell(cell, values, block.model, base));
        cells.back().exported = is_columns || block.under;
    }
    if (cells.empty())
        source.refuse("a line needs a cell; `space:` leaves room");
    const Style caption = style_named(is_columns ? "heading" : "label", base, source);
    // A line of columns is shared out by itself even if the block stands under another band, for
    // it sets up columns of its own.
    if (block.under && !is_columns) {
        stand_under(cells, *block.under);
    } else {
        std::vector<Room> rooms;
        for (const Cell& cell : cells)
            rooms.push_back(is_columns || block.labels ? room_with_title(cell, caption) : room_of(cell));
        const bool is_table = is_columns || block.labels;  // its figures end where those above them do
        share_out(cells, rooms, block.left + (is_columns ? table_inset : 0),
            block.left + block.width - (is_table ? table_inset : 0), is_table);
        if (!is_columns)
            place_as_on_paper(cells);
    }
    // This needs the boxes, as free cells take their character column from `box.left`, and it must
    // come before the captions are made, as they copy the result.
    count_characters(cells, is_columns);
    if (block.labels && is_columns) {
        add_headings(band, cells, block);
        block.y += row_padding;
    } else if (block.labels) {
        std::vector<Cell> captions;
        for (const Cell& cell : cells)
            captions.push_back(caption_of(cell, caption));
        block.y = set_heights(captions, block.y);
        band.cells.insert(band.cells.end(), captions.begin(), captions.end());
    }
    block.y = set_heights(cells, block.y);
    band.cells.insert(band.cells.end(), cells.begin(), cells.end());
    // Only now do the columns have their full boxes and character places, which `stand_under`
    // reads from them. A second `columns:` in the band replaces the first for the lines after it.
    if (is_columns)
        band.columns = std::move(cells);
}

// A line of headings for each line of the cells, and a rule under them. One that is hardly too long for its
// line is set tighter.
void Bands::add_headings(Band& band, std::span<const Cell> cells, Block& block)
{
    constexpr double tightest = 0.92;
    const Style style = style_named("heading", base, band.at);
    for (auto first = cells.begin(); first != cells.end();) {
        // The cells may come from several lines in a row. One that begins left of where its
        // neighbour ends starts a new line; `end` is the last cell of the present one, hence the
        // `end + 1` below.
        const auto end = std::adjacent_find(
            first, cells.end(), [](const Cell& a, const Cell& b) { return b.box.left < a.box.right; });
        std::vector<Cell> line;
        for (const Cell& cell : std::span(first, end == cells.end() ? end : end + 1)) {
            line.push_back(caption_of(cell, style));
            // A title of 100 points stays on one line in a box of 93, as 92 would fit; in a box of
            // 90 it gets two.
            line.back().lines = words_width(cell.title, style) * tightest > cell.box.width() ? 2 : 1;
            line.back().exported = first == cells.begin();
        }
        first += std::ssize(line);
        // A line whose headings have no words takes no height.
        if (std::ranges::all_of(line, [](const Cell& cell) { return cell.pieces[0].text.empty(); }))
            continue;
        block.y = set_heights(line, block.y);
        // Headings rest on the bottom of their line: one of a single line beside one of two lines
        // comes down to the lower of them.
        for (Cell& cell : line)
            cell.box = cell.box.moved(0, block.y - cell.box.bottom);
        band.cells.insert(band.cells.end(), line.begin(), line.end());
    }
    block.y += row_padding;
    band.rules.push_back({{block.y, block.left, block.y, block.left + block.width}});
}

// Takes the exported cells of the named bands, which are placed now if they weren't yet, and
// repeats their titles at the same left and right edges. The places are those in the other band,
// so this block's own `x:` doesn't move them.
void Bands::place_headings(Band& band, const Node& names, Block& block)
{
    std::vector<Cell> cells;
    for (const Node& name : names.is_list() ? names.list() : std::vector {names})
        std::ranges::copy_if(this->band(name).cells, std::back_inserter(cells), &Cell::exported);
    if (cells.empty())
        names.refuse("headings are those of bands that have `columns:` or stand `under:` them");
    add_headings(band, cells, block);
}

// ---- Blocks and bands

static int number_or(const Node& source, const char* key, int usual)
{
    const Node given = source.find(key);
    return given ? given.number() : usual;
}

void Bands::read_look(const Node& source, Block& block)
{
    if (const Node style = source.find("style"))
        block.model.style = style_named(style.text(), base, style);
    if (const Node align = source.find("align"))
        block.model.side = read_side(align);
    if (const Node labels = source.find("labels"))
        block.labels = labels.yes();
    if (const Node under = source.find("under")) {
        block.under = &band(under);
        if (block.under->columns.empty())
            under.refuse(under.text() + " has no `columns:` to stand under");
    }
    // Below 0 it counts from the right edge: in a block of 500 points, `x: -120` is 380.
    const int place = number_or(source, "x", 0);
    const int x = place < 0 ? block.width + place : place;
    // Above 0 it is the width itself, 0 or none takes all that is left, and below 0 leaves that
    // much free at the right: with 500 points, `x: 20` and `width: -30` give 450.
    const int given = number_or(source, "width", 0);
    const int wide = given > 0 ? given : block.width - x + given;
    if (x < 0 || wide < 1 || x + wide > block.width)
        source.refuse("this passes the right edge: there are " + std::to_string(block.width) + " points");
    block.left += x;
    block.width = wide;
}

// One with `x` stands beside the one before it, one with `y` where it says, any other under all before it.
void Bands::place_blocks(Band& band, const Node& blocks, Block& outer)
{
    const int top = outer.y;
    Block block {outer.left, outer.width, outer.y, outer.model, outer.labels};
    for (const Node& source : blocks.list()) {
        source.allow({"x", "y", "width", "height", "space", "style", "align", "labels", "under", "rule",
            "headings", "columns", "line", "lines", "blocks"});
        // `place_block` works on a copy, so `block.y` is still the top of the block before, while
        // `outer.y` is the lowest bottom so far. If the first block goes from 10 to 40 and one
        // with `x` from 10 to 30, the next plain one begins at 40.
        block.y = source.find("y") ? top + source["y"].number() : source.find("x") ? block.y : outer.y;
        block.y += number_or(source, "space", 0);
        outer.y = std::max(outer.y, place_block(band, source, block));
    }
}

static std::string style_of(const Node& source)
{
    const Node style = source.find("style");
    return style ? style.text() : "";
}

static std::string rule_of(const Node& source, bool is_band)
{
    if (const Node rule = source.find("rule")) {
        const std::string word = rule.text();
        for (const char* known : {"none", "thin", "above", "below", "both", "frame"})
            if (word == known)
                return word;
        rule.refuse("rule is none, thin, above, below, both or frame");
    }
    const std::string style = style_of(source);
    if (style == "total" || style == "subtotal")
        return style == "total" ? "above" : "thin";
    // With `labels` the headings bring their own rule, so the columns need none above them.
    return is_band && source.find("columns") && !source.find("labels") ? "thin" : "none";
}

// The titles of groups and sections keep their distance, and begin where the columns do.
static int usual_space(const Node& source)
{
    const std::string style = style_of(source);
    return style == "section" ? 18 : style == "group" ? 8 : 0;
}

// Its parts stand in the order of the source. Answers its bottom.
int Bands::place_block(Band& band, const Node& source, Block block)
{
    read_look(source, block);
    const std::string rule = rule_of(source, block.is_band);
    const int top = block.y;
    const bool is_row = source.find("columns") || source.find("under") || rule != "none";
    // The cells begin 2 points under the top, or 4 where a rule closes the bottom as well as the
    // top.
    block.y += is_row ? row_padding + (rule == "both" || rule == "frame" ? row_padding : 0) : 0;
    Block inner = block;
    const bool is_among_rows = usual_space(source) > 0 || style_of(source) == "total";
    // Columns begin `table_inset` inside their block, so titles and totals without columns of
    // their own move in as far, to line up with them.
    if (rule == "frame" || (block.is_band && is_among_rows && !source.find("columns"))) {
        inner.left += table_inset;
        inner.width -= 2 * table_inset;
    }
    bool ends_with_rule = false;
    for (const auto& [key, part] : source.pairs()) {
        const std::string word = key.text();
        if (word == "columns" || word == "line")
            place_line(band, part, inner, word == "columns");
        else if (word == "lines")
            for (const Node& line : part.list())
                place_line(band, line, inner, false);
        else if (word == "headings")
            place_headings(band, part, inner);
        else if (word == "blocks")
            place_blocks(band, part, inner);
        else
            continue;
        ends_with_rule = word == "headings";
        // Lines after the columns stand under them, and without labels, as the headings have named
        // them already.
        if (word == "columns") {
            inner.under = &band;
            inner.labels = false;
        }
    }
    // The bottom gets one point less than the top padding: 1 for 2, 3 for 4. After headings there
    // is none, as they end in their own rule.
    const int needed = inner.y + (is_row && !ends_with_rule ? block.y - top - 1 : 0);
    // A given height counts from the top of the block, after its `space:`, and may not cut off
    // what stands in it.
    const int bottom = source.find("height") ? top + source["height"].number() : needed;
    if (bottom < inner.y)
        source["height"].refuse("what stands here is " + std::to_string(inner.y - top) + " points high");
    const int right = block.left + block.width;
    if (rule == "thin" || rule == "above" || rule == "both")
        band.rules.push_back({{top, block.left, top, right}, rule == "thin"});
    if (rule == "below" || rule == "both")
        band.rules.push_back({{bottom, block.left, bottom, right}});
    if (rule == "frame")
        band.rules.push_back({{top, block.left, bottom, right}, true, true});
    return bottom;
}

static Role role_of(const Node& source)
{
    const Node role = source.find("role");
    const std::string word = role ? role.text() : "";
    if (role && word != "header" && word != "body" && word != "footer")
        role.refuse("role is header, body or footer");
    return !role ? Role::other : word == "header" ? Role::header : word == "body" ? Role::body : Role::footer;
}

// Its own style says so, or that of its first block.
static bool begins_as(const Node& source, std::initializer_list<std::string_view> styles)
{
    const Node blocks = source.find("blocks");
    return std::ranges::count(styles, style_of(source)) > 0
        || (blocks && begins_as(blocks.list().front(), styles));
}

// Compares each pair once and refuses at the later cell. It needs finished boxes; the page head
// isn't among them, as `add_head` moves the band down to make room for it.
static void check_apart(const Band& band)
{
    for (auto cell = band.cells.begin(); cell != band.cells.end(); ++cell)
        for (auto other = band.cells.begin(); other != cell; ++other)
            if (cell->box.touches(other->box))
                cell->at.refuse("this cell lies over the one at " + other->at.place() + "; move its block");
}

Band Bands::place_band(const Node& name, const Node& source)
{
    source.allow({"role", "head", "top", "x", "width", "height", "space", "style", "align", "labels", "under",
        "rule", "headings", "columns", "line", "lines", "blocks"});
    if (!is_identifier(name.text()))
        name.refuse("a band's name has four letters or digits, and begins with a letter");
    Band band {.at = source, .id = name.code(), .role = role_of(source)};
    band.closes = band.role == Role::other && begins_as(source, {"total", "subtotal"});
    band.heads_group = band.role == Role::other && begins_as(source, {"group", "section"});
    band.has_head = source.find("head") ? source["head"].yes() : band.role == Role::header;
    band.width = source.find("width") ? number_or(source, "x", 0) + source["width"].number() : width;
    if (const Node top = source.find("top"))
        band.top = top.number();
    const int space = number_or(source, "space", usual_space(source));
    // The block starts at `space` and answers its bottom counted from 0, so the space above is
    // part of the band's height.
    band.height = place_block(
        band, source, {.width = width, .y = space, .model = {.style = {base}}, .is_band = true});
    if (band.height < 1 && !band.has_head)
        source.refuse("this band is empty; give it cells or a `height:`");
    check_apart(band);
    // The test must come before the cells are marked: a title is known by having no exported cell,
    // and then all of its cells become exported.
    band.is_title = band.heads_group && std::ranges::none_of(band.cells, &Cell::exported);
    if (band.is_title)
        for (Cell& cell : band.cells)
            cell.exported = true;
    return band;
}

const Band& Bands::band(const Node& name)
{
    if (const auto known = placed.find(name.text()); known != placed.end())
        return known->second;
    const Node source = sources.find(name.text());
    if (!source)
        name.refuse("this layout has no band " + name.text());
    // A name that is begun but not in `placed` is being placed right now: the band asks for itself
    // through `under:` or `headings:`, perhaps by way of another band. Without this the calls
    // would never end.
    if (!begun.insert(name.text()).second)
        name.refuse(name.text() + " can't be placed by itself; see `labels: yes`");
    // Bands added to a std::map leave the others where they are, so `Block::under` may keep a
    // pointer to this one.
    return placed.emplace(name.text(), place_band(name, source)).first->second;
}

// Behind the name of a group: that it goes on, on the pages where it does.
static void add_continuation(Band& band, const Field& goes_on)
{
    // Only the first cell with a long text is extended, and its box stays as it was shared out. A
    // band without such a cell is left alone.
    const auto name = std::ranges::find_if(band.cells, &Cell::has_long_text);
    if (name == band.cells.end())
        return;
    name->pieces.push_back({printing::field_kind::text, nullptr, " "});
    name->pieces.push_back({static_cast<std::int32_t>(goes_on.id), &goes_on});
}

// What the band has itself moves down.
void Bands::add_head(Band& band)
{
    Band top {.at = head};
    const Node source = head["band"];
    // The head is laid out anew for each band that shows it, starting at 0; its bottom is how far
    // the band's own cells and rules move down.
    const int height = place_block(top, source, {.width = width, .model = {.style = {base}}});
    for (Cell& cell : band.cells)
        cell.box = cell.box.moved(0, height);
    for (Rule& rule : band.rules)
        rule.place = rule.place.moved(0, height);
    band.cells.insert(band.cells.begin(), top.cells.begin(), top.cells.end());
    band.height += height;
    band.width = width;
}

Bands::Bands(const Node& sources, const Node& head, Values& values, int width, double base)
    : sources(sources)
    , head(head)
    , values(values)
    , width(width)
    , base(base)
{
}

std::vector<Band> Bands::place()
{
    std::vector<Band> all;
    // These are copies: what is added to them below doesn't reach the bands in `placed`.
    for (const auto& [name, source] : sources.pairs())
        all.push_back(band(name));
    // Must be taken after all bands are placed, since their cells may still fetch fields from
    // archives, and before the head adds its own.
    own_values = values.fields.size();
    values.read(head);
    for (Band& band : all) {
        // Comes before `add_head`, which puts the head's cells in front; a long text among those
        // would otherwise be taken for the name of the group.
        if (band.heads_group)
            add_continuation(band, values.named(head, "Segu"));
        if (band.has_head)
            add_head(band);
    }
    return all;
}

}
