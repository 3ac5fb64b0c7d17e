// The last field of a head's line says which card it is, and how its lines were written.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace norvo {

// Behind it there may be what a person has added.
struct HeadMark {
    std::string card;        // see card_marks.h; empty: the line has none
    int company = -1;        // from 0
    std::string columns;     // see sum_of_columns
    bool returns = false;    // it was made where it goes to, and lost there
    std::string lines = {};  // see sum_of_lines; empty: they aren't for people

    std::string text() const;
    static HeadMark in(std::string_view line);
};

// Of a card's lines as they were written. It stays the same when a spreadsheet saves them again.
std::string sum_of_lines(std::string_view text);
// The same from their cells, each as the sum counts it. The first one says what the line is.
using LineCells = std::vector<std::string>;
std::vector<LineCells> cells_of_lines(std::string_view text);
std::string sum_of_cells(const std::vector<LineCells>& lines);

}
