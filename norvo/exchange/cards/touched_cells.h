// Which cells of a sheet somebody has changed since a card's lines were written, where the card has changed
// here as well. Nobody keeps those lines, but their sum has come along: it is theirs again once just the
// changed cells say what the card says here.
#pragma once

#include "norvo/exchange/cards/card_lines.h"

#include <optional>
#include <string>
#include <vector>

namespace norvo {

struct TouchedCell {
    std::size_t line = 0;    // from 0, the head's
    std::size_t column = 0;  // from 1: the first cell says what the line is
};

// `here` has the card's line for each one of the sheet, or an empty one where it has none any more. None
// where nobody can tell: a cell was changed on both sides, or very many in the sheet.
std::optional<std::vector<TouchedCell>> touched_cells(const std::vector<LineCells>& sheet,
    const std::vector<LineCells>& here, const std::string& sum_as_written);

}
