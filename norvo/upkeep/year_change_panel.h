// The line of the menus that opens the new fiscal year, or closes the one before.
#pragma once

#include <string>

namespace norvo {

void open_pnes();  // only for who is alone in the archive; the company's windows close first
std::string year_change_title();

}
