// What a card's write works out beside storing it: balances, open items, stock.
//
// A posting is one function in a file of its subject, and one line in postings.cpp:
//
//     void post_movement(Books& books, const Movement* before, Movement* after);
//
// A new card has nothing before, a deleted one nothing after; a change takes back what `before` did and does
// what `after` says. It runs before the card is stored, which already has its number, and may complete
// `after`. The check of a card runs it too, and takes everything back.
#pragma once

#include "database/postings/books.h"

namespace database {

bool has_postings(Code archive);
void post(Call& call, const CardImage* before, CardImage* after);
// A company's own data and fixed codes, which aren't cards. Other records have nothing to post.
void post_company_record(
    Call& call, Code archive, std::int32_t company, stored::ConstPlace before, stored::ConstPlace after);

}
