#include "rules/stock_count.h"

namespace rules {

StockCount count_of(StockView stock, Deposits deposits)
{
    StockCount count;
    for (int deposit = deposits.first; deposit < deposits.end; ++deposit) {
        count.on_hand = count.on_hand + stock[DBMG::Stock::in_deposit[deposit]];
        count.counted = count.counted + stock[DBMG::Stock::counted[deposit]];
    }
    return count;
}

void note_count(StockRef stock, Deposits deposits, const Dec& counted)
{
    for (int deposit = deposits.first; deposit < deposits.end; ++deposit)
        stock.set(DBMG::Stock::counted[deposit], deposit == deposits.first ? counted : Dec());
}

}
