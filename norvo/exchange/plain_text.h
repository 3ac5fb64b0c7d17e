// Texts as other people's programs take them. All go in as UTF-8; a control character becomes a blank, or one
// address could forge a record.
#pragma once

#include "kt4/base/error.h"

#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

// One character for each: a plain letter for an accented one, '?' where there is none. Columns stay in place.
std::string in_ascii(std::string_view text);
// UTF-8 again, of the signs of Latin-1 alone: "EUR" for the euro's, straight quotes, '-' for dashes.
std::string within_latin_1(std::string_view text);
// In the program's own characters, one for each letter, so that all stay in their places: 5x20 for 5×20, and
// a blank for what the program lacks and nobody writes with one character.
std::string letter_by_letter(std::string_view utf8);
// A line whose fields have their places. In UTF-8 those count letters, unless its bytes fill just the record.
std::string in_places(std::string_view line, std::size_t length);

// A whole file, without the marks that some editors put before it and old programs behind it.
Result read_text_as_written(const std::string& path, std::string& text);
// Written under Windows, it comes in the program's own characters, each in its place.
Result read_text(const std::string& path, std::string& text);

// A file's lines, whether CR, LF or both end them. They lie in the text.
std::vector<std::string_view> lines_in(std::string_view text);

std::size_t count_letters(std::string_view text);
std::string first_letters(std::string_view text, std::size_t count);

}
