// What a customer was offered: whoever types his order or invoice sees it below the row.
#pragma once

#include "norvo/trade/trade.h"
#include "records/DBOF.h"
#include "records/DBRY.h"

#include <map>
#include <string>
#include <utility>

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
    struct FewerPieces {
        bool operator()(const rules::Dec& one, const rules::Dec& other) const
        {
            return one.compare(other) < 0;
        }
    };

    std::pair<std::string, DayNumber> known;
    // By article: the rows of its last quote, by their pieces.
    std::map<std::string, std::map<rules::Dec, Offer, FewerPieces>> offers;
};

}
