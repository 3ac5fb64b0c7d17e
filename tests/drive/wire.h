// Texts between the story and the program it drives: fields between separators, one message a line.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace drive {

inline constexpr char separator = '\x1f';

inline std::string one_line(std::string text)
{
    for (char& c : text) {
        if (c == '\n' || c == '\r' || c == separator)
            c = ' ';
    }
    return text;
}

inline std::vector<std::string> split(std::string_view line)
{
    std::vector<std::string> fields(1);
    for (const char c : line) {
        if (c == separator)
            fields.emplace_back();
        else
            fields.back() += c;
    }
    return fields;
}

template <class... Fields> std::string join(const Fields&... fields)
{
    std::string line;
    ((line += one_line(fields), line += separator), ...);
    line.pop_back();
    return line;
}

}
