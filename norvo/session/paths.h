// Where the program's files lie: its own data, the companies, a person's settings.
#pragma once

#include <string>

namespace norvo {

std::string resource_file(const std::string& name);  // of the program's own data
std::string program_folder();                        // the companies live here, each in its folder
std::string settings_folder();                       // the person's settings; made when it is missing

}
