// What a customer paid for an article the last time.
#pragma once

#include "kt4/base/date.h"
#include "rules/decimal.h"

#include <map>
#include <optional>
#include <string>

namespace norvo {

struct LastPrice {
    rules::LireEuro price, net_price;
    std::string unit;  // that it was for
    std::string currency;
    std::int32_t document = 0;  // its number; a draft has none
    DayNumber date = 0;
};

// His delivery notes and invoices are read once for each customer and date.
class LastPrices {
public:
    // The customer's own last one.
    std::optional<LastPrice> get_last_perlona_price(
        const std::string& article, const std::string& customer, DayNumber before);

private:
    void read();

    std::pair<std::string, DayNumber> known;
    std::map<std::string, LastPrice> prices;
};

}
