// What money on account pays of the instalments that are still due: those that fall due first, whichever of
// them a list shows.
#pragma once

#include "norvo/accounting/prints/item_dues.h"

namespace norvo {

class DuesOnAccount {
public:
    // Of what `money_on_account` gives for a whole list. Money for orders pays none of them.
    explicit DuesOnAccount(std::map<std::string, rules::Dec> on_account);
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
