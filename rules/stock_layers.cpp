#include "rules/stock_layers.h"

#include "rules/money.h"

namespace rules {

LireEuro exact_unit_price(const LireEuro& amount, const Dec& quantity)
{
    constexpr int decimals = 6;
    const Dec divisor = quantity.widened(decimals + 1);
    return {amount.lire.over(divisor, decimals), amount.euro.over(divisor, decimals)};
}

static Dec lesser(const Dec& a, const Dec& b)
{
    return a.compare(b) < 0 ? a : b;
}

static Dec above_0(const Dec& stock)
{
    return stock.sign() < 0 ? Dec() : stock;
}

static LireEuro not_negative(const LireEuro& value)
{
    return in_account_currency(value).sign() < 0 ? LireEuro() : value;
}

// Moves up to so many pieces from the end of one list to the other, and answers those that it had.
template <class Growths, class Use>
static Dec take_newest(Growths& from, Growths& to, Dec quantity, const Use& use)
{
    Dec all;
    while (quantity.sign() > 0 && !from.empty()) {
        auto& newest = from.back();
        const Dec taken = lesser(quantity, newest.quantity);
        use(taken, newest.unit_value);
        to.push_back({taken, newest.unit_value});
        all = all + taken;
        quantity = quantity - taken;
        newest.quantity = newest.quantity - taken;
        if (newest.quantity.sign() == 0)
            from.pop_back();
    }
    return all;
}

void StockLayers::grow(const Dec& quantity, const LireEuro& unit_value)
{
    growths.push_back({quantity, unit_value});
    lifo_value = sum(lifo_value, amount_of(quantity, unit_value));
}

void StockLayers::shrink(Dec quantity)
{
    take_newest(growths, gone, quantity, [this](const Dec& taken, const LireEuro& unit_value) {
        lifo_value = sum(lifo_value, -amount_of(taken, unit_value));
    });
    if (growths.empty())
        lifo_value = {};  // or the roundings of its parts would stay
}

void StockLayers::grow_again(Dec quantity)
{
    const Dec known
        = take_newest(gone, growths, quantity, [this](const Dec& taken, const LireEuro& unit_value) {
              lifo_value = sum(lifo_value, amount_of(taken, unit_value));
          });
    if (quantity.compare(known) > 0)
        grow(quantity - known, last().unit_value);
}

void StockLayers::begin(const Dec& quantity, const LireEuro& fifo, const LireEuro& lifo)
{
    layers.push_back({quantity, quantity, exact_unit_price(fifo, quantity)});
    growths.push_back({quantity, exact_unit_price(lifo, quantity)});
    lifo_value = lifo;
}

void StockLayers::add(const Layer& layer)
{
    const Dec change = above_0(layer.stock) - above_0(last().stock);
    layers.push_back(layer);
    if (change.sign() > 0)
        grow(change, layer.unit_value);
    else
        shrink(-change);
}

void StockLayers::load(const Dec& quantity, const LireEuro& unit_value)
{
    add({quantity, last().stock + quantity, unit_value});
}

void StockLayers::take_back(const Dec& quantity)
{
    if (quantity.sign() < 0)
        return unload(-quantity);
    const Dec before = last().stock;
    grow_again(above_0(before + quantity) - above_0(before));
    layers.push_back({0, before + quantity, last().unit_value});
}

void StockLayers::unload(const Dec& quantity)
{
    if (quantity.sign() < 0)
        return take_back(-quantity);
    add({0, last().stock - quantity, last().unit_value});
}

LireEuro StockLayers::fifo() const
{
    LireEuro value;
    LireEuro oldest_cost;
    Dec needed = last().stock;
    for (auto layer = layers.rbegin(); layer != layers.rend() && needed.sign() > 0; ++layer) {
        const Dec taken = lesser(needed, layer->loaded);
        value = sum(value, amount_of(taken, layer->unit_value));
        needed = needed - taken;
        if (layer->unit_value != LireEuro())
            oldest_cost = layer->unit_value;
    }
    // Older than all loads: they had left before this history began.
    return not_negative(needed.sign() > 0 ? sum(value, amount_of(needed, oldest_cost)) : value);
}

LireEuro StockLayers::lifo() const
{
    return not_negative(lifo_value);
}

}
