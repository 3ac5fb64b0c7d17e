// What stock is worth when the first goods in are the first out (FIFO), and when the last are (LIFO). A layer
// is one step of an article's history: a row of a movement, or a whole year.
#pragma once

#include "rules/decimal.h"

#include <vector>

namespace rules {

struct Layer {
    Dec loaded;
    Dec stock;  // after it
    LireEuro unit_value;
};

class StockLayers {
public:
    void add(const Layer& layer);  // the oldest first
    void load(const Dec& quantity, const LireEuro& unit_value);
    // These two keep the unit value of the layer before: a sale price says nothing of what goods cost.
    void take_back(const Dec& quantity) { load(quantity, last().unit_value); }
    void unload(const Dec& quantity) { add({0, last().stock - quantity, last().unit_value}); }

    bool empty() const { return layers.empty(); }
    Layer last() const { return empty() ? Layer {} : layers.back(); }

    // Of the stock after the last layer, and never below 0.
    LireEuro fifo() const;  // the newest loads, until they cover the stock
    // Growth counts at its own cost, and shrinking takes the newest growth first. So a load after a negative
    // stock counts whole.
    LireEuro lifo() const;

private:
    struct Growth {
        Dec quantity;  // that is still there
        LireEuro unit_value;
    };
    void shrink(Dec quantity);

    std::vector<Layer> layers;
    std::vector<Growth> growths;
    LireEuro lifo_value;
};

}
