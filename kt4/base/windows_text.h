// Texts as other programs write them under Windows.
#pragma once

#include <string>
#include <string_view>

// Of the character set that Windows has in Western Europe. The few bytes that it leaves free become U+FFFD.
std::string windows_to_utf8(std::string_view text);
