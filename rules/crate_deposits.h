// The deposit on crates stands in a row of its own, below the goods that come in them. Where these leave in
// part, it is charged for that part.
#pragma once

#include "rules/decimal.h"

#include <vector>

namespace rules {

// The rows of one order are told in their sequence, each in its own unit.
class GoodsInCrates {
public:
    void add(const Dec& open, const Dec& leaving);
    // Of a deposit for so many crates that is open: for as many as leave, where the last goods above are as
    // many, and else in proportion to all of them. A crate that is part full counts.
    Dec charged(const Dec& deposit);

private:
    struct Goods {
        Dec open;
        Dec leaving;
    };
    std::vector<Goods> above;
    bool has_deposit = false;  // what follows has another one
};

}
