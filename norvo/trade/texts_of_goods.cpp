/*
 * Sorts the lines of goods into four kinds and finds, for each line, the article line that brings
 * it along when only some of the goods go. The second function needs nothing but those kinds and
 * the flags. It goes down the lines once and carries along who takes the current title and who
 * takes the texts below the last article.
 */
#include "norvo/trade/texts_of_goods.h"

#include "norvo/trade/kits.h"
#include "rules/evasion.h"

#include <algorithm>

namespace norvo {

GoodsLine line_of(std::string_view article, bool is_empty)
{
    return !rules::is_description(article) ? GoodsLine::article
        : is_title_of_kit(article)         ? GoodsLine::title_of_kit
        : is_empty                         ? GoodsLine::empty
                                           : GoodsLine::text;
}

std::vector<std::optional<std::size_t>> takers_of(
    std::span<const GoodsLine> lines, const std::vector<bool>& goes)
{
    const std::size_t count = lines.size();
    // An index from the start of all lines, or the number of lines when nothing is found. So the
    // start must not be beyond that number.
    const auto next = [&](std::size_t from, GoodsLine wanted) {
        return static_cast<std::size_t>(std::ranges::find(lines.subspan(from), wanted) - lines.begin());
    };
    const auto going = [&](std::size_t from, std::size_t to) -> std::optional<std::size_t> {
        while (from < to && !(lines[from] == GoodsLine::article && goes[from]))
            ++from;
        return from < to ? std::optional(from) : std::nullopt;
    };
    std::vector<std::optional<std::size_t>> takers(count);
    std::optional<std::size_t> of_title, above;
    bool is_title = false;
    for (std::size_t i = 0; i < count; ++i) {
        // Of several empty lines in a row only the first begins a title. With text, article,
        // empty, text, article the titles begin at 0 and 2, and their goods are sought up to 2 and
        // up to 5.
        if (i == 0 || (lines[i] == GoodsLine::empty && lines[i - 1] != GoodsLine::empty)) {
            const std::size_t text = std::min(next(i, GoodsLine::text), next(i, GoodsLine::article));
            const std::size_t end = next(std::min(text, count), GoodsLine::empty);
            of_title = next(i, GoodsLine::article) < end ? going(i, end) : going(0, count);
            is_title = true;
        }
        if (lines[i] == GoodsLine::article) {
            // An article that stays leaves this empty, and so the texts below it stay as well.
            above = going(i, i + 1);
            is_title = false;
        }
        if (lines[i] == GoodsLine::title_of_kit) {
            const std::size_t first = next(i, GoodsLine::article);
            takers[i] = going(first, std::min(first + 1, count));
        } else {
            takers[i] = is_title ? of_title : above;
        }
    }
    return takers;
}

}
