/*
 * Values the stock left at the end of each year on a card, and shifts its years down. value_years
 * looks back for the unbroken run of years with stock, then goes forward through it, feeding the
 * stock layers and carrying what is left into the next year's opening. roll_years moves years and
 * openings by the same number of places, so that they stay paired.
 */
#include "rules/inventory_years.h"

#include "rules/stock.h"
#include "rules/stock_layers.h"

namespace rules {

using namespace DBIN::Year;

static LireEuro or_else(const LireEuro& cost, const LireEuro& other)
{
    return cost == LireEuro() ? other : cost;
}

namespace {

struct Goods {
    Dec quantity;
    LireEuro value;
};

}

static Goods opening_of(RecordView<DBIN::Stored> card, int place, const Goods& left_before)
{
    const auto stored = card[DBIN::openings[place]];
    return stored[DBIN::Opening::quantity].sign() > 0
        ? Goods {stored[DBIN::Opening::quantity], stored[DBIN::Opening::value]}
        : left_before;
}

// An opening of 10 worth 20 and 30 loaded at 4 make 140 for 40 pieces, so 3.5 each. Without a
// quantity or value above 0 the average stands as it is.
static LireEuro mean_cost(const Goods& opening, const Dec& loaded, const LireEuro& average)
{
    const Dec quantity = opening.quantity + loaded;
    const LireEuro value = sum(opening.value, amount_of(loaded, average));
    return quantity.sign() > 0 && in_account_currency(value).sign() > 0 ? exact_unit_price(value, quantity)
                                                                        : average;
}

std::vector<YearValue> value_years(RecordView<DBIN::Stored> card, int slot)
{
    // Starting one past the slot makes the result empty when the slot itself has no stock. With
    // stock in places 2 and 3 but none in 1, slot 3 gives 2. Stock below 0 doesn't break the run.
    int first = slot + 1;
    while (first > 0 && card[DBIN::years[first - 1]][left].sign() != 0)
        --first;

    std::vector<YearValue> values;
    StockLayers layers;
    LireEuro last;
    Goods before;
    // Starts at place 0 and not at `first`, because the last cost may come from a year before the
    // run.
    for (int place = 0; place <= slot; ++place) {
        const auto year = card[DBIN::years[place]];
        last = or_else(year[last_cost], last);
        if (place < first)
            continue;
        const Goods opening = opening_of(card, place, before);
        // Only the opening of the run's first year becomes a layer; later ones enter just the mean
        // cost.
        if (place == first && opening.quantity.sign() > 0)
            layers.load(opening.quantity, exact_unit_price(opening.value, opening.quantity));
        const Dec stock = year[left];
        const LireEuro average = or_else(year[average_cost], layers.last().unit_value);
        layers.add({year[loaded], stock, average});
        const LireEuro mean = mean_cost(opening, year[loaded], average);
        const Dec on_hand = stock.sign() > 0 ? stock : 0;
        before = {on_hand, amount_of(on_hand, mean)};
        values.push_back({place, rounded(mean, Figure::unit_price), last, layers.lifo(), layers.fifo(),
            before.value, amount_of(on_hand, last)});
    }
    return values;
}

static void merge_older_year(RecordRef<DBIN::Year::Stored> year, RecordView<DBIN::Year::Stored> older)
{
    // Worked out before the quantities are added: afterwards year[loaded] would hold the older
    // goods as well, and they would count twice.
    const LireEuro value
        = sum(amount_of(year[loaded], year[average_cost]), amount_of(older[loaded], older[average_cost]));
    year.add(loaded, older[loaded]).add(unloaded, older[unloaded]);
    if (year[loaded].sign() != 0)
        year.set(average_cost, val_medio(year[loaded], value));
    for (const auto& cost : {reserved_cost, last_cost})
        year.set(cost, or_else(year[cost], older[cost]));
}

void roll_years(Record<DBIN::Stored>& card, int by)
{
    by = std::clamp(by, 1, inventory_slots - 1);
    // The loop overwrites the low places, and the merge after it still reads the years that left.
    const Record<DBIN::Stored> before = card;
    for (int place = 0; place < inventory_slots; ++place) {
        const bool stays = place + by < inventory_slots;
        card[DBIN::years[place]].clear();
        card[DBIN::openings[place]].clear();
        if (stays) {
            card[DBIN::years[place]].assign(before[DBIN::years[place + by]]);
            card[DBIN::openings[place]].assign(before[DBIN::openings[place + by]]);
        }
    }
    merge_older_year(card[DBIN::years[0]], before[DBIN::years[by - 1]]);
    // The merged year begins with what its older half began with.
    card[DBIN::openings[0]].assign(before[DBIN::openings[by - 1]]);
}

}
