// The costs at which an article's stock is valued, and what it is worth at them.
#pragma once

#include "rules/stock.h"

namespace rules {

// Of the initial stock and the purchases. What only came from elsewhere costs what it was loaded at; what
// returns at a higher price have left, the last cost.
LireEuro average_cost(StockView stock);
// Of the year in view. Until something is bought in a new year, that of the year before.
LireEuro last_cost_of(RecordView<DBMG::Stored> article, StockView stock);
LireEuro supplier_price(
    RecordView<DBMG::Stored> article, std::string_view supplier = {});  // or the current one
// What a correction of the stock that its warehouse has on hand counts a piece at.
LireEuro cost_of_correction(RecordView<DBMG::Stored> article);

// The pieces that a row adds to what came in at a cost. Goods that go back to their supplier count below
// zero, by a load below zero or by a return; those of others and what customers return count nothing.
Dec pieces_loaded(const Causal& causal, int kind_of_movement, const Dec& pieces);

struct StockValue {
    LireEuro average_cost;
    LireEuro last_cost;             // without a purchase the average; without that, the supplier's price
    LireEuro at_average_cost = {};  // nothing unless the stock is above 0
    LireEuro at_last_cost = {};
};
StockValue value_of(RecordView<DBMG::Stored> article, StockView stock, const LireEuro& average);

// Adds the quantities and values of another warehouse; last costs, dates and counted quantities stay.
void add_counters(StockRef to, StockView from);
// Adds what the same warehouse moved later, counted by itself in the order of its days.
void add_later(StockRef to, StockView later);

}
