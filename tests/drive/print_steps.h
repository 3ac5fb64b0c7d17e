// The program's end of the steps that read a print: the one in the newest viewer.
#pragma once

#include <string>
#include <vector>

namespace drive {

// The number of pages, then all lines. With a path after the command it saves a picture of the first page.
std::string answer_about_print(const std::vector<std::string>& command);

}
