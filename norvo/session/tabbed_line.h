// Lines for other programs whose fields keep their stored width, with tabs between them. All is in the
// program's own characters.
#pragma once

#include "rules/record.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

namespace norvo::tabbed {

inline std::string wide(std::string_view text, std::size_t width)
{
    return std::string(text.substr(0, width)).append(width - std::min(width, text.size()), ' ');
}

template <class Of, class Storage>
std::string whole(const BasicRecord<Of, Storage>& record, const TypedField<Of, std::string>& field)
{
    return wide(record.characters(field), field.length);
}

// A control character in a text would forge a field or a line.
inline std::string line(std::vector<std::string> fields, std::string_view end = "\r\n")
{
    std::string line;
    for (std::string& field : fields) {
        std::ranges::replace_if(
            field, [](unsigned char letter) { return letter < ' '; }, ' ');
        line += field + '\t';
    }
    line.pop_back();
    return line.append(end);
}

}
