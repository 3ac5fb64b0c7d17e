// An article's rows of one year, by date, each with its movement.
#pragma once

#include "kt4/base/error.h"
#include "norvo/prints/range.h"
#include "rules/stock.h"

#include <functional>
#include <map>

namespace norvo {

// It remembers the causals: make a new one for each print.
class ArticleHistory {
public:
    struct Entry {
        RecordView<DBMV::Stored> head;
        RecordView<DBRM::Stored> row;
        rules::Movement movement;
        std::string_view causal_name;
    };

    // Until `visit` answers false. A row whose movement is gone is passed over.
    Result walk(std::string_view article, const Range<DayNumber>& period,
        const std::function<bool(const Entry&)>& visit, rules::StockYear year = rules::year_in_view());
    static bool has_rows(std::string_view article, const Range<DayNumber>& period);

private:
    const Record<TBCM::Stored>& causal_with(const std::string& code);

    std::map<std::string, Record<TBCM::Stored>> causals;
};

}
