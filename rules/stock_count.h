// A physical inventory counts one deposit, or a group of them as one.
#pragma once

#include "rules/stock.h"

namespace rules {

struct StockCount {
    Dec on_hand;
    Dec counted;

    Dec surplus() const { return counted - on_hand; }  // below 0 a shortage
};
StockCount count_of(StockView stock, Deposits deposits);

// The first of the deposits takes the quantity, and the others lose theirs.
void note_count(StockRef stock, Deposits deposits, const Dec& counted);

}
