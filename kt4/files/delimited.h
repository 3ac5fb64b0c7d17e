// Fields in a line of delimited text, as spreadsheets read and write them: one that holds the separator, or
// begins with a quote, stands in quotes, and its own quotes are doubled.
#pragma once

#include <cstddef>
#include <functional>
#include <string>
#include <string_view>

// Takes the first field off a line. Of a line that has ended it is empty. A quote that nothing closes is a
// letter like any other.
std::string next_field(std::string_view& rest, char separator = '\t');
// The field as next_field() gives it back.
std::string as_field(std::string_view text, char separator = '\t');

// Behind the quotes that a text begins with; npos when they don't end.
std::size_t behind_quotes(std::string_view text);
// A cell with line breaks goes on in the next lines, which `next` gives in turn; null behind the last one.
// True when it has added them to the line, with blanks for the breaks. Quotes that end nowhere, or within a
// word, are the text's own, and so are those with a tab between them that parts fields.
bool join_cell(std::string& line, char separator, const std::function<const std::string*()>& next);
