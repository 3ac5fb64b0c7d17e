// Makers' codes have blanks and strokes that nobody says or types: 0986901101 is "0 986 901 101".
#pragma once

#include <string_view>

namespace rules {

// Where a stroke was typed one has to be there, whichever it is: 12.5 isn't 125.
bool is_said_so(std::string_view code, std::string_view typed);

}
