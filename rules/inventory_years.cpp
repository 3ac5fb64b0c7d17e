#include "rules/inventory_years.h"

#include "rules/stock.h"
#include "rules/stock_layers.h"

namespace rules {

using namespace DBIN::Year;

static LireEuro or_else(const LireEuro& cost, const LireEuro& other)
{
    return cost == LireEuro() ? other : cost;
}

std::vector<YearValue> value_years(RecordView<DBIN::Stored> card, int slot)
{
    int first = slot + 1;
    while (first > 0 && card[DBIN::years[first - 1]][left].sign() != 0)
        --first;

    std::vector<YearValue> values;
    StockLayers layers;
    LireEuro last;
    for (int place = 0; place <= slot; ++place) {
        const auto year = card[DBIN::years[place]];
        last = or_else(year[last_cost], last);
        if (place < first)
            continue;
        // What is left of the first year may have been there before the book began.
        const Dec stock = year[left];
        const bool is_older = place == first && year[loaded].compare(stock) < 0;
        const LireEuro average = or_else(year[average_cost], layers.last().unit_value);
        layers.add({is_older ? stock : year[loaded], stock, average});
        const Dec on_hand = stock.sign() > 0 ? stock : 0;
        values.push_back({place, last, layers.lifo(), layers.fifo(), amount_of(on_hand, average),
            amount_of(on_hand, last)});
    }
    return values;
}

static void merge_older_year(RecordRef<DBIN::Year::Stored> year, RecordView<DBIN::Year::Stored> older)
{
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
    const Record<DBIN::Stored> before = card;
    for (int place = 0; place < inventory_slots; ++place) {
        if (place + by < inventory_slots)
            card[DBIN::years[place]].assign(before[DBIN::years[place + by]]);
        else
            card[DBIN::years[place]].clear();
    }
    merge_older_year(card[DBIN::years[0]], before[DBIN::years[by - 1]]);
}

}
