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

// All of these, each in a unit in which its article was ordered.
template <class Orders> bool awaits(const AwaitingOrders<Orders>& orders, const FiguresAsOrdered& figures)
{
    PiecesByArticle left = open_in(orders);
    for (const auto& [row, article, unit, pieces] : figures) {
        left[article] = left[article] - pieces;
        const auto is_alike
            = [&](const AwaitedRow& one) { return one.article == article && one.unit == unit; };
        if (left[article].sign() < 0 || std::ranges::none_of(orders, [&](const auto& order) {
                return std::ranges::any_of(order.goods, is_alike);
            }))
            return false;
    }
    return true;
}

// Each of them is all that a row of theirs awaits by now.
template <class Orders>
bool are_whole_rows(const FiguresAsOrdered& figures, const AwaitingOrders<Orders>& orders)
{
    std::vector<AwaitedRow> rows;
    for (const auto& order : orders)
        if (order.due == 0)
            std::ranges::copy(order.goods, std::back_inserter(rows));
    return std::ranges::all_of(figures, [&](const FigureAsOrdered& figure) {
        const auto row = std::ranges::find(rows, AwaitedRow {figure.article, figure.unit, figure.pieces});
        const bool is_there = row != rows.end();
        if (is_there)
            rows.erase(row);
        return is_there;
    });
}

// What all figures together may mean: all are in the other unit, or as they stand there, or some of both.
template <class Orders> std::vector<FiguresAsOrdered> read_figures(const CardThatDelivers<Orders>& card)
{
    FiguresAsOrdered other, shown;
    for (const FigureAsOrdered& figure : find_figures_in_other_unit(card.rows, card.columns)) {
        if (std::ranges::none_of(card.find_orders({{figure.article, figure.pieces}}),
                [&](const auto& orders) { return awaits<Orders>(orders, {figure}); }))
            continue;
        const Row& row = *figure.row;
        other.push_back(figure);
        shown.push_back({figure.row, figure.article, row[card.columns.unit], row[card.columns.pieces]});
    }
    if (other.empty())
        return {{}};
    if (other.size() != 2)  // of more there would be too many: the person types the unit of one
        return {other, shown};
    return {other, shown, {other[0], shown[1]}, {shown[0], other[1]}};
}

// `all_orders` await what was typed, in the units that the rows have. What is due first comes first, unless
// an order of just these tells that their units are others. Units that make more of all typed goods than is
// ordered come last.
template <class Orders>
std::vector<GoodsSource> sources_of_orders(const std::string& name, const PiecesByArticle& typed,
    const std::vector<AwaitingOrders<Orders>>& all_orders, const CardThatDelivers<Orders>& card)
{
    if (std::ranges::all_of(all_orders, [](const auto& orders) { return orders.empty(); }))
        return {};
    std::vector<GoodsSource> sources, unlikely;
    bool are_units_told = false;
    for (const FiguresAsOrdered& said : read_figures(card)) {
        PiecesByArticle goods = typed;
        FiguresAsOrdered in_other_unit;
        std::string counted;
        for (const FigureAsOrdered& figure : said) {
            const Row& row = *figure.row;
            if (figure.unit != std::string(row[card.columns.unit]))
                in_other_unit.push_back(figure);
            rules::Dec& pieces = goods[figure.article];
            pieces = pieces + figure.pieces - row[card.columns.pieces];
            add_to_list(counted, figure_in_words(row[card.columns.quantity].typed()) + ' ' + figure.unit);
        }
        for (const auto& orders : in_other_unit.empty() ? all_orders : card.find_orders(goods)) {
            if (orders.empty() || !awaits<Orders>(orders, in_other_unit))
                continue;
            const PiecesByArticle open = open_in(orders);
            const bool are_too_many = std::ranges::any_of(in_other_unit, [&](const auto& figure) {
                return goods[figure.article].compare(open.at(figure.article)) > 0;
            });
            const bool are_whole = !said.empty() && are_whole_rows<Orders>(said, orders);
            const bool is_first = are_whole && !are_units_told && in_other_unit.size() < said.size();
            are_units_told |= are_whole;
            std::vector<GoodsSource>& likely = are_whole || !are_too_many ? sources : unlikely;
            likely.insert(is_first ? likely.begin() : likely.end(),
                {said.empty() ? name : "Ordinata: " + counted, in_words(orders), [=] {
                     for (const auto& figure : said)
                         card.set_unit(*figure.row, figure.unit);
                     return card.deliver(orders);
                 }});
        }
    }
    std::ranges::move(unlikely, std::back_inserter(sources));
    return sources;
}

}
