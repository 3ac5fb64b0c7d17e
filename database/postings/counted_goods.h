// A physical inventory is what there was on its day. When a paper from before it is corrected or deleted, or
// turns out to have come late, the inventory's correction follows, and today's stock stays.
#pragma once

#include "database/postings/movements.h"
#include "rules/deposits.h"

namespace database {

rules::DepositKinds read_deposit_kinds(Books& books);

// After the stock itself is posted. A new movement corrects nothing: who has written it may mark it as
// `were_counted` then.
void post_counted_goods(Books& books, const StockMovement& before, const StockMovement* after);

}
