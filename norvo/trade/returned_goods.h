// What a customer brings back is taken in by the warehouse or by the office with its credit note. Whoever
// comes second is asked, or the goods would be in stock twice.
#pragma once

#include "database/records.h"
#include "kt4/base/date.h"
#include "records/DBMV.h"

#include <set>
#include <string>

namespace norvo {

struct ReturnedGoods {
    bool by_credit_note = false;
    std::int32_t document = 0;  // that takes them in; 0 for a new one
    std::string party;
    std::string causal;
    DayNumber date = 0;
    std::set<std::string> articles;
};

// Before a save: `cancelled` when the other side has taken in pieces of these articles that nobody has
// answered for, and the person thinks better of it. What the movement `before`, the stored one, has isn't
// asked again.
std::int32_t ask_about_returned_goods(ReturnedGoods goods, RecordView<DBMV::Stored> before);

}
