/*
 * Turns a placed band into a module that carries the same content twice: as fields with boxes for
 * page printers, and as a stream of text and escape codes for character printers. `module_of`
 * builds the stream first, because the number of lines comes from it, then adds the data items and
 * the fields. Both forms take a value's look and the path to its figure from the same helpers, so
 * they agree on format.
 */
#include "tools/compiler/prints/modules.h"

#include "kt4/base/memory.h"
#include "kt4/forms/layout.h"
#include "kt4/printing/stream_code.h"
#include "tools/compiler/conversions.h"

#include <algorithm>
#include <cmath>

namespace compiler::prints {

using namespace printing;

// An amount is two figures, of which the print variable E chooses one.
static Kt2DataItem item_of(const Field& field)
{
    const auto place = static_cast<std::uint16_t>(field.place);
    const auto length = static_cast<std::uint16_t>(field.type.length);
    // Both figures share the field's length: 16 bytes become two items of 8 from the same place.
    if (has_two_currencies(field.type))
        return {field.id, item_type::fixed, static_cast<std::uint16_t>(length / 2), place, 2};
    return {field.id, item_type_of(field.type), length, place, 1};
}

static std::vector<std::int32_t> path_behind(const Piece& piece)
{
    if (piece.field && has_two_currencies(piece.field->type))
        return {dollar_var('E')};
    return {};
}

// Without width and side.
static Kt2DisplayItem look_of(const Piece& piece, const Style& style)
{
    // The classes are single bits that go down from first_class, so class 3 lies two bits below
    // it.
    const auto precision = [](int number) { return display::first_class >> (number - 1); };
    const Kt2DisplayItem zero = style.shows_zero ? display::show_zero : 0;
    const Kt2DisplayItem figure = display::separators | display::fit_decimals | display::round | zero;
    if (!piece.field)
        return piece.kind == field_kind::date ? display::separators | display::long_form
            : piece.kind == field_kind::time  ? display::separators
                                              : 0;
    const Kind kind = piece.field->type.kind;
    // Without fit_decimals, round and the precision classes. Prices and quantities keep theirs
    // even when the layout asks for own decimals.
    if (piece.field->own_decimals && (kind == Kind::pair || kind == Kind::money))
        return display::separators | zero;
    switch (kind) {
    case Kind::pair:
        return figure | precision(3) | precision(5);
    case Kind::price:
        return figure | precision(4) | precision(6);
    case Kind::quantity:
        return figure | precision(2);
    default:
        // The callers put in their own width and side with `|`, so what the field brings along
        // must be cleared first.
        return (display_of(*piece.field) & ~(display::width_mask | display::alignment_mask)) | zero;
    }
}

// ---- For page printers

static BandFont font_of(const Style& style)
{
    // 8.5 becomes 85 tenths and is stored as 8 and 5. Rounding before the split keeps a size just
    // under a tenth from losing it.
    const int tenths = static_cast<int>(std::lround(style.size * 10));
    return {BandFont::own, style.medium ? 1 : 0, tenths / 10, tenths % 10, style.grey};
}

static BandField field_of(const Cell& cell, const Piece& piece)
{
    constexpr int any_figure = 32;  // characters: it is squeezed sooner than it turns into asterisks
    // The number of the side goes straight into the alignment bits, so the order of the values in
    // Side matters.
    BandField field {piece.kind, field_flag::own_font | field_flag::squeezes, cell.box,
        static_cast<Kt2DisplayItem>(cell.side) << 8, font_of(cell.style)};
    // Pieces after the first go on in the same box. They are told apart by address, so `piece`
    // must refer into cell.pieces and not to a copy.
    field.flags |= (cell.lines > 1 ? field_flag::wraps : 0) | (cell.exported ? 0 : field_flag::not_exported)
        | (&piece != cell.pieces.data() ? field_flag::goes_on : 0);
    if (piece.kind == field_kind::text) {
        // The limit is width_mask because the size of the text goes into the width bits next.
        field.data = stored_text(cell.at, piece.text, display::width_mask);
        field.shown |= static_cast<Kt2DisplayItem>(field.data.size());
        return field;
    }
    field.shown |= look_of(piece, cell.style)
        | static_cast<Kt2DisplayItem>(std::max(characters_of(piece), any_figure));
    for (const std::int32_t step : path_behind(piece))
        field.add_number(step);
    const bool is_text = piece.field && item_type_of(piece.field->type) == item_type::text;
    if (is_text && (cell.opens || piece.field->type.archive)) {
        constexpr Kt2DisplayItem without_conversion = 0xFFFF;
        // The cell's own archive goes before the field's. The field's `others` belong to its
        // archive and are taken along with that one alone.
        FieldType code {.kind = Kind::code, .archive = cell.opens};
        if (!cell.opens) {
            code.archive = piece.field->type.archive;
            code.others = piece.field->type.others;
        }
        field.flags |= field_flag::click_region;
        // Everything above the low 16 bits is cleared, so that no bits from the look mix with the
        // conversion.
        field.shown = (field.shown & without_conversion)
            | Kt2DisplayItem {conversion_of(code)} << display::conversion_shift;
    }
    return field;
}

static BandField picture_of(const Cell& cell)
{
    constexpr int fits = 1 << field_flag::picture_mode_shift;
    BandField field {
        field_kind::picture, cell.drawn == Drawn::barcode ? field_flag::drawn_by_program : fits, cell.box};
    field.add_number(cell.picture);
    return field;
}

static BandField field_of(const Rule& rule)
{
    constexpr int light_grey = 170;
    Rect place = rule.place;
    // A bottom of 0 is not passed on as a coordinate but as the mark `collapsed`.
    if (place.bottom == 0)
        place.bottom = forms::collapsed;
    return {rule.frame ? field_kind::frame : field_kind::line, 0, place, 0,
        {.slot = 0, .tenths = rule.thin ? 3 : 8, .grey = rule.thin ? light_grey : 0}};
}

// ---- For character printers

namespace {

// Does all its work in the constructor. The private fields describe the line being written, and
// `end_line` resets them for the next.
class Stream {
public:
    explicit Stream(const Band& band)
    {
        std::vector<const Cell*> cells;
        // Barcodes stay in and are printed as the characters of their pieces.
        for (const Cell& cell : band.cells)
            if (cell.drawn != Drawn::picture)
                cells.push_back(&cell);
        std::ranges::stable_sort(cells, {}, [](const Cell* cell) { return cell->box.bottom; });
        // A copy, because `add_rules` takes out the rules it has printed. Thin ones get no line of
        // dashes.
        std::vector<Rule> rules = band.rules;
        std::erase_if(rules, [](const Rule& rule) { return rule.thin; });
        for (auto first = cells.begin(); first != cells.end();) {
            constexpr int same_line = 5;
            const int bottom = (*first)->box.bottom;
            // The distance counts from the first cell of the line, not from the neighbour: of the
            // bottoms 20, 24 and 28 the first two share a line and 28 begins another.
            const auto end = std::find_if(
                first, cells.end(), [&](const Cell* cell) { return cell->box.bottom > bottom + same_line; });
            add_rules(rules, (*first)->box.top, band);
            // After this `*first` is the leftmost cell and no longer the one with the smallest
            // bottom, so `bottom` and the rules above must be dealt with before.
            std::ranges::stable_sort(first, end, {}, [](const Cell* cell) { return cell->box.left; });
            for (; first != end; ++first)
                add(**first);
            end_line();
        }
        add_rules(rules, band.height, band);
    }

