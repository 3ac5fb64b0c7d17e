// The lots of a physical inventory, where its list names them. Each keeps what was counted of it on its card.
// That holds while the counts of its article add up to the same: whoever counts it again counts no lots.
#pragma once

#include "database/filed.h"
#include "norvo/trade/lots.h"
#include "records/DBMG.h"
#include "rules/deposits.h"

#include <vector>

namespace norvo {

// Of all that was counted of the article now; `beside`: in other deposits before, whose lots are kept. A lot
// that isn't named wasn't found; one without a card gets it.
Result note_lots(const std::string& article, DayNumber day, const Lots& counted, const rules::Dec& beside);

struct CountedLot {
    LotEntry surplus;  // below 0 a shortage
    rules::Dec counted;
};

// What was counted of an article in several deposits, and what the books had there on that day.
struct CountedInAll {
    DayNumber day = 0;
    rules::Dec counted;
    rules::Dec held;
    std::vector<rules::Deposits> deposits;  // of the session's warehouse
};

// All lots of the article; none where they weren't counted. Its goods in other places are of the lots that a
// paper names, as on loan. Of the others nobody has written it: those that weren't found here, and then those
// that fall short.
Result compare_lots(const Filed<DBMG::Stored>& article, const CountedInAll& all,
    const rules::DepositKinds& kinds, std::vector<CountedLot>& lots);

}
