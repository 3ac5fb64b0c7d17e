// What somebody has counted into a spreadsheet, an article a line, or several for the places and the lots in
// which it lies. It comes in as counts of the physical inventory, as if they were typed there: no stock
// changes until the corrections are registered. What a customer still has of ours is only compared with the
// books: what he lacks he has sold, and it waits for its invoice.
#pragma once

#include "norvo/cards/card_import.h"
#include "norvo/trade/lots.h"
#include "rules/stock_count.h"

#include <functional>
#include <map>
#include <optional>
#include <string>

namespace norvo {

// Of such a list the program can't tell whether it is the stock that the year has begun with: the person says
// it once goods have moved. That is proposed where it has values. Answers the day of the count, and 0 for the
// opening stock; none: he goes back.
std::optional<DayNumber> day_when_counted(std::string_view titles);

class CountedStock {
public:
    explicit CountedStock(DayNumber day)
        : day(day)
    {
    }
    // 0, or why the line is refused. Without a deposit the firm's own were counted as one. 0 is a count, too.
    std::int32_t add(ConstBytes line, const std::string& text);
    // The other lines of its article alone would be too little.
    void lacks(ConstBytes refused_line);
    // An article's lines together, once all are read.
    void store(CardImport& cards, const std::function<bool()>& goes_on);
    std::size_t articles() const { return stored; }

private:
    struct WithHolder {
        int deposit = rules::no_deposit;  // named or usual
        rules::Dec pieces;
        std::string text;
    };
    struct Count {
        std::map<int, rules::Dec> by_deposit;  // no_deposit: where no line names one
        std::string text;
        bool lacks_line = false;
        Lots lots;
        bool has_goods_of_no_lot = false;
        bool leaves_lots_out = false;  // it keeps none
        // And by the deposit that their lines name: no_deposit has all that he has elsewhere.
        std::map<std::pair<std::string, int>, WithHolder> by_holder;
    };
    static std::int32_t refusal_of(const Count& count);
    Result note(CardImport& cards, const std::string& code, const Count& count) const;

    const DayNumber day;
    std::map<std::string, Count> counts;  // by article
    std::size_t stored = 0;
};

}
