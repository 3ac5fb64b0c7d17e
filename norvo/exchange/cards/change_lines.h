// The lines in which a change of a card travels: what was done and of which archive, then the card.
#pragma once

#include "database/archive.h"
#include "norvo/exchange/cards/card_lines.h"

#include <optional>
#include <string>
#include <string_view>

namespace norvo {

struct ChangeHeader {
    std::string action;
    Code archive = 0;
    int company = 0;

    static std::optional<ChangeHeader> in(std::string_view line);
};

// Behind the columns of a line, where readers don't look: the mark, and one field before it.
struct ChangeEnding {
    HeadMark mark;
    std::string_view more;

    static ChangeEnding of(std::string_view line);
};

// Cards with rows have a number before their first column. Their rows come before them.
int variant_of(Code archive);
inline constexpr int variant_of_rows = 2;
// The first field of the key by which both sides know the card.
ConstBytes code_of(const database::Archive& archive, ConstBytes record);
std::string text_of(ConstBytes bytes);

}
