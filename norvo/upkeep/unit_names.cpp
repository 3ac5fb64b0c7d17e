/*
 * Finds which of an article's two units a typed one means. A name that the article has as it
 * stands, in capitals, wins; otherwise both sides are cut to a short form and compared directly or
 * through a table of equivalents.
 */
#include "norvo/upkeep/unit_names.h"

#include "kt4/base/text.h"

#include <algorithm>
#include <vector>

namespace norvo {

// What lies in one line is the same unit. Longer words are known by their beginnings.
static const std::vector<std::string_view>& names_like(std::string_view unit)
{
    static const std::vector<std::string_view> same[]
        = {{"PZ", "NR", "N", "NUM", "CAD", "PEZZ"}, {"KG", "KILO", "CHIL"}, {"GR", "G", "GRAM"},
            {"LT", "L", "LITR"}, {"MT", "M", "METR"}, {"CF", "CONF"}, {"CT", "CART"}, {"BT", "BOTT"}};
    static const std::vector<std::string_view> none;
    const auto found
        = std::ranges::find_if(same, [&](const auto& names) { return std::ranges::count(names, unit) > 0; });
    return found == std::end(same) ? none : *found;
}

static std::string plain_unit(std::string_view unit)
{
    // Words in the table can have four letters at most: "pezzi" is looked up as "PEZZ".
    constexpr std::size_t known_by = 4;
    std::string name = to_capitals(trim(unit));
    std::erase(name, '.');
    return name.substr(0, known_by);
}

std::string unit_called(std::string_view typed, const rules::Units& article)
{
    const std::string name = to_capitals(trim(typed));
    if (name.empty() || has_unit(article, name))
        return name;
    const std::string plain = plain_unit(name);
    const auto& alike = names_like(plain);
    // The first unit goes before the second when both would fit. With "pezzi" typed and "NR" as
    // the article's unit, "PEZZ" and "NR" share a line, so "NR" is returned.
    for (const std::string& unit : {article.first, article.second})
        if (const std::string own = plain_unit(unit); own == plain || std::ranges::count(alike, own) > 0)
            return unit;
    return name;
}

}
