#include "kt4/printing/narrow_lines.h"

#include <algorithm>

namespace printing {

static bool is_rule(const std::string& line)
{
    return line.find_first_not_of('-') == line.npos;
}

// One blank stays between two words.
static bool can_spare(const std::string& line, std::size_t column)
{
    return column >= line.size() || (line[column] == ' ' && line[column - 1] == ' ');
}

// The column that all lines which are too long can spare, and the most of the others; 0 = none.
static std::size_t spare_column(std::span<const std::string> lines, std::size_t room, std::size_t longest)
{
    std::size_t best = 0;
    std::ptrdiff_t most = 0;
    for (std::size_t column = 1; column < longest; ++column) {
        const auto spares = [&](const std::string& line) { return can_spare(line, column); };
        const auto needs = [&](const std::string& line) { return line.size() > room && !spares(line); };
        const std::ptrdiff_t count = std::ranges::count_if(lines, spares);
        if (count >= most && std::ranges::none_of(lines, needs)) {
            most = count;
            best = column;
        }
    }
    return best;
}

void narrow_lines(std::span<std::string> lines, std::size_t room)
{
    for (std::string& line : lines)
        if (is_rule(line) && line.size() > room)
            line.resize(room);
    while (!lines.empty()) {
        const std::size_t longest = std::ranges::max_element(lines, {}, &std::string::size)->size();
        const std::size_t column = longest > room ? spare_column(lines, room, longest) : 0;
        if (!column)
            break;
        for (std::string& line : lines)
            if (column < line.size() && can_spare(line, column))
                line.erase(column, 1);
    }
    for (std::string& line : lines)
        for (std::size_t at = line.rfind("  "); line.size() > room && at != line.npos; at = line.rfind("  "))
            line.erase(at, 1);
}

}
