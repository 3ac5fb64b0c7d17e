#include "kt4/printing/narrow_lines.h"

#include <algorithm>
#include <utility>
#include <vector>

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

// The last column in which both have text, as a title and the figure below it; 0 = none.
static std::size_t last_shared_column(const std::string& line, const std::string& next)
{
    std::size_t column = std::min(line.size(), next.size());
    while (column > 0 && (line[column - 1] == ' ' || next[column - 1] == ' '))
        --column;
    return column;
}

// The column that all lines which are too long can spare. Without it, as few lines as can be no longer stand
// below each other, and most get shorter; 0 = none.
static std::size_t spare_column(std::span<const std::string> lines, std::size_t room, std::size_t longest)
{
    std::vector<const std::string*> texts;
    for (const std::string& line : lines)
        if (!is_rule(line))
            texts.push_back(&line);
    std::vector<std::size_t> shared;  // of each text and the next
    for (std::size_t i = 1; i < texts.size(); ++i)
        shared.push_back(last_shared_column(*texts[i - 1], *texts[i]));

    std::size_t best = 0;
    std::pair<std::ptrdiff_t, std::ptrdiff_t> most {-std::ssize(lines), 0};
    for (std::size_t column = 1; column < longest; ++column) {
        const auto spares = [&](const std::string& line) { return can_spare(line, column); };
        const auto needs = [&](const std::string& line) { return line.size() > room && !spares(line); };
        if (std::ranges::any_of(lines, needs))
            continue;
        std::ptrdiff_t parted = 0;
        for (std::size_t i = 0; i < shared.size(); ++i)
            parted += shared[i] > column && spares(*texts[i]) != spares(*texts[i + 1]);
        const std::pair found {-parted, std::ranges::count_if(lines, spares)};
        if (found >= most) {
            most = found;
            best = column;
        }
    }
    return best;
}

static void narrow_together(std::span<std::string> lines, std::size_t room)
{
    while (!lines.empty()) {
        const std::size_t longest = std::ranges::max_element(lines, {}, &std::string::size)->size();
        const std::size_t column = longest > room ? spare_column(lines, room, longest) : 0;
        if (!column)
            break;
        for (std::string& line : lines)
            if (column < line.size() && can_spare(line, column))
                line.erase(column, 1);
    }
}

// Its titles stand alone between two rules.
static std::size_t next_table(std::span<const std::string> lines, std::size_t from)
{
    for (std::size_t i = from + 1; i + 1 < lines.size(); ++i)
        if (is_rule(lines[i - 1]) && !is_rule(lines[i]) && is_rule(lines[i + 1]) && !lines[i + 1].empty())
            return i;
    return lines.size();
}

void narrow_lines(std::span<std::string> lines, std::size_t room)
{
    for (std::string& line : lines)
        if (is_rule(line) && line.size() > room)
            line.resize(room);
    for (std::size_t from = 0, end = 0; from < lines.size(); from = end) {
        end = next_table(lines, from);
        narrow_together(lines.subspan(from, end - from), room);
    }
    for (std::string& line : lines)
        for (std::size_t at = line.rfind("  "); line.size() > room && at != line.npos; at = line.rfind("  "))
            line.erase(at, 1);
}

}
