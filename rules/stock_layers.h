// What stock is worth when the first goods in are the first out (FIFO), and when the last are (LIFO). A layer
// is one step of an article's history: a row of a movement, or a whole year.
#pragma once

#include "rules/decimal.h"

#include <string>
#include <vector>

namespace rules {

// With 6 decimals, so that the way back gives the amount again: to calculate with, never to show.
LireEuro exact_unit_price(const LireEuro& amount, const Dec& quantity);

struct Layer {
    Dec loaded;
    Dec stock;  // after it
    LireEuro unit_value;
    std::string supplier {};
};

class StockLayers {
public:
    // Goods of one cost and one supplier.
    struct Part {
        Dec quantity;
        LireEuro unit_value;
        std::string supplier {};
    };
    // What a history leaves to go on from, the oldest first: the loads that FIFO still reaches, and the
    // growths that LIFO still has. Nothing of a stock that isn't above 0.
    struct Rest {
        std::vector<Part> loads;
        std::vector<Part> growths;

        Dec quantity() const;
        Rest without_oldest(const Dec& quantity) const;
    };
    void begin(const Rest& earlier);  // before all layers
    Rest rest() const;

    void add(const Layer& layer);  // the oldest first
    // Below 0 it takes back goods in stock that were loaded at that cost. Where none have that cost (any
    // more), it takes back the newest load that still has as many, of this supplier while he has any.
    void load(const Dec& quantity, const LireEuro& unit_value, const std::string& supplier = {});
    // These two keep the unit value of the layer before: a sale price says nothing of what goods cost. Goods
    // that come back are those that had left, at their own cost.
    void take_back(const Dec& quantity);
    void unload(const Dec& quantity);

    bool empty() const { return layers.empty(); }
    Layer last() const { return empty() ? Layer {} : layers.back(); }

    // Of the stock after the last layer, and never below 0.
    LireEuro fifo() const;  // the newest loads, until they cover the stock
    // Growth counts at its own cost, and shrinking takes the newest growth first. Only what is above 0 grows:
    // the goods that fill a hole are gone already.
    LireEuro lifo() const;

private:
    void grow_again(const Dec& quantity);
    void undo_loads(const Part& goods);

    std::vector<Layer> layers;
    std::vector<Part> growths;  // that are still there, and those that have left
    std::vector<Part> gone;
};

}
