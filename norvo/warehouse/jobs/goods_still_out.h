// Who has goods of ours on trial or for work, and whose we have here, is told by movements alone. Before some
// are deleted, what they have left there is read; afterwards a movement for each party tells it again, and
// changes no stock.
#pragma once

#include "norvo/trade/returned_goods.h"
#include "rules/stock.h"

#include <set>

namespace norvo {

class GoodsStillOut {
public:
    Result read(const std::set<std::string>& parties, const SomeMovements& leaving);
    Result write(DayNumber date, rules::StockYear year) const;  // inside a Transaction

private:
    // By party and place, pieces of each article
    std::map<std::pair<std::string, GoodsPlace>, std::map<std::string, rules::Dec>> goods;
};

}
