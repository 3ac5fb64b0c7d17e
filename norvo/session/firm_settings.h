// What single firms have agreed with their partners: one text file in the program's folder, with a line
// "name = value" for each.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace norvo {

std::string firm_settings_file();
std::optional<std::string> firm_setting(std::string_view name);  // UTF-8; none where it is missing or empty

}
