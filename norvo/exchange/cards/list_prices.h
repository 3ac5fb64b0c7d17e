// What articles cost in the price lists of two installations. These are no cards: each price travels by
// itself, known by the number and name of its list and the code of its article.
#pragma once

#include "norvo/cards/card_import.h"

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace norvo {

class LeavingPrices {
public:
    Result gather();                       // those that were changed
    Result add_all_of(std::int32_t list);  // by its number, for who may not have it yet
    Result write(int company, std::string& text) const;
    Result forget() const;
    bool has_any() const { return !places.empty(); }

private:
    std::map<std::pair<std::int32_t, std::int32_t>, std::uint64_t> changed;  // by list and article: when
    std::vector<std::int32_t> places;
};

// Of two changes of a price the later one holds, here and there.
enum class CodesOf { this_side, other_side };
Result take_list_price(std::string_view line, CodesOf articles, ImportOutcome& done);

}
