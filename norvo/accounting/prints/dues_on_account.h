// What money on account pays of the instalments that are still due: those that fall due first, whichever of
// them a list shows.
#pragma once

#include "norvo/accounting/prints/item_dues.h"
#include "norvo/prints/range.h"

namespace norvo {

class DuesOnAccount {
public:
    // Reads what they all have, or had of those days. The bounds are the beginnings of their codes.
    explicit DuesOnAccount(const Range<std::string>& parties, const Range<DayNumber>& days = {});
    // Of the due at that place among those that `dues_to_party` gives for the item. It is quick while the
    // items of one party follow each other.
    rules::Dec paid_of(ItemHead item, std::size_t place);
    rules::Dec paid_of(ItemHead item);  // all of them

private:
    std::span<const rules::Dec> dues_of(ItemHead item);
    void share_out(const std::string& party, rules::Dec money);

    std::map<std::string, rules::Dec> money;
    std::string shared_out;                                // whose dues these are
    std::map<std::int32_t, std::vector<rules::Dec>> paid;  // by the numbers of his items
};

}
