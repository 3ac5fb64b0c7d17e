/*
 * Puts counts of goods into words, in boxes where the pieces fill whole ones and otherwise in the
 * article's first unit.
 */
#include "norvo/trade/awaited_goods.h"

#include "norvo/trade/article_units.h"
#include "norvo/trade/letter.h"

namespace norvo {

static rules::Units units_of(const std::string& article)
{
    return units_of(find_record(DBMG::by_code(article)));
}

static std::optional<rules::Dec> whole_boxes(const rules::Units& units, const rules::Dec& pieces)
{
    // Without a second unit, or with a factor of 0 or less, nothing can be divided into boxes.
    if (units.second.empty() || units.factor.sign() <= 0)
        return {};
    const rules::Dec boxes = rules::RowUnit {1, units.factor}.holding(pieces).typed();
    // With 1.44 to the box, 43.2 pieces are 30 boxes, while 43 make about 29.86 and so no whole
    // number.
    return boxes == boxes.at(0) ? std::optional(boxes) : std::nullopt;
}

std::string count_in_words(const std::string& article, const rules::Dec& pieces)
{
    const rules::Units units = units_of(article);
    if (const auto boxes = whole_boxes(units, pieces))
        return figure_in_words(*boxes) + ' ' + units.second;
    return figure_in_words(pieces) + (units.second.empty() ? "" : ' ' + units.first);
}

std::string counted_in_words(const PiecesByArticle& goods)
{
    std::string list;
    for (const auto& [name, pieces] : goods) {
        const rules::Units units = units_of(name);
        // Where count_in_words falls back to pieces it has named them already, so brackets would
        // tell them twice.
        const std::string in_boxes
            = whole_boxes(units, pieces) ? " (" + figure_in_words(pieces) + ' ' + units.first + ')' : "";
        add_to_list(list, count_in_words(name, pieces) + in_boxes + ' ' + name);
    }
    return list;
}

}