    std::string bytes;
    int lines = 0;

private:
    void add_code(stream_code::Step step) { bytes += {stream_code::escape, step}; }

    // The type of the argument decides how many bytes are written, which is why callers cast to
    // the width that the stream expects.
    template <class Number> void add_number(Number number)
    {
        bytes.resize(bytes.size() + sizeof number);
        store_big<Number>(&bytes[bytes.size() - sizeof number], number);
    }

    void repeat(char letter, int count)
    {
        constexpr int most = 255;
        // The count must fit in one byte, so 300 blanks become runs of 255 and 45. `column` moves
        // once by the whole count, and a count of 0 or less writes nothing.
        for (column += std::max(count, 0); count > 0; count -= most) {
            add_code(stream_code::repeat);
            bytes += {static_cast<char>(std::min(count, most)), letter};
        }
    }

    void end_line()
    {
        bytes += '\r';
        // Kept so that a rule below can be as long as this line.
        line_before = std::exchange(column, 0);
        is_placed = false;
        ++lines;
    }

    void add_rules(std::vector<Rule>& rules, int above, const Band& band)
    {
        // Rules passed since the last line give one line of dashes together. It is as long as the
        // line before, or as the widest line when the band begins with it.
        if (std::erase_if(rules, [&](const Rule& rule) { return rule.place.top <= above; }) == 0)
            return;
        repeat('-', lines > 0 ? line_before : widest_line(band));
        end_line();
    }

