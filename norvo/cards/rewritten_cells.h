// Texts that a spreadsheet has taken for numbers or days: "=5" has become 5, 0123 has become 123, 1.500 has
// become 1500, +39052… has become 39052…, and 10-12 has become 10-dic.
#pragma once

#include "kt4/base/field.h"

#include <map>
#include <string>
#include <string_view>
#include <utility>

namespace norvo {

// The cell is what a spreadsheet may have made of the text that had left.
bool is_rewritten(std::string_view cell, std::string_view left);
// The same of all texts that a spreadsheet writes alike; empty: it takes this one for no number and no day.
std::string as_rewritten(std::string_view text);
// Of such a text: a spreadsheet may have added the year.
std::string without_year(const std::string& rewritten);

enum class ChangedBy { spreadsheet, person, nobody_knows };

// Whether a person has typed such a cell. A spreadsheet rewrites a whole column, but for the few cells that
// somebody has typed there as text; where most still stand as they left, he has changed the others. Of one
// that is alone in its column the other columns may tell.
class RewrittenColumns {
public:
    void note(Code column, std::string_view cell, std::string_view left);  // of each line that had left
    ChangedBy changed_by(Code column, std::string_view left) const;

private:
    struct Cells {
        int stand = 0;
        int rewritten = 0;
    };
    std::map<std::pair<Code, std::string>, Cells> cells;  // by what there is to rewrite in them
    Cells all;
};

}
