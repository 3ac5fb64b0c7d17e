// Fields in a line of delimited text, as spreadsheets read and write them: one that holds the separator, or
// begins with a quote, stands in quotes, and its own quotes are doubled.
#pragma once

#include <string>
#include <string_view>

// Takes the first field off a line. Of a line that has ended it is empty. A quote that nothing closes is a
// letter like any other.
std::string next_field(std::string_view& rest, char separator = '\t');
// The field as next_field() gives it back.
std::string as_field(std::string_view text, char separator = '\t');
