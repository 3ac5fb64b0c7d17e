/*
 * Estimates text widths from a fixed table of advances and counts wrapped lines with them.
 * text_width sums the advances of a text; line_count calls it for each word and fills the lines
 * greedily. Both walk the raw UTF-8 bytes and keep no state between calls.
 */
#include "tools/compiler/measure.h"

#include <algorithm>

namespace compiler {

// Advances of the program's font from the blank to '~', in thousandths of its size.
static constexpr short advances[] = {248, 258, 320, 616, 562, 732, 622, 175, 342, 348, 431, 567, 197, 276,
    264, 413, 562, 562, 562, 562, 562, 562, 562, 562, 562, 562, 242, 211, 508, 549, 523, 473, 898, 652, 623,
    651, 656, 568, 553, 681, 713, 272, 552, 627, 539, 873, 713, 688, 631, 688, 616, 594, 597, 648, 637, 887,
    627, 601, 599, 265, 411, 265, 418, 451, 309, 544, 562, 523, 564, 530, 348, 562, 551, 243, 239, 507, 243,
    877, 552, 570, 562, 568, 339, 516, 327, 551, 484, 751, 496, 473, 496, 338, 244, 338, 680};
static constexpr int other_letter = 570;

int text_width(std::string_view utf8, int font_size)
{
    int thousandths = 0;
    for (const char c : utf8) {
        const auto byte = static_cast<unsigned char>(c);
        // A byte with both top bits set starts a longer character and counts once; its
        // continuation bytes, like control characters, add nothing.
        if (byte >= ' ' && byte <= '~')
            thousandths += advances[byte - ' '];
        else if ((byte & 0xC0) == 0xC0)
            thousandths += other_letter;
    }
    // Rounds up: 'A' at size 13 makes 8476 thousandths and so a width of 9.
    return (thousandths * font_size + 999) / 1000;
}

int line_count(std::string_view utf8, int font_size, int width)
{
    int lines = 1;
    int used = 0;
    while (!utf8.empty()) {
        const std::size_t end = std::min(utf8.find_first_of(" \n"), utf8.size());
        const int word = text_width(utf8.substr(0, end), font_size);
        // At the start of a line used is 0, so a word wider than the line stays there whole.
        if (used && used + word > width) {
            ++lines;
            used = 0;
        }
        used += word + text_width(" ", font_size);
        if (end < utf8.size() && utf8[end] == '\n') {
            ++lines;
            used = 0;
        }
        utf8.remove_prefix(std::min(end + 1, utf8.size()));
    }
    return lines;
}

}
