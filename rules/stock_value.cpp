/*
 * Finds what a piece of an article costs, values the stock on hand at that, and adds up stock
 * records. Each cost has a chain of substitutes, tried in turn while the one before is 0. Value_of
 * takes its average from the caller and completes only the last cost.
 */
#include "rules/stock_value.h"

namespace rules {

LireEuro average_cost(StockView stock)
{
    // Other loads are brought in only when the average without them is 0, so that they don't mix
    // with the cost of purchases.
    for (const AverageOf loads : {AverageOf {.initial = true}, {.initial = true, .other_loads = true}})
        if (const LireEuro average = PrezzoMedio(stock, loads); average != LireEuro())
            return average;
    return stock[DBMG::Stock::last_cost];
}

LireEuro supplier_price(RecordView<DBMG::Stored> article, std::string_view supplier)
{
    return article[DBMG::supplier[supplier_who_prices(article, supplier)]][DBMG::Supplier::price];
}

LireEuro cost_of_correction(RecordView<DBMG::Stored> article)
{
    const LireEuro average = average_cost(stock_on_hand(article));
    return average == LireEuro() ? supplier_price(article) : average;
}

Dec pieces_loaded(const Causal& causal, int kind_of_movement, const Dec& pieces)
{
    if (causal.goods_of_others)
        return {};
    // A load of 5 counts 5 and one of -5 counts -5. Without a load, only a return to the supplier
    // counts: 5 pieces give -5.
    if (kind_of_movement == DBMV::load)
        return causal.type == MovementType::customer_return ? Dec() : pieces;
    return causal.type == MovementType::supplier_return ? -pieces : Dec();
}

LireEuro last_cost_of(RecordView<DBMG::Stored> article, StockView stock)
{
    const LireEuro cost = stock[DBMG::Stock::last_cost];
    return cost == LireEuro() && year_in_view() == StockYear::current
        ? article[live_stock(StockYear::previous)][DBMG::Stock::last_cost]
        : cost;
}

StockValue value_of(RecordView<DBMG::Stored> article, StockView stock, const LireEuro& average)
{
    StockValue value {average, last_cost_of(article, stock)};
    // An average of 0 stays 0, and so does the value at it, even where the supplier's price fills
    // in the last cost.
    if (value.last_cost == LireEuro())
        value.last_cost = value.average_cost == LireEuro() ? supplier_price(article) : value.average_cost;
    if (const Dec on_hand = giacenza(stock); on_hand.sign() > 0) {
        value.at_average_cost = amount_of(on_hand, value.average_cost);
        value.at_last_cost = amount_of(on_hand, value.last_cost);
    }
    return value;
}

void add_counters(StockRef to, StockView from)
{
    using namespace DBMG::Stock;
    const auto add = [&](const auto&... field) { (to.add(field, from[field]), ...); };
    // A counter that isn't named here or among the deposits is not added.
    add(initial, initial_value, purchased, purchased_value, loaded, loaded_value, sold, sold_value, unloaded,
        unloaded_value, transferred_in, transferred_out, own_goods, goods_of_others);
    for (const auto& deposit : in_deposit)
        add(deposit);
}

void add_later(StockRef to, StockView later)
{
    using namespace DBMG::Stock;
    add_counters(to, later);
    // The older purchase is noted before the newer one, in the order they were made. A day of 0
    // means there was none.
    if (later[previous_purchase] != 0)
        note_purchase(to, later[previous_purchase], later[previous_cost]);
    if (later[last_purchase] != 0)
        note_purchase(to, later[last_purchase], later[last_cost]);
    note_unload(to, later[last_unload]);
}

}
