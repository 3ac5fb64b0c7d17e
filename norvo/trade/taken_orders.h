// What a card takes of orders, while colleagues may take the same: who saves second is asked.
#pragma once

#include "kt4/base/error.h"
#include "rules/decimal.h"

#include <map>
#include <utility>

namespace norvo {

class TakenOrders {
public:
    // The pieces that are taken of each row, by its order, as movements name it, and its place there.
    using Parts = std::map<std::pair<std::int32_t, std::int32_t>, rules::Dec>;

    void start() { open.clear(); }    // another card is shown
    void follow(const Parts& taken);  // from now on, but for those that it follows already

    // True when others have left less than the card takes beyond what is stored of it.
    bool are_short(const Parts& unsaved);
    // For the save itself: whether all is as are_short() has seen it.
    Result are_as_seen() const;

private:
    struct Open {
        rules::Dec when_taken;
        rules::Dec when_seen;
    };
    std::map<std::pair<std::int32_t, std::int32_t>, Open> open;
};

}
