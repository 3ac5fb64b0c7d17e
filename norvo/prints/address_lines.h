// The lines of an address on paper, from the name to the town, or abroad to the country.
#pragma once

#include <string>
#include <vector>

namespace norvo {

using AddressLines = std::vector<std::string>;

inline AddressLines without_gaps(AddressLines lines)
{
    std::erase(lines, "");
    return lines;
}

// Where all lines are taken it follows the town.
inline AddressLines with_country(AddressLines lines, const std::string& country)
{
    constexpr std::size_t most_lines = 4;
    if (country.empty() || lines.empty())
        return lines;
    if (lines.size() < most_lines)
        lines.push_back(country);
    else
        lines.back() += ", " + country;
    return lines;
}

// Into the fields of a layout, one a line; those that are left over are blank.
template <class Band> void fill_lines(Band band, const auto& fields, AddressLines lines)
{
    lines.resize(std::size(fields));
    for (std::size_t i = 0; i < lines.size(); ++i)
        band.set(fields[i], lines[i]);
}

}
