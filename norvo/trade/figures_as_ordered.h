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
               return std::ranges::any_of(order.goods, [&](const AwaitedRow& row) {
                   return row.article == figure.article && row.unit == figure.unit;
               });
           });
}

// A row of theirs awaits just that.
template <class Orders>
bool is_whole_row(const std::vector<AwaitingOrders<Orders>>& all_orders, const FigureAsOrdered& figure)
{
    for (const auto& orders : all_orders)
        for (const auto& order : orders)
            for (const AwaitedRow& row : order.goods)
                if (row.article == figure.article && row.unit == figure.unit && row.open == figure.pieces)
                    return true;
    return false;
}

// What all figures together may mean, the likely first; some of it twice.
template <class Orders> std::vector<FiguresAsOrdered> read_figures(const CardThatDelivers<Orders>& card)
{
    FiguresAsOrdered likely, other, shown;
    for (const FigureAsOrdered& figure : find_figures_in_other_unit(card.rows, card.columns)) {
        const auto awaiting = card.find_orders({{figure.article, figure.pieces}});
        if (std::ranges::none_of(
                awaiting, [&](const auto& orders) { return awaits<Orders>(orders, figure); }))
            continue;
        const Row& row = *figure.row;
        other.push_back(figure);
        shown.push_back({figure.row, figure.article, row[card.columns.unit], row[card.columns.pieces]});
        const bool is_as_shown
            = is_whole_row<Orders>(awaiting, shown.back()) && !is_whole_row<Orders>(awaiting, figure);
        likely.push_back(is_as_shown ? shown.back() : figure);
    }
    std::vector<FiguresAsOrdered> readings {likely, other, shown};
    if (other.size() == 2) {  // of more there would be too many: the person types the unit of one
        readings.push_back({other[0], shown[1]});
        readings.push_back({shown[0], other[1]});
    }
    return readings;
}

// `all_orders` await what was typed, in the units that the rows have.
template <class Orders>
std::vector<GoodsSource> sources_of_orders(const std::string& name, const PiecesByArticle& typed,
    const std::vector<AwaitingOrders<Orders>>& all_orders, const CardThatDelivers<Orders>& card)
{
    if (std::ranges::all_of(all_orders, [](const auto& orders) { return orders.empty(); }))
        return {};
    const auto is_as_shown = [&](const FigureAsOrdered& figure) {
        return figure.unit == std::string((*figure.row)[card.columns.unit]);
    };
    std::vector<GoodsSource> sources;
    std::set<std::string> told;
    for (const FiguresAsOrdered& said : read_figures(card)) {
        PiecesByArticle goods = typed;
        std::string counted;
        for (const auto& [row, article, unit, pieces] : said) {
            goods[article] = goods[article] + pieces - (*row)[card.columns.pieces];
            add_to_list(counted, figure_in_words((*row)[card.columns.quantity].typed()) + ' ' + unit);
        }
        if (!told.insert(counted).second)
            continue;
        for (const auto& orders :
            std::ranges::all_of(said, is_as_shown) ? all_orders : card.find_orders(goods)) {
            const bool await_all = std::ranges::all_of(said,
                [&](const auto& figure) { return is_as_shown(figure) || awaits<Orders>(orders, figure); });
            if (!orders.empty() && await_all)
                sources.push_back({said.empty() ? name : "Ordinata: " + counted, in_words(orders), [=] {
                                       for (const auto& figure : said)
                                           card.set_unit(*figure.row, figure.unit);
                                       return card.deliver(orders);
                                   }});
        }
    }
    return sources;
}

}
