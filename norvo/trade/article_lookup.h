// Finds an article by whatever was typed or scanned.
#pragma once

#include "database/records.h"
#include "records/DBMG.h"

#include <span>
#include <string>

// By its own code, then by the alternative ones, each also as EAN-13 where the company says so. Answers -1
// when it is found: `code` is then the article's own, or the EAN-13 form by which it was found. 0 leaves the
// code.
int is_code_af(std::span<char, 16> code, RecordBytes article);

// The same for a row, where an associated article stands for its master. Refuses a code that isn't on file, a
// missing master, and articles that lead in a circle.
Result find_sold_article(std::string_view typed, Filed<DBMG::Stored>& article);
// The same for one that was found by another key; without a master it stays.
Found<DBMG::Stored> master_or_itself(const Found<DBMG::Stored>& known);

namespace norvo {

// A row's extra: the article that it has. Its own code typed again, whichever, changes nothing.
struct TakenArticle {
    std::string code;
};

}
