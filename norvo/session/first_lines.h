// What a message names, each on a new line: as many as an alert has room for, then how many there are.
#pragma once

#include <string>
#include <vector>

namespace norvo {

std::string first_lines(const std::vector<std::string>& lines);

}
