// What somebody has counted into a spreadsheet, an article a line, or several for the places and the lots in
// which it lies. It comes in as counts of the physical inventory, as if they were typed there: no stock
// changes until the corrections are registered.
#pragma once

#include "norvo/cards/card_import.h"
#include "rules/stock_count.h"

#include <map>
#include <optional>
#include <string>
#include <utility>

namespace norvo {

// Of such a list the program can't tell whether it is the stock that the year has begun with: the person says
// it once goods have moved. Answers the day of the count, and 0 for the opening stock; none: he goes back.
std::optional<DayNumber> day_when_counted();

class CountedStock {
public:
    explicit CountedStock(DayNumber day)
        : day(day)
    {
    }
    // Without a deposit the firm's own were counted as one. A 0 is a count, too.
    Result take(CardImport& cards, ConstBytes line, std::span<const Field> given);
    std::size_t articles() const;

private:
    const DayNumber day;
    std::map<std::pair<std::string, int>, rules::Dec> counted;  // by article and first deposit
};

}
