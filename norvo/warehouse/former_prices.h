// Prices that articles had before, where something still sells at them: kits keep theirs, and so does a price
// list what was typed in it, and an article whose sale price was typed.
#pragma once

#include "norvo/trade/listed_prices.h"
#include "norvo/warehouse/jobs/some_codes.h"
#include "records/DBMG.h"
#include "rules/decimal.h"

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>

namespace norvo {

class FormerPrices {
public:
    // Of a normal article, before its write or behind it. What stays, both today's and the next one, doesn't
    // count.
    void add(RecordView<DBMG::Stored> before, RecordView<DBMG::Stored> now);
    // " Prezzo di prima nei kit: A, B." with a blank before it; nothing where no kit has one.
    std::string kits() const;
    // The same, behind the typed sale prices, and the price lists where one of these articles has a typed
    // price, though the list is made of what has changed; but for those that are passed over.
    std::string left_behind(const std::function<bool(std::int32_t list)>& passes_over = {}) const;

private:
    void add_typed(RecordView<DBMG::Stored> before, RecordView<DBMG::Stored> now);
    void add_lists(RecordView<DBMG::Stored> before, RecordView<DBMG::Stored> now);

    SomeCodes typed;      // each with its sale price, and the one that it hasn't got
    SomeCodes by_markup;  // each with its sale price, and the typed one that it had
    std::multimap<std::string, rules::Dec> prices;  // by the article's code, in the company's currency
    std::optional<CompanyLists> lists;
    std::set<std::int32_t> with_typed_prices;  // of these articles
};

}
