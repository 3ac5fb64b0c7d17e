// The bytes of a band's stream for character printers. A zero ends it; what follows no escape is a character.
#pragma once

namespace printing::stream_code {

inline constexpr char escape = 1;

enum Step : char {
    nothing = 0,
    escape_itself = 1,
    repeat = 2,         // count, character
    go_to = 3,          // line, column; 0 = the current one
    move = 4,           // lines, columns
    command = 5,        // its number
    value = 6,          // display word, then the item's place or a field_kind in two bytes
    script = 7,         // two lengths of two bytes
    value_by_path = 8,  // display word, count, steps of four bytes
    phrase = 9,         // its length in two bytes: characters and values, blank where no value says anything
    placed = 10,        // column and room in two bytes each, 1 for their right end; then as a phrase
};

}
