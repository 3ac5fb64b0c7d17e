// Texts stand among the goods of an order or a document. Whoever takes only some of the goods takes the texts
// about them along.
#pragma once

#include <cstddef>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

namespace norvo {

enum class GoodsLine { article, text, empty, title_of_kit };
GoodsLine line_of(std::string_view article, bool is_empty);  // it says nothing, and has no amount

// For each line the article that takes it along, if one of those that go does. A text is about the article
// above it, and a kit's title about the first one below. At the head, or below an empty line, begins a title
// of all goods down to the next empty line; where there are none, it goes with any.
std::vector<std::optional<std::size_t>> takers_of(
    std::span<const GoodsLine> lines, const std::vector<bool>& goes);

}
