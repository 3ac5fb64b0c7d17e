// Texts that a spreadsheet has taken for numbers or days: "=5" has become 5, 0123 has become 123, 1.500 has
// become 1500, +39052… has become 39052…, and 10-12 has become 10-dic.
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
// The same of all texts that a spreadsheet writes alike; empty: it takes this one for no number and no day.
std::string as_rewritten(std::string_view text);
// Of such a text: a spreadsheet may have added the year.
std::string without_year(const std::string& rewritten);

}
