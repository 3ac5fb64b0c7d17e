// Three are typed of seed that is kept by the kilo and was ordered by the bag. If the order awaits as many
// bags, only the person knows what they are: the question which goods they are names both.
#pragma once

#include "norvo/trade/awaited_goods.h"
#include "norvo/trade/goods_sources.h"
#include "norvo/trade/letter.h"
#include "norvo/trade/typed_before_order.h"

namespace norvo {

struct FigureAsOrdered {
    Row* row;
    std::string article;
    std::string unit;
    rules::Dec pieces;  // that so many of this unit hold
};
using FiguresAsOrdered = std::vector<FigureAsOrdered>;

// In the other unit of their article. None whose unit the person has typed, too, or has answered for.
FiguresAsOrdered find_figures_in_other_unit(const Rows& rows, const OrderedColumns& columns);

template <class Orders> struct CardThatDelivers {
    const Rows& rows;
    const OrderedColumns& columns;
    std::function<std::vector<AwaitingOrders<Orders>>(const PiecesByArticle&)> find_orders;
    std::function<void(Row&, const std::string& unit)> set_unit;  // a typed price is this unit's
    std::function<std::int32_t(const AwaitingOrders<Orders>&)> deliver;
};

template <class Orders> bool awaits(const AwaitingOrders<Orders>& orders, const FigureAsOrdered& figure)
{
    return open_in(orders)[figure.article].compare(figure.pieces) >= 0
        && std::ranges::any_of(orders, [&](const auto& order) {
               return order.units.contains({figure.article, figure.unit});
           });
}

// `all_orders` await what was typed, in the units that the rows have.
template <class Orders>
std::vector<GoodsSource> sources_of_orders(const std::string& name, PiecesByArticle typed,
    const std::vector<AwaitingOrders<Orders>>& all_orders, const CardThatDelivers<Orders>& card)
{
    std::vector<GoodsSource> sources;
    FiguresAsOrdered figures;
    if (std::ranges::any_of(all_orders, [](const auto& orders) { return !orders.empty(); }))
        figures = find_figures_in_other_unit(card.rows, card.columns);
    std::erase_if(figures, [&](const FigureAsOrdered& figure) {
        return std::ranges::none_of(card.find_orders({{figure.article, figure.pieces}}),
            [&](const auto& orders) { return awaits<Orders>(orders, figure); });
    });
    const auto add = [&](const AwaitingOrders<Orders>& orders, const FiguresAsOrdered& said) {
        std::string counted;
        for (const auto& [row, article, unit, pieces] : said)
            add_to_list(counted, figure_in_words((*row)[card.columns.quantity].typed()) + ' ' + unit);
        sources.push_back({said.empty() ? name : "Ordinata: " + counted, in_words(orders), [=] {
                               for (const auto& figure : said)
                                   card.set_unit(*figure.row, figure.unit);
                               return card.deliver(orders);
                           }});
    };
    FiguresAsOrdered as_shown = figures;
    for (FigureAsOrdered& figure : as_shown) {
        figure.unit = (*figure.row)[card.columns.unit];
        typed[figure.article] = typed[figure.article] + figure.pieces - (*figure.row)[card.columns.pieces];
    }
    if (!figures.empty())
        for (const auto& orders : card.find_orders(typed))
            if (std::ranges::all_of(
                    figures, [&](const auto& figure) { return awaits<Orders>(orders, figure); }))
                add(orders, figures);
    for (const auto& orders : all_orders)
        if (!orders.empty())
            add(orders, as_shown);
    return sources;
}

}
