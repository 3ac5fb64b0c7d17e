// Prices that articles had before. Kits keep theirs, and so do the price lists that were made of them:
// somebody has to hear which ones still sell at them.
#pragma once

#include "records/DBMG.h"
#include "rules/decimal.h"

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

namespace norvo {

enum class ListMadeOf { nothing, catalogue, purchase, sale, another_list };  // as stored lists say it

// The numbers of the lists that were made of these prices or of this list, and of those lists: in the order
// in which they are made.
using Lists = std::vector<std::int32_t>;
Lists lists_made_of(const std::set<ListMadeOf>& prices, std::int32_t list = 0);
// " Prezzi di prima nei listini: 1, 2. …" with a blank before it, and how they follow; nothing without any.
std::string left_behind(const Lists& lists);

class FormerPrices {
public:
    // Of a normal article. What stays, both today's and the next one, doesn't count.
    void add(RecordView<DBMG::Stored> before, RecordView<DBMG::Stored> now);
    // " Prezzo di prima nei kit: A, B." with a blank before it; nothing where no kit has one.
    std::string kits() const;
    // The same, behind the lists that have a price of these articles, but for those that are passed over.
    std::string kits_and_lists(const std::function<bool(std::int32_t list)>& passes_over = {}) const;

private:
    std::multimap<std::string, rules::Dec> prices;  // by the article's code, in the company's currency
    std::set<ListMadeOf> changed;                   // prices that lists may be made of
    std::set<std::string> articles;                 // that had them
};

}
