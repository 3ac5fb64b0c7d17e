// What last year leaves to the new one. Where a person has typed a deposit's opening stock already, that
// holds.
#pragma once

#include "database/filed.h"
#include "kt4/base/error.h"
#include "rules/stock.h"

namespace norvo {

// Of the article's warehouse. Once the typed opening stock is consolidated, no movement tells its deposit any
// more, and it stands for all of them.
Result read_stock_to_carry_over(const Filed<DBMG::Stored>& article, rules::Stock& left);

}
