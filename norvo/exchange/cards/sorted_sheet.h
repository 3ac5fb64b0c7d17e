// A sheet whose lines somebody has sorted has its rows below other cards than their own. Each says in a
// column whose it is.
#pragma once

#include "norvo/exchange/cards/card_lines.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

struct SheetInOrder {
    // The file's, each row below its own head; empty: they stand there.
    std::string text;
    std::vector<int> lines;  // where each of these stands in the file
    // What there is to say of a card, by its head's line in the file: a refusal of it, or a warning.
    struct Said {
        std::int32_t code;
        std::vector<int> rows;  // their lines
        bool refuses = false;
    };
    std::map<int, std::vector<Said>> said;
    int work = 0;  // of all its cards
};

// How much there is to do for a card, next to others: most for one that was typed there, whose lines have no
// sum. Which of the others were changed is known once they are read.
int work_of_card(int lines, const std::string& sum_as_written);

// `names` are those of the file. A row that was copied from another card stays where it is.
using IsWholeLine = std::function<bool(std::string_view line)>;  // though it has no end; see RecordText
Result put_in_order(const archinfo& archive, TypesInFile names, const FileSpec& file,
    const IsWholeLine& is_whole, SheetInOrder& sheet);

}
