#include "rules/stock_layers.h"

#include "rules/money.h"

namespace rules {

static Dec lesser(const Dec& a, const Dec& b)
{
    return a.compare(b) < 0 ? a : b;
}

static LireEuro not_negative(const LireEuro& value)
{
    return in_account_currency(value).sign() < 0 ? LireEuro() : value;
}

void StockLayers::shrink(Dec quantity)
{
    while (quantity.sign() > 0 && !growths.empty()) {
        Growth& newest = growths.back();
        const Dec taken = lesser(quantity, newest.quantity);
        lifo_value = sum(lifo_value, -amount_of(taken, newest.unit_value));
        quantity = quantity - taken;
        newest.quantity = newest.quantity - taken;
        if (newest.quantity.sign() == 0)
            growths.pop_back();
    }
    if (growths.empty())
        lifo_value = {};  // or the roundings of its parts would stay
}

void StockLayers::add(const Layer& layer)
{
    const Dec change = layer.stock - last().stock;
    layers.push_back(layer);
    if (change.sign() <= 0)
        return shrink(-change);
    growths.push_back({change, layer.unit_value});
    lifo_value = sum(lifo_value, amount_of(change, layer.unit_value));
}

void StockLayers::load(const Dec& quantity, const LireEuro& unit_value)
{
    add({quantity, last().stock + quantity, unit_value});
}

LireEuro StockLayers::fifo() const
{
    LireEuro value;
    Dec needed = last().stock;
    for (auto layer = layers.rbegin(); layer != layers.rend() && needed.sign() > 0; ++layer) {
        const Dec taken = lesser(needed, layer->loaded);
        value = sum(value, amount_of(taken, layer->unit_value));
        needed = needed - taken;
    }
    return not_negative(value);
}

LireEuro StockLayers::lifo() const
{
    return not_negative(lifo_value);
}

}
