// What a customer was offered: whoever types his order or invoice sees it below the row.
#pragma once

#include "norvo/trade/trade.h"
#include "records/DBOF.h"
#include "records/DBRY.h"

#include <map>
#include <string>
#include <utility>
#include <vector>

namespace norvo {

// His quotes are read once for each card, customer and day.
class OfferedPrices {
public:
    // The article's last offer that still holds: "offerto a 1,05, preventivo 3 del 10/03/2026". Empty where
    // there is none, or the row has its price.
    std::string in_words(TradeHead head, TradeRow row);

private:
    struct Offer {
        Record<DBOF::Stored> quote;
        Record<DBRY::Stored> row;
    };
    // 100 pieces may have one price and 500 another: that of the most that are reached, or else of the least.
    static const Offer& offer_for(const rules::Dec& pieces, const std::vector<Offer>& rows);

    std::pair<std::string, DayNumber> known;
    std::map<std::string, std::vector<Offer>> offers;  // by article: the rows of its last quote
};

}
