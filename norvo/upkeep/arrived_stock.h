// Stock that comes with its articles into a company that has no movements yet: it is what they begin with, as
// if its movements had been consolidated. Those may follow; they are taken out of it then, or they would
// count twice.
#pragma once

#include "kt4/base/error.h"
#include "records/SYST.h"
#include "rules/stock.h"

#include <vector>

namespace norvo {

Result note_stock_arrives();  // today, before the first article is stored
void begin_with_its_stock(RecordRef<DBMG::Stored> article, RecordView<SYST::Stored> status);
// Whether it has any that it doesn't begin with: in a company that has no movements it came so.
bool has_more_than_its_beginning(RecordView<DBMG::Stored> article);
std::vector<Field> marks_of_opened_deposits();  // which that sets beside the stock itself

// Made before cards from another installation are read.
class MovementsThatFollow {
public:
    MovementsThatFollow();
    // Those that were stored since, up to the day on which the stock came. Purchases and unloads that are
    // later than an article's last ones have changed it.
    Result take_out_of_stock() const;

private:
    Result known;
    std::int32_t last_before = 0;
};

}
