// The cells of a layout's source: what each one prints, how it looks, and how much room it asks for.
#pragma once

#include "kt4/base/geometry.h"
#include "tools/compiler/dictionary.h"

#include <deque>

namespace compiler::prints {

struct Style {
    double size = 8.5;
    bool medium = false;
    int grey = 0;
    bool shows_zero = false;

    int line_height() const { return static_cast<int>(size * 1.3 + 0.99); }
};

// The values of a layout, one after the other in the record that all its bands have.
class Values {
public:
    Values(std::span<const Archive> archives, const Dictionary& dictionary)
        : archives(archives)
        , dictionary(dictionary)
    {
    }

    void read(const Node& source);  // its `from` and `fields`
    // A field of an archive joins them when it is first named.
    const Field& named(const Node& at, const std::string& name);

    std::deque<Field> fields;
    int length = 0;

private:
    void read_field(const Node& name, const Node& line);
    const Field& add(Field field);

    const std::span<const Archive> archives;
    const Dictionary& dictionary;
    std::vector<const Archive*> lenders;
};

struct Piece {
    std::int32_t kind = 0;  // printing::field_kind, or the field's id
    const Field* field = nullptr;
    std::string text;  // UTF-8
};

inline constexpr int long_text = 20;  // letters, from here on

enum class Side { left, right, centre };
enum class Drawn { text, barcode, picture };

struct Cell {
    Node at;
    std::string name;  // of its field, when it prints nothing else
    std::vector<Piece> pieces;
    std::string title;
    std::vector<Piece> heading;  // printed in the place of the title, where the report decides the words
    Style style;
    Side side = Side::left;
    Drawn drawn = Drawn::text;
    std::int32_t picture = 0;
    int letters = 0;  // room for so many, whatever its type asks for
    int width = 0;    // the same in points
    int height = 0;
    int lines = 1;
    std::string first_column;  // where it stands in the band that it lies under
    std::string last_column;
    Code opens = 0;  // the archive of its code, instead of its field's
    bool exported = false;

    Rect box;        // in its band
    int column = 0;  // on character printers, from 0
    int characters = 0;
    bool is_placed = false;  // there as on paper, not in a column of its table

    bool is_figure() const;
    bool has_long_text() const;
};

// `base` is the layout's plain size.
Style style_named(std::string_view name, double base, const Node& at);
Side read_side(const Node& at);
Cell read_cell(const Node& source, Values& values, const Cell& model, double base);
Cell words_cell(const Node& at, const std::string& text, const Style& style, Side side);

// In points. Below `least` the longest values would be too small to read.
struct Room {
    int least = 0;
    int natural = 0;
    bool grows = false;
};
Room room_of(const Cell& cell);
int words_width(std::string_view text, const Style& style);
int characters_of(const Piece& piece);  // on character printers

}
