// Prices that articles had before. Kits keep theirs, so somebody has to hear which ones still sell at them.
#pragma once

#include "records/DBMG.h"
#include "rules/decimal.h"

#include <map>
#include <string>

namespace norvo {

class FormerPrices {
public:
    // Of a normal article, unless its price stays, both today's and the next one.
    void add(RecordView<DBMG::Stored> before, RecordView<DBMG::Stored> now);
    // " Prezzo di prima nei kit: A, B." with a blank before it; nothing where no kit has one.
    std::string kits() const;

private:
    std::multimap<std::string, rules::Dec> prices;  // by the article's code, in the company's currency
};

}
