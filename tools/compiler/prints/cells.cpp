/*
 * Reads the fields and cells of a print layout and measures the room that cells ask for. `Values`
 * gathers the fields, each with its place in one stored record; `read_cell` turns a node into a
 * Cell whose pieces are words, fields or the page number, date and time. Each field name goes
 * through `Values::named`, so the `from:` and `fields:` that supply it must have been read before
 * the cell. `room_of` then answers a cell's width in points, and `characters_of` that of a piece
 * in characters.
 */
#include "tools/compiler/prints/cells.h"

#include "kt4/base/text.h"
#include "kt4/printing/layout.h"
#include "tools/compiler/measure.h"

#include <algorithm>
#include <cmath>

namespace compiler::prints {

namespace kind = printing::field_kind;

// ---- Values

void Values::read(const Node& source)
{
    if (const Node from = source.find("from"))
        for (const Node& name : from.list()) {
            const auto archive = std::ranges::find(archives, name.code(), &Archive::code);
            if (archive == archives.end())
                name.refuse("there is no archive " + name.text() + "; see data/archives");
            // Lenders are searched in this order, so of two archives with a field of the same name
            // the first one listed supplies it. A later `read` adds to those already here.
            lenders.push_back(&*archive);
        }
    if (const Node own = source.find("fields"))
        for (const auto& [name, line] : own.pairs())
            read_field(name, line);
}

// "rest: [pair, Residuo]"; with {count: 12} they are rest1 to rest12, and an array in the code.
void Values::read_field(const Node& name, const Node& line)
{
    // A type alone needs no brackets: `rest: pair` is read like `rest: [pair]`, with an empty
    // title.
    const std::vector<Node> parts = line.is_list() ? line.list() : std::vector {line};
    if (parts.empty() || parts.size() > 3)
        line.refuse("a field is written [type, title]");
    Field field;
    field.type = read_type(parts[0]);
    field.title = parts.size() > 1 ? parts[1].text() : "";
    if (parts.size() < 3) {
        name_field(field, name);
        add(field);
        return;
    }
    parts[2].allow({"count"});
    field.series = name.text();
    // Each member is a full field with its own name and place; only `series` and the title are
    // shared. A count of 0 adds none.
    for (int i = 1; i <= parts[2]["count"].number(); ++i) {
        name_field(field, name, name.text() + std::to_string(i));
        add(field);
    }
}

const Field& Values::add(Field field)
{
    // Fields are told apart by id alone, and a printed piece carries just that, so two names with
    // the same id can't both stand in a layout.
    if (const auto same = std::ranges::find(fields, field.id, &Field::id); same != fields.end())
        field.at.refuse("'" + field.name + "' has the same id as '" + same->name + "'; take another word");
    if (field.type.list && !dictionary.has_list(field.type.list))
        field.at.refuse("there is no list " + code_text(field.type.list));
    if (field.type.list)
        field.entry_length = dictionary.longest_entry(field.type.list);
    stored_text(field.at, field.title, display::width_mask);
    // Fields lie one behind the other: after lengths 4 and 20 the next field begins 24 further
    // than the first, and `length` stays the size of the whole.
    field.place = length;
    length += field.type.length;
    return fields.emplace_back(std::move(field));
}

const Field& Values::named(const Node& at, const std::string& name)
{
    // The layout's own fields come before those of archives. A field fetched from an archive is
    // added here too, so the second time it is found at once and not stored twice.
    for (const Field& field : fields)
        if (field.name == name || field.second_name == name)
            return field;
    for (const Archive* archive : lenders)
        if (const Field* found = archive->field(std::string_view(name))) {
            // A copy, stripped of what ties it to its archive: its series, bits, values and group.
            // Without a series, `column_for` finds a column for it by its exact name alone.
            Field field = *found;
            field.series.clear();
            field.bits.clear();
            field.values.clear();
            field.in_group = false;
            if (archive->has_card() && !archive->keys.empty() && archive->keys[0].field == field.id
                && field.type.kind == Kind::text)
                field.type.archive = archive->code;
            return add(std::move(field));
        }
    at.refuse("there is no field '" + name
        + "': add it to `fields:`, or its archive to `from:`; words to print stand in quotes");
}

// ---- Cells

Style style_named(std::string_view name, double base, const Node& at)
{
    constexpr int grey = 96;
    // The first eight follow the base size, the last four have their own: with a base of 8,
    // `heading` is 7 and `title` stays 14.
    const std::pair<std::string_view, Style> styles[] = {
        {"plain", {base}},
        {"strong", {base, true}},
        {"total", {base, true, 0, true}},
        {"subtotal", {base, true}},
        {"group", {base, true}},
        {"muted", {base, false, grey}},
        {"small", {base - 1}},
        {"heading", {base - 1, true}},
        {"label", {6.5, false, grey}},
        {"large", {10.5}},
        {"section", {10.5, true}},
        {"title", {14, true, 0, true}},
    };
    std::string known;
    for (const auto& [word, style] : styles) {
        if (word == name)
            return style;
        add_to_list(known, word);
    }
    at.refuse("there is no style '" + std::string(name) + "'; known are " + known);
}

Side read_side(const Node& at)
{
    const std::string word = at.text();
    if (word != "left" && word != "right" && word != "centre")
        at.refuse("align is left, right or centre");
    return word == "left" ? Side::left : word == "right" ? Side::right : Side::centre;
}

static Piece value_piece(const Node& at, const std::string& name, Values& values)
{
    // These three words come before any field, so a field with one of these names can't be printed
    // by it.
    if (name == "page" || name == "today" || name == "now")
        return {name == "page" ? kind::page_number : name == "today" ? kind::date : kind::time};
    const Field& field = values.named(at, name);
    if (field.type.kind == Kind::raw || field.type.length > static_cast<int>(display::width_mask))
        at.refuse("'" + name + "' can't be printed: it is raw, or longer than 255 characters");
    return {static_cast<std::int32_t>(field.id), &field};
}

// "Pagina {page}"
static std::vector<Piece> read_pieces(const Node& at, Values& values)
{
    std::vector<Piece> pieces;
    const std::string text = at.text();
    // Each round takes the words up to the next brace, then the value inside it: "Pagina {page}"
    // gives the words "Pagina " and the page number.
    for (std::size_t from = 0; from < text.size();) {
        const std::size_t open = std::min(text.find('{', from), text.size());
        if (open > from)
            pieces.push_back({kind::text, nullptr, text.substr(from, open - from)});
        if (open == text.size())
            break;
        const std::size_t close = text.find('}', open);
        if (close == text.npos)
            at.refuse("a } is missing");
        pieces.push_back(value_piece(at, text.substr(open + 1, close - open - 1), values));
        from = close + 1;
    }
    // Even empty words get one piece, as others read `pieces[0]` without asking.
    if (pieces.empty())
        pieces.push_back({kind::text});
    return pieces;
}

static void read_cell_options(const Node& options, Values& values, Cell& cell, double base)
{
    options.allow({"title", "heading", "style", "align", "letters", "width", "height", "lines", "at", "to",
        "zero", "opens", "barcode", "picture"});
    const auto number = [&](const char* key, int& value) {
        // Without the key the value from the model stays. As 0 is refused, it can mean "not given"
        // for widths and heights, and `room_of` can divide by `lines`.
        if (const Node given = options.find(key); given && (value = given.number()) < 1)
            given.refuse("this must be 1 or more");
    };
    number("letters", cell.letters);
    number("width", cell.width);
    number("height", cell.height);
    number("lines", cell.lines);
    if (const Node title = options.find("title"))
        cell.title = title.text();
    if (const Node heading = options.find("heading"))
        cell.heading = {value_piece(heading, heading.text(), values)};
    if (const Node style = options.find("style"))
        cell.style = style_named(style.text(), base, style);
    if (const Node align = options.find("align"))
        cell.side = read_side(align);
    if (const Node at = options.find("at"))
        cell.first_column = at.text();
    if (const Node to = options.find("to"))
        cell.last_column = to.text();
    if (const Node zero = options.find("zero"))
        cell.style.shows_zero = zero.yes();
    if (const Node opens = options.find("opens"))
        cell.opens = opens.code();
    if (const Node barcode = options.find("barcode"); barcode && barcode.yes()) {
        if (cell.name.empty() || !cell.pieces[0].field)
            barcode.refuse("a bar code is drawn of one text field");
        cell.drawn = Drawn::barcode;
        // For a bar code this holds the kind of its piece, which is the field's id; for a picture,
        // further down, the code given in the source.
        cell.picture = cell.pieces[0].kind;
    }
    if (const Node picture = options.find("picture")) {
        cell.drawn = Drawn::picture;
        cell.picture = static_cast<std::int32_t>(picture.code());
    }
}

Cell read_cell(const Node& source, Values& values, const Cell& model, double base)
{
    if (source.is_list() || (source.is_map() && source.pairs().size() != 1))
        source.refuse("a cell is a field or \"words\", with a title or {options} after a colon");
    const auto [what, options] = source.is_map() ? source.pairs()[0] : std::pair(source, Node());
    // What is set later wins: first the model of the block, then the title and side that come from
    // the field, then the options of the cell itself.
    Cell cell = model;
    cell.at = what;
    if (what.is_quoted()) {
        cell.pieces = read_pieces(what, values);
    } else {
        cell.name = what.text();
        cell.pieces = {value_piece(what, cell.name, values)};
    }
    if (const Field* field = cell.name.empty() ? nullptr : cell.pieces[0].field)
        cell.title = field->title;
    // Figures stand right even though their block says left. This comes before the options, so
    // `align: left` on the cell itself still holds.
    if (cell.is_figure() && cell.side == Side::left)
        cell.side = Side::right;
    if (options && options.is_map())
        read_cell_options(options, values, cell, base);
    else if (options)
        cell.title = options.text();
    return cell;
}

Cell words_cell(const Node& at, const std::string& text, const Style& style, Side side)
{
    return {.at = at, .pieces = {{kind::text, nullptr, text}}, .style = style, .side = side};
}

bool Cell::is_figure() const
{
    // Words with a figure inside, such as "Total {sum}", have no name and count as text.
    if (name.empty() || !pieces[0].field)
        return false;
    const std::uint16_t type = item_type_of(pieces[0].field->type);
    return type == item_type::integer || type == item_type::fixed
        || has_two_currencies(pieces[0].field->type);
}

// ---- Room

int words_width(std::string_view text, const Style& style)
{
    constexpr int unit = 1000;
    // Text that measures 5000 units at size 10 gives 50 points and 1 more, so 51; in a medium
    // style it is 3% wider, 51.5, which becomes 53. The added 1 also keeps the answer above 0,
    // which `room_of` counts on.
    return static_cast<int>(std::ceil(text_width(text, unit) * style.size * (style.medium ? 1.03 : 1) / unit))
        + 1;
}

static int letters_of(const Field& field)
{
    // Where a list stands behind the field, its longest entry decides, not the length of the
    // stored code.
    return field.entry_length ? field.entry_length : field.type.length;
}

// Least and natural, in widths of a digit.
static std::pair<double, double> digits_of(const Piece& piece)
{
    if (!piece.field)
        return piece.kind == kind::date ? std::pair(9.6, 9.6) : std::pair(5.0, 5.0);
    switch (piece.field->type.kind) {
    case Kind::integer:
    case Kind::bits:
        return piece.field->type.length <= 2 ? std::pair(4.0, 5.0) : std::pair(6.0, 7.0);
    case Kind::date:
        return {9.6, 9.6};
    case Kind::time:
        return {4.6, 4.6};
    case Kind::money:
    case Kind::pair:
    case Kind::price:
        return {10, 12};
    case Kind::quantity:
    case Kind::decimal:
        return {8, 10};
    case Kind::percent:
        return {5.5, 6};
    default:
        break;
    }
    // Short texts are codes, in capitals; long ones are seldom full.
    const int letters = letters_of(*piece.field);
    // 4 letters ask for 4.6 to 5.2 digits, 30 letters for 18.6 to 27. The lower bounds 14 and 18
    // keep a text of 17 letters from asking for less than one of 16.
    return letters <= 6 ? std::pair(1.15 * letters, 1.3 * letters)
        : letters <= 16 ? std::pair(0.9 * letters, 1.1 * letters)
                        : std::pair(std::max(14.0, 0.62 * letters), std::max(18.0, 0.9 * letters));
}

bool Cell::has_long_text() const
{
    return !is_figure() && std::ranges::any_of(pieces, [](const Piece& piece) {
        return piece.field && letters_of(*piece.field) >= long_text;
    });
}

Room room_of(const Cell& cell)
{
    const double digit = 0.565 * cell.style.size;
    // `width:` comes before `letters:`; at size 10 a digit is 5.65 points, so `letters: 20` is
    // 113. A given width is both least and natural, doesn't grow, and isn't divided by the lines.
    if (const int given = cell.width ? cell.width : static_cast<int>(std::ceil(cell.letters * digit)))
        return {given, given};
    Room room {.grows = cell.has_long_text()};
    for (const Piece& piece : cell.pieces) {
        const auto [least, natural] = digits_of(piece);
        const int words = piece.kind == kind::text ? words_width(piece.text, cell.style) : 0;
        room.least += words ? words : static_cast<int>(std::ceil(least * digit));
        room.natural += words ? words : static_cast<int>(std::ceil(natural * digit));
    }
    if (cell.pieces.size() > 1)  // all of them are seldom long at once
        room.least = room.least * 4 / 5;
    // Text that may take two lines needs half the width on each.
    return {room.least / cell.lines, room.natural / cell.lines, room.grows};
}

int characters_of(const Piece& piece)
{
    // Counts characters after decoding, as an accented letter takes more than one byte in UTF-8.
    if (piece.kind == kind::text)
        return static_cast<int>(from_utf8(piece.text).size());
    if (!piece.field)
        return piece.kind == kind::date ? 10 : 5;
    const Field& field = *piece.field;
    if (field.entry_length)
        return field.entry_length;
    const bool decimal = item_type_of(field.type) == item_type::fixed || has_two_currencies(field.type);
    // Fixed numbers and amounts in two currencies get one character more than their edit length.
    return edit_length(field) + (decimal ? 1 : 0);
}

}
