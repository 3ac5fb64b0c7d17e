// The values of a record's fields as text, and back: as other programs and people write them.
#pragma once

#include "kt4/base/convert.h"
#include "kt4/files/record_text.h"

namespace record_values {

std::string text_of(const DataPointer& field, const IEMColumn& column);
// Narrower values are filled with blanks; a wider one takes the room that it needs.
std::size_t width_of(const DataPointer& field);
Result read_value(
    std::string_view text, const DataPointer& field, const IEMColumn& column, const IEMType& type);
// Digits with a sign at one end, and between them so many separators at most.
bool is_number(std::string_view text, int separators);
Result convert_text(std::string_view text, const DataPointer& field, std::uint16_t type);

}
