// Lines that are longer than a character printer's would wrap and push the page over its fold.
#pragma once

#include <span>
#include <string>

namespace printing {

// Takes blanks from between the words of a page, and dashes from its rules, until its lines have room.
// Columns stay under each other as long as they can, those of each table for themselves. No word is ever cut:
// a line without spare blanks stays too long.
void narrow_lines(std::span<std::string> lines, std::size_t room);

}
