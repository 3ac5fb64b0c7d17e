// How much room texts will need: near enough to place what stands beside them, without fonts at hand.
#pragma once

#include <string_view>

namespace compiler {

int text_width(std::string_view utf8, int font_size);
int line_count(std::string_view utf8, int font_size, int width);

}
