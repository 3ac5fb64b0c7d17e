// Texts that a spreadsheet has taken for numbers or days: "=5" has become 5, 0123 has become 123, 1.500 has
// become 1500, +39052… has become 39052…, 10-12 has become 10-dic, and 1.10 has become 1,1 or 01-ott.
#pragma once

#include "kt4/base/field.h"

#include <cstddef>
#include <span>
#include <string>
#include <string_view>

namespace norvo {

// The cell is what a spreadsheet writes in place of the text that had left: then it is that text.
bool is_rewritten(std::string_view cell, std::string_view left);
bool is_rewritten(const Field& field, std::span<const std::byte> line, std::span<const std::byte> left);
// A text as it stays the same there: ="0123".
std::string kept_as_text(const std::string& text);
// The same of all texts that a spreadsheet writes alike; empty: it takes this one for no number and no day.
std::string as_rewritten(std::string_view text);
// The text with the lines of a day in place of its points: some take 1.10 for one, others for a number.
std::string as_day(std::string_view text);
// As they write it: 30/01/2012, 01-feb, or mar-12. A person's Set-4 or set-6 is none.
bool shows_day(std::string_view cell);
// Of such a text: a spreadsheet may have added the year.
std::string without_year(const std::string& rewritten);

}
