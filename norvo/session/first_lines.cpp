/*
 * Puts a line break before each line, so the list starts below the message's own words; 12 lines
 * give ten and "… (12 in tutto)".
 */
#include "norvo/session/first_lines.h"

#include <algorithm>
#include <span>

namespace norvo {

std::string first_lines(const std::vector<std::string>& lines)
{
    constexpr std::size_t most = 10;
    std::string words;
    for (const std::string& line : std::span(lines).first(std::min(most, lines.size())))
        words += "\n" + line;
    return lines.size() > most ? words + "\n… (" + std::to_string(lines.size()) + " in tutto)" : words;
}

}
