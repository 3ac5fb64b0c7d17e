// Names that are longer than their field, as lists of other programs have them: they go on in the one behind
// it.
#pragma once

#include <algorithm>
#include <string_view>

namespace rules {

// Whether `more` is the end of such a name: its first word had no room in the field.
inline bool goes_on(std::string_view name, std::size_t room, std::string_view more)
{
    const std::size_t word = std::min(more.find(' '), more.size());
    return !more.empty() && name.size() + 1 + word > room;
}

}