    // What needs more characters than its column has is closed up, and what follows it in the line finds its
    // place.
    void add(const Cell& cell)
    {
        const bool at_right = cell.side == Side::right;
        int characters = 0;
        for (const Piece& piece : cell.pieces)
            characters += characters_of(piece);
        // Stays set until the line ends, so the cells to the right are placed as well.
        is_placed |= cell.is_placed || characters > cell.characters;
        if (!is_placed) {
            // In a column at 20 with room for 10, a right-hand value of 6 starts at 24. After
            // other output at least one blank is kept, even where the columns touch.
            const int start = cell.column + (at_right ? cell.characters - characters : 0);
            repeat(' ', std::max(start - column, column > 0 ? 1 : 0));
            column += characters;
        }
        const std::size_t begin = bytes.size();
        for (const Piece& piece : cell.pieces) {
            if (piece.kind == field_kind::text)
                bytes += stored_text(cell.at, piece.text, display::width_mask);
            else
                add_value(piece,
                    look_of(piece, cell.style) | static_cast<Kt2DisplayItem>(characters_of(piece))
                        | (cell.is_figure() || (at_right && cell.pieces.size() == 1) ? display::right : 0));
        }
        if (is_placed || cell.pieces.size() > 1)
            join_from(begin, cell);
    }

    // "Tel. " without a number says nothing.
    void join_from(std::size_t begin, const Cell& cell)
    {
        // The length stands before the bytes but is known only once they are written, so they are
        // taken off the end and put back behind the code.
        const std::string phrase = bytes.substr(begin);
        bytes.resize(begin);
        add_code(is_placed ? stream_code::placed : stream_code::phrase);
        // `add` has not moved `column` for a placed cell, so it is done here. It never goes back,
        // which keeps the line's full width for a rule below.
        if (is_placed) {
            add_number(static_cast<std::uint16_t>(cell.column));
            add_number(static_cast<std::uint16_t>(cell.characters));
            bytes += static_cast<char>(cell.side == Side::right);
            column = std::max(column, cell.column + cell.characters);
        }
        add_number(static_cast<std::uint16_t>(phrase.size()));
        bytes += phrase;
    }

    void add_value(const Piece& piece, Kt2DisplayItem shown)
    {
        add_code(piece.field ? stream_code::value_by_path : stream_code::value);
        add_number(swap_bytes(shown));  // alone among the numbers it lies least significant byte first
        // A value without a field has a 16-bit kind and no path. Otherwise a count comes first,
        // with the field's id included: 1 for a plain value, 2 for an amount.
        if (!piece.field)
            return add_number(static_cast<std::int16_t>(piece.kind));
        const auto path = path_behind(piece);
        bytes += static_cast<char>(1 + path.size());
        add_number(piece.kind);
        for (const std::int32_t step : path)
            add_number(step);
    }

    int column = 0;
    int line_before = 0;     // its length
    bool is_placed = false;  // from here to the line's end
};

}

int widest_line(const Band& band)
{
    // Counts the room that cells were given, not what they fill: a cell at column 70 with 15
    // characters makes 85.
    int widest = 0;
    for (const Cell& cell : band.cells)
        widest = std::max(widest, cell.column + cell.characters);
    return widest;
}

Module module_of(const Band& band, std::span<const Field> values)
{
    Module module {.id = band.id, .flags = module_flag::has_stream};
    const Stream stream(band);
    module.stream = stream.bytes;
    module.lines = std::max(1, stream.lines);
    const int top = band.top.value_or(0);
    module.designed = {top, 0, top + band.height, band.width};
    constexpr int line_height = 12;
    module.first_line = top < 0 ? -module.lines : top / line_height;
    if (!band.top && band.role != Role::header)
        module.flags |= module_flag::floats;
    if (band.closes)
        module.flags |= module_flag::closes;
    if (std::ranges::any_of(band.cells, &Cell::exported))
        module.flags |= module_flag::exported;
    if (band.is_title)
        module.flags |= module_flag::names_group;
    for (const Field& value : values) {
        module.items.push_back(item_of(value));
        // This would also shrink the record, so the values must come in the order of their places.
        module.record.resize(static_cast<std::size_t>(value.place + value.type.length));
    }
    for (const Rule& rule : band.rules)
        module.fields.push_back(field_of(rule));
    // Each piece of a text cell becomes a field of its own, with the box of the whole cell.
    for (const Cell& cell : band.cells) {
        if (cell.drawn != Drawn::text)
            module.fields.push_back(picture_of(cell));
        else
            for (const Piece& piece : cell.pieces)
                module.fields.push_back(field_of(cell, piece));
    }
    return module;
}

}
