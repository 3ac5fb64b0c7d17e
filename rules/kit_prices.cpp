/*
 * Changes the prices of a kit's components, in place, so that its total moves to a wanted figure.
 * reprice_kit first shifts the prices in proportion or by the piece, then spread_rest works on
 * what the rounding left over. vary_kit changes each price by a markup and uses the same spread
 * for percentages. Both measure the kit with kit_calctot, which takes the discounts off.
 */
#include "rules/kit_prices.h"

#include "rules/discount.h"
#include "rules/sale_price.h"

namespace rules {

static constexpr int share_decimals = 4;

namespace {

// Lire and euro are worked out apart.
struct Half {
    Currency currency;
    Dec LireEuro::*of;

    int decimals(Figure figure = Figure::amount) const { return settings().decimals(currency, figure); }
};
constexpr Half halves[] = {{Currency::lire, &LireEuro::lire}, {Currency::euro, &LireEuro::euro}};

}

LireEuro kit_calctot(std::span<const Component> kit)
{
    LireEuro total;
    for (const Component& part : kit) {
        const LireEuro gross = amount_of(part.quantity, part.price);
        for (const auto& [currency, of] : halves)
            total.*of = total.*of + gross.*of
                - discount_on(gross.*of, part.discount, part.quantity, currency).value;
    }
    return rounded(total);
}

static void spread_rest(std::span<Component> kit, const LireEuro& wanted)
{
    const LireEuro reached = kit_calctot(kit);
    for (const Half& half : halves) {
        Dec rest = wanted.*half.of - reached.*half.of;
        Component* last = nullptr;
        for (Component& part : kit) {
            if (part.quantity.sign() == 0)
                continue;
            // Cutting keeps a part from taking more than there is: with two decimals, 0.10 over 3
            // pieces gives 0.03 each and leaves 0.01 for the next part.
            const Dec more = rest.over(part.quantity, half.decimals(), Rounding::cut);
            part.price.*half.of = part.price.*half.of + more;
            rest = rest - more.times(part.quantity, half.decimals());
            last = &part;
        }
        // What is too small to share out goes on the last part that has a quantity. It stands in
        // both halves of the argument because only the current one is read.
        if (last && rest.sign() != 0)
            last->price.*half.of
                = last->price.*half.of + unit_price_of({rest, rest}, last->quantity).*half.of;
    }
}

static void change_in_proportion(std::span<Component> kit, const LireEuro& total, const LireEuro& change)
{
    for (Component& part : kit)
        for (const Half& half : halves) {
            Dec& price = part.price.*half.of;
            // Without discounts, 2 pieces at 10 in a kit of 40 have a share of 0.5; of a change of
            // 8 they take 4, so the price becomes 12.
            const Dec share = price.times(part.quantity, share_decimals).over(total.*half.of, share_decimals);
            price = price + share.times(change.*half.of, share_decimals).over(part.quantity, half.decimals());
        }
}

static void change_each_piece(std::span<Component> kit, const LireEuro& change)
{
    Dec pieces;
    for (const Component& part : kit)
        pieces = pieces + part.quantity;
    // A change of 10 on parts of 2 and 3 pieces adds 2 to each price, whatever the prices were.
    const LireEuro each = rounded(unit_price_of(change, pieces));
    for (Component& part : kit)
        part.price = sum(part.price, each, Figure::unit_price);
}

void reprice_kit(std::span<Component> kit, const LireEuro& total)
{
    // The sign chooses the method and isn't part of the price: -50 asks for a total of 50, reached
    // by the same change on each piece.
    const bool by_piece = (get_valuta_di_conto() == Currency::euro ? total.euro : total.lire).sign() < 0;
    const LireEuro wanted = by_piece ? -total : total;
    const LireEuro now = kit_calctot(kit);
    if (by_piece)
        change_each_piece(kit, sum(wanted, -now));
    else
        change_in_proportion(kit, now, sum(wanted, -now));
    spread_rest(kit, wanted);
}

Result vary_kit(std::span<Component> kit, std::string_view variation, Currency currency)
{
    Discount by;
    if (const Result read = read_markup(variation, by); !read.ok())
        return read;
    // Taken before the prices change, as the percentage applies to the old total: 100 raised by 10
    // percent aims at 110 before rounding to a step. An amount goes on each price and has no total
    // to reach.
    const LireEuro before = kit_calctot(kit);
    for (Component& part : kit)
        part.price = by.kind == DiscountKind::amount
            ? varied(part.price, in_both(by.value, currency), {}, ToStep::up)
            : varied(part.price, by.value, {}, ToStep::up);
    if (by.kind != DiscountKind::amount)
        spread_rest(kit, varied(before, by.value, {}, ToStep::up));
    return 0;
}

}
