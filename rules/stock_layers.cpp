/*
 * Keeps the same stock in two forms. FIFO walks the layers back from the newest load until they
 * cover the last stock; LIFO sums the growths, a pile that shrinks from its top. What leaves the
 * pile goes to gone, from where returning goods regain their cost. The growths together equal the
 * last layer's stock, or 0 when that is below 0, so whatever pushes a layer must change them to
 * match.
 */
#include "rules/stock_layers.h"

#include "rules/bounds.h"
#include "rules/money.h"

#include <algorithm>
#include <span>

namespace rules {

LireEuro exact_unit_price(const LireEuro& amount, const Dec& quantity)
{
    constexpr int decimals = 6;
    const Dec divisor = quantity.widened(decimals + 1);
    return {amount.lire.over(divisor, decimals), amount.euro.over(divisor, decimals)};
}

static LireEuro not_negative(const LireEuro& value)
{
    return in_account_currency(value).sign() < 0 ? LireEuro() : value;
}

static LireEuro worth(std::span<const StockLayers::Part> parts)
{
    LireEuro value;
    for (const auto& part : parts)
        value = sum(value, amount_of(part.quantity, part.unit_value));
    return value;
}

// Moves up to so many pieces from the end of one list to the other, and answers how many it had. What was one
// part is one again, or its roundings would add up.
static Dec move_newest(
    std::vector<StockLayers::Part>& from, std::vector<StockLayers::Part>& to, const Dec& quantity)
{
    Dec moved;
    // Of growths of 5 at 10 and then 3 at 12, 4 that leave put 3 at 12 and then 1 at 10 into gone.
    // It ends with the older goods, so the way back restores the order. A quantity of 0 or less
    // moves nothing.
    while (quantity.compare(moved) > 0 && !from.empty()) {
        auto& newest = from.back();
        const Dec taken = lesser(quantity - moved, newest.quantity);
        if (!to.empty() && to.back().unit_value == newest.unit_value && to.back().supplier == newest.supplier)
            to.back().quantity = to.back().quantity + taken;
        else
            to.push_back({taken, newest.unit_value, newest.supplier});
        moved = moved + taken;
        newest.quantity = newest.quantity - taken;
        if (newest.quantity.sign() == 0)
            from.pop_back();
    }
    return moved;
}

void StockLayers::grow_again(const Dec& quantity)
{
    // What left last comes back first. Pieces that gone doesn't hold, such as those sold before
    // this history began, get the last unit value.
    const Dec known = move_newest(gone, growths, quantity);
    if (quantity.compare(known) > 0)
        growths.push_back({quantity - known, last().unit_value});
}

Dec StockLayers::Rest::quantity() const
{
    Dec all;
    for (const Part& growth : growths)
        all = all + growth.quantity;
    return all;
}

static void drop_oldest(std::vector<StockLayers::Part>& parts, Dec quantity)
{
    while (quantity.sign() > 0 && !parts.empty()) {
        const Dec dropped = lesser(quantity, parts.front().quantity);
        quantity = quantity - dropped;
        parts.front().quantity = parts.front().quantity - dropped;
        if (parts.front().quantity.sign() == 0)
            parts.erase(parts.begin());
    }
}

StockLayers::Rest StockLayers::Rest::without_oldest(const Dec& quantity) const
{
    Rest left = *this;
    drop_oldest(left.loads, quantity);
    drop_oldest(left.growths, quantity);
    return left;
}

void StockLayers::begin(const Rest& earlier)
{
    growths = earlier.growths;
    // Pushed directly, since add would make the growths grow twice. Loads of 3 and 2 both get the
    // whole stock of 5, as only the last layer's stock counts.
    for (const Part& load : earlier.loads)
        layers.push_back({load.quantity, earlier.quantity(), load.unit_value, load.supplier});
}

// The layers of a load and its cost, as far back as the stock needs them; the oldest first.
static std::vector<StockLayers::Part> loads_in_stock(std::span<const Layer> layers, Dec needed)
{
    std::vector<StockLayers::Part> loads;
    LireEuro oldest_cost;
    // With a stock of 10 and loads of 3 at 10 and then 4 at 12, this takes 4 and 3, and the 3
    // still needed are put at 10. A stock of 0 or less gives no loads.
    for (auto layer = layers.rbegin(); layer != layers.rend() && needed.sign() > 0; ++layer) {
        if (const Dec taken = lesser(needed, layer->loaded); taken.sign() > 0) {
            loads.push_back({taken, layer->unit_value, layer->supplier});
            needed = needed - taken;
        }
        if (layer->unit_value != LireEuro())
            oldest_cost = layer->unit_value;
    }
    // Older than all loads: they had left before this history began.
    if (needed.sign() > 0)
        loads.push_back({needed, oldest_cost});
    std::ranges::reverse(loads);
    return loads;
}

StockLayers::Rest StockLayers::rest() const
{
    return {loads_in_stock(layers, last().stock), growths};
}

void StockLayers::add(const Layer& layer)
{
    // A load of 8 on a stock of -3 leaves 5 and grows by 5. The old stock must be read before the
    // layer is pushed.
    const Dec change = not_negative(layer.stock) - not_negative(last().stock);
    layers.push_back(layer);
    if (change.sign() > 0)
        growths.push_back({change, layer.unit_value, layer.supplier});
    else
        move_newest(growths, gone, -change);
}

// How far the unit values of two rows may lie apart though the goods cost the same.
enum class Likeness { same_amount, same_price };

// A unit value has as many decimals as the amount of its own row needs: a box at 100,00 makes pieces at
// 8,333, four boxes make them at 8,3333, and a person types 8,33.
static bool is_same_cost(
    const StockLayers::Part& one, const Dec& quantity, const LireEuro& unit_value, Likeness likeness)
{
    // If amounts and prices have 2 decimals, 12 pieces at 8,333 and at 8,3333 differ by 0,0036 and
    // have the same amount. At 8,33 and 8,3333 they differ by 0,0396, and only same_price accepts
    // them.
    const Dec apart = (in_account_currency(one.unit_value) - in_account_currency(unit_value)).absolute();
    const auto smallest
        = [](Figure figure) { return Dec(1, settings().decimals(get_valuta_di_conto(), figure)); };
    if (likeness == Likeness::same_price)
        return apart.compare(smallest(Figure::unit_price)) < 0;
    constexpr int decimals = 8;
    return apart.times(lesser(one.quantity, quantity), decimals).compare(smallest(Figure::amount)) < 0;
}

// Goods whose load has another cost by now, or never had one, are most likely the newest. What was sold isn't
// looked at: a consolidation forgets it.
template <class Entry>
static void take_loaded(
    std::vector<Entry>& entries, Dec Entry::*quantity, const StockLayers::Part& goods, Dec in_stock)
{
    struct Held {
        Entry* entry;
        Dec left;
    };
    // Holds the newest entries that make up the stock, each with the part still there. They point
    // into the list, so nothing may be added to it or erased before the end.
    std::vector<Held> held;
    for (auto entry = entries.rbegin(); entry != entries.rend() && in_stock.sign() > 0; ++entry)
        if (const Dec left = lesser(in_stock, (*entry).*quantity); left.sign() > 0) {
            held.push_back({&*entry, left});
            in_stock = in_stock - left;
        }
    Dec missing = goods.quantity;
    const auto take = [&](Held& from) {
        const Dec part = lesser(missing, from.left);
        from.entry->*quantity = from.entry->*quantity - part;
        from.left = from.left - part;
        missing = missing - part;
    };
    for (const Likeness likeness : {Likeness::same_amount, Likeness::same_price})
        for (Held& from : held)
            if (is_same_cost({from.left, from.entry->unit_value}, goods.quantity, goods.unit_value, likeness))
                take(from);
    // First this supplier's goods, then anybody's. One entry that has all that is missing goes
    // before newer ones with less: with 5 missing, and 2 and then 7 held from the newest, the 7
    // gives them.
    for (const std::string& supplier : {goods.supplier, std::string()}) {
        const auto is_his
            = [&](const Held& from) { return supplier.empty() || from.entry->supplier == supplier; };
        const auto whole = std::ranges::find_if(
            held, [&](const Held& from) { return is_his(from) && from.left.compare(missing) >= 0; });
        if (whole != held.end())
            take(*whole);
        for (Held& from : held)
            if (is_his(from))
                take(from);
    }
}

void StockLayers::undo_loads(const Part& goods)
{
    const Dec before = last().stock;
    const Dec after = before - goods.quantity;
    take_loaded(layers, &Layer::loaded, goods, before);
    // When 5 go back from a stock of 3, the growths lose only 3. These don't enter gone, so
    // take_back can't bring them in again.
    take_loaded(growths, &Part::quantity,
        {not_negative(before) - not_negative(after), goods.unit_value, goods.supplier}, before);
    std::erase_if(growths, [](const Part& growth) { return growth.quantity.sign() == 0; });
    layers.push_back({0, after, last().unit_value});
}

void StockLayers::load(const Dec& quantity, const LireEuro& unit_value, const std::string& supplier)
{
    if (quantity.sign() < 0)
        return undo_loads({-quantity, unit_value, supplier});
    add({quantity, last().stock + quantity, unit_value, supplier});
}

void StockLayers::take_back(const Dec& quantity)
{
    if (quantity.sign() < 0)
        return unload(-quantity);
    const Dec before = last().stock;
    // Not done by add, which would value the growth at the layer's unit value and not at the
    // goods' own cost. The layer loads nothing, so FIFO reaches further back to cover the larger
    // stock.
    grow_again(not_negative(before + quantity) - not_negative(before));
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
    // Loads of 4 at 10 and then 3 at 12, less 2 unloaded, leave 3 at 12 and 2 at 10: 56.
    return not_negative(worth(loads_in_stock(layers, last().stock)));
}

LireEuro StockLayers::lifo() const
{
    // The same steps leave 4 at 10 and 1 at 12: 52.
    return not_negative(worth(growths));
}

}
