// Files as suppliers write them, from their own tables of fields: {place, text}, counted from 0.
#pragma once

#include <string>
#include <utility>
#include <vector>

using PlacedTexts = std::vector<std::pair<std::size_t, std::string>>;

inline std::string fixed_line(std::size_t width, const PlacedTexts& texts, const std::string& end = "\r\n")
{
    std::string line(width, ' ');
    for (const auto& [place, text] : texts)
        line.replace(place, text.size(), text);
    return line + end;
}

inline std::string tabbed(const std::vector<std::string>& fields)
{
    std::string line;
    for (const std::string& field : fields)
        line += (&field == &fields.front() ? "" : "\t") + field;
    return line + "\r\n";
}
